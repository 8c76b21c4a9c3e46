/*
 * Sends troops into a world with StartEntrance and ticks until IsEntering turns false, checking
 * what holds on the way and after. One kind of entrance drives in as a vehicle and is stopped by
 * walls, the other flies in at a height. The tests also cover where an entrance ends early: at a
 * wall, in range of an enemy, or on a hit.
 */
#include "sim/movement/units/entity_entrance.h"

#include "sim/combat/abilities/attack_data.h"
#include "sim/combat/abilities/entity_abilities.h"
#include "sim/movement/plain_units.h"
#include "sim/movement/units/entity_form_change.h"
#include "sim/world/entity/entity_position.h"
#include "sim/world/entity/entity_status.h"

namespace vorn {
namespace {

class EntranceTest : public testing::Test {
 protected:
  // From (2.5, 10.5), at a tile for each tick.
  TileEntity& Deploy(std::string_view id, Vector2 to) {
    TileEntity& troop = field.AddTroop(id, {2.5f, 10.5f});
    troop.Entrance()->StartEntrance(to.x, to.y);
    return troop;
  }
  // False if the troop is still entering after that many ticks, so a stuck entrance fails the test
  // instead of hanging it.
  bool Arrives(const TileEntity& troop, int withinTicks = 60) {
    return field.TickUntil([&] { return !troop.IsEntering(); }, withinTicks);
  }

  TestWorld field{
      PlainUnits() + R"(
        entranceTemplates {
          id: "road" moveSpeed: 10 changeForm_id: "to-vehicle" transformedForm: TransformedFormType_Alt1
        }
        entranceTemplates { id: "sky" moveSpeed: 10 height: 3 ignoresWalls: true ignoredByDefences: true }
        abilities { id: "stretch" targets: AbilityTargets_Self })" +
      PlainTroop{.line = R"(speed: 2 techniques_id: "dawn-charge")",
                 .identity = R"(entrance_id: "road")",
                 .level = R"(abilityAfterEntrance_id: "stretch")"}
          .Named("car") +
      PlainTroop{.ability = "range { max: 5 } castTime: 1", .identity = R"(entrance_id: "sky")"}
          .Named("jet")};
};

TEST_F(EntranceTest, DrivesInAsAVehicleAndThenIsItselfAgain) {
  TileEntity& car = field.AddTroop("car", {2.5f, 10.5f});
  const EntityNavigation* own = car.Navigation();
  std::vector<config::TransformedFormType> forms;
  // Subscribed before the entrance starts, so that the change to Alt1 can't be missed.
  const Subscription watching = car.FormChange()->changedForm.Subscribe(
      [&](const FormChange& change, float) { forms.push_back(change.toForm); });
  car.Entrance()->StartEntrance(12, 10);
  EXPECT_TRUE(car.IsEntering());

  // Three of the 9.5 tiles are behind it by now, so it is still under way.
  field.Tick(3);
  EXPECT_NE(car.Navigation(), own);
  EXPECT_TRUE(car.HasTag("entering") && car.Targetable() && car.Position().Flying());
  EXPECT_FALSE(car.Abilities().canAutoCast);

  ASSERT_TRUE(Arrives(car, 10));
  // The tolerance in x takes in both the tile's edge at 12 and its middle at 12.5.
  EXPECT_TRUE(IsNear(car.CenterPosition(), {12, 10.5f, 0}, 0.6f));
  EXPECT_EQ(car.Navigation(), own);
  EXPECT_FALSE(car.HasTag("entering") || car.Position().Flying());
  EXPECT_TRUE(car.Abilities().canAutoCast);
  EXPECT_EQ(car.Abilities().queuedInstantAbility, field.data->GetAbilityById("stretch"));
  EXPECT_EQ(forms,
            (std::vector{config::TransformedFormType::Alt1, config::TransformedFormType::Main}));
}

TEST_F(EntranceTest, AWallStopsACarButNotAJet) {
  // A ring, so that there is no way round.
  for (float along = 0; along <= 10; ++along) {
    // Bricks at x 10 and 21 and at y 4 and 16 shut in the tiles around (16, 10), where both troops
    // are sent.
    for (const Vector2 at :
         {Vector2{10, 5 + along}, {21, 5 + along}, {11 + along, 4}, {11 + along, 16}}) {
      field.AddBuilding("brick", at);
    }
  }
  const TileEntity& car = Deploy("car", {16, 10});
  ASSERT_TRUE(Arrives(car));
  // The brick's tile spans x 10 to 11, so the car never got past it.
  EXPECT_LT(car.CenterPosition().x, 11);

  const TileEntity& jet = Deploy("jet", {16, 10});
  // Six tiles on, at about x 8.5, the jet is still short of the ring and at its full height.
  field.Tick(6);
  EXPECT_EQ(jet.CenterPosition().z, 3);
  EXPECT_FALSE(jet.Targetable());
  ASSERT_TRUE(Arrives(jet));
  EXPECT_GT(jet.CenterPosition().x, 15);
  EXPECT_EQ(jet.CenterPosition().z, 0);
  EXPECT_TRUE(jet.Targetable());
}

TEST_F(EntranceTest, DroppedOnAnEnemyItStopsInRangeAndTakesThatOn) {
  const TileEntity& chosen = field.AddBuilding("post", {25, 10});
  // The jet passes this one first, so taking the first enemy in reach would pick the wrong post.
  field.AddBuilding("post", {20, 12});
  const TileEntity& jet = Deploy("jet", {24.5f, 10.5f});
  ASSERT_TRUE(Arrives(jet));
  EXPECT_EQ(jet.TargetEntity(), &chosen);
  // The root of 5.75² - 3² leaves about 4.9 along the ground. It moves a whole tile in a tick, so
  // the tolerance allows for where the last step ends.
  EXPECT_NEAR(jet.CenterPosition().x, 21.2f, 0.7f);  // 5.75 away, 3 of them up
}

TEST_F(EntranceTest, AHitEndsIt) {
  // With this feature on, the hit below would not count.
  field.SetFeature(ClientFeatureType::IgnoreDamageDuringEntrance, false);
  // Some 27 tiles away, so that four ticks can't bring it there without the hit.
  TileEntity& car = Deploy("car", {30, 10});
  field.Tick(3);
  AttackData(nullptr, &car, 1, "", 0).ReceiveOnTarget();
  EXPECT_TRUE(Arrives(car, 1));
}

}  // namespace
}  // namespace vorn
