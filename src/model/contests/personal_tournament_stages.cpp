/*
 * Ranks the players of a tournament and keeps the user's own fights up to date. Standings come
 * whole through StoreProgress or one entry at a time through UpdatePlayerProgress, which needs the
 * whole to have come first, as hasStandings_ records. OnBattleFinished counts a fight at once,
 * ahead of the server. Each of these sorts again, because a rank is an entry's place in
 * progresses_. The last stage sends its analytics and queues the result.
 */
#include "model/contests/personal_tournament_stages.h"

#include <algorithm>
#include <string>
#include <tuple>
#include <utility>

#include "config/game_data.h"
#include "foundation/collections/lists.h"
#include "foundation/math/rounding.h"
#include "model/chat/chats_manager.h"
#include "model/contests/finished_pvp_battle.h"
#include "model/context/model_context.h"
#include "model/profile/player_info.h"
#include "model/profile/user_profile.h"

namespace vorn {

void RankTournament(std::vector<model::PTProgressItemTO>& standings) {
  std::ranges::stable_sort(standings, [](const auto& a, const auto& b) {
    // Points and remaining fights run downwards, as a and b are swapped there, and the seconds
    // upwards. At 100 points each, a player with 2 fights left ranks before one with none.
    return std::tie(b.points, b.fightsRemaining, a.secondsToAchieveScore) <
           std::tie(a.points, a.fightsRemaining, b.secondsToAchieveScore);
  });
}

// ---- Every stage ----

const config::PersonalTournamentConfig* PersonalTournamentStage::TournamentConfig() const {
  return ContestConfig<config::PersonalTournamentConfig>();
}

const model::PTProgressItemTO* PersonalTournamentStage::FindPlayerProgress(
    std::string_view clide) const {
  // An entry may lack its player or profile; it is passed over.
  return Find(progresses_, [clide](const model::PTProgressItemTO& entry) {
    return entry.player && entry.player->profile && entry.player->profile->clide == clide;
  });
}

// Casting const away is allowed because progresses_ isn't const in this method. The pointer holds
// until the next sort or insertion, after which it may show another player or nothing valid.
model::PTProgressItemTO* PersonalTournamentStage::FindEntry(std::string_view clide) {
  return const_cast<model::PTProgressItemTO*>(FindPlayerProgress(clide));
}

int32_t PersonalTournamentStage::GetPositionIndex(std::string_view clide) const {
  const model::PTProgressItemTO* entry = FindPlayerProgress(clide);
  return entry ? static_cast<int32_t>(entry - progresses_.data()) : -1;
}

void PersonalTournamentStage::UpdatePlayerProgress(
    const model::ContestParticipantUpdateTO& update) {
  // The last news of one tournament may come when the next has begun.
  if (!hasStandings_ || !update.ptProgress || update.contestId != Id()) return;
  const model::PTProgressItemTO& news = *update.ptProgress;
  if (model::PTProgressItemTO* entry = FindEntry(update.participantId)) {
    // Only the scores are taken over, so the player by whom FindPlayerProgress knows the entry
    // stays in place.
    entry->points = news.points;
    entry->fightsRemaining = news.fightsRemaining;
    entry->secondsToAchieveScore = news.secondsToAchieveScore;
  } else if (news.player && TournamentConfig()) {
    // A newcomer needs his player data, for without it no later update could find his entry.
    progresses_.push_back(news);
  } else {
    return;
  }
  SortProgresses();
  changed.Raise();
}

bool PersonalTournamentStage::CanSendChat() const {
  return !Id().empty() &&
         (IsInProgress() || StageTemplate().type == config::ContestStageType::ContestStagePost);
}

void PersonalTournamentStage::StoreProgress(const model::ContestTO& state) {
  // Unlike in the league, a state without progress leaves the standings as they are.
  if (!state.ptProgress) return;
  hasStandings_ = true;
  progresses_ = state.ptProgress->ptProgressItems;
  SortProgresses();
}

void PersonalTournamentStage::UpdateState(const model::ContestTO& state) {
  StoreProgress(state);
  ContestStageBase::UpdateState(state);
}

void PersonalTournamentStage::PopulateAnalyticFields(AnalyticsParameters& fields) const {
  ContestStageBase::PopulateAnalyticFields(fields);
  // Before any standings have come, even the league level is left out.
  if (!hasStandings_) return;
  if (const model::PTProgressItemTO* own = FindPlayerProgress(User().clide)) {
    fields["pv_contest_score"] = std::to_string(own->points);
    fields["pv_contest_rank"] = std::to_string(GetPositionIndex(User().clide) + 1);
  }
  fields["pv_contest_total_player"] = std::to_string(progresses_.size());
  fields["pv_league_level"] = std::to_string(User().Info().leagueLevel);
}

// ---- The fights ----

void PersonalTournamentInProgress::StateEnteredLive(const model::ContestTO&) {
  // The chat is emptied only on a live entry; StateEnteredPreSync sends the same event and leaves
  // it alone.
  Context().Chat().ClearScopeChannel(model::ChatTO::Scope::PersonalTournament);
  SendAnalytic("contest.start");
}

void PersonalTournamentInProgress::StateEnteredPreSync(const model::ContestTO&) {
  SendAnalytic("contest.start");
}

// The points come from the server, a moment later.
void PersonalTournamentInProgress::OnBattleFinished(const FinishedPvpBattle& battle) {
  model::PTProgressItemTO* own = FindEntry(User().clide);
  if (!battle.advancePvpBattleStage || !own || own->fightsRemaining < 1) return;
  // Copied before the sort, which may put another player where own points. UpdatePlayerProgress
  // later overwrites this count with the server's.
  const int64_t fightsRemaining = --own->fightsRemaining;
  own->secondsToAchieveScore = Saturate(GetTimeSince() / std::chrono::seconds(1));
  // Sorted before the event goes out, so that its rank is the new one.
  SortProgresses();

  AnalyticsParameters fields{{"transaction_id", battle.battleId}};
  if (const auto* tournament = TournamentConfig()) {
    // Gives the number of the fight just finished: of 5 fights with 4 left it was the first.
    fields["pv_contest_sequence"] = std::to_string(tournament->fightsForScoring - fightsRemaining);
  }
  SendAnalytic("contest.state.change", std::move(fields));
  changed.Raise();
}

// ---- The result ----

void PersonalTournamentPost::StateEnteredLive(const model::ContestTO& state) {
  SendAnalytic("contest.end");
  // The start comes from the state, as StateEnteredPreSync gets here without UpdateState.
  const ToldResult result(User(), RoosterType::TournamentToldTime,
                          UnixMsToDateTime(state.stageStartTime));
  User().QueueNonBattle(result.Await([this] { AnnounceResult(); }));
}

void PersonalTournamentPost::StateEnteredPreSync(const model::ContestTO& pastState) {
  // Comes first, so that the score and rank in the analytics are those of the past state.
  StoreProgress(pastState);
  StateEnteredLive(pastState);
}

void PersonalTournamentPost::AnnounceResult() {
  userHaveSeen = true;
  const auto* dialog = TournamentConfig() ? TournamentConfig()->finishedDialog() : nullptr;
  // Without a dialog of the tournament's own, the general one for finished contests serves.
  if (!dialog) dialog = Context().Data().UIConfig().contestFinishedDialog();
  if (dialog) Announce(ContestAnnouncement::Kind::TournamentResult, dialog);
}

}  // namespace vorn
