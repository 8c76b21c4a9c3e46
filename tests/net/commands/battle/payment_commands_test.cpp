/*
 * Sends a troop off on its return time, pays to skip the wait, and checks that the troop is back
 * at once and that the price is taken a single time, in logged-in and mocked play, with a price
 * and without.
 */
#include "net/commands/battle/payment_commands.h"

#include <gtest/gtest.h>

#include "model/army/troops/player_troops.h"
#include "model/army/troops/return_times.h"
#include "net/commands/battle/battle_client.h"

namespace vorn {
namespace {

TEST(PayToSkipTroopReturnTimeCommand, BringsTheTroopBackAndIsPaidOnceAlsoInMockedPlay) {
  const config::Resource price{config::ResourceType::Gold, 30};
  for (const Start start : {Start::LoggedIn, Start::Mocked}) {
    // The cast gives null the same type as &price, which the braced list needs to deduce its
    // element type.
    for (const config::Resource* cost : {&price, static_cast<const config::Resource*>(nullptr)}) {
      BattleClient client({.start = start});
      PlayerTroops& troops = client.User().Troops();
      const config::TroopTemplate* troop = client.Data().GetTroopById("lum-vanguard-1");
      model::BattleResultTO battle;
      // Used just now, so the wait has only begun and the troop can't be used yet.
      battle.troopLastUsedTimes = {{.troopId = troop->id, .lastUsedTime = client.Online().NowMs()}};
      troops.AddReturnTimes(battle);
      ASSERT_FALSE(CanTroopBeUsed(troops, troop->troopUpgradePath()));

      PayToSkipTroopReturnTimeCommand::CreateAndEnqueue(client.Online(), troop->id, cost, 9000);
      EXPECT_TRUE(CanTroopBeUsed(troops, troop->troopUpgradePath()));
      EXPECT_EQ(client.Last().payToSkipTroopReturnTime->timeSkipped, 9000);
      EXPECT_EQ(static_cast<bool>(client.Last().payToSkipTroopReturnTime->cost), cost != nullptr);
      client.Flush();
      // 100 - 30 = 70 after the flush; a second payment on the answer would leave 40.
      EXPECT_EQ(client.Stock(price.type), cost ? 70 : 100);
      EXPECT_EQ(client.Tracked("ig.skip").size(), cost ? 1u : 0u);
    }
  }
}

}  // namespace
}  // namespace vorn
