// Where the player is: at home, in a battle, in a dialog. Screens push their context and take it
// back; two frames after the top has changed, the config's script for that place is started.
#pragma once

#include <algorithm>
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/scene/handle.h"
#include "foundation/collections/event.h"
#include "foundation/time/date_time.h"
#include "session/actions/action_sequence.h"

namespace vorn {

class ActionGroupDecider;
class Session;

class SessionClientContext {
 public:
  explicit SessionClientContext(Session& session);

  // The record is borrowed until it is removed, and may change meanwhile. One that is on the stack
  // already moves to the top.
  void PushContext(const config::ClientContext& context);
  void RemoveContext(const config::ClientContext& context);

  const config::ClientContext* Current() const { return stack_.empty() ? nullptr : stack_.back(); }
  bool Contains(auto predicate) const {
    return std::ranges::any_of(stack_, [&](const auto* context) { return predicate(*context); });
  }
  Event<const config::ClientContext*> newContext;  // the top has changed; null for none

  // For analytics and crash reports: "InBattleContext_raid_Started".
  std::string GetContextTrackingString() const;

  // ---- Deciding what runs ----
  void InvalidateContext();
  bool IsContextValid() const { return invalidateCountdown_ == 0; }
  DateTime LastInvalidatedAt() const { return lastInvalidatedAt_; }

  // At once. Gives the sequence of the script that applies, also if that was started before; null
  // when none does.
  SequencePtr ReevaluateContext();
  // Whether that script is still the one that applies, as far as is known. One that was broken off
  // never ends: it begins anew, as another sequence.
  bool MayStillEnd(const SequencePtr& sequence, const config::ClientContext& context) const {
    return Current() != &context || !IsContextValid() || lastSequence_ == sequence;
  }
  Event<> preEvaluate;
  Event<const StoredActions*> evaluated;  // the script that applies; null for none

  void Update();  // every frame

 private:
  void TopChanged();
  bool Decide(ActionGroupDecider& decider);

  Session& session_;
  std::vector<const config::ClientContext*> stack_;
  std::shared_ptr<ActionGroupDecider> decider_;  // a script may bring a new config while it decides
  int32_t invalidateCountdown_ = 0;              // [frames]
  DateTime lastInvalidatedAt_;
  SequencePtr lastSequence_;
  Subscription onNewConfig_;
};

// Keeps a context on the stack for as long as it lives, or the session does.
class ScopedContext {
 public:
  // Without a session it does nothing. The record outlives it.
  explicit ScopedContext(const config::ClientContext& context);
  ~ScopedContext();
  ScopedContext(const ScopedContext&) = delete;
  ScopedContext& operator=(const ScopedContext&) = delete;

 private:
  Handle<Session> session_;
  const config::ClientContext& context_;
};

}  // namespace vorn
