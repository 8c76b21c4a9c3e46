/*
 * Follows the attacker's mana and his troops through battles that are played live. The mana tests
 * look at where it starts, at its two bounds and at who profits when an enemy gives some off. The
 * last test sends the troops away for a combiner and compares the ones that return with those that
 * left. Where no home is signed in, the attacker starts with 10 mana and a cap of 30, and the sums
 * in the tests build on that.
 */
#include "sim/battle/world_attacker_state.h"

#include <gtest/gtest.h>

#include "sim/battle/live_battle.h"
#include "sim/combat/entity_technique.h"
#include "sim/world/entity/entity_owner.h"

namespace vorn {
namespace {

struct PlainRaidSetup : BattleWorldSetup {
  using BattleWorldSetup::BattleWorldSetup;
  bool IsRaid() const override { return true; }
};

// Zero generators means that nobody signs in at all, not a home without generators. The home is
// complete before the attacker is first asked for.
template <class Setup>
std::pair<int32_t, int32_t> ManaAndCap(int generatorsAtHome) {
  LiveBattle<Setup> battle(R"(battleConfig { startingMana: 10 raidMana: 4 }
                              buildings { id: "generator" bonusStartMana: 1 maxMana: 7 })");
  if (generatorsAtHome > 0) {
    FakeHomeWorld& home = battle.SignIn();
    while (generatorsAtHome-- > 0) home.Build(*battle.data->GetBuildingById("generator"));
  }
  return {battle.Attacker().Mana(), battle.Attacker().MaxMana()};
}

TEST(WorldAttackerState, TheHomeBaseDecidesTheFirstManaAndItsCap) {
  EXPECT_EQ(ManaAndCap<BattleWorldSetup>(0), std::pair(10, 30));
  // One generator: 10 + 1 would be 11, but its cap of 7 cuts that down. Two give 10 + 2 = 12 under
  // a cap of 14. A raid starts with the raidMana of 4 and gets no bonus, though the cap still
  // counts the generators.
  EXPECT_EQ(ManaAndCap<BattleWorldSetup>(1), std::pair(7, 7));
  EXPECT_EQ(ManaAndCap<BattleWorldSetup>(2), std::pair(12, 14));
  EXPECT_EQ(ManaAndCap<PlainRaidSetup>(2), std::pair(4, 14));
}

TEST(WorldAttackerState, ManaStaysWithinItsBounds) {
  LiveBattle battle;
  WorldAttackerState& attacker = battle.Attacker();
  std::vector<int32_t> told;
  const auto onAdded = attacker.manaAdded.Subscribe([&](int32_t n, auto*) { told.push_back(n); });
  const auto onRemoved = attacker.manaRemoved.Subscribe([&](int32_t n) { told.push_back(n); });
  attacker.SpendMana(11);
  attacker.SpendMana(4);
  EXPECT_EQ(attacker.Mana(), 6);
  attacker.AddMana(INT32_MAX, nullptr);
  EXPECT_EQ(attacker.Mana(), 30);
  attacker.AddMana(-31, nullptr);
  EXPECT_EQ(attacker.Mana(), 0);
  // Spending 11 of 10 takes nothing and reports 0. Adding reports the amount asked for, not the
  // part that fitted: INT32_MAX on top of 6 ends at 30 without overflowing, and -31 ends at 0,
  // reported as an addition.
  EXPECT_EQ(told, (std::vector{0, 4, INT32_MAX, -31}));
}

TEST(WorldAttackerState, EverybodyWhoWantsItGetsAllTheManaOfAnEnemy) {
  struct Sponge final : ManaAwareEntity {
    int32_t Mana() const override { return mana; }
    int32_t MaxMana() const override { return 100; }
    bool CanAbsorbMana(const TileEntity&, int32_t offered) const override { return offered > 1; }
    // Takes the full amount, however many others are offered it too.
    void AbsorbMana(TileEntity&, int32_t total, std::span<ManaAwareEntity* const>) override {
      mana += total;
    }
    int32_t mana = 0;
  } sponge;
  LiveBattle battle;
  battle.Place("shed", 20, 20);
  WorldAttackerState& attacker = battle.Attacker();
  attacker.RegisterManaAware(sponge);
  // The second registration must not count, or the sponge would absorb twice.
  attacker.RegisterManaAware(sponge);

  attacker.GiveOffMana(battle.Building(1), 1);
  attacker.GiveOffMana(battle.Building(1), 2);
  attacker.GiveOffMana(battle.Deploy(battle.kVanguard), 4);
  battle.Building(1).Status().blockMana = true;
  attacker.GiveOffMana(battle.Building(1), 8);
  attacker.UnregisterManaAware(sponge);
  attacker.GiveOffMana(battle.Building(1), 16);
  // The attacker gets 1 and 2. The 4 come from his own troop and go to nobody, and blockMana keeps
  // the 8 and the 16 from him. The sponge refuses 1, takes 2 and, despite blockMana, 8; it has
  // left before the 16.
  EXPECT_EQ(attacker.Mana(), 10 + 1 + 2);
  EXPECT_EQ(sponge.Mana(), 2 + 8);
}

TEST(WorldAttackerState, TheTroopsLeaveForTheCombinerAndComeBackAsTheyWere) {
  LiveBattle battle;
  battle.Place("keep", 20, 20);
  battle.Deploy(battle.kBeacon, 14);
  TileEntity& before = battle.Deploy(battle.kVanguard);
  battle.Tick(60);
  // Values that a freshly deployed troop would not have, so that the end of the test can tell a
  // restored one from a new one.
  before.Status().SetHealth(123);
  before.Technique()->SetNumTimesTechniqueDone(3);
  WorldAttackerState& attacker = battle.Attacker();
  const EntityOwner& side = *battle.World().OffensiveOwner();

  battle.Player().AddCombinerDeploy(40, 20,
                                    *battle.data->GetCombinerLevelTemplateById("lum-zenith-2-1"));
  battle.TicksUntil([&] { return side.TroopCount() == 0; });
  EXPECT_TRUE(attacker.IsReturningToBattle(battle.Troop(battle.kVanguard)));
  const float clock = battle.Director().TimeSinceStart();
  EXPECT_EQ(battle.TicksUntil([&] { return side.TroopCount() > 0; }), 14);
  // Time slows down for the change: 13 ticks pass at 0.025 seconds and one at the full 0.1, which
  // makes 0.425.
  EXPECT_NEAR(battle.Director().TimeSinceStart() - clock, 13 * 0.025 + 0.1, 1e-4);
  EXPECT_FALSE(battle.Finished());

  ASSERT_TRUE(attacker.ActiveCombinerTroop());
  battle.Tick(20);
  // With the combiner's troop dead the attacker has nobody on the field for a while, and that must
  // not count as his defeat.
  attacker.ActiveCombinerTroop()->Status().SetHealth(0);
  battle.Tick(5);
  EXPECT_FALSE(battle.Director().FinishImminent()) << "the troops are coming back";
  battle.TicksUntil([&] { return !attacker.CombinerActive(); });
  EXPECT_FALSE(battle.Finished());
  EXPECT_EQ(side.TroopCount(), 2);
  const TileEntity& after = *battle.World().GetOffensiveUnitById(battle.kVanguard);
  // The troop that returns is a new entity with the old one's state. `before` is still read here,
  // so the world has to keep the old entity's memory after it has left the field.
  EXPECT_NE(after.Id(), before.Id());
  EXPECT_EQ(after.CenterPosition(), before.CenterPosition());
  EXPECT_EQ(after.Status().Health(), 123);
  EXPECT_EQ(after.Technique()->TechniqueLevel(), 2);
  EXPECT_EQ(after.Technique()->NumTimesTechniqueDone(), 3);
}

}  // namespace
}  // namespace vorn
