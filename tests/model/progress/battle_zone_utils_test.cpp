/*
 * Checks the power that is assumed for a battle zone and the difficulty that follows from
 * comparing a power with the player's strongest squad. Both depend on the user: the first on the
 * skill factor, the second on troops and buildings.
 */
#include "model/progress/battle_zone_utils.h"

#include <gtest/gtest.h>

#include "model/army/troops/player_troops.h"
#include "model/context/demo_player.h"
#include "model/profile/player_faction.h"

namespace vorn {
namespace {

TEST(BattleZoneUtils, EstimatesThePowerOfAZoneThatRecommendsNone) {
  // A recommended power is taken as it stands. Otherwise the weakest power is divided by the skill
  // and brought to a step of 25: 1010 / 2 = 505 gives 500, and 125 / 2 = 62.5 gives 50. A skill as
  // small as 0.005 is not divided by, which leaves 1125.
  const struct {
    int32_t recommended, weakest;
    float skill, power;
  } cases[] = {{1, 1000, 2, 1},
               {0, 1010, 2, 500},
               {0, 1050, 2, 525},
               {0, 125, 2, 50},
               {0, 1125, 0.005f, 1125}};
  DemoPlayer player;
  for (const auto& c : cases) {
    config::BattleZoneTemplate zone;
    zone.recommendedPower = c.recommended;
    zone.powerRange.Ensure().min = c.weakest;
    player.user.skillFactor = c.skill;
    EXPECT_EQ(BattleZoneUtils::GetPower(&zone, player.user), c.power) << c.weakest;
  }
}

TEST(BattleZoneUtils, RatesABattleByThePowerOfTheUsersTroops) {
  DemoPlayer player;
  UserProfile& user = player.user;
  EXPECT_EQ(BattleZoneUtils::GetDifficulty(1, user, true)->id, "deadly") << "without troops";
  // A power of 0 has no difficulty at all, so callers must be ready for null.
  EXPECT_EQ(BattleZoneUtils::GetDifficulty(0, user, true), nullptr);

  const config::FactionConfig* faction = DemoGame().GetFactionConfigById("lumarch");
  user.Faction().SetFaction(faction);
  user.Troops().SetNewTroops(faction->seededTroops(), true, 1);
  player.World().Build(*DemoGame().GetBuildingById("hangar-1"));
  const auto power = static_cast<float>(user.Troops().GetMaxSquadPower());
  // With a squad power of 0, half and double would both be 0 and the two checks below would
  // compare nothing.
  ASSERT_GT(power, 0);
  EXPECT_EQ(BattleZoneUtils::GetDifficulty(power / 2, user, true)->id, "easy");
  EXPECT_EQ(BattleZoneUtils::GetDifficulty(power * 2, user, true)->id, "deadly");
}

}  // namespace
}  // namespace vorn
