/*
 * Works through a list of actions, giving each to the handler registered for its exact type. Run
 * starts a sequence at once; Next loops until a handler blocks, and is called again to resume.
 */
#include "session/actions/action_sequence.h"

#include "foundation/logging/logger.h"

namespace vorn {
namespace {

constexpr int32_t kNoActionRunnerError = 27;

}  // namespace

SequencePtr BaseActionsRunner::Run(ActionList actions) {
  const auto sequence = std::make_shared<ActionSequence>(handlers_, actions);
  sequence->Next();
  return sequence;
}

void ActionSequence::Next() {
  const SequencePtr self = shared_from_this();  // a handler may destroy the last other owner
  while (next_ < actions_.size()) {
    // After Stop the sequence halts here without counting as ended.
    const auto handlers = handlers_.lock();
    if (!handlers) return;
    // Advances before the handler runs, so that a Next called from within it goes on with the
    // following action.
    const auto& action = actions_[next_++];
    if (!action) continue;

    const veskel::RecordType& kind = action->Type();
    const auto found = handlers->find(&kind);
    if (found == handlers->end()) {
      Logger::ErrorCh(LogChannels::Actions, kNoActionRunnerError,
                      "Failed to find action runner for", kind.name);
      continue;
    }
    const BaseActionsRunner::Handler handler = found->second;
    if (!handler.blocks) Logger::InfoCh(LogChannels::Actions, "Run action", kind.name);
    handler.run(*action, self);
    if (handler.blocks) return;
  }
  ended_ = true;
}

}  // namespace vorn
