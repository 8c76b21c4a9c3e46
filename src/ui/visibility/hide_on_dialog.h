// Hides its object while dialogs are open, and brings it back if it was shown before.
#pragma once

#include <cstdint>
#include <functional>

#include "engine/scene/scene_object.h"

namespace vorn {

class HideOnDialog : public Component {
 public:
  std::function<void(bool hide)> customHandler;  // instead of switching the object

  // From now on it comes back when the last dialog begins to close, and not when that is gone.
  void UnhideEarly();

 private:
  void OnCreated() override;
  void ShowAgainAt(Event<>& event);
  void FirstDialogOpened();
  void LastDialogClosed();

  Subscription onLastClosed_;
  bool unhidesEarly_ = false;
  int32_t hiddenForDialogCount_ = 0;  // a prompt outside the stack counts as well
  bool hidden_ = false;               // such a prompt may keep it so when the count is 0
  bool shouldShow_ = false;
};

}  // namespace vorn
