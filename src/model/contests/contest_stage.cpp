/*
 * Carries what contest stages have in common: their times, signing up, the handover between
 * stages, analytics and the player's news. UpdateState takes the id and times from the server's
 * state, and expiry, skip cost and nudging build on them. When a stage goes live,
 * TransitionLiveFrom updates it, runs the subclass hook and then informs listeners of the previous
 * stage. News of an entered stage is queued, and MarkSeen decides at the moment of showing whether
 * it still counts.
 */
#include "model/contests/contest_stage.h"

#include <fmt/format.h>

#include <algorithm>
#include <utility>

#include "config/game_data.h"
#include "foundation/collections/lists.h"
#include "foundation/logging/logger.h"
#include "foundation/text/lang.h"
#include "foundation/text/letter_case.h"
#include "model/chat/chats_manager.h"
#include "model/contests/reward_buckets.h"
#include "model/contests/user_contests.h"
#include "model/context/model_context.h"
#include "model/context/player_actions.h"
#include "model/profile/user_profile.h"
#include "model/requirements/requirements.h"
#include "model/requirements/time_cost.h"
#include "records/net/contest.h"

namespace vorn {

using config::ContestStageType;

const config::ContestStage* FindStageById(const config::ContestTemplate& contest,
                                          std::string_view stageId) {
  return Find(contest.stages, [&](const auto& stage) { return stage.id == stageId; });
}

const config::ContestStage* FindStageOfType(const config::ContestTemplate& contest,
                                            ContestStageType type) {
  return Find(contest.stages, [type](const auto& stage) { return stage.type == type; });
}

ContestStageBase::ContestStageBase(UserContests& contests, config::ContestType type,
                                   const config::ContestTemplate* contest,
                                   const config::ContestStage& stage)
    : contests_(contests), type_(type), contest_(contest), stage_(stage) {}

UserProfile& ContestStageBase::User() const {
  return *contests_.User();
}

ModelContext& ContestStageBase::Context() const {
  return contests_.Context();
}

const Alliance* ContestStageBase::UserAlliance() const {
  return User().GetAlliance();
}

// ---- What it is ----

bool ContestStageBase::IsCurrent() const {
  return &contests_.Get(type_) == this;
}

bool ContestStageBase::IsWaitingActiveOrPost() const {
  return stage_.type != ContestStageType::ContestStageNone &&
         stage_.type != ContestStageType::ContestStageFinished;
}

bool ContestStageBase::IsInProgress() const {
  return stage_.type == ContestStageType::ContestStageInProgress;
}

std::string ContestStageBase::GetLangKey() const {
  return contest_ ? ToLower(Name(contest_->type)) : std::string();
}

const config::ContestStage* ContestStageBase::FindStage(ContestStageType type) const {
  return contest_ ? FindStageOfType(*contest_, type) : nullptr;
}

std::vector<const config::BaseReward*> ContestStageBase::GetRewardsForPosition(
    int32_t positionIndex) const {
  const config::ContestStage* post = FindStage(ContestStageType::ContestStagePost);
  if (!post) return {};
  // Positions count from 0 and ranks from 1, so position 0 asks for rank 1. Widening before the
  // addition keeps the largest int32_t from overflowing.
  return GetRewardsForRank(post->stageSuccessfulRewards, int64_t{positionIndex} + 1);
}

// ---- Its times ----

TimeSpan ContestStageBase::GetStageDuration(const config::ContestStage& stage) const {
  // A negative duration from the config becomes 0, which FindExpireTime reads as a stage without
  // an end.
  return std::chrono::seconds(
      std::max(0, Context().device.resolveSeconds(stage.envDurationSeconds)));
}

DateTime ContestStageBase::FindExpireTime(const config::ContestStage& stage,
                                          const model::ContestTO& state) const {
  // The end that the server expects wins over the config. Without one, a start at 1,000,000 ms and
  // a duration of 60 seconds give 1,060,000 ms.
  if (state.expectedStageEndTime > 0) return UnixMsToDateTime(state.expectedStageEndTime);
  const TimeSpan duration = GetStageDuration(stage);
  if (duration == TimeSpan::zero()) return kMinDateTime;
  return UnixMsToDateTime(state.stageStartTime) + duration;
}

bool ContestStageBase::IsExpired() const {
  return HasExpireTime() && Context().Now() >= expireTime_;
}

TimeSpan ContestStageBase::GetTimeSince() const {
  return Context().Now() - startTime_;
}

TimeSpan ContestStageBase::GetTimeToExpire() const {
  return expireTime_ - Context().Now();
}

DateTime ContestStageBase::CalcFinalEndTime() const {
  // Without an end of its own, the stage is counted as ending now, so the result moves with the
  // clock.
  DateTime end = HasExpireTime() ? expireTime_ : Context().Now();
  if (!contest_) return end;
  bool isLater = false;
  for (const config::ContestStage& stage : contest_->stages) {
    // The flag is tested before it is set, because expireTime_ already covers this stage. With
    // stages of 1, 2 and 3 hours and this one first, the contest ends 5 hours after expireTime_.
    // This relies on the contest listing its stages in running order.
    if (isLater) end += GetStageDuration(stage);
    if (CanHandleStage(stage)) isLater = true;
  }
  return end;
}

config::Resource ContestStageBase::GetCostToSkip() const {
  return {config::ResourceType::Premium,
          TimeCost::GetCostForTime(Context().Data(), GetTimeToExpire())};
}

bool ContestStageBase::IsStageExpired(const model::ContestTO& state) const {
  // The stage is looked up by the id in the state, not taken from this object. An unknown id
  // counts as not expired.
  const auto* stage = contest_ ? FindStageById(*contest_, state.contestStage) : nullptr;
  if (!stage) return false;
  const DateTime end = FindExpireTime(*stage, state);
  return end != kMinDateTime && Context().Now() >= end;
}

// ---- Taking part ----

const config::ContestTemplate* ContestStageBase::FindAvailableContest() const {
  // An idle or finished stage may still hold a contest, but that one is no longer running, so the
  // search goes on through the config.
  if (contest_ && IsWaitingActiveOrPost()) return contest_;
  return Find(Context().Data().contests, [this](const config::ContestTemplate& contest) {
    return contest.type == type_ && Requirements::Eval(contest.displayRequirements(), {User()});
  });
}

bool ContestStageBase::CanSignUp() const {
  const config::ContestTemplate* contest = FindAvailableContest();
  // A contest already signed up for is refused by its address, while a different one that has
  // become available is accepted.
  return contest && contest != lastSignedUpContest_;
}

void ContestStageBase::StartContest(SendStart send) {
  const config::ContestTemplate* contest = FindAvailableContest();
  if (!contest || !CanStartContest()) return;
  const auto signUp = User().WhileAlive([this, contest, send = std::move(send)] {
    // The mark is set before the request goes out, so CanSignUp is false while the answer is
    // pending; the failure callback clears it. A type that does not start by request stops after
    // the mark.
    lastSignedUpContest_ = contest;
    if (!StartsByRequest()) return;
    send(*contest, User().WhileAlive([this] { lastSignedUpContest_ = nullptr; }));
  });
  Requirements::Act(contest->enrollRequirements(), {}, {User()},
                    [signUp](RequirementActionResult result) {
                      if (result.success) signUp();
                    });
}

// ---- From stage to stage ----

void ContestStageBase::UpdateState(const model::ContestTO& state) {
  id_ = state.id;
  // Clearing the end first means that a state without a start time leaves the stage with no end
  // instead of an outdated one. The start time itself keeps its earlier value in that case.
  expireTime_ = kMinDateTime;
  if (state.stageStartTime > 0) {
    startTime_ = UnixMsToDateTime(state.stageStartTime);
    expireTime_ = FindExpireTime(stage_, state);
  }
  // Raised last, so listeners read the new id and times.
  changed.Raise();
}

void ContestStageBase::TransitionLiveFrom(ContestStageBase& previous,
                                          const model::ContestTO* state) {
  // The id and times must be in place before the hook, which may use them. A cleared contest skips
  // both steps, yet the previous stage still tells its listeners that it was replaced.
  if (state) {
    UpdateState(*state);
    StateEnteredLive(*state);
  }
  previous.transitionedOut.Raise(*this);
}

std::optional<ToldResult> ContestStageBase::ResultOf(const model::ContestTO& pastState) const {
  const std::optional<RoosterType> kind = ResultKind(pastState);
  if (!kind) return std::nullopt;
  // The result is dated by the start of the stage that brings it, not by the time of asking.
  return ToldResult(User(), *kind, UnixMsToDateTime(pastState.stageStartTime));
}

bool ContestStageBase::TryNudgeForNextStage() {
  if (haveNudged_ || !contest_ || !ShouldNudge()) return false;
  // Set before asking, so this object sends one nudge by this path even if no answer comes. Direct
  // calls of Nudge are not limited.
  haveNudged_ = true;
  Logger::InfoCh(LogChannels::Contests, "Nudging contest:", contest_->id + "@" + stage_.id + ":",
                 id_, "expiredFor:", fmt::format("{}ms", GetTimeToExpire().count()));
  Nudge();
  return true;
}

void ContestStageBase::Nudge() const {
  if (contest_) ActionsFor(User()).NudgeContest(User(), id_, *contest_, stage_);
}

// ---- Analytics ----

void ContestStageBase::SendAnalytic(const std::string& eventName,
                                    AnalyticsParameters fields) const {
  // Runs after the caller's fields are in, so a value written here replaces one that the caller
  // gave under the same key. The call is virtual, which lets subclasses add their own.
  PopulateAnalyticFields(fields);
  TrackEvent(Context(), eventName, std::move(fields));
}

void ContestStageBase::PopulateAnalyticFields(AnalyticsParameters& fields) const {
  if (!contest_) return;
  fields["pv_contest"] = contest_->id;
  fields["pv_contest_type"] = Name(contest_->type);
  fields["pv_contest_phase"] = Name(stage_.type);
  const double secondsLeft = std::chrono::duration<double>(GetTimeToExpire()).count();
  // A stage that is over or has no end yields a negative value, and the field is left out.
  if (secondsLeft > 0) {
    fields["pv_contest_phase_time_remaining"] = fmt::format("{:.15g}", secondsLeft);
  }
  if (!IsInProgress()) return;

  fields["pv_contest_start_time"] = std::to_string(DateTimeToUnixMs(startTime_));
  // A stage in progress without a known end falls back on its configured duration. If that is 0,
  // the end equals the start and the check below drops the field.
  const DateTime end = HasExpireTime() ? expireTime_ : startTime_ + GetStageDuration(stage_);
  if (end > startTime_) fields["pv_contest_end_time"] = std::to_string(DateTimeToUnixMs(end));
}

// ---- Telling the player ----

void ContestStageBase::Announce(ContestAnnouncement::Kind kind, const config::MavelAsset* dialog) {
  // Profiles other than the session user's raise no news. The event carries a reference to this
  // stage, which remains usable after a replacement because the object lives as long as the
  // profile.
  if (User().IsSessionUser()) Context().events.contestAnnounced.Raise({kind, *this, dialog});
}

bool ContestStageBase::MarkSeen(const std::string& contestId) {
  const ContestStageBase& current = contests_.Get(type_);
  // A later stage has news of its own, and so has the next contest.
  const bool hasMovedOn =
      current.ContestTemplate() && !(current.CanHandleStage(stage_) && current.Id() == contestId);
  // This object may be a replay of the current stage, so either of the two having been seen is
  // enough to stay silent.
  if (hasMovedOn || userHaveSeen || current.userHaveSeen) return false;
  userHaveSeen = true;
  return true;
}

void ContestStageBase::QueueStageEntered(const model::ContestTO& state) {
  // The contest id is captured by value because the callback can run after the state is gone. It
  // lets MarkSeen notice that another contest has begun meanwhile.
  User().QueueNonBattle([this, contestId = state.id] {
    // How the last league has ended comes first, and waits for the home base.
    if (!contests_.HasUnshownLeagueChange()) return AnnounceStageEntered(contestId);
    User().QueueHomeBase([this, contestId] { AnnounceStageEntered(contestId); });
  });
}

void ContestStageBase::AnnounceStageEntered(const std::string& contestId) {
  // Checking and marking happen together at showing time, so two queued announcements of this
  // stage lead to one.
  if (MarkSeen(contestId)) Announce(ContestAnnouncement::Kind::StageEntered);
}

void ContestStageBase::PostToAllianceChat(std::string_view occasion, const model::ContestTO& state,
                                          Replacements replacements, bool isOld) const {
  const std::string text =
      Lang::Tran(fmt::format("chat-{}-{}", GetLangKey(), occasion), replacements);
  Context().Chat().AddToAllianceChat(text, UnixMsToDateTime(state.stageStartTime), isOld);
}

}  // namespace vorn
