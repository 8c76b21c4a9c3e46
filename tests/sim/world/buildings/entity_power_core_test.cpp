// What entities get from their owner's profile: power cores and the troops of outposts.
#include "sim/world/buildings/entity_power_core.h"

#include <gtest/gtest.h>

#include "model/army/power_cores/player_power_cores.h"
#include "model/profile/player_profile.h"
#include "records/support/text_records.h"
#include "sim/battle/setups/replays/replay_world_setup.h"
#include "sim/combat/abilities/entity_abilities.h"
#include "sim/support/test_world.h"
#include "sim/world/buildings/entity_building.h"
#include "sim/world/buildings/troop_assignable_building.h"
#include "sim/world/world_entities.h"

namespace vorn {
namespace {

// The attacker's cores come from the troops listed in the shuttle, the defender's from his
// profile, where a core is assigned to an upgrade path. The same troop can therefore carry a core
// on one side and none on the other.
TEST(EntityPowerCore, EachSidesTroopsCarryThatSidesCores) {
  TestWorld field;
  PlayerProfile defender(field.context);
  // This core is assigned to the path "lum-beacon", so it reaches the defender's beacon below but
  // not his vanguard.
  defender.PowerCores().PopulateFromPowerCoresTO(FromText<model::PowerCoreLevelsTO>(R"(levels {
      powerCoreId: "own" powerCoreTemplateId: "whetstone" assignedTroopUpgradePathId: "lum-beacon"
      })"));
  field.Setup().players[WorldSetup::DEFENDER_IDX].profile = &defender;
  field.Setup().shuttle.emplace(nullptr).AddTroop(
      *field.data->GetTroopById("lum-vanguard-1"),
      FromText<model::BattleTroopTO>("powerCoreTemplateId: 'whetstone' powerCoreLevel: 3"));

  EXPECT_EQ(field.AddTroop("lum-vanguard-1", {1, 1}).PowerCore()->AbilityDamageMultiplier(), 1.1f);
  // Neither side sees the other's core: the defender has no vanguard core, and the attacker's
  // shuttle lists no beacon.
  EXPECT_EQ(field.AddTroop("lum-vanguard-1", {3, 1}, Side::Defender).PowerCore(), nullptr);
  EXPECT_EQ(field.AddTroop("lum-beacon-1", {5, 1}).PowerCore(), nullptr);

  // The player's own one changes under its carrier.
  const TileEntity& guard = field.AddTroop("lum-beacon-1", {7, 1}, Side::Defender);
  EXPECT_EQ(guard.CastingModifier()->damageMultiplier, 1);
  // The guard is already in the world when its core gains experience, so the modifier has to
  // follow the profile's core and not a value taken when the troop was added.
  defender.PowerCores().FindPowerCoreFromId("own")->AddXP(100);
  EXPECT_EQ(guard.CastingModifier()->damageMultiplier, 1.05f);
}

TEST(EntityPowerCore, ABuildingHasTheCoreOfItsLayoutAndItsAbilities) {
  TestWorld field;
  // The layout has to be in the setup before the world is asked for, since the tower is looked up
  // by the id it has there.
  field.Setup().layout = FromText<config::VillageLayout>(R"(entities {
      type: LayoutEntityType_Building id: 1 entityId: "bolt-tower-2" x: 20 y: 20
      building { powerCore: "hailstorm" powerCoreLevel: 1 } })");
  const TileEntity& tower = *field.World().Entities().GetEntityById(1);
  // The core replaces the tower's own abilities: its primary one is the first of the core's
  // override list.
  EXPECT_EQ(tower.Abilities().PrimaryAbility(),
            tower.PowerCore()->GetCombatAbilitiesOverride()->abilities().at(0));

  config::LayoutEntity to;
  // Written back to a layout, the core keeps both its name and its level, so saving a village does
  // not lose it.
  tower.PopulateToLayoutTO(to);
  EXPECT_EQ(to.building->powerCore, "hailstorm");
  EXPECT_EQ(to.building->powerCoreLevel, 1);
}

// The troop is found through the owner's troop levels, whose assignedBuildingId 7 matches the
// outpost's id in the layout. The layout's campaign troop is there to show that it is not used,
// not even when the assigned troop is unavailable.
TEST(TroopAssignableBuilding, InABattleOnlyAnAvailableTroopGuards) {
  const auto layout = FromText<config::VillageLayout>(R"(entities {
      type: LayoutEntityType_Building id: 7 entityId: "outpost-1" x: 20 y: 20
      building { campaignAssignedTroopId: "lum-beacon-1" } })");
  const auto result =
      FromText<model::BattleResultTO>("attackerFaction: 'lumarch' defenderFaction: 'vorthane'");
  for (const bool inWorkshop : {false, true}) {
    TestHost game;
    auto troops = FromText<model::TroopLevelsTO>(
        "levels { troopId: 'vor-marauder-2' assignedBuildingId: 7 }");
    // A start time other than 0 marks the troop as being upgraded, which leaves the outpost with
    // no guard.
    troops.levels[0].upgradeStageStartTime = inWorkshop ? 1000 : 0;
    const TileWorld world(std::make_unique<ReplayWorldSetup>(game.host, layout, result, troops));
    const auto* outpost =
        world.Entities().GetEntityById(7)->FindComponent<TroopAssignableBuilding>();
    EXPECT_EQ(outpost->GetAssignedTroop(),
              inWorkshop ? nullptr : game.data->GetTroopById("vor-marauder-2"));
  }
}

}  // namespace
}  // namespace vorn
