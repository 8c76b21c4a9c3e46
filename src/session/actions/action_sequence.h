// Runs the steps of a script one after the other. A runner knows a handler for each kind of action;
// a sequence is one script under way.
#pragma once

#include <algorithm>
#include <functional>
#include <map>
#include <memory>
#include <vector>

#include "records/config/action.h"
#include "sim/host/battle_host.h"

namespace vorn {

using StoredActions = std::vector<veskel::Box<config::BaseAction>>;

// Whether there is a list, and an action of one of these kinds in it.
template <class... Kinds>
bool HasAction(const StoredActions* actions) {
  return actions && std::ranges::any_of(*actions, [](const auto& action) {
           return action && ((&action->Type() == &Kinds::kType) || ...);
         });
}

class ActionSequence;
// Shared by whoever is to move it on and whoever waits for its end.
using SequencePtr = std::shared_ptr<ActionSequence>;

class BaseActionsRunner {
 public:
  BaseActionsRunner() = default;
  BaseActionsRunner(const BaseActionsRunner&) = delete;
  BaseActionsRunner& operator=(const BaseActionsRunner&) = delete;

  // ---- For exactly that kind, in the place of an earlier one ----
  // The sequence moves on when the handler returns.
  template <class Action>
  void Register(std::function<void(const Action&)> handler) {
    Add<Action>(false, [handler](const Action& action, SequencePtr) { handler(action); });
  }
  // The handler keeps the sequence and calls its Next once, when its work is done. Until then the
  // action stays where it is.
  template <class Action>
  void RegisterBlocking(std::function<void(const Action&, SequencePtr)> handler) {
    Add<Action>(true, std::move(handler));
  }

  // Of a copy of the list. All before the first blocking action has been done when it returns.
  SequencePtr Run(ActionList actions);

  // No sequence of this runner moves any more, as when it is destroyed.
  void Stop() { handlers_ = nullptr; }

 private:
  friend ActionSequence;

  struct Handler {
    bool blocks;
    std::function<void(const config::BaseAction&, SequencePtr)> run;
  };
  using Handlers = std::map<const veskel::RecordType*, Handler>;

  template <class Action, class Run>
  void Add(bool blocks, Run run) {
    if (!handlers_) return;
    (*handlers_)[&Action::kType] = {blocks, [run](const auto& action, SequencePtr sequence) {
                                      run(static_cast<const Action&>(action), std::move(sequence));
                                    }};
  }

  std::shared_ptr<Handlers> handlers_ = std::make_shared<Handlers>();
};

class ActionSequence : public std::enable_shared_from_this<ActionSequence> {
 public:
  ActionSequence(std::weak_ptr<const BaseActionsRunner::Handlers> handlers, ActionList actions)
      : handlers_(std::move(handlers)), actions_(actions.begin(), actions.end()) {}

  // Goes on to the next action that blocks, or to the end. One without a handler is logged and
  // passed over.
  void Next();
  bool Ended() const { return ended_; }

 private:
  std::weak_ptr<const BaseActionsRunner::Handlers> handlers_;
  const StoredActions actions_;
  size_t next_ = 0;
  bool ended_ = false;
};

}  // namespace vorn
