// Keeps the phone's reminders in step with the player, for one session. It edits none: after a
// change, at a pause and at the stop it plans them all anew.
#pragma once

#include "foundation/collections/event.h"

namespace vorn {

class Session;

class LocalReminders {
 public:
  explicit LocalReminders(Session& session);

  void Invalidate() { invalidated_ = true; }  // until the next frame

 private:
  void Validate();

  Session& session_;
  bool invalidated_ = false;
  Subscription onChange_, onFrame_, onSaving_;
};

}  // namespace vorn
