/*
 * Keeps the two sides of an alliance war in `progress_` and derives from them what the user may do
 * and what he is told. UpdateState takes the server's sides over before ContestStageBase handles
 * the rest of the state. Questions about the user start from his present alliance, so without one
 * they end in null, empty or false. While the fighting lasts, an attack is charged to `progress_`
 * when it starts and its outcome is counted when the battle ends, ahead of the next server state.
 * Afterwards the points of both sides decide which result goes to the alliance chat.
 */
#include "model/contests/war_stages.h"

#include <algorithm>
#include <iterator>
#include <string>

#include "foundation/collections/lists.h"
#include "foundation/logging/logger.h"
#include "foundation/text/markup.h"
#include "foundation/text/number_text.h"
#include "model/alliance/alliance.h"
#include "model/alliance/alliance_registry.h"
#include "model/contests/finished_pvp_battle.h"
#include "model/contests/kingdom_league_stages.h"
#include "model/contests/user_contests.h"
#include "model/context/model_context.h"
#include "model/profile/user_profile.h"

namespace vorn {

using config::ContestStageType;

namespace {

constexpr int32_t kInvalidWarConfigError = 87;

// Null for a contest whose config is not that of a war as well as for no contest, so callers can
// try one candidate after another.
const config::MavelAsset* GetDeclarePanel(const config::ContestTemplate* contest) {
  if (!contest) return nullptr;
  const auto* war = veskel::As<config::AllianceWarConfig>(contest->contestConfig.get());
  return war ? war->declarePanel() : nullptr;
}

}  // namespace

int64_t GetEndOfWarBan(int64_t fightingStart, int64_t fightingEnd) {
  constexpr int64_t kHour = 3'600'000;
  // A war of 6 hours or more bans for 6 h * 16 / 6 = 16 h, one of 3 hours for 8 h. Multiplying
  // first keeps the integer division from cutting 16 / 6 down to 2.
  return fightingStart + std::min(fightingEnd - fightingStart, 6 * kHour) * 16 / 6;
}

// ---- Every stage ----

const config::AllianceWarConfig* WarContestStage::WarConfig() const {
  return ContestConfig<config::AllianceWarConfig>();
}

const WarProgress::Side* WarContestStage::GetProgressOfPlayerAlliance() const {
  return UserAlliance() ? progress_.GetProgressOfAlliance(UserAlliance()->Id()) : nullptr;
}

const WarProgress::Player* WarContestStage::FindPlayerProgress() const {
  if (!UserAlliance()) return nullptr;
  return progress_.FindPlayerProgress(User().clide, UserAlliance()->Id());
}

std::span<const WarProgress::Node> WarContestStage::GetRivalWarNodes() const {
  const Alliance* alliance = UserAlliance();
  if (!alliance) return {};
  // The nodes listed under a side are those it attacks, not those it defends, so the user's own
  // side is the right one to look up here. NextNode relies on the same.
  const auto* side = Find(progress_.Sides(), [alliance](const WarProgress::Side& each) {
    return WarProgress::IsOf(each, *alliance);
  });
  if (!side) return {};
  return side->nodes;
}

const config::LeagueLevelConfig* WarContestStage::GetLeagueConfig() const {
  // The league is that of the user's own alliance, but it is given only while a war has sides.
  if (!UserAlliance() || progress_.Sides().empty()) return nullptr;
  return UserAlliance()->info.GetLeagueLevelConfig(Context().Data());
}

Alliance* WarContestStage::GetRivalAlliance() const {
  return UserAlliance() ? GetSharedAlliance(progress_.GetRivalOf(UserAlliance()->Id())) : nullptr;
}

Alliance* WarContestStage::GetWinningAlliance() const {
  const WarProgress::Side* leader = progress_.GetLeader();
  if (!leader || !ContestTemplate()) return nullptr;
  // Leading is not enough: with 100 points required, a leader with 99 gives null and one with
  // exactly 100 wins.
  const int64_t required = ContestTemplate()->minScoreRequired;
  return leader->points >= required ? GetSharedAlliance(leader) : nullptr;
}

Alliance* WarContestStage::GetSharedAlliance(const WarProgress::Side* side) const {
  // A side carries only the alliance data that came with the war. The id leads to the registry's
  // object, which the rest of the model works with.
  return side && side->alliance ? Context().Alliances().Get(side->alliance->id) : nullptr;
}

bool WarContestStage::Forfeit() const {
  const WarProgress::Side* side = GetProgressOfPlayerAlliance();
  return side && side->forfeited;
}

bool WarContestStage::IsFought() const {
  return IsInProgress() && !IsExpired();
}

bool WarContestStage::CanSendChat() const {
  const ContestStageType stage = StageTemplate().type;
  return !Id().empty() && (stage == ContestStageType::ContestStagePre || IsInProgress() ||
                           stage == ContestStageType::ContestStagePost);
}

bool WarContestStage::IsUserLeftOut() const {
  // Either reason is enough: he has no record in this war, or the general rules for taking part
  // exclude him.
  return !FindPlayerProgress() || !CanParticipateInWar(Context());
}

void WarContestStage::ScorePointsForWinningNode(std::string_view nodeId) {
  if (!IsFought()) return;  // the last battle may outlast the war
  progress_.ScorePointsForWinningNode(User().clide, nodeId);
}

void WarContestStage::TakeBackAttack(const WarProgress::Player& before) {
  const WarProgress::Side* own = GetProgressOfPlayerAlliance();
  if (!own) return;
  // Only the player's record goes back to `before`. The total is passed as it stands now, so
  // points that others have scored since the attack began are kept. A side found above implies an
  // alliance, hence no check on UserAlliance().
  UpdatePlayerProgress({.playerProgress = before,
                        .pointsTotal = own->points,
                        .participantId = UserAlliance()->Id()});
}

void WarContestStage::UpdatePlayerProgress(const model::WarPlayerProgressUpdateTO& update) {
  // An update for an alliance that is not in this war changes nothing that listeners could show,
  // so it is logged and no event is raised.
  if (!progress_.UpdatePlayerProgress(update)) {
    Logger::WarnCh(LogChannels::Contests, "WAR : UpdatePlayerProgress can not find alliance",
                   update.participantId);
    return;
  }
  progressUpdated.Raise();
}

void WarContestStage::StoreProgress(const model::ContestTO& state) {
  // A state without war progress leaves the sides as they were instead of emptying them.
  if (!state.warProgress) return;
  progress_.SetSides(state.warProgress->warProgressItems);
  const Alliance* own = UserAlliance();  // which he knows better
  for (const WarProgress::Side& side : progress_.Sides()) {
    // Skips the user's own alliance, whose registry entry must not be overwritten by the war's
    // copy. Without an alliance, each side that carries one is taken over.
    if (!side.alliance || (own && own->Id() == side.alliance->id)) continue;
    Context().Alliances().PopulateFromTO(*side.alliance);
  }
}

void WarContestStage::UpdateState(const model::ContestTO& state) {
  // Must come first: whatever the base class sets off with this state then reads the new sides,
  // not the previous ones.
  StoreProgress(state);
  ContestStageBase::UpdateState(state);
}

void WarContestStage::OnUserAllianceChange() {
  Logger::InfoCh(LogChannels::Contests, "Alliance changed reseting war");
  Contests().ClearContest(Type());
}

void WarContestStage::NudgeLeagueRound() {
  Contests().KingdomLeague().TryNudgeForNextRound();
}

void WarContestStage::PopulateAnalyticFields(AnalyticsParameters& fields) const {
  ContestStageBase::PopulateAnalyticFields(fields);
  const WarProgress::Side* own = GetProgressOfPlayerAlliance();
  if (!own) return;
  if (const WarProgress::Player* player = FindPlayerProgress()) {
    fields["pv_contest_sequence"] = std::to_string(player->wins);
  }
  if (!own->nodes.empty()) fields["pv_contest_total_nodes"] = std::to_string(own->nodes.size());
  fields["pv_contest_score"] = std::to_string(own->points);
  fields["pv_contest_total_player"] = std::to_string(own->playerProgress.size());
  const WarProgress::Side* rival = progress_.GetRivalOf(UserAlliance()->Id());
  // A tie sends no rank at all, since neither "1" nor "2" would be true.
  if (rival && rival->points != own->points) {
    fields["pv_contest_rank"] = own->points > rival->points ? "1" : "2";
  }
}

// ---- No war ----

bool WarStageNone::CanStartContest() const {
  return UserAlliance() && !Contests().KingdomLeague().IsWaitingActiveOrPost() && CanSignUp();
}

const config::MavelAsset* WarStageNone::GetUiPanelAsset() const {
  // The stage's own contest takes precedence; the one on offer is asked only when the first has no
  // panel, and null remains if neither has.
  const config::MavelAsset* own = GetDeclarePanel(ContestTemplate());
  return own ? own : GetDeclarePanel(FindAvailableContest());
}

// ---- Before the fighting ----

void WarStageWaiting::StateEnteredLive(const model::ContestTO& state) {
  QueueStageEntered(state);
  PostToAllianceChat("waiting", state);
}

void WarStageWaiting::StateEnteredPreSync(const model::ContestTO& pastState) {
  // A wait that is already over is only told in chat; unlike a live one, it queues no stage entry.
  PostToAllianceChat("waiting", pastState);
}

void WarStagePre::StateEnteredLive(const model::ContestTO& state) {
  // The chat line is posted even when the preparation has run out, but the stage entry would come
  // too late then.
  if (!IsStageExpired(state)) QueueStageEntered(state);
  PostToAllianceChat("prep", state);
}

void WarStagePre::StateEnteredPreSync(const model::ContestTO& pastState) {
  StateEnteredLive(pastState);
}

// ---- The fighting ----

void WarStageInProgress::StateEnteredLive(const model::ContestTO& state) {
  SendAnalytic("contest.start");
  if (IsStageExpired(state)) return;
  // The callback may run long after this method returns, so it keeps a copy of the id and not a
  // reference to `state`. The alliance is checked again at that time, and before MarkSeen, so that
  // a user without one does not use up the announcement.
  User().QueueHomeBase([this, contestId = state.id] {
    if (UserAlliance() && MarkSeen(contestId)) {
      Announce(ContestAnnouncement::Kind::WarStarted, StageTemplate().notificationDialog());
    }
  });
}

void WarStageInProgress::StateEnteredPreSync(const model::ContestTO& pastState) {
  StateEnteredLive(pastState);
}

bool WarStageInProgress::HaveStrikesRemaining() const {
  const WarProgress::Player* player = FindPlayerProgress();
  // `strikes` counts those spent, not those left: with a cap of 3, a player at 2 may attack once
  // more and one at 3 may not.
  return player && WarConfig() && player->strikes < progress_.GetStrikeCap();
}

const WarProgress::Node* WarStageInProgress::NextNode() const {
  const WarProgress::Player* player = FindPlayerProgress();
  // A player record is found only by way of his alliance, so his side is dereferenced here without
  // a check of its own.
  return player ? WarProgress::FindNextNode(*GetProgressOfPlayerAlliance(), *player) : nullptr;
}

bool WarStageInProgress::CanPlayerAttackNode(std::string_view nodeId) const {
  const WarProgress::Node* next = NextNode();
  return next && next->nodeId == nodeId && HaveStrikesRemaining() && !IsExpired();
}

const WarProgress::Node* WarStageInProgress::GetPlayerNodeToAttack(bool checkStrikes) const {
  constexpr std::string_view kChannel = LogChannels::Contests;
  const std::string& war = ContestTemplate()->id;
  const std::string& clide = User().clide;
  const WarProgress::Player* player = FindPlayerProgress();
  // The order matters: the first obstacle that applies is the one logged, and the later branches
  // build on the earlier ones. `player` is known to exist by the time the last warning reads his
  // wins.
  if (!WarConfig()) {
    Logger::ErrorCh(kChannel, kInvalidWarConfigError, "Invalid config for war", war);
  } else if (IsExpired()) {
    Logger::InfoCh(kChannel, "Contest expired", war);
  } else if (!UserAlliance()) {
    Logger::WarnCh(kChannel, "Player", clide, "not in an alliance for war", Id(), war);
  } else if (!player) {
    Logger::WarnCh(kChannel, "Player", clide, "has missing progress in this war", Id(), war);
  } else if (checkStrikes && !HaveStrikesRemaining()) {
    Logger::InfoCh(kChannel, "Player", clide, "out of strikes for war", Id(), war);
  } else if (const WarProgress::Node* next = NextNode()) {
    return next;
  } else {
    // Reached when no node is left for him, for example after 5 wins against 5 nodes.
    Logger::WarnCh(kChannel, "Player", clide, "has gone too far in this war", Id(), war,
                   player->wins, "/", GetProgressOfPlayerAlliance()->nodes.size());
  }
  return nullptr;
}

void WarStageInProgress::OnPlayerStartAttackNode(std::string_view nodeId) {
  if (!UserAlliance()) return;
  progress_.LoseMorale(User().clide);
  progress_.SpendStrike(User().clide, nodeId);
}

void WarStageInProgress::OnBattleFinished(const FinishedPvpBattle& battle) {
  // The battle's strike is spent already, so the last one is counted only by the server.
  if (battle.contestNodeId.empty() || !CanPlayerAttackNode(battle.contestNodeId)) return;
  progress_.CountBattle(User().clide, battle.won);
  SendAnalytic("contest.state.change", {{"transaction_id", battle.battleId}});
  changed.Raise();
}

// ---- After the fighting ----

void WarStagePost::UpdateState(const model::ContestTO& state) {
  const auto listPoints = [this] {
    std::vector<int32_t> points;
    for (const WarProgress::Side& side : progress_.Sides()) points.push_back(side.points);
    return points;
  };
  // Both values have to be read before the update below replaces them. A war that is new to this
  // stage is left to StateEnteredLive, which posts its first result.
  const bool isKnown = Id() == state.id;
  const std::vector<int32_t> before = listPoints();
  WarContestStage::UpdateState(state);
  NudgeLeagueRound();
  // A battle that was won in time may arrive when he has read the result.
  if (isKnown && listPoints() != before) PostResult(state, /*isOld=*/false);
}

void WarStagePost::StateEnteredLive(const model::ContestTO& state) {
  SendAnalytic("contest.end");
  PostResult(state, /*isOld=*/false);
}

void WarStagePost::PostResult(const model::ContestTO& state, bool isOld) const {
  const WarProgress::Side* own = GetProgressOfPlayerAlliance();
  const WarProgress::Side* rival = own ? progress_.GetRivalOf(UserAlliance()->Id()) : nullptr;
  // Without a side of his own or a known rival there are no names or points to fill in, so the
  // plain line is used.
  if (!rival || !rival->alliance) return PostToAllianceChat("finished", state, {}, isOld);
  // At equal points GetLeader decides who won, so 50 to 50 is "won-tied" for one side and
  // "lost-tied" for the other. 0 to 0 does not count as a tie and is told as "result".
  const bool isTied = own->points == rival->points && own->points > 0;
  const std::string_view occasion = !isTied                        ? "result"
                                    : own == progress_.GetLeader() ? "won-tied"
                                                                   : "lost-tied";
  PostToAllianceChat(occasion, state,
                     {{"rival", AsQuoted(rival->alliance->name)},
                      {"points", AddCommasToNumber(own->points)},
                      {"rivalPoints", AddCommasToNumber(rival->points)}},
                     isOld);
}

void WarStagePost::StateEnteredPreSync(const model::ContestTO& pastState) {
  // PostResult reads the sides from `progress_`, so those of the past war have to be stored before
  // it is told.
  StoreProgress(pastState);
  StateEnteredLive(pastState);
}

void WarStagePost::RetellInChat(const model::ContestTO& pastState) {
  // Sets the sides directly and not through StoreProgress, so that an old war does not write its
  // outdated alliance data into the registry.
  if (pastState.warProgress) progress_.SetSides(pastState.warProgress->warProgressItems);
  // He may be in another alliance by now.
  if (GetProgressOfPlayerAlliance()) PostResult(pastState, /*isOld=*/true);
}

void WarStageFinished::UpdateState(const model::ContestTO& state) {
  WarStageNone::UpdateState(state);
  NudgeLeagueRound();
}

}  // namespace vorn
