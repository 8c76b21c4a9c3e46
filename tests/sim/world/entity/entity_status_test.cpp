/*
 * Follows an entity's health through attacks, ratio damage and changes of its maximum, and checks
 * the locks that make it busy. Status sets up a block with 1000 health and a brute who doubles his
 * damage, and Hit sends the brute's attack through AttackData, so multipliers and events act as in
 * a battle. The fixture is built anew for each test, so modes attached in one do not reach the
 * next.
 */
#include "sim/world/entity/entity_status.h"

#include <gtest/gtest.h>

#include "sim/combat/abilities/attack_data.h"
#include "sim/support/test_world.h"
#include "sim/world/entity/entity_owner.h"
#include "sim/world/world_entity_owners.h"

namespace vorn {
namespace {

class Status : public testing::Test {
 protected:
  void Hit(TileEntity& target, float damage) {
    AttackData(&brute, &target, damage, "", 0).ProduceAttack();
  }

  TestWorld field{R"(
      buildings { id: "block" width: 1 height: 1 base_entity { hp: 1000 } }
      troops { id: "brute" base_entity { hp: 100 damageMultiplier: 2 } })"};
  TileEntity& block = field.AddBuilding("block", {10, 10});
  TileEntity& brute = field.AddTroop("brute", {20, 20});
  EntityStatus& status = block.Status();
};

// Against himself the brute's 10 stay 10. Against the block they become 10 x 2 x 3 = 60 with his
// owner's power mode, and nothing once the block's owner has god mode.
TEST_F(Status, AnAttackIsMultipliedByTheAttackerAndHisOwnerButNotAgainstHimself) {
  Hit(brute, 10);
  EXPECT_EQ(brute.Status().Health(), 90);
  field.World().Owners().AttachPowerModeEffects(brute.Owner().Entity(), 3);
  Hit(block, 10);
  EXPECT_EQ(status.Health(), 940);
  field.World().Owners().AttachGodModeEffects(block.Owner().Entity());
  Hit(block, 10);
  EXPECT_EQ(status.Health(), 940);
}

// A negative hit heals: -5 doubled takes 1000 to 1010, which the first event still sees before the
// health is cut to its maximum. The owner is not told of it. The deadly hit likewise shows -10
// before 0, and a second one raises no events at all.
TEST_F(Status, TellsOfEachStepAndDiesOnce) {
  std::string told;
  const auto tell = [&](const char* what) {
    return [&, what](auto&&...) { told += what + std::to_string(int(status.Health())) + " "; };
  };
  const Subscription subscriptions[] = {
      status.receivedAttack.Subscribe(tell("hit")), status.healthChanged.Subscribe(tell("now")),
      status.killed.Subscribe(tell("killed")),
      block.Owner().ownedEntityReceivedAttack.Subscribe(tell("owner"))};
  Hit(block, -5);
  EXPECT_EQ(std::exchange(told, ""), "hit1010 now1000 ");
  Hit(block, 505);
  Hit(block, 505);
  EXPECT_EQ(told, "hit-10 now0 killed0 owner0 ");
  EXPECT_TRUE(block.IsRemoved());
}

TEST_F(Status, RatioDamageStopsAtItsFloor) {
  // Both arguments are shares of the maximum of 1000: 900 loses 250, 400 stops at the floor of
  // 250, and 200, already below it, is neither hurt nor raised.
  const std::pair<float, float> cases[] = {{900, 650}, {400, 250}, {200, 200}};
  for (const auto& [before, after] : cases) {
    status.SetHealth(before);
    status.DoRatioDamage(0.25f, 0.25f);
    EXPECT_EQ(status.Health(), after);
  }
}

TEST_F(Status, MoreMaximumHealsAndLessOnlyCuts) {
  status.SetHealth(800);
  // From 800 of 1000, adding 500 also heals by 500. The maximum then falls to 1400, which leaves
  // 1300 alone, and to 900, which cuts it.
  const std::pair<float, float> steps[] = {{500, 1300}, {-100, 1300}, {-500, 900}};
  for (const auto& [amount, health] : steps) {
    status.AddMaxhealth(amount);
    EXPECT_EQ(status.Health(), health);
  }
}

TEST_F(Status, AComponentIsNotKeptByItsOwnLock) {
  struct Stun : EntityComponent {
    EntityStatusBusyReason BusyReason() const override { return EntityStatusBusyReason::Stunned; }
  } own, stun;
  status.AddBusyLocker(own);
  // Locks are not counted: added twice, the component is released by a single removal below.
  status.AddBusyLocker(own);
  EXPECT_FALSE(status.BusyFor(&own));
  status.AddBusyLocker(stun);
  EXPECT_EQ(status.GetBusyReason(&own), EntityStatusBusyReason::Stunned);
  status.RemoveBusyLocker(own);
  status.RemoveBusyLocker(stun);
  EXPECT_FALSE(status.Busy());
}

}  // namespace
}  // namespace vorn
