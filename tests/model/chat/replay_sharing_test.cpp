/*
 * Finds the war node a replay belongs to: "foe" holds "gate", the first node of the player's
 * alliance, so the action carries 1.
 */
#include "model/chat/replay_sharing.h"

#include <gtest/gtest.h>

#include "model/contests/contest_fixture.h"

namespace vorn {
namespace {

TEST(ReplaySharing, ABattleOfTheWarNamesItsBase) {
  ContestPlayer player;
  player.Load(player.State("war", "fight", kWarProgress));
  auto battle = FromText<model::BattleResultTO>(
      R"(type: BattleType_BTWar defenderClide: "foe" defenderName: "Foe")");
  EXPECT_EQ(MakeShowReplayAction(player.user, battle).warNode, 1);
  // Only the id changes here; the name still matches.
  battle.defenderClide = "a-namesake";
  EXPECT_EQ(MakeShowReplayAction(player.user, battle).warNode, 0);
}

}  // namespace
}  // namespace vorn
