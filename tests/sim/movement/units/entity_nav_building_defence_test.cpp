/*
 * Checks how a defensive building picks and keeps its target. A search draws one random number, so
 * the tests count searches by the world's draws. They show that a building holds on to its target
 * while that is in range, and that the number of searches in one tick is limited.
 */
#include "sim/movement/units/entity_nav_building_defence.h"

#include <algorithm>

#include "sim/movement/plain_units.h"
#include "sim/world/entity/entity_position.h"

namespace vorn {
namespace {

class DefenceTest : public testing::Test {
 protected:
  uint32_t Draws() { return field.World().RandomDrawCount(); }

  // Its shot never lands.
  TestWorld field{
      PlainBuilding{.ability = R"(range { min: 1 max: 6 } preferences: "sweet" cooldown: 999
                                  StartAbilityCooldown: true)"}
          .Named("tower") +
      PlainTroop{.line = "speed: 0"}.Named("statue") +
      PlainTroop{.common = "physicalRadius: 0.25 threat: 0", .line = "speed: 0"}.Named("meek") +
      PlainTroop{.common = R"(physicalRadius: 0.25 tags: "sweet")", .line = "speed: 0"}.Named(
          "sweet")};
};

TEST_F(DefenceTest, KeepsItsTargetWithoutSearchingUntilThatLeavesTheRange) {
  const TileEntity& tower = field.AddBuilding("tower", {10, 10});
  const uint32_t draws = Draws();
  field.Tick(5);
  EXPECT_EQ(Draws(), draws);  // no enemy, no search

  // Of the four, this one is inside the minimum range and the meek one, though nearer than the
  // chosen, has a threat of 0. That leaves 3.5 tiles against 4.5.
  field.AddTroop("statue", {11.5f, 10.5f});  // too close
  field.AddTroop("meek", {10.5f, 13});
  TileEntity& near = field.AddTroop("statue", {14, 10.5f});
  field.AddTroop("statue", {10.5f, 6});
  field.Tick();
  EXPECT_EQ(tower.TargetEntity(), &near);

  // Its tag is the one the tower prefers, but that counts in a search, and none is due while the
  // old target stays in range.
  const TileEntity& sweet = field.AddTroop("sweet", {4, 10.5f});
  field.Tick(30);
  EXPECT_EQ(tower.TargetEntity(), &near);
  EXPECT_EQ(Draws(), draws + 1);

  // Now 7.5 tiles away and beyond the range of 6, which forces a new search.
  near.Position().SetCenterPosition({18, 10.5f, 0});
  field.Tick();
  EXPECT_EQ(tower.TargetEntity(), &sweet);
}

TEST_F(DefenceTest, OnlySixSearchInOneTick) {
  std::vector<const TileEntity*> towers;
  // Seven towers, one more than may search in a tick.
  for (float x = 7; x < 14; ++x) towers.push_back(&field.AddBuilding("tower", {x, 10}));
  // Within reach of each tower: the outermost are about 4.6 tiles away.
  field.AddTroop("statue", {10.5f, 14});
  const auto aiming = [&] {
    return std::ranges::count_if(
        towers, [](const auto* tower) { return tower->TargetEntity() != nullptr; });
  };
  field.Tick();
  EXPECT_EQ(aiming(), 6);
  EXPECT_EQ(towers.front()->TargetEntity(), nullptr);  // the oldest ticks last
  field.Tick();
  // The one left over was put off by a tick, not forgotten.
  EXPECT_EQ(aiming(), 7);
}

}  // namespace
}  // namespace vorn
