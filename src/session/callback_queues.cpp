/*
 * Keeps callbacks in three queues until the player is free for them. Each public pop first tests
 * the dialogs that matter to its own queue, then hands over to Pop, which holds the conditions
 * common to all three and runs the callback.
 */
#include "session/callback_queues.h"

#include "session/session.h"

namespace vorn {

void SessionCallbackQueues::QueueCanvas(Callback callback, std::string_view id, Priority priority) {
  canvas_.Enqueue(std::move(callback), static_cast<int32_t>(priority), id);
}

void SessionCallbackQueues::QueueNonBattle(Callback callback, std::string_view id,
                                           Priority priority) {
  nonBattle_.Enqueue(std::move(callback), static_cast<int32_t>(priority), id);
}

void SessionCallbackQueues::QueuePlayerXP(Callback callback) {
  playerXP_.Enqueue(std::move(callback), 0);
}

bool SessionCallbackQueues::PopCanvasQueue() {
  // The dialog test stands first, so a refused pop leaves the queue as it was and the callback
  // waits on.
  return !session_.ports.hasDialog() && Pop(canvas_);
}

bool SessionCallbackQueues::PopNonBattleQueue() {
  return !session_.ports.hasBlockingDialog() && Pop(nonBattle_);
}

bool SessionCallbackQueues::PopPlayerXPQueue() {
  return !session_.ports.hasBlockingDialog() && !session_.ports.hasOpenPrompt() && Pop(playerXP_);
}

bool SessionCallbackQueues::Pop(CallbackQueue<Callback>& queue) {
  if (session_.Online().ports.travellingOrTransitioning()) return false;
  constexpr auto kCoversNothing = static_cast<int32_t>(Priority::CoversNothing);
  // The callback is held in a local while it runs, so it may itself queue more news. An empty one
  // means that nothing suitable was waiting, and gives false.
  const Callback callback =
      session_.ports.isChatting() ? queue.Dequeue(kCoversNothing) : queue.Dequeue();
  if (callback) callback();
  return callback != nullptr;
}

}  // namespace vorn
