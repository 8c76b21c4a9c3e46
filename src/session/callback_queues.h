// News that must not pop up in a battle, on a journey or over an important dialog waits here. The
// screens that know when the player is free take one callback at a time.
#pragma once

#include <functional>
#include <string_view>

#include "foundation/collections/callback_queue.h"
#include "model/context/player_ui.h"

namespace vorn {

class Session;

class SessionCallbackQueues {
 public:
  using Callback = std::function<void()>;
  using Priority = PlayerUi::Priority;

  explicit SessionCallbackQueues(Session& session) : session_(session) {}

  // One with the id of a waiting one is dropped.
  void QueueCanvas(Callback callback, std::string_view id = {},
                   Priority priority = Priority::Standard);
  void QueueNonBattle(Callback callback, std::string_view id = {},
                      Priority priority = Priority::Standard);
  void QueuePlayerXP(Callback callback);

  // ---- Each runs at most one and says whether it did; none does on a journey or behind the
  // curtain, and while the player chats only what covers nothing does ----
  bool PopCanvasQueue();     // with no dialog open
  bool PopNonBattleQueue();  // with no blocking dialog open
  bool PopPlayerXPQueue();   // with no blocking dialog and no prompt

 private:
  bool Pop(CallbackQueue<Callback>& queue);

  Session& session_;
  CallbackQueue<Callback> canvas_, nonBattle_, playerXP_;
};

}  // namespace vorn
