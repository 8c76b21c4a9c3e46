#include "model/context/player_actions.h"

#include <algorithm>

#include "config/entities/troop_progress.h"
#include "config/game_data.h"
#include "foundation/logging/logger.h"
#include "model/alliance/alliance.h"
#include "model/army/power_cores/player_power_cores.h"
#include "model/army/troops/player_troops.h"
#include "model/context/model_context.h"
#include "model/context/player_ui.h"
#include "model/profile/player_info.h"
#include "model/profile/player_stats.h"
#include "model/profile/user_profile.h"
#include "model/progress/user_quests.h"
#include "model/rewards/user_records.h"

namespace vorn {
namespace {

using config::ResourceType;

// Takes effect at once; the player sees what came of it later.
void Grant(UserProfile& user, const std::vector<veskel::Box<config::BaseReward>>& rewards) {
  user.Records().rewardQueue.EnqueueNoClaim(user.Records().ApplyRewards(rewards));
}

}  // namespace

void PlayerActions::RefreshSquadSlotUnlocks(UserProfile& user, int32_t newSquadSlotCount) {
  user.profileExtra.unlockedSquadSlots = newSquadSlotCount;
}

void PlayerActions::SetPersonalFlag(UserProfile& user, const config::PersonalFlag& flag) {
  user.Info().SetPersonalFlag(flag);
  if (user.InAlliance()) user.AllianceMembership()->flag = flag;
}

void PlayerActions::UpdatePlayerLevel(UserProfile& user, const config::PlayerLevel& current,
                                      const config::PlayerLevel& next) {
  if (current.level < 1 || next.level <= user.Info().Level()) {
    Logger::Warn("The player can't go from level", current.level, "to", next.level);
    return;
  }
  user.Quests().PreStateChange();
  user.resources.Spend(ResourceType::PlayerXp, next.xpRequired);
  user.Records().ApplyRewards(next.levelupRewards);
  user.Info().SetPlayerLevel(next);
  user.Context().Ui().ShowLevelUp(current, next);
  user.Context().events.analytics.Raise("player.levelup", {});
  user.Context().events.remindersChanged.Raise();
}

void PlayerActions::CompleteQuest(UserProfile& user, const config::QuestTemplate& quest) {
  const auto status = user.Quests().GetQuestStatus(&quest);
  const int32_t progress = status ? status->GetPercentageProgress() : 100;
  user.Context().events.analytics.Raise("ig.quest.collect",
                                        {{"ig_item_group", quest.upgradePath},
                                         {"ig_item", quest.id},
                                         {"ig_progress", std::to_string(progress)}});
  user.Quests().AddCompletedQuest({quest.id, DateTimeToUnixMs(user.Context().Now())});
  Grant(user, quest.rewards);
}

void PlayerActions::SetInAppPurchaseTimelines(UserProfile& user,
                                              const std::vector<model::TimelineStatusTO>& timers) {
  user.profileExtra.timelineStatuses = timers;
}

void PlayerActions::ReconcileAttacks(UserProfile& user) {
  for (model::BattleResultTO& battle : user.Records().recentDefences) {
    if (std::exchange(battle.reconciled, true)) continue;
    if (battle.raided) {
      for (const auto& lost : battle.raided->resources) {
        const int32_t held = user.resources.Get(lost.type);
        if (held > 0 && lost.storageAmount > 0) {
          user.resources.Spend(lost.type, std::min(held, lost.storageAmount));
        }
      }
    }
    user.resources.Add(ResourceType::Honour, battle.defenderHonourChange);
    if (!battle.attackerWon) user.Stats().AddStat("defence-won", 1);
  }
}

void PlayerActions::BuyResource(UserProfile& user, const config::Resource& bought,
                                const config::Resource& spent, const std::string& transactionId,
                                const std::string& itemId) {
  user.resources.Spend(spent);
  user.resources.Add(bought);
  const std::string type(Name(bought.type));
  std::map<std::string, std::string> parameters = {
      {"ig_item", itemId.empty() ? type : itemId},
      {"ig_item_currency_type", type},
      {"ig_item_quantity", std::to_string(bought.amount)},
      {"ig_currency_type_spend", std::string(Name(spent.type))},
      {"ig_currency_quantity_spend", std::to_string(spent.amount)},
      {"ig_item_group", "resource"}};
  if (!transactionId.empty()) parameters["transaction_id"] = transactionId;
  user.Context().events.analytics.Raise("ig.buy", parameters);
}

void PlayerActions::FreeTopup(UserProfile& user) {
  --user.profileExtra.freeBattleStoneTopups;
  const auto stones = static_cast<int32_t>(user.Context().Data().Globals().stonesCap);
  user.resources.Add(ResourceType::Stones, stones);
}

void PlayerActions::FinishUpgradeTroopStage(UserProfile& user, const std::string& troopId,
                                            int64_t /*timestamp*/) {
  const OwnedTroop troop = user.Troops().GetTroopLevelByTroopId(troopId);
  const auto* target = GetTargetTemplate(user.Context().Data(), troop.get());
  if (!target) return;
  Grant(user, target->upgradeRewards);
  user.Troops().ApplyFinishUpgradeTroopStage(troop);
  user.Context().Ui().ShowTroopUpgrade(*target);
  user.Context().events.remindersChanged.Raise();
}

void PlayerActions::UnlockWorkshopSlot(UserProfile& user, int32_t slot) {
  const std::vector<config::Resource>& prices = user.Context().Data().Globals().workshopSlots;
  user.Troops().ApplyUnlockSlot(slot);
  if (slot >= 0 && static_cast<size_t>(slot) < prices.size()) user.resources.Spend(prices[slot]);
}

void PlayerActions::UpgradeTroopInstant(UserProfile& user, const std::string& troopId) {
  const OwnedTroop troop = user.Troops().GetTroopLevelByTroopId(troopId);
  if (!troop || !user.Troops().ApplyUpgradeTroop(troop)) return;
  const auto* reached = GetTemplate(user.Context().Data(), troop.get());
  user.Context().events.analytics.Raise(
      "troop.level.up", {{"ig_item", troopId},
                         {"troop_level", std::to_string(reached ? reached->level : 0)},
                         {"ig_item_currency_type", "troop_xp"},
                         {"ig_item_group", "xp"}});
}

void PlayerActions::RemoveExpiredPowerCore(UserProfile& user, std::shared_ptr<PowerCore> core) {
  user.PowerCores().RemoveLimitedTimePowerCore(core);
}

}  // namespace vorn
