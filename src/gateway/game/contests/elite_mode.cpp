/*
 * Runs a player's elite mode as a chain of stages: the end of a day in progress is judged by his
 * honour, which leads to the next day or to the post stage, and from there to the finished one,
 * where the run is cleared. The run lives in the account, with the config version whose rules it
 * keeps. A day that is over is first noted in unpaidEliteDays and its honour taken later by
 * PayForEliteDay, so until then each judgement counts the noted days as if paid.
 */
#include "gateway/game/contests/elite_mode.h"

#include <algorithm>

#include "config/game_data.h"
#include "gateway/game/contests/contest_stages.h"
#include "gateway/game/served_player.h"
#include "model/contests/contest_stage.h"
#include "model/contests/elite_mode_stages.h"
#include "model/context/player_actions.h"
#include "records/config/meta.h"

namespace vorn {
namespace {

using config::ContestStageType;

struct EliteDay {
  const config::ContestTemplate* contest = nullptr;
  const config::ContestStage* stage = nullptr;  // null for one that the config doesn't know
};

EliteDay FindDay(const GameData& data, const std::string& contestTemplateId,
                 const std::string& stageId) {
  const config::ContestTemplate* contest = data.GetContestById(contestTemplateId);
  return {contest, contest ? FindStageById(*contest, stageId) : nullptr};
}

// Of the run that somebody is in.
const GameData& RulesOf(const ServedPlayer& player, const gateway::Account& of) {
  return player.Service().DataOf(of.eliteModeConfig);
}
EliteDay FindDay(const ServedPlayer& player, const gateway::Account& of) {
  if (!of.eliteMode) return {};
  return FindDay(RulesOf(player, of), of.eliteMode->contestTemplateId, of.eliteMode->contestStage);
}

// At the price that his client knows, which takes it too.
EliteDay FindUnpaidDay(const ServedPlayer& player, const commands::ReqReconcileEliteStage& unpaid) {
  const EliteDay day = FindDay(player.Data(), unpaid.contestId, unpaid.stageId);
  return day.stage ? day
                   : FindDay(RulesOf(player, player.account), unpaid.contestId, unpaid.stageId);
}

// With what he has yet to pay taken off.
int64_t CountHonourLeft(ServedPlayer& player) {
  int64_t honour = player.User().resources.Get(config::ResourceType::Honour);
  for (const commands::ReqReconcileEliteStage& unpaid : player.account.unpaidEliteDays) {
    const EliteDay day = FindUnpaidDay(player, unpaid);
    if (day.stage) honour += day.stage->postHonourAdjust;
  }
  return honour;
}

// The honour is judged before this day joins the unpaid ones, so its own cost isn't counted
// against it. With 500 honour and two unpaid days that adjust it by -100 each, 300 are left:
// enough if the day requires 300, too little if it requires 301.
const config::ContestStage* FinishDay(ServedPlayer& player, const EliteDay& day) {
  const bool won =
      CountHonourLeft(player) >= GetRequiredHonour(RulesOf(player, player.account), *day.stage);
  player.account.unpaidEliteDays.push_back({day.contest->id, day.stage->id});
  if (!won) return FindStageOfType(*day.contest, ContestStageType::ContestStagePost);
  const int32_t round = ++player.account.eliteMode->eliteProgress->currentRound;
  KeepBestEliteDay(player.User(), round);
  return FindEliteDay(*day.contest, round);
}

}  // namespace

commands::RespStartEliteMode StartEliteMode(ServedPlayer& player,
                                            const std::string& contestTemplateId) {
  using commands::StartStatus;
  veskel::Box<model::ContestTO>& running = player.account.eliteMode;
  if (running) return {StartStatus::AlreadyStarted, running};
  const auto* contest = player.Data().GetContestById(contestTemplateId);
  // MayEnter is false for an unknown contest, so the test after it may dereference `contest`.
  if (!MayEnter(player, contestTemplateId, config::ContestType::EliteMode) ||
      !FindEliteDay(*contest, 1)) {
    return {StartStatus::NotAllowed};
  }
  ForgetStages(player, contestTemplateId);
  const config::ContestStage& first = *FindEliteDay(*contest, 1);
  running = NameStage(player.MakeId("elite"), *contest,
                      {&first, player.nowMs, FindStageEnd(player, first, player.nowMs)});
  running->eliteProgress = model::EliteProgressTO{.currentRound = 1};
  // RulesOf looks up the run's stages by this version, so a newer config doesn't change a run
  // under way.
  player.account.eliteModeConfig = player.Data().version;
  KeepBestEliteDay(player.User(), 1);
  return {StartStatus::Ok, running};
}

// Each pass ends one stage, and the next starts at that end, not at the present, so a player who
// was away catches up day by day. With days of 86400 seconds from time 0 and a clock at 200000000,
// two passes end days 1 and 2 if he has the honour, and the third returns, as day 3 ends at
// 259200000.
void AdvanceEliteMode(ServedPlayer& player) {
  while (player.account.eliteMode) {
    model::ContestTO& state = *player.account.eliteMode;
    const EliteDay day = FindDay(player, player.account);
    // A stage that the config doesn't know counts as over now, so the run can't hang on it.
    const int64_t end =
        day.stage ? FindStageEnd(player, *day.stage, state.stageStartTime) : player.nowMs;
    if (end > player.nowMs) return;
    const config::ContestStage* next = nullptr;
    if (day.stage && day.stage->type == ContestStageType::ContestStageInProgress) {
      next = FinishDay(player, day);
    } else if (day.contest) {
      next = FindStageOfType(*day.contest, ContestStageType::ContestStageFinished);
    }
    if (next) {
      state.contestStage = next->id;
      state.stageStartTime = end;
      state.expectedStageEndTime = ShowEnd(FindStageEnd(player, *next, end));
      TellOfStage(player, state);
    }
    // The player hears that he has held the day, and is paid then.
    if (next && next->type == ContestStageType::ContestStageInProgress) {
      GrantPrizes(player, *day.stage, /*place=*/1, config::RewardSourceType::EliteModeReward);
    }
    if (!next || next->type == ContestStageType::ContestStageFinished) {
      player.account.eliteMode = nullptr;
    }
  }
}

// A day whose end is exactly now no longer counts, as in AdvanceEliteMode.
int32_t GetEliteDay(ServedPlayer& player, const gateway::Account& of) {
  const EliteDay day = FindDay(player, of);
  const bool isOn = day.stage && day.stage->type == ContestStageType::ContestStageInProgress &&
                    FindStageEnd(player, *day.stage, of.eliteMode->stageStartTime) > player.nowMs;
  return isOn ? of.eliteMode->eliteProgress->currentRound : 0;
}

void PayForEliteDay(ServedPlayer& player, const commands::ReqReconcileEliteStage& day) {
  auto& unpaid = player.account.unpaidEliteDays;
  const auto found = std::ranges::find_if(unpaid, [&](const auto& each) {
    return each.contestId == day.contestId && each.stageId == day.stageId;
  });
  if (found == unpaid.end()) return;
  const EliteDay config = FindUnpaidDay(player, *found);
  // Erased even if no config knows the stage, or the loop in PayForEliteDays would never end. The
  // lookup comes first, because erasing invalidates `found`.
  unpaid.erase(found);
  if (config.stage) {
    PlayerActions().ReconcileEliteStage(player.User(), *config.contest, *config.stage);
  }
}

void PayForEliteDays(ServedPlayer& player) {
  while (!player.account.unpaidEliteDays.empty()) {
    // Passes a copy, since the element itself is erased during the call.
    PayForEliteDay(player, commands::ReqReconcileEliteStage(player.account.unpaidEliteDays[0]));
  }
}

}  // namespace vorn
