#include "model/army/troops/troop_upgrades.h"

#include <utility>

#include "config/entities/levels.h"
#include "config/entities/troop_progress.h"
#include "config/game_data.h"
#include "config/operations/entity_levels.h"
#include "foundation/logging/logger.h"
#include "model/army/troops/player_troops.h"
#include "model/context/analytics.h"
#include "model/context/model_context.h"
#include "model/profile/user_profile.h"
#include "model/progress/user_quests.h"
#include "model/requirements/time_cost.h"
#include "model/rewards/user_records.h"

namespace vorn {

const config::TroopTemplate* FindTroopStageTarget(const UserProfile& user,
                                                  const config::TroopTemplate& source,
                                                  int32_t slot) {
  const config::TroopTemplate* target = GetNextLevel(user.Context().Data(), &source);
  if (!target || !target->troopStage) return nullptr;
  const auto& slots = user.Troops().GetUpgradeSlots();
  const bool isFree =
      slot >= 0 && std::cmp_less(slot, slots.size()) && slots[slot] && slots[slot]->troopId.empty();
  const OwnedTroop troop = user.Troops().GetTroopLevelByTroopId(source.id);
  if (isFree && troop && troop->upgradeStageStartTime == 0) return target;
  Logger::Warn("Slot", slot, "cannot upgrade:", source.id);
  return nullptr;
}

void StartUpgradeTroopStage(UserProfile& user, const config::TroopTemplate& source, int32_t slot,
                            DateTime now) {
  const config::TroopTemplate* target = FindTroopStageTarget(user, source, slot);
  if (!target) return;
  user.Quests().PreStateChange();
  user.resources.Spend(target->costs);
  user.Troops().ApplyStartUpgradeTroopStage(slot, source, now);
  user.Context().events.remindersChanged.Raise();
  TrackPerCost(user.Context(), "ig.buy", target->costs,
               {{"ig_item", target->id}, {"ig_item_group", "troop|upgrade"}});
}

const config::TroopTemplate* FinishTroopStage(UserProfile& user, const std::string& troopId) {
  const OwnedTroop troop = user.Troops().GetTroopLevelByTroopId(troopId);
  const config::TroopTemplate* target = GetTargetTemplate(user.Context().Data(), troop.get());
  if (!target) return nullptr;
  user.Quests().PreStateChange();
  user.Records().Grant(target->upgradeRewards,
                       {config::RewardSourceType::SrcTroopUpgrade, target->id});
  user.Troops().ApplyFinishUpgradeTroopStage(troop);
  user.Context().events.remindersChanged.Raise();
  return target;
}

config::Resource PayToSkipTroopStage(UserProfile& user, const std::string& troopId, DateTime now) {
  const GameData& data = user.Context().Data();
  const OwnedTroop troop = user.Troops().GetTroopLevelByTroopId(troopId);
  if (!GetTargetTemplate(data, troop.get())) return {};

  const config::Resource price =
      TimeCost::GetSkipPrice(data, GetUpgradingFinishTime(data, troop.get()) - now);
  user.resources.Spend(price);
  FinishTroopStage(user, troopId);
  TrackSpend(
      user.Context(), "ig.skip", price,
      {{"ig_item", troop->troopId}, {"ig_item_quantity", "1"}, {"ig_item_group", "troop|upgrade"}});
  return price;
}

void UpgradeTroopInstant(UserProfile& user, std::string troopId,
                         const model::BattleResultTO* battle) {
  const OwnedTroop troop = user.Troops().GetTroopLevelByTroopId(troopId);
  user.Quests().PreStateChange();
  if (!troop || !user.Troops().ApplyUpgradeTroop(troop)) return;
  const config::TroopTemplate* reached = GetTemplate(user.Context().Data(), troop.get());
  AnalyticsParameters parameters = {{"ig_item", std::move(troopId)},
                                    {"troop_level", std::to_string(reached ? reached->level : 0)},
                                    {"ig_item_currency_type", "troop_xp"},
                                    {"ig_item_group", "xp"}};
  if (battle) {
    parameters["transaction_id"] = battle->battleId;
    parameters["pv_battlezone"] = battle->battleZoneId;
    parameters["pv_hq_destroy"] = AnalyticsFlag(battle->castleDestruction >= 1);
  }
  TrackEvent(user.Context(), "troop.level.up", std::move(parameters));
}

}  // namespace vorn
