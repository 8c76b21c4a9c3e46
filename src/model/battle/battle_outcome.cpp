#include "model/battle/battle_outcome.h"

#include <string_view>

#include "config/game_data.h"
#include "model/army/troops/player_troops.h"
#include "model/contests/finished_pvp_battle.h"
#include "model/contests/user_contests.h"
#include "model/contests/war_stages.h"
#include "model/context/model_context.h"
#include "model/events/user_event_points.h"
#include "model/profile/player_stats.h"
#include "model/profile/user_profile.h"
#include "model/progress/user_campaign.h"
#include "model/progress/user_quests.h"
#include "model/rewards/user_boosts.h"
#include "model/rewards/user_records.h"

namespace vorn {
namespace {

using model::BattleResultTO;

void SpendUsedBoosts(UserProfile& user, const BattleResultTO& result) {
  if (!result.replay) return;
  for (const std::string& boostId : result.replay->boostsUsed) user.Boosts().SpendBoost(boostId);
}

void CountLoot(UserProfile& user, std::span<const config::Resource> stolen) {
  StoredResources loot;
  loot.Add(stolen);
  for (const config::ResourceTemplate& resource : user.Context().Data().resourceTemplates) {
    if (resource.raidable && !resource.raidedStatId_id.empty()) {
      user.Stats().AddStat(resource.raidedStatId_id, loot.Get(resource.type));
    }
  }
}

void AdvanceStreak(UserProfile& user, bool won) {
  constexpr std::string_view kBestStreak = "battle-best-streak";
  int32_t& streak = user.Records().battleStreak;
  streak = won ? streak + 1 : 0;
  if (!won) return;
  if (user.Stats().GetStat(kBestStreak) < streak) user.Stats().SetStat(kBestStreak, streak);
  user.Stats().AddStat("offence-won", 1);
}

void TellContests(UserContests& contests, const BattleResultTO& result, bool advancesStreak) {
  if (result.attackerWon && !result.contestNodeId.empty()) {
    contests.War().ScorePointsForWinningNode(result.contestNodeId);
  }
  contests.OnBattleFinished({.battleId = result.battleId,
                             .contestNodeId = result.contestNodeId,
                             .advancePvpBattleStage = advancesStreak,
                             .won = result.attackerWon,
                             .honour = result.attackerHonourChange});
}

void BringTroopsHome(UserProfile& user, const BattleResultTO& result) {
  user.Troops().AddExperience(result);
  user.Troops().AddReturnTimes(result);
}

}  // namespace

void ApplyAttackOutcome(UserProfile& user, const BattleResultTO& result, const AttackGains& gains) {
  user.resources.Add(gains.stolen);
  SpendUsedBoosts(user, result);
  CountLoot(user, gains.stolen);
  if (gains.advancesStreak) AdvanceStreak(user, result.attackerWon);
  user.resources.Add(gains.resources);
  TellContests(user.Contests(), result, gains.advancesStreak);
  user.Records().ApplyRewards(gains.rewards);
  user.Records().recentAttacks.push_back(result);
  BringTroopsHome(user, result);
  if (result.deltaEventPoints != 0) user.EventPoints().Add(result.deltaEventPoints);
}

void ApplyCampaignOutcome(PlayerCampaignNode& node, const BattleResultTO& result,
                          std::span<const config::Resource> stolen) {
  UserProfile& user = node.Group().User();
  user.Quests().PreStateChange();
  if (result.attackerWon) node.completed = true;
  node.raided.Add(stolen);
  user.resources.Add(stolen);
  SpendUsedBoosts(user, result);
  BringTroopsHome(user, result);
}

}  // namespace vorn
