/*
 * Tells the player how each day of a run ended and has it paid for. The state from the server sets
 * currentRound_. A day that ends within the last configured stage shows in UpdateState, one that
 * ends with a change of stage in TransitionLiveFrom, and both go through FinishDay, which settles
 * the honour and then queues the dialog. StateEnteredPreSync queues the dialog alone. The paths
 * meet in QueueFinishedDay, which reads currentRound_ and StartTime(), so the state has to be
 * stored before it.
 */
#include "model/contests/elite_mode_stages.h"

#include <algorithm>
#include <string_view>

#include "config/game_data.h"
#include "foundation/math/rounding.h"
#include "foundation/text/lang.h"
#include "foundation/time/time_span_text.h"
#include "model/contests/finished_pvp_battle.h"
#include "model/context/model_context.h"
#include "model/context/player_actions.h"
#include "model/context/player_ui.h"
#include "model/profile/player_stats.h"
#include "model/profile/user_profile.h"
#include "records/net/contest.h"

namespace vorn {

// Walks the stages in progress and keeps the last one seen, so running out of them leaves the last
// day. With three such stages, round 2 gives the second and round 5 the third; a round below 1
// gives the first.
const config::ContestStage* FindEliteDay(const config::ContestTemplate& contest, int32_t round) {
  const config::ContestStage* day = nullptr;
  int32_t days = 0;
  for (const config::ContestStage& stage : contest.stages) {
    if (stage.type != config::ContestStageType::ContestStageInProgress) continue;
    day = &stage;
    if (++days >= round) break;
  }
  return day;
}

// An adjustment that costs honour is negative, so subtracting it raises the bar: a threshold of
// 1000 and an adjustment of -50 require 1050. The sum is done in 64 bits and brought back to 32 at
// the end.
int32_t GetRequiredHonour(const GameData& data, const config::ContestStage& day) {
  return Saturate(int64_t{data.Globals().eliteModeHonourThreshold} - day.postHonourAdjust);
}

// Written only when the round is higher, so a later, shorter run leaves the record alone.
void KeepBestEliteDay(UserProfile& user, int32_t round) {
  if (round > user.Stats().GetStat(kBestEliteDayStat))
    user.Stats().SetStat(kBestEliteDayStat, round);
}

// ---- Every stage ----

const config::EliteModeConfig* EliteModeStage::EliteConfig() const {
  return ContestConfig<config::EliteModeConfig>();
}

// The cool-down sets currentRound_ without touching the stat, so the larger of the two counts: a
// stat of 4 and a round of 6 give 6.
int32_t EliteModeStage::BestStreak() const {
  return std::max(Saturate(User().Stats().GetStat(kBestEliteDayStat)), currentRound_);
}

int32_t EliteModeStage::GetRequiredHonor() const {
  return GetRequiredHonour(Context().Data(), StageTemplate());
}

const config::ContestStage* EliteModeStage::GetContestStageFromRound(int32_t round) const {
  return ContestTemplate() ? FindEliteDay(*ContestTemplate(), round) : nullptr;
}

// The day is this very stage when days follow one another within it, otherwise the stage before.
// Its template sets what is paid, while the dialog goes by the round and start of this stage,
// which must be up to date by now.
void EliteModeStage::FinishDay(const ContestStageBase& day) {
  ActionsFor(User()).ReconcileEliteStage(User(), *day.ContestTemplate(), day.StageTemplate());
  QueueFinishedDay();
}

// It is the day before whose result a stage brings, so a run's first day brings none.
std::optional<RoosterType> EliteModeStage::ResultKind(const model::ContestTO& state) const {
  const bool followsDay = StageTemplate().type == config::ContestStageType::ContestStagePost ||
                          (state.eliteProgress && state.eliteProgress->currentRound >= 2);
  return followsDay ? std::optional(RoosterType::EliteDayToldTime) : std::nullopt;
}

// Being in progress now means that the day before was won. In round 4 that is day 3, whereas a
// cool-down with round 4 tells of day 4 as lost.
void EliteModeStage::QueueFinishedDay() {
  const config::EliteModeConfig* elite = EliteConfig();
  if (currentRound_ <= 0 || !elite) return;
  const bool won = IsInProgress();
  const config::MavelAsset* dialog = won ? elite->wonStageDialog() : elite->lostStageDialog();
  if (!dialog) return;
  const ToldResult result(User(), RoosterType::EliteDayToldTime, StartTime());
  const FinishedDay day{.round = won ? currentRound_ - 1 : currentRound_, .end = StartTime()};
  // The day is captured by value, since currentRound_ may have moved on when a queued dialog gets
  // its turn. It becomes ToldDay() just before the announcement.
  const auto announce = result.Await([this, won, dialog, day] {
    using enum ContestAnnouncement::Kind;
    toldDay_ = day;
    Announce(won ? EliteDayWon : EliteDayLost, dialog);
  });
  // Who watches the day run out shouldn't have to close that dialog to learn how it ended.
  if (Context().Ui().IsShowingEliteMode()) {
    announce();
  } else {
    User().QueueNonBattle(announce);
  }
}

// ---- Outside ----

std::string EliteModeNone::GetContextualButtonText() const {
  return Lang::Tran("elite-join", "JOIN");
}

void EliteModeNone::OnBattleFinished(const FinishedPvpBattle& battle) {
  const int64_t honour = User().resources.Get(config::ResourceType::Honour);
  const int64_t threshold = Context().Data().Globals().eliteModeHonourThreshold;
  // The balance already includes this battle, so taking its honour off gives the balance before.
  // With a threshold of 1000, going from 990 to 1010 crosses it; going from 1030 to 1050 doesn't,
  // and so brings no second invitation.
  const bool crossedThreshold = honour >= threshold && honour - battle.honour < threshold;
  if (battle.advancePvpBattleStage && crossedThreshold) User().QueueNonBattle([this] { Invite(); });
}

// Runs from the queue, some time after the battle, and therefore looks for the contest afresh.
void EliteModeNone::Invite() {
  const config::ContestTemplate* contest = FindAvailableContest();
  if (!contest) return;
  const auto* elite = veskel::As<config::EliteModeConfig>(contest->contestConfig.get());
  if (elite && elite->invitationDialog()) {
    Announce(ContestAnnouncement::Kind::EliteInvitation, elite->invitationDialog());
  }
}

// ---- A day ----

std::string EliteModeInProgress::GetContextualButtonText() const {
  return Lang::Tran("elite-battle", "BATTLE");
}

void EliteModeInProgress::UpdateState(const model::ContestTO& state) {
  EliteModeStage::UpdateState(state);
  if (!state.eliteProgress) return;
  const int32_t round = state.eliteProgress->currentRound;
  // The last configured stage serves all later days, which then follow one another within it.
  const bool dayAdvanced = currentRound_ >= 2 && currentRound_ < round;
  // Must come before FinishDay, which takes the finished day to be currentRound_ - 1.
  currentRound_ = round;
  KeepBestEliteDay(User(), round);
  if (dayAdvanced) FinishDay(*this);
}

void EliteModeInProgress::TransitionLiveFrom(ContestStageBase& previous,
                                             const model::ContestTO* state) {
  EliteModeStage::TransitionLiveFrom(previous, state);
  // Coming from outside there is no day to pay for, and just the new one is announced.
  if (previous.IsInProgress()) FinishDay(previous);
  if (state && state->eliteProgress) QueueBegunDay();
}

// The honour of the sync is that after the day, so nothing is paid here.
void EliteModeInProgress::StateEnteredPreSync(const model::ContestTO& pastState) {
  if (!pastState.eliteProgress) return;
  // With currentRound_ still 0 this sees no advance and so doesn't reach FinishDay.
  UpdateState(pastState);
  QueueFinishedDay();
  QueueBegunDay();
}

void EliteModeInProgress::QueueBegunDay() {
  const auto* dialog = EliteConfig() ? EliteConfig()->stageBegunDialog() : nullptr;
  if (!dialog) return;
  // Expiry is checked when the dialog gets its turn, so a day that ran out in the queue isn't
  // announced as begun.
  const auto announce = [this, dialog] {
    if (HasExpireTime() && !IsExpired()) Announce(ContestAnnouncement::Kind::EliteDayBegun, dialog);
  };
  // After what the last day has paid, though that is queued later.
  User().QueueNonBattle(announce, {}, PlayerUi::Priority::HeavyDialog);
}

// ---- The cool-down ----

std::string EliteModePost::GetContextualButtonText() const {
  // Taken anew at each call, so a countdown has to keep asking for the text.
  const std::string left = CreateFriendlyTimeSpanString(GetTimeToExpire());
  return Lang::Tran("elite-cooldown", {{"timespan", left}}, "Cooldown [timespan]");
}

void EliteModePost::UpdateState(const model::ContestTO& state) {
  EliteModeStage::UpdateState(state);
  if (state.eliteProgress) currentRound_ = state.eliteProgress->currentRound;
}

void EliteModePost::TransitionLiveFrom(ContestStageBase& previous, const model::ContestTO* state) {
  EliteModeStage::TransitionLiveFrom(previous, state);
  // This stage isn't in progress, so QueueFinishedDay tells of the day as lost.
  if (previous.IsInProgress()) FinishDay(previous);
}

void EliteModePost::StateEnteredPreSync(const model::ContestTO& pastState) {
  if (!pastState.eliteProgress) return;
  UpdateState(pastState);
  QueueFinishedDay();
}

}  // namespace vorn
