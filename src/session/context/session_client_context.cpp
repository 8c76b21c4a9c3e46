/*
 * Keeps the stack of places the player is in and starts the script that fits the top one. A change
 * of the top invalidates the choice, Update counts down frames, and ReevaluateContext then asks
 * the decider and runs what it picks through the session's actions. Its events let others follow
 * the change of place and the outcome of the choice.
 */
#include "session/context/session_client_context.h"

#include "config/game_data.h"
#include "model/context/analytics.h"
#include "model/profile/player_info.h"
#include "session/context/action_group_decider.h"
#include "session/context/context_tracking.h"
#include "session/session.h"
#include "system/profiling/load_time_profiler.h"

namespace vorn {
namespace {

std::string_view KindName(const config::ClientContext* context) {
  return context ? context->Type().name : "";
}

}  // namespace

// The decider points into the groups of the config it was built from, so a new config discards it
// and the next evaluation builds another.
SessionClientContext::SessionClientContext(Session& session)
    : session_(session),
      onNewConfig_(
          session.Online().Context().events.configChanged.Subscribe([this] { decider_.reset(); })) {
}

void SessionClientContext::PushContext(const config::ClientContext& context) {
  // Taking out an earlier entry first keeps each record on the stack at most once.
  std::erase(stack_, &context);
  stack_.push_back(&context);
  Logger::InfoCh(LogChannels::Actions, "PushContext:", KindName(&context));
  TopChanged();
}

void SessionClientContext::RemoveContext(const config::ClientContext& context) {
  // Must be read before the erase. Removing a context from below the top changes neither the place
  // nor the script.
  const bool wasTop = Current() == &context;
  std::erase(stack_, &context);
  if (wasTop) TopChanged();
}

// The choice is invalidated and the model told before the event goes out, so listeners find both
// up to date.
void SessionClientContext::TopChanged() {
  InvalidateContext();
  session_.Online().Context().SetClientContext(Current());
  newContext.Raise(Current());
}

std::string SessionClientContext::GetContextTrackingString() const {
  if (Current()) return vorn::GetContextTrackingString(*Current());
  const std::string curtain = session_.ports.describeCurtain();
  return curtain.empty() ? "unknown" : curtain;
}

void SessionClientContext::InvalidateContext() {
  // The first Update brings it to 1, the second to 0, which evaluates. Another change in between
  // sets it back to 2, so a quick run of changes ends in one evaluation.
  invalidateCountdown_ = 2;
  lastInvalidatedAt_ = session_.Online().Context().Now();
}

void SessionClientContext::Update() {
  // Behind the curtain the countdown stands still and goes on from the same number afterwards.
  if (IsContextValid() || session_.ports.curtainCovers()) return;
  if (--invalidateCountdown_ == 0) ReevaluateContext();
}

// The countdown isn't touched here, so after a direct call an evaluation that was pending still
// takes place.
SequencePtr SessionClientContext::ReevaluateContext() {
  Logger::InfoCh(LogChannels::Actions, "ReevaluateContext:", KindName(Current()));
  const LoadTimeRecord timing("tutorial-evaluate");
  ModelContext& model = session_.Online().Context();
  if (!decider_) {
    decider_ = std::make_shared<ActionGroupDecider>(model.Data().actionGroups, model.Predicates());
  }
  // This second owner keeps the decider alive if a new config resets the member while a script or
  // listener runs.
  const auto decider = decider_;
  preEvaluate.Raise();

  if (!Decide(*decider)) {
    // Forgetting the last script lets the same one start again once it fits anew.
    decider->ClearLastActions();
    lastSequence_ = nullptr;
  }
  // Copied before the event, as a listener may evaluate again and replace the member.
  const SequencePtr sequence = lastSequence_;
  evaluated.Raise(decider->LastActions());
  return sequence;
}

bool SessionClientContext::Decide(ActionGroupDecider& decider) {
  OnlineState& online = session_.Online();
  if (!online.HasProfile() || !online.User().World()) return false;

  const auto apply = [&](const config::ActionItem& item, const config::ActionGroup& group) {
    Logger::InfoCh(LogChannels::Actions,
                   "Run actions (with requirement: " + DescribeRequirements(item) + ")");
    TrackEvent(online.Context(), "tutorialgroup.action",
               {{"ig_item_group", group.id},
                {"ig_item", std::to_string(&item - group.actionItems.data())}});
    // Cleared first, so that a value found after Run can only come from a nested decision, whose
    // sequence then stands.
    lastSequence_ = nullptr;
    const SequencePtr sequence = session_.Actions().Run(item.actions);
    if (!lastSequence_) lastSequence_ = sequence;  // else it has led to another script
  };
  return decider.Decide(online.User().Info().TutorialGroup(),
                        {.profile = online.User(), .clientContext = Current()}, apply);
}

ScopedContext::ScopedContext(const config::ClientContext& context)
    : session_(Session::Find()), context_(context) {
  if (session_) session_->Context().PushContext(context_);
}

ScopedContext::~ScopedContext() {
  // The handle is tested again because the session may have ended since the push.
  if (session_) session_->Context().RemoveContext(context_);
}

}  // namespace vorn
