// All kinds of navigation together, in the largest base of the demo.
#include <gtest/gtest.h>

#include <algorithm>
#include <vector>

#include "records/config/combat.h"
#include "records/config/game.h"
#include "sim/battle/setups/world_session.h"
#include "sim/combat/abilities/cast_data.h"
#include "sim/combat/abilities/entity_abilities.h"
#include "sim/movement/units/entity_entrance.h"
#include "sim/support/test_world.h"
#include "sim/world/entity/entity_status.h"
#include "sim/world/world_entities.h"

namespace vorn {
namespace {

// More than there are kinds, so the first 12 kinds take part twice.
constexpr size_t kTroops = 30;
constexpr const char* kKinds[] = {
    "lum-vanguard-3", "lum-beacon-3",  "lum-courier-3", "lum-mender-3",      "lum-kestrel-3",
    "lum-prism-3",    "lum-rampart-3", "lum-mote-3",    "lum-lampwright-3",  "vor-marauder-3",
    "vor-cinder-3",   "vor-shade-3",   "vor-corvid-3",  "vor-broodwright-3", "vor-stitcher-3",
    "vor-twinfang-3", "vor-tremor-3",  "vor-gnat-3"};

// What one battle leaves behind, in values that outlive its world and can be compared with those
// of another.
struct Storm {
  std::vector<std::string> idle;  // troops that never cast
  bool razed = false;
  std::string log;
  std::vector<Vector3> finalPositions;
};

// Builds a new world on each call, so that nothing but the simulation itself could make two
// battles differ.
Storm StormTheLongWall() {
  TestWorld field;
  field.Setup().layout = *field.data->GetCampaignLevelById("long-wall")->layout;
  const EntityOwner& defender = *field.World().DefensiveOwner();

  std::vector<TileEntity*> troops;
  std::vector<Subscription> watching;
  std::vector<bool> fought(kTroops);
  for (size_t i = 0; i < kTroops; ++i) {
    const float x = 7 + static_cast<float>(i);
    TileEntity& troop = field.AddTroop(kKinds[i % std::size(kKinds)], {x, -5});
    if (troop.Entrance()) troop.Entrance()->StartEntrance(x, 1);
    troop.Status().AddMaxhealth(100000);  // so that only getting stuck can stop it
    troop.Status().SetHealth(100000);
    troops.push_back(&troop);
    // The index is captured by value, since the loop variable changes while the subscription lives
    // on.
    watching.push_back(troop.Abilities().onStartCast.Subscribe(
        [&fought, i](const config::AbilityTemplate&, CastData&) { fought[i] = true; }));
  }

  Storm storm;
  // Buildings without threat, or that can't be targeted, may remain standing without holding up
  // the end.
  const auto isWorthAttacking = [&](const TileEntity* entity) {
    return &entity->Owner() == &defender && entity->Status().threat > 0 && entity->Targetable();
  };
  // At ten ticks a second, 1800 ticks give the troops three minutes.
  storm.razed = field.TickUntil(
      [&] { return std::ranges::none_of(field.World().Entities().All(), isWorthAttacking); }, 1800);
  for (size_t i = 0; i < kTroops; ++i) {
    if (!fought[i]) storm.idle.push_back(troops[i]->TemplateAsTroop()->id);
    storm.finalPositions.push_back(troops[i]->CenterPosition());
  }
  storm.log = field.World().WorldSession().GetDebugLog();
  return storm;
}

// Stray state, such as an order that depends on addresses, would make the second battle drift from
// the first. The positions are compared exactly, since a tolerance would hide the beginning of
// such a drift. The log must not be empty, or two missing logs would count as equal.
TEST(StormingABase, ThirtyTroopsAllFightAndRazeItTheSameWayEachTime) {
  const Storm first = StormTheLongWall();
  EXPECT_EQ(first.idle, std::vector<std::string>());
  EXPECT_TRUE(first.razed);

  const Storm second = StormTheLongWall();
  EXPECT_FALSE(first.log.empty());
  EXPECT_TRUE(first.log == second.log);
  EXPECT_EQ(first.finalPositions, second.finalPositions);
}

}  // namespace
}  // namespace vorn
