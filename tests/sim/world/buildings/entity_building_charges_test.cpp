/*
 * Checks a building's charges: the offers and sounds of each level, the effects on neighbours, and
 * what is left of a charge read from a layout. Home builds a world with one coil, whose first
 * level lasts 10 seconds and whose second lasts 60 and doubles ranges. Charges run by the host's
 * clock, which tests move through `now`, but expiry and effects are looked at after a tick. A test
 * therefore moves the clock, ticks, and then compares.
 */
#include "sim/world/buildings/entity_building_charges.h"

#include <gtest/gtest.h>

#include "records/support/text_records.h"
#include "sim/battle/setups/replays/replay_world_setup.h"
#include "sim/combat/abilities/entity_abilities.h"
#include "sim/support/test_world.h"
#include "sim/world/buildings/entity_building.h"
#include "sim/world/entity/entity_position.h"
#include "sim/world/world_entities.h"

namespace vorn {
namespace {

using namespace std::chrono_literals;

// All three targets get the same effect, so one check of the range serves for neighbours, castle
// and coil. Only the second level has it.
constexpr std::string_view kCoil = R"(
    effects { id: "reach" rangeModifierEffect { multiplyValue: 2 } }
    buildings {
      id: "coil" width: 2 height: 2 base_entity { hp: 100 }
      charges { durationSeconds: 10 costs { type: ResourceType_Gold amount: 5 } }
      charges {
        durationSeconds: 60
        [com.tavrin.vorn.config.buildingChargeAdjacentEffect] {
          effectsForAdjacentBuildings_id: "reach" targetableFlags: "buffable"
          affectsHq: true effectForHq_id: "reach"
          affectsChargedBuilding: true effectForChargedBuilding_id: "reach"
        }
      }
    })";

struct Home : TestWorld {
  Home() : TestWorld(kCoil) {
    // Set first, because AddBuilding builds the world.
    Setup().isUserHomeworld = true;
    coil = &AddBuilding("coil", {20, 20});
    charges = coil->FindComponent<EntityBuildingCharges>();
  }

  TileEntity* coil;
  EntityBuildingCharges* charges;
};

bool ReachesFar(const TileEntity& entity) {
  return entity.Abilities().rangeMultiplier == 2;
}

TEST(EntityBuildingCharges, LevelsAreOfferedInTurnAndRunOutByTheClock) {
  Home home;
  EntityBuildingCharges& charges = *home.charges;
  std::vector<std::string> sounds;
  // The subscription is declared after `sounds`, so it ends before the list that its lambda writes
  // to.
  const Subscription listening =
      home.context.events.sound.Subscribe([&](const std::string& name) { sounds.push_back(name); });
  const auto offer = [&] { return charges.GetTitleText() + "/" + charges.GetChargeButtonText(); };

  EXPECT_EQ(offer(), "NOT CHARGED/Charge");
  EXPECT_EQ(charges.GetNextChargable()->costs.front().amount, 5);
  charges.SetCharges(1, home.now, true, false);
  EXPECT_EQ(offer(), "CHARGED/Over Charge");
  charges.SetCharges(2, home.now, true, false);
  // A fresh top level offers nothing; with one second of its 60 left, it can be refreshed.
  EXPECT_EQ(offer(), "/");
  home.now += 59s;
  home.Tick();
  EXPECT_EQ(offer(), "CHARGED/Refresh Charge");
  home.now += 1s;
  home.Tick();
  // The second level runs out to 0, not back to the first.
  EXPECT_EQ(charges.Charges(), 0);
  EXPECT_EQ(sounds, (std::vector<std::string>{"cnd_begin_overcharge_start",
                                              "cnd_begin_charge_start", "cnd_power_down_start"}));
  config::LayoutEntity written;
  charges.PopulateToLayoutTO(written);
  EXPECT_EQ(written.building->chargedTime, 0) << "a new login would bring none";
}

TEST(EntityBuildingCharges, EffectsFollowTheNeighboursAndRestDuringWork) {
  Home home;
  TileEntity& castle = home.AddBuilding("castle-1", {30, 30});
  TileEntity& west = home.AddBuilding("bolt-tower-1", {18, 20});
  TileEntity& far = home.AddBuilding("bolt-tower-1", {10, 12});
  TileEntity& untagged = home.AddBuilding("dynamo-1", {22, 20});
  // Ticks before it looks, so that a change just made to the coil or its surroundings has reached
  // the effects. The entities come in the order in which they were added.
  const auto strengthened = [&] {
    home.Tick(2);
    std::vector<TileEntity*> entities = home.World().Entities().All();
    std::erase_if(entities, [](const TileEntity* entity) { return !ReachesFar(*entity); });
    return entities;
  };
  home.charges->SetCharges(2, home.now, false, false);
  // The castle is far away and counts as the HQ. The dynamo touches the coil but isn't
  // strengthened, for want of the "buffable" flag.
  EXPECT_EQ(strengthened(), (std::vector{home.coil, &castle, &west}));
  EXPECT_FALSE(ReachesFar(untagged));

  // A neighbour that arrives after the charge was set gets the effect too.
  TileEntity& north = home.AddBuilding("bolt-tower-1", {20, 22});
  EXPECT_EQ(strengthened(), (std::vector{home.coil, &castle, &west, &north}));
  // From {10, 10} the coil, 2 tiles high, touches the tower at {10, 12} and has left the other two
  // behind.
  home.coil->Position().SetTopLeftPosition({10, 10, 0});
  EXPECT_EQ(strengthened(), (std::vector{home.coil, &castle, &far}));
  // Work on the coil suspends the effect on neighbours only; the coil and the castle keep theirs.
  // Removing the coil ends it for the castle as well.
  home.coil->Building()->StartBuilding();
  EXPECT_EQ(strengthened(), (std::vector{home.coil, &castle}));
  home.coil->Building()->FinishWork();
  EXPECT_EQ(strengthened(), (std::vector{home.coil, &castle, &far}));
  home.coil->Remove();
  EXPECT_TRUE(strengthened().empty());
}

TEST(EntityBuildingCharges, ALayoutsChargeCountsByTheClockOrByTheSnapshot) {
  const auto layout = FromText<config::VillageLayout>(R"(entities {
      type: LayoutEntityType_Building id: 1 entityId: "coil" x: 20 y: 20
      building { charges: 1 chargedTime: 5000 } })");
  const auto chargesIn = [](const TileWorld& world) {
    return world.Entities().GetEntityById(1)->FindComponent<EntityBuildingCharges>()->Charges();
  };
  // Charged at 5000 ms for 10 seconds, the coil still counts as charged at 15000 and no longer at
  // 15001. Neither world is ticked, so this is what loading the layout gives.
  for (const auto& [moment, left] : {std::pair{15'000, 1}, std::pair{15'001, 0}}) {
    TestWorld byClock(kCoil);
    byClock.now = UnixMsToDateTime(moment);
    byClock.Setup().layout = layout;
    EXPECT_EQ(chargesIn(byClock.World()), left);

    // This host's clock stays at its default, long after the charge ran out. The charge can only
    // be left if the replay goes by the snapshot's timestamp.
    TestHost yearsLater(kCoil);
    auto result =
        FromText<model::BattleResultTO>("attackerFaction: 'lumarch' defenderFaction: 'vorthane'");
    result.snapshotTimestamp = moment;
    const TileWorld replay(std::make_unique<ReplayWorldSetup>(yearsLater.host, layout, result));
    EXPECT_EQ(chargesIn(replay), left);
  }
}

}  // namespace
}  // namespace vorn
