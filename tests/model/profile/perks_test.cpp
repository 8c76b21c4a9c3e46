/*
 * Checks how perks add up in a collection and how those of an alliance reach its members. The
 * first test feeds a bare collection by hand. The second goes through joining, a later perk and
 * leaving, and reads the same perks object of the player after each step.
 */
#include <gtest/gtest.h>

#include "model/alliance/alliance.h"
#include "model/context/demo_player.h"
#include "model/profile/player_perks.h"

namespace vorn {
namespace {

using enum config::PerkModifierType;

config::ValueModifierPerk Perk(config::PerkModifierType type, float value) {
  config::ValueModifierPerk perk;
  perk.id = std::string(Name(type)) + std::to_string(value);
  perk.perkType = type;
  perk.value = value;
  return perk;
}

TEST(PerksCollection, SumsUpPerksOfOneType) {
  const auto small = Perk(OffensiveGoldBonus, 0.25f);
  const auto large = Perk(OffensiveGoldBonus, 0.5f);
  const auto members = Perk(AllianceMemberCapAdd, 2.9f);
  const auto fewer = Perk(AllianceLordCapAdd, -2.9f);
  PerksCollection perks;
  int invalidated = 0;
  const Subscription subscription = perks.invalidated.Subscribe([&] { ++invalidated; });
  // The small gold perk goes in twice by the same pointer. The second time neither announces
  // anything nor counts in the sum: 0.25 + 0.5 = 0.75, and 200 * 1.75 = 350.
  for (const auto* perk : {&small, &large, &small, &members, &fewer}) perks.Add(perk);
  EXPECT_EQ(invalidated, 4);  // one was there already

  EXPECT_EQ(perks.GetModifierValue(OffensiveGoldBonus), 0.75f);
  EXPECT_EQ(perks.GetMultipliedValue(OffensiveGoldBonus, 200), 350);
  // With no perk of the type, the caller's default comes back.
  EXPECT_EQ(perks.GetModifierValue(HarvestGoldBonus, 7), 7);
  EXPECT_EQ(perks.GetAddedValue(AllianceMemberCapAdd, int32_t{10}), 12);
  // The perk's value loses its fraction before it is added: -2.9 becomes -2 and gives 8, where
  // cutting 7.1 would give 7. An unsigned base is left as it is by a negative perk.
  EXPECT_EQ(perks.GetAddedValue(AllianceLordCapAdd, int32_t{10}), 8);
  EXPECT_EQ(perks.GetAddedValue(AllianceLordCapAdd, uint32_t{10}), 10u);

  perks.Remove(&large);
  EXPECT_EQ(perks.GetModifierValue(OffensiveGoldBonus), 0.25f);
}

// The demo's "deep-pockets" is for members of an alliance, "green-thumbs" for a castle of level 2.
TEST(PlayerPerks, AreThoseOfTheAllianceThatThePlayerMayUse) {
  DemoPlayer player;
  player.World().castleLevel = 1;
  Alliance alliance(player.context, "a", "Amber");
  alliance.Perks().Add(DemoGame(), {"deep-pockets", "green-thumbs", "no-such-perk"});
  const PlayerPerks& perks = player.user.Perks();
  EXPECT_EQ(perks.GetModifierValue(OffensiveGoldBonus), 0);

  player.user.JoinAlliance(alliance, nullptr);
  // An unknown id is dropped, while a perk whose requirement is not met stays listed and adds
  // nothing.
  EXPECT_EQ(perks.GetIds(), (std::vector<std::string>{"deep-pockets", "green-thumbs"}));
  EXPECT_EQ(perks.GetModifierValue(OffensiveGoldBonus), 0.1f);
  EXPECT_EQ(perks.GetModifierValue(HarvestGoldBonus), 0);

  alliance.Perks().Add(DemoGame(), {"thick-walls"});
  EXPECT_EQ(perks.GetModifierValue(DefensiveHpMultiplier), 0.05f);

  player.user.SetAllianceMembership(nullptr);
  EXPECT_EQ(perks.GetModifierValue(OffensiveGoldBonus), 0);
  EXPECT_TRUE(alliance.Members().All().empty());
}

}  // namespace
}  // namespace vorn
