/*
 * Keeps the standings and fixtures of an alliance's league in data_ and reports how the league
 * begins and ends. A sync replaces data_ through StoreProgress, while UpdateProgress changes a
 * single entry in between; both sort again, because a position is simply an entry's place in the
 * vector. On entry the waiting stage posts to the alliance chat, the later ones send analytics,
 * and the last also queues the result. When these later ones are entered before the sync, the id,
 * and for the last the standings too, must be stored before the live entry runs.
 */
#include "model/contests/kingdom_league_stages.h"

#include <algorithm>
#include <tuple>
#include <utility>

#include "config/game_data.h"
#include "foundation/collections/lists.h"
#include "foundation/logging/logger.h"
#include "model/alliance/alliance.h"
#include "model/chat/chats_manager.h"
#include "model/contests/finished_pvp_battle.h"
#include "model/contests/user_contests.h"
#include "model/contests/war_stages.h"
#include "model/context/model_context.h"
#include "model/profile/user_profile.h"
#include "model/requirements/predicate_cache.h"
#include "model/requirements/requirements.h"
#include "model/rewards/user_records.h"

namespace vorn {

void RankLeague(std::vector<model::KLProgressItemTO>& standings) {
  std::ranges::stable_sort(standings, [](const auto& a, const auto& b) {
    // Wins and points have a and b swapped, which sorts them downwards; the seconds don't, so less
    // time comes first. With 3 wins and 40 points each, 500 seconds rank before 800. Entries equal
    // in all three keep their order.
    return std::tie(b.wins, b.totalRaidPoints, a.secondsToAchieveScore) <
           std::tie(a.wins, a.totalRaidPoints, b.secondsToAchieveScore);
  });
}

// ---- Every stage ----

const config::KingdomLeagueConfig* KingdomLeagueStage::LeagueConfig() const {
  return ContestConfig<config::KingdomLeagueConfig>();
}

// Judges the user by the contest's own requirements. KingdomLeagueNone::CanStartContest doesn't
// look at these, so its yes doesn't imply one here.
KingdomLeagueStage::EnrollCheck KingdomLeagueStage::CheckCanEnroll() const {
  const config::ContestTemplate* contest = FindAvailableContest();
  if (!contest) return {};
  const Requirements::EvalResult result =
      Requirements::Eval(Context().Predicates().Create(contest->enrollRequirements()), {User()});
  if (result.passed) return {.canEnroll = true};
  return {.failureReason = result.GetShortMessage()};
}

bool KingdomLeagueStage::IsAwaitingWar() const {
  return StageTemplate().type == config::ContestStageType::ContestStageWaiting ||
         (IsInProgress() && !Contests().War().IsWaitingActiveOrPost());
}

bool KingdomLeagueStage::CanSendChat() const {
  return !Id().empty() &&
         (IsInProgress() || StageTemplate().type == config::ContestStageType::ContestStagePost);
}

void KingdomLeagueStage::StoreProgress(const model::ContestTO& state) {
  // A state without league progress empties the standings and fixtures instead of leaving the old
  // ones.
  data_ = state.klProgress ? *state.klProgress : model::KLProgressTO();
  if (data_.fixtures) {
    // Fixtures() promises the first round first, and TotalRounds() counts this list.
    std::ranges::stable_sort(data_.fixtures->fixtureList, {}, &model::FixtureListTO::round);
  }
  SortStandings();
}

void KingdomLeagueStage::UpdateState(const model::ContestTO& state) {
  // Stored before the base class updates, so that whatever this sets off finds the new standings.
  StoreProgress(state);
  ContestStageBase::UpdateState(state);
}

void KingdomLeagueStage::OnUserAllianceChange() {
  // Standings and fixtures are those of the old alliance, so the contest is cleared as a whole,
  // not patched.
  Logger::InfoCh(LogChannels::Contests, "Alliance changed reseting kingdom league");
  Contests().ClearContest(Type());
}

void KingdomLeagueStage::PopulateAnalyticFields(AnalyticsParameters& fields) const {
  ContestStageBase::PopulateAnalyticFields(fields);
  if (UserAlliance()) fields["pv_league_level"] = std::to_string(UserAlliance()->info.leagueLevel);
  fields["pv_league_id"] = Id();
}

// ---- The standings ----

const model::KLProgressItemTO* KingdomLeagueStage::FindProgress(std::string_view allianceId) const {
  return Find(Progresses(), [allianceId](const model::KLProgressItemTO& entry) {
    return entry.alliance && entry.alliance->id == allianceId;
  });
}

// The entry found lies within the vector, so its distance from the start is its index: the third
// gives 2.
int32_t KingdomLeagueStage::GetPositionIndex(std::string_view allianceId) const {
  const model::KLProgressItemTO* entry = FindProgress(allianceId);
  return entry ? static_cast<int32_t>(entry - Progresses().data()) : -1;
}

void KingdomLeagueStage::UpdateProgress(const model::ContestParticipantUpdateTO& update) {
  if (!update.klProgress || update.contestId != Id()) return;
  const model::KLProgressItemTO& news = *update.klProgress;
  Logger::InfoCh(LogChannels::Contests, "KingdomLeague.UpdateProgress:", update.participantId,
                 "currentRaidPoints=" + std::to_string(news.currentRaidPoints));
  // An alliance that isn't in the standings is logged and dropped, not added; new entries come
  // with a sync.
  const int32_t position = GetPositionIndex(update.participantId);
  if (position < 0) {
    Logger::Warn("KingdomLeague update progress, could not find participantId",
                 update.participantId);
    return;
  }

  model::KLProgressItemTO& entry = data_.klProgressItems[static_cast<size_t>(position)];
  // The update replaces the whole entry, but FindProgress knows it by its alliance. That is put
  // aside and restored, whatever the update carries.
  auto alliance = std::move(entry.alliance);
  entry = news;
  entry.alliance = std::move(alliance);
  SetScoreOfToday(update.participantId, news.currentRaidPoints);
  // From here on, entry and position may belong to another alliance.
  SortStandings();
  changed.Raise();
}

// ---- The rounds ----

std::span<const model::FixtureListTO> KingdomLeagueStage::Fixtures() const {
  // The span looks into data_, so it is good only until the next StoreProgress.
  if (!data_.fixtures) return {};
  return data_.fixtures->fixtureList;
}

// The server counts rounds from 1. Both 0 and 1 give index 0, and round 3 gives 2.
int32_t KingdomLeagueStage::DayIndex() const {
  return data_.fixtures ? std::max(data_.fixtures->currentRound, 1) - 1 : 0;
}

// A day lasts as long as all stages of one war together, with no gap between wars. If they take 1,
// 20 and 3 hours, day 2 begins 48 hours after StartTime(). Without a war config each day gets
// StartTime() itself.
DateTime KingdomLeagueStage::GetStartDateForFixtureDay(int32_t dayIndex) const {
  const auto* war = LeagueConfig() ? LeagueConfig()->allianceWarConfig() : nullptr;
  if (!war) return StartTime();
  TimeSpan day{};
  for (const config::ContestStage& stage : war->stages) day += GetStageDuration(stage);
  return StartTime() + dayIndex * day;
}

void KingdomLeagueStage::SetScoreOfToday(std::string_view allianceId, int32_t score) {
  if (!data_.fixtures) return;
  // Looked up by round number, not by place in the list. If the round or a match of the alliance
  // is missing, nothing changes.
  auto* today = Find(data_.fixtures->fixtureList,
                     [this](const auto& round) { return round.round == DayIndex() + 1; });
  if (!today) return;
  auto* match = Find(today->fixtures, [allianceId](const model::FixtureTO& each) {
    return each.participantId1 == allianceId || each.participantId2 == allianceId;
  });
  // The alliance may stand on either side. The conditional yields the field itself, so the
  // assignment writes into the match.
  if (match) (match->participantId1 == allianceId ? match->score1 : match->score2) = score;
}

// ---- Before the league ----

bool KingdomLeagueNone::CanStartContest() const {
  return UserAlliance() && !Contests().War().IsWaitingActiveOrPost() && FindAvailableContest();
}

void KingdomLeagueWaiting::StateEnteredLive(const model::ContestTO& state) {
  QueueStageEntered(state);
  PostToAllianceChat("waiting", state);
}

void KingdomLeagueWaiting::StateEnteredPreSync(const model::ContestTO& pastState) {
  // Only the chat post is made here; QueueStageEntered is left to the live entry.
  PostToAllianceChat("waiting", pastState);
}

// ---- The wars ----

void KingdomLeagueInProgress::StateEnteredLive(const model::ContestTO&) {
  SendAnalytic("contest.start");
}

void KingdomLeagueInProgress::StateEnteredPreSync(const model::ContestTO& pastState) {
  // PopulateAnalyticFields reads the id, so it has to be there before the event is sent.
  SetId(pastState.id);
  StateEnteredLive(pastState);
}

void KingdomLeagueInProgress::OnBattleFinished(const FinishedPvpBattle& battle) {
  if (battle.contestNodeId.empty()) return;
  SendAnalytic("contest.state.change", {{"transaction_id", battle.battleId}});
}

void KingdomLeagueInProgress::TryNudgeForNextRound() {
  // One nudge for each round: starting from -1, index 0 gets through once, and then nothing until
  // DayIndex() reaches 1. The round is noted before Nudge(), so a call made during it would stop
  // here.
  if (lastNudgedRound_ >= DayIndex()) return;
  lastNudgedRound_ = DayIndex();
  Logger::InfoCh(LogChannels::Contests, "Nudging kingdom league round:",
                 ContestTemplate()->id + "@" + StageTemplate().id + ":", Id(),
                 "round:", DayIndex());
  Nudge();
}

// ---- The result ----

void KingdomLeaguePost::StateEnteredLive(const model::ContestTO& state) {
  SendAnalytic("contest.end");
  // The start is taken from the state and not from StartTime(), since StateEnteredPreSync comes
  // here without UpdateState.
  const ToldResult result(User(), RoosterType::LeagueToldTime,
                          UnixMsToDateTime(state.stageStartTime));
  User().QueueHomeBase(result.Await([this] { AnnounceResult(); }));
  Context().Chat().ClearAllianceWarChat();
}

void KingdomLeaguePost::StateEnteredPreSync(const model::ContestTO& pastState) {
  SetId(pastState.id);  // by which the result finds the change of league that the sync brought
  // AnnounceResult needs the standings to see whether the alliance is in them, and the analytics
  // take the rank from them.
  StoreProgress(pastState);
  StateEnteredLive(pastState);
}

int32_t KingdomLeaguePost::GetUserPositionIndex() const {
  return UserAlliance() ? GetPositionIndex(UserAlliance()->Id()) : -1;
}

void KingdomLeaguePost::PopulateAnalyticFields(AnalyticsParameters& fields) const {
  KingdomLeagueStage::PopulateAnalyticFields(fields);
  const int32_t position = GetUserPositionIndex();
  // Ranks count from 1, so index 0 is sent as 1; without a place the field is left out.
  if (position >= 0) fields["pv_contest_rank"] = std::to_string(position + 1);
}

void KingdomLeaguePost::AnnounceResult() {
  // Only for those who were in it to the end. Nothing waits for the result of another.
  if (GetUserPositionIndex() < 0 || !Contests().War().FindPlayerProgress()) {
    Contests().ConsumeLeagueChangeNotification(Id());
    return;
  }
  userHaveSeen = true;
  // The stage's own dialog goes first, then the general one for finished contests.
  const config::MavelAsset* dialog = StageTemplate().notificationDialog();
  if (!dialog) dialog = Context().Data().UIConfig().contestFinishedDialog();
  if (dialog) Announce(ContestAnnouncement::Kind::LeagueResult, dialog);
  // Called even if neither dialog exists, so a missing one doesn't hold up the rewards.
  User().Records().rewardQueue.GoOn();  // what it brought comes next
}

}  // namespace vorn
