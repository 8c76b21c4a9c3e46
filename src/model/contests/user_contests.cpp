/*
 * Turns the contest states that the server sends into stage objects and keeps one current stage
 * for each contest type. A state either goes to the current stage, if that can handle it, or gets
 * a new stage that takes its place; stageChanged is raised after that. everyStage_ owns the stages
 * and current_ only points to them, so a replaced stage stays valid. States from the past get
 * stages of their own, which tell their news without becoming current. League changes wait in two
 * maps until they are consumed.
 */
#include "model/contests/user_contests.h"

#include <algorithm>
#include <optional>
#include <utility>

#include "config/game_data.h"
#include "foundation/collections/lists.h"
#include "foundation/logging/logger.h"
#include "model/contests/contest_handlers_mapping.h"
#include "model/contests/elite_mode_stages.h"
#include "model/contests/kingdom_league_stages.h"
#include "model/contests/personal_tournament_stages.h"
#include "model/contests/war_stages.h"
#include "model/context/model_context.h"
#include "model/profile/player_profile.h"

namespace vorn {

using config::ContestType;

namespace {

// An unknown contest and an unknown stage of a known contest are both logged under this code.
constexpr int32_t kUnknownContestError = 24;

// It waits, is prepared or is fought.
bool IsOn(const config::ContestStage& stage) {
  using enum config::ContestStageType;
  return stage.type == ContestStageWaiting || stage.type == ContestStagePre ||
         stage.type == ContestStageInProgress;
}

}  // namespace

UserContests::UserContests(PlayerProfile& profile) : PlayerComponent(profile) {
  noneStageTemplate_.type = config::ContestStageType::ContestStageNone;
}

// Defined here because the header only declares ContestStageBase, and destroying the unique_ptrs
// needs the whole type.
UserContests::~UserContests() = default;

void UserContests::Attach() {
  membershipChanged_ =
      Profile().allianceMembershipChanged.Subscribe([this] { HandleAllianceMembershipChanged(); });
  Get(ContestType::EliteMode);  // its idle stage watches the battles, to invite the player
}

// ---- The current stages ----

ContestStageBase& UserContests::Get(ContestType type) {
  if (auto* stage = Find(current_, [type](const auto* each) { return each->Type() == type; })) {
    return **stage;
  }
  ContestStageBase& idle = CreateStage(type, nullptr, noneStageTemplate_);
  current_.push_back(&idle);
  return idle;
}

WarContestStage& UserContests::War() {
  // The cast is unchecked: CreateContestStage must give a WarContestStage for each stage of this
  // type, the idle one included. The three getters below rely on the same for their types.
  return static_cast<WarContestStage&>(Get(ContestType::War));
}

PersonalTournamentStage& UserContests::PersonalTournament() {
  return static_cast<PersonalTournamentStage&>(Get(ContestType::PersonalTournament));
}

KingdomLeagueStage& UserContests::KingdomLeague() {
  return static_cast<KingdomLeagueStage&>(Get(ContestType::KingdomLeague));
}

EliteModeStage& UserContests::EliteMode() {
  return static_cast<EliteModeStage&>(Get(ContestType::EliteMode));
}

ContestStageBase& UserContests::CreateStage(ContestType type,
                                            const config::ContestTemplate* contest,
                                            const config::ContestStage& stage) {
  // The stage lives on the heap, so the reference stays good when the vector grows.
  return *everyStage_.emplace_back(CreateContestStage(*this, type, contest, stage));
}

void UserContests::MakeCurrent(ContestStageBase& stage) {
  ContestStageBase* previous = &Get(stage.Type());
  // The new stage takes the very place of the old one, which keeps the order of Stages().
  std::ranges::replace(current_, previous, &stage);
}

// ---- What the server tells ----

void UserContests::PopulateFromTOs(const std::vector<model::ContestTO>& states) {
  std::vector<const model::ContestTO*> ordered;
  for (const model::ContestTO& state : states) ordered.push_back(&state);
  const auto findOfType = [&](ContestType type) {
    return Find(ordered, [&](const model::ContestTO* state) {
      const auto* contest = Context().Data().GetContestById(state->contestTemplateId);
      return contest && contest->type == type;
    });
  };
  // A war that is over nudges its league, which must be known by then.
  auto* league = findOfType(ContestType::KingdomLeague);
  // Only the pointers trade places, so the caller's list is untouched: war, tournament, league
  // becomes league, tournament, war.
  if (league && findOfType(ContestType::War)) std::swap(*league, ordered.front());

  for (const auto* state : ordered) UpdateState(*state, ContestStateUpdatePeriod::Load);
}

void UserContests::UpdateState(const model::ContestTO& state, ContestStateUpdatePeriod period) {
  const config::ContestTemplate* contest = Context().Data().GetContestById(state.contestTemplateId);
  if (!contest) {
    Logger::ErrorCh(LogChannels::Contests, kUnknownContestError, "Contest id",
                    state.contestTemplateId, "does not exist...");
    return;
  }
  const config::ContestStage* stage = FindStageById(*contest, state.contestStage);
  if (!stage) {
    Logger::ErrorCh(LogChannels::Contests, kUnknownContestError, "Contest stage id",
                    state.contestStage, "for", contest->id, "does not exist...");
    // A stage that the config doesn't know counts as the idle one, so the state is still handled
    // below.
    stage = &noneStageTemplate_;
  }
  const ContestType type = contest->type;
  if (type == ContestType::ContestTypeUnknown) return;

  ContestStageBase& current = Get(type);
  // The handler stays the same here, so stageChanged isn't raised.
  if (current.CanHandleStage(*stage)) {
    Logger::InfoCh(LogChannels::Contests, "UpdateState for", type, "@", stage->id,
                   ": continue current stage handler:", stage->type);
    current.UpdateState(state);
    return;
  }
  // A server may say only then that one is over when the next one is on.
  if (IsOn(current.StageTemplate()) && !IsOn(*stage) && current.Id() != state.id) {
    Logger::InfoCh(LogChannels::Contests, "UpdateState for", type, "@", stage->id, ": late word of",
                   state.id, "leaves", current.Id());
    if (period == ContestStateUpdatePeriod::Live) Retell(state, period);
    return;
  }

  ContestStageBase& next = CreateStage(type, contest, *stage);
  // Made current before it takes the state, so that whoever calls Get meanwhile finds the new
  // stage. The reference to the old one still holds, as everyStage_ keeps it for the transition.
  MakeCurrent(next);
  Logger::InfoCh(LogChannels::Contests, "UpdateState for", type, "@", stage->id,
                 ": new stage handler:", stage->type, "from", current.StageTemplate().type);
  if (period == ContestStateUpdatePeriod::Live) {
    next.TransitionLiveFrom(current, &state);
  } else {
    next.UpdateState(state);
  }
  // Raised last, when the new stage has taken the state.
  stageChanged.Raise(type);
}

// Null for one that the config doesn't know.
ContestStageBase* UserContests::CreatePastStage(const model::ContestTO& pastState) {
  const auto* contest = Context().Data().GetContestById(pastState.contestTemplateId);
  if (!contest || contest->type == ContestType::ContestTypeUnknown) return nullptr;
  const config::ContestStage* stage = FindStageById(*contest, pastState.contestStage);
  // It is owned like the others but isn't put into current_, so Stages() doesn't list it and
  // battles and polls don't reach it.
  return stage ? &CreateStage(contest->type, contest, *stage) : nullptr;
}

void UserContests::StateEnteredPreSync(const model::ContestTO& pastState) {
  ContestStageBase* stage = CreatePastStage(pastState);
  if (!stage) return;
  Logger::InfoCh(LogChannels::Contests, "Contest stage entered per sync:", stage->Type(),
                 "id:" + stage->StageTemplate().id, "handler:", stage->StageTemplate().type);
  stage->StateEnteredPreSync(pastState);
}

void UserContests::Retell(const model::ContestTO& pastState, ContestStateUpdatePeriod period) {
  ContestStageBase* stage = CreatePastStage(pastState);
  if (!stage) return;
  // A stage may have no result to tell; then only the chat hears of it.
  const std::optional<ToldResult> result = stage->ResultOf(pastState);
  // Expect gives a player without a told time one just before this result, and so the check below
  // finds it untold.
  if (result && period == ContestStateUpdatePeriod::Live) result->Expect();  // it may be his first
  if (!result || !result->IsUntold()) return stage->RetellInChat(pastState);
  // What a league has brought waits for its result, as it did before he closed the game.
  unshownLeagueChanges_.insert(pastLeagueChanges_.extract(pastState.id));
  stage->StateEnteredPreSync(pastState);
}

// ---- What the player does ----

void UserContests::ClearContest(ContestType type) {
  ContestStageBase& previous = Get(type);
  if (previous.CanHandleStage(noneStageTemplate_)) return;
  Logger::InfoCh(LogChannels::Contests, "Clear contest for", type);
  ContestStageBase& idle = CreateStage(type, nullptr, noneStageTemplate_);
  MakeCurrent(idle);
  // No state from the server stands behind this change, hence the null.
  idle.TransitionLiveFrom(previous, nullptr);
  stageChanged.Raise(type);
}

void UserContests::PayToSkip(ContestType type, const config::Resource& cost) {
  Profile().resources.Spend(cost);
  ClearContest(type);
}

// Each of these goes through a copy, because a stage may replace itself or bring up another.
void UserContests::OnBattleFinished(const FinishedPvpBattle& battle) {
  // A stage that is replaced during the loop is still called, which works because everyStage_
  // keeps it. One that comes up meanwhile isn't in the copy and misses this battle.
  for (ContestStageBase* stage : Stages()) stage->OnBattleFinished(battle);
}

void UserContests::OnPrePollNotification() {
  for (ContestStageBase* stage : Stages()) stage->TryNudgeForNextStage();
}

void UserContests::HandleAllianceMembershipChanged() {
  if (alliance_ == Profile().GetAlliance()) return;
  // Stored before the stages are told, so that the same event raised again by one of them ends at
  // the check above.
  alliance_ = Profile().GetAlliance();
  for (ContestStageBase* stage : Stages()) stage->OnUserAllianceChange();
}

// ---- The leagues ----

void UserContests::ProcessLeagueChangeNotification(const commands::AllianceLeagueChangeTO& change) {
  if (change.contestId.empty()) return;
  // Stored before the event, so that a listener can consume it at once. A later change for the
  // same contest replaces the earlier one.
  unshownLeagueChanges_[change.contestId] = change;
  newLeagueChangeNotification.Raise(change.contestId);
}

void UserContests::KeepPastLeagueChange(const commands::AllianceLeagueChangeTO& change) {
  pastLeagueChanges_[change.contestId] = change;
}

std::optional<commands::AllianceLeagueChangeTO> UserContests::ConsumeLeagueChangeNotification(
    const std::string& contestId) {
  // Taking the entry out means that each change is given once. If both maps hold one for this
  // contest, the unshown one goes first and the other stays for a later call.
  auto entry = unshownLeagueChanges_.extract(contestId);
  if (!entry) entry = pastLeagueChanges_.extract(contestId);
  if (!entry) return std::nullopt;
  return std::move(entry.mapped());
}

}  // namespace vorn
