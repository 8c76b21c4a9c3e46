/*
 * Checks which troops stroll over a home base, in what order they come, and how they react to
 * upgrades, power cores and a level up. LivelyHome logs a player in with a roster, events are
 * raised on his profile, and the loads that the controller asks for are completed by hand, so a
 * test can look at the base while one is pending. The last test does the like for a visited base,
 * which has another controller.
 */
#include "sim/home/life/canvas_troop_controller.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <set>

#include "config/entities/troops.h"
#include "model/army/power_cores/player_power_cores.h"
#include "model/army/troops/player_troops.h"
#include "model/profile/player_info.h"
#include "sim/battle/setups/visits/visit_world_setup.h"
#include "sim/home/life/lively_home.h"
#include "sim/movement/home/drone_nav.h"
#include "sim/world/entity/entity_position.h"

namespace vorn {
namespace {

using Names = std::multiset<std::string>;

// Two of the five share the vanguard identity, the mender guards the outpost with id 2, and the
// cinder belongs to the other faction. A Lumarch base can therefore show three of them.
constexpr char kRoster[] = R"(
  levels { troopId: "lum-vanguard-1" } levels { troopId: "lum-vanguard-prime-1" }
  levels { troopId: "lum-beacon-1" } levels { troopId: "lum-mender-1" assignedBuildingId: 2 }
  levels { troopId: "vor-cinder-1" })";

const std::string kStrolledBase = Standing(1, "castle-1", 20, 20) +
                                  Standing(2, "outpost-1", 30, 30) +
                                  Standing(3, "space-bridge-1", 10, 15);

// A multiset, so that an identity that was spawned twice does not pass for one.
Names IdentitiesIn(const TileWorld& world) {
  Names names;
  for (const TileEntity* entity : world.Entities().All()) {
    if (entity->IsRemoved() || !entity->FindComponent<CanvasTroopNav>()) continue;
    EXPECT_LT(entity->Id(), 0);  // or it could be taken for a building
    names.insert(GetTroopIdentity(entity->TemplateAsTroop())->id);
  }
  return names;
}

// Raises the event alone and leaves the roster as it is.
void Announce(LivelyHome& home, const std::string& troopId) {
  home.user.Troops().upgradeFinished.Raise(
      -1, std::make_shared<model::TroopLevelTO>(model::TroopLevelTO{.troopId = troopId}));
}

TEST(CanvasTroopController, SpawnsEachIdentityOfTheFactionOnceAndGuardsFirst) {
  // With room for one the mender comes, though it is fourth in the roster, because guards go
  // first. With room for nine, three come: the cinder is of the wrong faction and the second
  // vanguard has the same identity.
  const struct {
    int32_t limit;
    Names expected;
  } cases[] = {{0, {}}, {1, {"lum-mender"}}, {9, {"lum-beacon", "lum-mender", "lum-vanguard"}}};
  for (const auto& c : cases) {
    LivelyHome home;
    home.Screen().maxTroops = c.limit;
    home.LogIn(kStrolledBase, kRoster);
    EXPECT_EQ(IdentitiesIn(home.World()), c.expected);
  }
}

TEST(CanvasTroopController, AGuardStaysWithItsOutpostThroughAnUpgrade) {
  LivelyHome home;
  home.LogIn(kStrolledBase, kRoster);
  home.Building(2).DebugUpgrade();
  // The upgrade replaced the outpost's entity, so the guard must now point at the new one.
  EXPECT_EQ(home.Troops().Strollers().front()->AssignedOutpost(), FindHomeBuilding(home.user, 2));
}

TEST(CanvasTroopController, ANewcomerWalksInWhenLoadedAndTheOldestOffDutyLeaves) {
  LivelyHome home;
  home.Screen().maxTroops = 2;
  home.LogIn(kStrolledBase, kRoster);
  Announce(home, "lum-prism-1");
  home.Tick(3);
  // The same newcomer is announced twice and one of the other faction once, which may not lead to
  // more than the one load.
  Announce(home, "lum-prism-1");
  Announce(home, "vor-cinder-1");
  home.Building(1).DebugUpgrade();
  home.Tick(3);
  ASSERT_EQ(home.Screen().loads.size(), 1u);
  EXPECT_FALSE(IdentitiesIn(home.World()).contains("lum-prism"));

  home.Screen().loads[0]();
  home.Tick();
  // The base has room for two, so the newcomer takes the place of the one who is not on guard.
  EXPECT_EQ(IdentitiesIn(home.World()), (Names{"lum-mender", "lum-prism"}));
  // The newcomer starts at the corner of the space bridge, at 10, 15.
  EXPECT_EQ(ToVector2(home.Troops().Strollers().back()->CenterPosition()), (Vector2{10, 15}));
}

TEST(CanvasTroopController, OneWhoIsThereCheersItsUpgradeButComesAnewWithACore) {
  LivelyHome home;
  home.LogIn(kStrolledBase, kRoster);
  // Guards come first, so the front stroller is the mender.
  TileEntity& mender = home.Troops().Strollers().front()->Entity();
  const Animations animations(mender);

  Announce(home, "lum-mender-2");
  home.Tick();
  EXPECT_EQ(std::ranges::count(animations.names, "Celebrate"), 1);
  EXPECT_TRUE(home.Screen().loads.empty());

  // A core changes how the troop looks, so it is loaded again and a new entity takes over its
  // post. The old one must be gone, or there would be two menders.
  home.user.PowerCores().assignedToTroop.Raise(mender.TemplateAsTroop()->troopUpgradePath());
  home.Tick();
  home.Screen().loads.at(0)();
  home.Tick();
  EXPECT_TRUE(mender.IsRemoved());
  EXPECT_EQ(IdentitiesIn(home.World()).count("lum-mender"), 1u);
  EXPECT_EQ(home.Troops().Strollers().back()->AssignedOutpost(), FindHomeBuilding(home.user, 2));
}

TEST(CongaSetPiece, ALevelUpLinesTheTroopsUpForAWhileIfTheFeatureIsOn) {
  for (const bool enabled : {true, false}) {
    LivelyHome home;
    home.SetFeature(ClientFeatureType::Conga, enabled);
    home.LogIn(kStrolledBase, kRoster);
    // For how many of so many ticks all are close together.
    const auto ticksInLine = [&](int ticks) {
      int count = 0;
      for (int i = 0; i < ticks; ++i) {
        home.Tick();
        const auto& strollers = home.Troops().Strollers();
        count += std::ranges::all_of(strollers, [&](const CanvasTroopNav* stroller) {
          return stroller->Position().IsInRange(strollers.front()->Entity(), 3);
        });
      }
      return count;
    };

    home.user.Info().levelChanged.Raise();
    // The line has to hold for more than half of 160 seconds with the feature on, and may not with
    // it off. Comparing with the flag checks both.
    EXPECT_EQ(ticksInLine(1600) > 800, enabled);
    home.Tick(400);
    // After 40 more seconds the troops must have scattered, so a line that never ends fails as
    // well.
    EXPECT_LT(ticksInLine(600), 100);
  }
}

TEST(VisitModeTroopController, ShowsTheOwnersTroopsOfBothFactionsAndHisDrones) {
  LivelyHome home;
  auto visited = std::make_unique<PlayerProfile>(home.context);
  visited->Troops().PopulateFromTroopsTO(FromText<model::TroopLevelsTO>(kRoster));
  // The setup takes over the visited profile, so it must not be used through the old pointer after
  // this.
  const TileWorld world(std::make_unique<VisitWorldSetup>(
      home.host, FromText<config::VillageLayout>(Standing(1, "drone-pad-1", 5, 5)),
      std::move(visited), 0));

  EXPECT_EQ(IdentitiesIn(world), (Names{"lum-beacon", "lum-mender", "lum-vanguard", "vor-cinder"}));
  EXPECT_TRUE(world.Entities().All().back()->FindComponent<DroneNav>());
}

}  // namespace
}  // namespace vorn
