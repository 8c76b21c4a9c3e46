/*
 * Moves a user through the steps of a purchase timeline, each going through Countdown, InProgress,
 * Cooldown and Finished. Settle drives it: it checks that the timeline may run, calls Advance
 * until nothing more is due, and lets Announce compare the old state with the new one for
 * analytics and the dialog. All of this works on state_, which the TO methods load and store.
 * BumpUpdate merely shifts the start time, so it takes a Settle afterwards to make the transition.
 */
#include "model/offers/user_timeline.h"

#include <algorithm>
#include <iterator>

#include "config/game_data.h"
#include "foundation/collections/lists.h"
#include "foundation/logging/logger.h"
#include "model/context/analytics.h"
#include "model/context/model_context.h"
#include "model/context/player_ui.h"
#include "model/offers/user_timelines.h"
#include "model/profile/user_profile.h"
#include "model/requirements/requirements.h"

namespace vorn {

using config::InAppPurchaseTimelineStep;
using config::InAppPurchaseTimelineStepBundle;
using config::InAppPurchaseTimelineStepWait;
using veskel::As;

namespace {

constexpr auto kChannel = LogChannels::IAPTimeline;

// Null for a missing step, for a wait, and for an offer whose bundle the config lacks.
const config::InAppPurchaseBundle* BundleOf(const InAppPurchaseTimelineStep* step) {
  const auto* offer = As<InAppPurchaseTimelineStepBundle>(step);
  return offer ? offer->bundle() : nullptr;
}

std::string_view IdOf(const InAppPurchaseTimelineStep* step) {
  return step ? std::string_view(step->id) : "";
}

// A thousand years are for ever, and leave room to add them to any moment.
int64_t ToMs(int64_t seconds) {
  constexpr int64_t kLongest = int64_t{1000} * 365 * 86'400;
  // Negative times become 0, so such a phase ends as soon as it begins. The longest gives
  // 31,536,000,000,000 ms, far from overflowing when added to a start time.
  return std::clamp<int64_t>(seconds, 0, kLongest) * 1000;
}

}  // namespace

void AddBundleParameters(AnalyticsParameters& parameters,
                         const config::InAppPurchaseTimeline* timeline,
                         const InAppPurchaseTimelineStep* step) {
  if (timeline) {
    parameters["timeline_timeline_id"] = timeline->id;
    parameters["iap_bundle_type"] = "timeline";
  }
  if (!step) return;
  parameters["timeline_step_id"] = step->id;
  if (const auto* offer = As<InAppPurchaseTimelineStepBundle>(step)) {
    parameters["timeline_bundle_id"] = offer->bundle_id;
  }
  parameters["timeline_countdownbefore"] = std::to_string(step->countdownBefore);
  parameters["timeline_cooldownafter"] = std::to_string(step->cooldownAfter);
  parameters["timeline_duration"] = std::to_string(step->duration);
}

const InAppPurchaseTimelineStep* UserTimeline::StepTemplate() const {
  // A finished state holds on to its step so that Advance can find the one after it, but to others
  // there is no current step.
  return state_.status == Status::Finished ? nullptr : state_.step;
}

const config::InAppPurchaseBundle* UserTimeline::Bundle() const {
  return BundleOf(StepTemplate());
}

bool UserTimeline::IsOffering() const {
  // A phase without an end compares as false here. Time is checked because the status stays
  // InProgress until the next Settle.
  return state_.status == Status::InProgress && Bundle() &&
         DateTimeToUnixMs(profile_.Context().Now()) < PhaseEnd();
}

std::optional<DateTime> UserTimeline::NextEvent() const {
  const std::optional<int64_t> end = PhaseEnd();
  return end ? std::optional(UnixMsToDateTime(*end)) : std::nullopt;
}

std::optional<int64_t> UserTimeline::PhaseEnd() const {
  if (!state_.step) return std::nullopt;
  // A phase that started at 1,000,000 with 60 seconds ends at 1,060,000.
  const auto after = [this](int64_t seconds) { return state_.startTime + ToMs(seconds); };
  switch (state_.status) {
    case Status::Countdown:
      return after(state_.step->countdownBefore);
    case Status::InProgress: {
      const auto* wait = As<InAppPurchaseTimelineStepWait>(state_.step);
      // A wait for a requirement has no end that could be known beforehand, so its duration is
      // ignored. Advance ends it when the requirement passes.
      if (wait && wait->waitUntil()) return std::nullopt;
      return after(state_.step->duration);
    }
    case Status::Cooldown:
      return after(state_.step->cooldownAfter);
    default:
      return std::nullopt;
  }
}

// ---- Stored states ----

void UserTimeline::PopulateFromTO(const model::TimelineStatusTO& to) {
  const auto* step = Find(record_.steps(), [&to](const InAppPurchaseTimelineStep* known) {
    return known && known->id == to.timelineStepId;
  });
  const int64_t startTime = DateTimeToUnixMs(UnixMsToDateTime(to.stepStartTime));  // a sane one
  // The status comes from stored data, so values beyond Finished are refused. The step and the
  // status must both be good for the state to be taken over as it is.
  const bool isKnown = !to.timelineStepId.empty() && step && to.status <= Status::Finished;
  if (isKnown) {
    state_ = {to.status, *step, startTime};
    return;
  }
  if (!to.timelineStepId.empty()) {
    Logger::WarnCh(kChannel, "Step", to.timelineStepId, "not found in timeline", record_.id);
  }
  // What is over must not begin again: its last step may have been taken out since, and an older
  // profile doesn't name that. A step that the timeline still has, but not the config, is waited
  // for.
  const bool isOver = to.status == Status::Finished;
  if (isOver || (to.status < Status::Finished && Contains(record_.steps_id, to.timelineStepId))) {
    // With no step, PhaseEnd gives nothing and Advance makes no transition, so the state rests.
    // The id is kept for PopulateToTO, and loading it again with a config that has the step picks
    // it up there.
    state_ = {to.status, nullptr, startTime, to.timelineStepId};
  } else {
    state_ = {Status::Inactive, nullptr, startTime};
  }
}

model::TimelineStatusTO UserTimeline::PopulateToTO() const {
  model::TimelineStatusTO to;
  to.timelineId = record_.id;
  to.status = state_.status;
  // Writing the missing id back keeps the user's place over a save made while the config lacks the
  // step.
  to.timelineStepId = state_.step ? state_.step->id : state_.missingStepId;
  to.stepStartTime = state_.startTime;
  return to;
}

// ---- Time goes on ----

bool UserTimeline::Passes(const config::RequirementTemplate* requirement) const {
  return Requirements::Eval(requirement, {profile_});
}

// Also one that the config lacks just now: its time passes, with nothing to buy.
bool UserTimeline::IsOffered(const InAppPurchaseTimelineStepBundle& step) const {
  // A step that doesn't even name a bundle is not offered, and Advance skips it.
  if (!step.bundle()) return !step.bundle_id.empty();
  return Passes(step.bundle()->requirement());
}

bool UserTimeline::IsValid(const InAppPurchaseTimelineStep* step) const {
  if (!step) return true;  // likewise
  if (const auto* offer = As<InAppPurchaseTimelineStepBundle>(step)) return IsOffered(*offer);
  const auto* wait = As<InAppPurchaseTimelineStepWait>(step);
  // A wait whose condition already holds counts only if it lasts more than 10 seconds: 5 is not
  // enough, 60 is. A timeline made up of nothing but such short waits would go round without
  // offering anything.
  return wait && (!Passes(wait->waitUntil()) || wait->duration > 10);
}

bool UserTimeline::Settle(int64_t now) {
  // Kept for the comparison below and for Announce, which needs to know what was on offer.
  const State before = state_;
  // Checked on each call, so a timeline whose requirement fails halfway is reset, and begins with
  // its first step when it passes again.
  if (!Passes(record_.requirement())) {
    Deactivate();
  } else if (!Find(record_.steps(), [this](const auto* step) { return IsValid(step); })) {
    if (state_.status != Status::Inactive && state_.status != Status::Finished) {
      Logger::WarnCh(kChannel, "Timeline with no valid steps", record_.id);
    }
    Deactivate();
  } else {
    // Steps that take no time may lead round in a circle.
    constexpr int kMaxTransitions = 1000;
    // All transitions of one call use the same now. If a countdown ended an hour ago, the offer
    // still gets its full duration from now, while phases of no length are passed within this
    // call.
    int transitions = 0;
    while (transitions < kMaxTransitions && Advance(now)) ++transitions;
    if (transitions == kMaxTransitions) {
      Logger::ErrorCh(kChannel, -1, "Timeline", record_.id, "contains infinite (>1000) loop");
    }
  }
  // Transitions are not counted for this, since Advance can finish a withdrawn offer and still
  // return false.
  if (state_ == before) return false;

  Logger::InfoCh(kChannel, "Timeline transition", record_.id, "from", IdOf(before.step),
                 before.status, UnixMsToDateTime(before.startTime), "to", IdOf(state_.step),
                 state_.status, UnixMsToDateTime(state_.startTime));
  Announce(before);
  return true;
}

void UserTimeline::Deactivate() {
  // Finished is spared so that an offer already gone through doesn't start over when the
  // requirement passes again.
  if (state_.status != Status::Finished) state_ = {};
}

// Makes the next transition, if its time has come.
bool UserTimeline::Advance(int64_t now) {
  // StepTemplate is null for a finished step. With state_.step instead, a withdrawn offer would
  // get a new start time on each call, and Settle would report a change every time.
  const auto* offer = As<InAppPurchaseTimelineStepBundle>(StepTemplate());
  if (offer && !IsOffered(*offer)) {
    // Skips the cooldown, and the switch below can go on to the next step at once.
    state_ = {Status::Finished, state_.step, now};
  }

  // Must come after the change above, which may have ended the phase.
  const std::optional<int64_t> end = PhaseEnd();
  const bool isOver = end && now >= *end;
  const auto& steps = record_.steps();
  switch (state_.status) {
    case Status::Inactive:
      // The first step may be null while the config lacks it; the timeline then stays inactive
      // until it is there.
      if (steps.empty() || !steps.front()) return false;
      state_ = {Status::Countdown, steps.front(), now};
      return true;
    case Status::Countdown:
      if (!isOver) return false;
      state_ = {Status::InProgress, state_.step, now};
      return true;
    case Status::InProgress: {
      const auto* wait = As<InAppPurchaseTimelineStepWait>(state_.step);
      // A wait with a requirement ends by this alone, one without by its duration.
      const bool isMet = wait && wait->waitUntil() && Passes(wait->waitUntil());
      if (!isOver && !isMet) return false;
      state_ = {Status::Cooldown, state_.step, now};
      return true;
    }
    case Status::Cooldown:
      if (!isOver) return false;
      state_ = {Status::Finished, state_.step, now};
      return true;
    case Status::Finished: {
      // This is a timeline that was over when loaded and whose last step is unknown, so there is
      // no place to go on from.
      if (!state_.step) return false;
      // Stepping past the result is valid only because state_.step was taken from this same list.
      // A step from elsewhere would give the end, which must not be advanced.
      const auto next = std::next(std::find(steps.begin(), steps.end(), state_.step));
      if (next != steps.end()) {
        // The next step is named but missing from the config, so the timeline waits in front of it
        // instead of passing over it.
        if (!*next) return false;
        state_ = {Status::Countdown, *next, now};
        return true;
      }
      // Otherwise it keeps its last step, and goes on with one that is appended later.
      if (record_.repeatable) state_ = {Status::Inactive, nullptr, now};
      // True makes Settle call again, and the inactive state then enters the first countdown
      // within the same call.
      return record_.repeatable;
    }
  }
  return false;
}

void UserTimeline::BumpUpdate(int64_t now) {
  if (!state_.step) return;
  // Moves the start back so that the phase ends exactly now. With a duration of 3600 at 10,000,000
  // the start becomes 6,400,000, and IsOffering is false from that moment on.
  state_.startTime = now - ToMs(state_.step->duration);
  Logger::InfoCh(kChannel, "Bumping along timeline", record_.id, IdOf(state_.step), state_.status);
}

// ---- What the player and analytics hear of it ----

void UserTimeline::Announce(const State& before) {
  const auto track = [this](const std::string& event, const config::InAppPurchaseBundle& bundle) {
    AnalyticsParameters parameters{{"iap_timeline", record_.id}, {"iap_bundle", bundle.id}};
    AddBundleParameters(parameters, &record_, state_.step);
    TrackEvent(profile_.Context(), event, std::move(parameters));
  };

  if (state_.status != Status::InProgress) {
    // Taken from the earlier state, as Bundle() already speaks of the new one.
    const config::InAppPurchaseBundle* offered = BundleOf(before.step);
    if (before.status == Status::InProgress && offered) track("bundle.finish", *offered);
    return;
  }
  // Waits, and offers whose bundle the config lacks, pass silently.
  if (!Bundle()) return;

  // By then the offer may be over.
  const auto open = [&timelines = profile_.User()->Timelines(), id = record_.id, state = state_] {
    // Looked up again by id, because the timeline may have been replaced while the dialog was
    // queued. Comparing the whole state, with its start time, also turns away a later run of the
    // same step.
    const UserTimeline* timeline = timelines.GetTimelineById(id);
    if (timeline && timeline->state_ == state) {
      timeline->OpenDialog("automatic");
    } else {
      Logger::InfoCh(kChannel, "Discarding invalid dialog from", id);
    }
  };
  profile_.User()->QueueHomeBase(open);
  track("bundle.start", *Bundle());
}

void UserTimeline::OpenDialog(std::string_view trafficSource) const {
  const ModelContext& context = profile_.Context();
  if (context.device.resolve(context.Data().Features().disableIAPs)) return;
  // Checked here for all callers, since the offer can run out between the last Settle and this
  // call.
  if (IsOffering()) context.Ui().ShowOffer(*this, trafficSource);
}

}  // namespace vorn
