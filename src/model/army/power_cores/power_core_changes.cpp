/*
 * Carries out equipping, unequipping and fusing on a user: the price is spent, PlayerPowerCores
 * makes the change, and an analytics event reports both. For equipping and unequipping, the quests
 * are told before anything changes. Texts for the event that depend on cores about to be deleted
 * or changed are collected beforehand. The figures of a fusion are taken from the caller as they
 * are.
 */
#include "model/army/power_cores/power_core_changes.h"

#include "foundation/collections/lists.h"
#include "model/army/power_cores/player_power_cores.h"
#include "model/army/power_cores/power_core_rules.h"
#include "model/context/analytics.h"
#include "model/context/home_world.h"
#include "model/profile/user_profile.h"
#include "model/progress/user_quests.h"
#include "records/config/entity.h"

namespace vorn {
namespace {

// Equipping and unequipping have separate prices. The list is returned as a copy, for the event
// and for the caller; a kind that the config lacks costs nothing.
std::vector<config::Resource> PayForAssignment(UserProfile& user, const PowerCore& core,
                                               bool equip) {
  const config::PowerCoreTemplate* kind = core.Template();
  if (!kind) return {};
  const std::vector<config::Resource>& costs = equip ? kind->equipCosts : kind->unequipCosts;
  user.resources.Spend(costs);
  return costs;
}

void TrackAssignment(UserProfile& user, const PowerCore& core, bool equip,
                     const std::string& carrier, const std::vector<config::Resource>& costs) {
  const std::string event = equip ? "powercore.equip" : "powercore.unequip";
  AnalyticsParameters parameters = {{"ig_item", carrier},
                                    {"power_cores_consumed", GetAnalyticsString(core)}};
  // With a price, TrackPerCost does the reporting; without one, a single event goes out with a
  // spent quantity of "0".
  if (!costs.empty()) return TrackPerCost(user.Context(), event, costs, parameters);
  parameters["ig_currency_quantity_spend"] = "0";
  TrackEvent(user.Context(), event, std::move(parameters));
}

// Empty when the base has no such building.
std::string GetBuildingTemplateId(const UserProfile& user, int32_t buildingId) {
  if (!user.World()) return {};
  // Kept in a local because `found` points into it until the id has been copied.
  const std::vector<HomeBuilding> buildings = user.World()->Buildings();
  const auto* found = Find(buildings, [&](const auto& each) { return each.id == buildingId; });
  return found ? found->building->id : "";
}

}  // namespace

std::vector<config::Resource> AssignPowerCoreToBuilding(UserProfile& user, const PowerCore& core,
                                                        int32_t buildingId) {
  const bool equip = buildingId > 0;
  // Has to stay ahead of the payment, while the user's resources and cores are still as they were.
  user.Quests().PreStateChange();
  std::vector<config::Resource> costs = PayForAssignment(user, core, equip);
  user.PowerCores().AssignCoreToBuilding(core.Id(), buildingId);
  TrackAssignment(user, core, equip, equip ? GetBuildingTemplateId(user, buildingId) : "", costs);
  return costs;
}

std::vector<config::Resource> AssignPowerCoreToTroop(UserProfile& user, const PowerCore& core,
                                                     std::string troopUpgradePathId) {
  const bool equip = !troopUpgradePathId.empty();
  user.Quests().PreStateChange();
  std::vector<config::Resource> costs = PayForAssignment(user, core, equip);
  // The id is copied here and not moved, since the event below still needs it as the carrier.
  user.PowerCores().AssignCoreToTroop(core.Id(), troopUpgradePathId);
  TrackAssignment(user, core, equip, equip ? troopUpgradePathId : "troop", costs);
  return costs;
}

void FusePowerCores(UserProfile& user, const PowerCore& target, const PowerCoreFusion& fusion) {
  PlayerPowerCores& cores = user.PowerCores();
  std::string consumed;
  // Must run before DeleteCores, after which these ids would no longer be found. Ids that are
  // unknown already are left out; the others are joined with commas, as in "a|3|2,b|1|1".
  for (const std::string& id : fusion.coresToFuse) {
    const auto core = cores.FindPowerCoreFromId(id);
    if (core) consumed += (consumed.empty() ? "" : ",") + GetAnalyticsString(*core);
  }
  // Id and name are copied before the cores change, so that nothing after the deletion reads
  // `target`.
  const std::string targetId = target.Id();
  const std::string name = target.Template() ? target.Template()->name : "";

  user.resources.Spend(fusion.costs);
  cores.DeleteCores(fusion.coresToFuse);
  cores.ChangeCoreLevel(targetId, fusion.newLevel, fusion.xpGained);
  TrackPerCost(user.Context(), "powercore.fusion", fusion.costs,
               {{"ig_item", name + "-" + std::to_string(fusion.newLevel)},
                {"power_cores_consumed", consumed},
                {"ig_item_quantity", "1"},
                {"ig_item_group", "powercore.fusion"}});
}

}  // namespace vorn
