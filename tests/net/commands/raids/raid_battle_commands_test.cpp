/*
 * Plays a raid attack from the paid start to the saved result, and covers refusals, the restoring
 * of an interrupted raid and scouting. Attack and scouting commands work in two stages: Execute
 * queues the request, and once the reply is in, MakeWorldSetup turns it into a world setup or
 * returns null. AttackFort bundles these stages, and the client's Enter starts the battle from the
 * setup. Health numbers in the expectations go back to the replies written here as text.
 */
#include "net/commands/raids/raid_battle_commands.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "model/chat/chats_manager.h"
#include "model/chat/replay_sharing.h"
#include "model/events/user_event_points.h"
#include "model/profile/player_faction.h"
#include "net/commands/raids/raid_client.h"
#include "sim/battle/restored_battle.h"
#include "sim/battle/setups/attacks/raid_world_setup.h"

namespace vorn {
namespace {

using commands::LockAttemptStatus;

// 150 + 100 = 250 of 500 health are left, so the base is half destroyed on arrival. The damage
// shares of "0.5" and the 250 in the scouting test come from these numbers.
const std::string kDamagedFort = R"(
    buildingHealth { buildingId: 1 health: 150 totalHealth: 400 }
    buildingHealth { buildingId: 2 health: 100 totalHealth: 100 })";

// Uses kTillBase, as the campaign level in RaidClient does, so both describe the same layout.
std::string RaidOpponent() {
  return R"(battleId: "r1" battleType: BattleType_BTAllianceRaid player { villageLayout {)" +
         kTillBase + "} }";
}

// Sends the attack, answers it with the given lock status and returns the setup, or null when the
// command refuses. The lock expiry, read as milliseconds since 1970, falls in the year 2255, so it
// doesn't run out during a test.
std::unique_ptr<RaidWorldSetup> AttackFort(RaidClient& client, const std::string& status = "OK") {
  AttackRaidBaseCommand command(client.Online(), "endless", client.Fort());
  const VornServiceResult result = command.Execute();
  EXPECT_EQ(client.Last().attackRaidBase->baseId, "fort");
  client.Answer("attackRaidBase { lockExpirationTimeMs: 9000000000000 " + kDamagedFort +
                "playerToAttack {" + RaidOpponent() + "} lockAttemptStatus: LockAttemptStatus_" +
                status + "}");
  return command.MakeWorldSetup(result);
}

// Counts the lines in the alliance event channel, which is where the replay of a raid that counted
// ends up.
int64_t CountChat(RaidClient& client) {
  return std::ssize(client.Context().Chat().GetScopeChannel(ChatScope::AllianceEvent).Chats());
}

TEST(RaidBattle, IsPaidFoughtAndSavedWithWhatIsLeftOfTheBase) {
  RaidClient client;
  client.Enter(AttackFort(client));
  // RaidClient seeds three tokens and sets a cost of one, so 3 - 1 = 2 remain.
  EXPECT_EQ(client.Tokens(), 2);
  EXPECT_EQ(client.Tracked("raid.start").at(0).at("raid_total_percent_damage"), "0.5");

  client.Deploy();
  client.FightToTheEnd();
  // Kept as a local because save and saved below refer into it. The battle may queue other
  // requests too, hence the search by type.
  const std::vector<VornServiceReq> queued = client.Queued();
  const auto save = std::ranges::find(queued, ReqRepType::SaveRaid, &VornServiceReq::type);
  ASSERT_NE(save, queued.end());
  const commands::ReqSaveRaid& saved = *save->saveRaid;
  EXPECT_EQ(saved.eventId, "endless");
  EXPECT_EQ(saved.baseId, "fort");
  EXPECT_EQ(saved.buildingHealth.at(0).health, 0);
  EXPECT_GT(saved.battleResult->deltaEventPoints, 0);
  EXPECT_EQ(GetReplayScope(client.User(), *saved.battleResult), ChatScope::AllianceEvent);
  EXPECT_EQ(client.User().EventPoints().EventPoints(), saved.battleResult->deltaEventPoints);
  const AnalyticsParameters complete = client.Tracked("raid.complete").at(0);
  // The player took the remaining 250 of 500 health, which is 0.5 for him, while the base as a
  // whole is now down by 1.
  EXPECT_EQ(complete.at("raid_player_percent_damage"), "0.5");
  EXPECT_EQ(complete.at("raid_total_percent_damage"), "1");

  EXPECT_EQ(client.Director().saveState, BattleSaveState::Saving);
  // The state stays at Saving until Flush delivers this reply. The OK status marks the raid as
  // accepted, and the replay is looked for in the chat after that.
  client.server.replies[ReqRepType::SaveRaid] = [](const auto&, VornServiceResp& reply) {
    reply.saveRaid.Ensure().lockAttemptStatus = LockAttemptStatus::OK;
  };
  client.Flush();
  EXPECT_EQ(client.Director().saveState, BattleSaveState::Saved);
  EXPECT_EQ(CountChat(client), 1);
}

TEST(RaidBattle, ALockThatIsLostCostsNothingBeforeTheBattleAndIsToldAfterIt) {
  RaidClient client;
  // The reply holds a complete opponent, but the lock status decides: there is no setup, and all
  // three tokens stay.
  EXPECT_EQ(AttackFort(client, "EXPIRED"), nullptr);
  EXPECT_EQ(client.Tokens(), 3);

  std::vector<LockAttemptStatus> refusals;
  const Subscription onRefusal = client.Online().raids.saveRefused.Subscribe(
      [&](LockAttemptStatus status) { refusals.push_back(status); });
  // An error without a lock status is a refusal too, and subscribers are then given OK. A status
  // of OK in saveRefused therefore doesn't mean that the raid was saved.
  const std::pair<const char*, LockAttemptStatus> cases[] = {
      {"saveRaid { lockAttemptStatus: LockAttemptStatus_EXPIRED }", LockAttemptStatus::EXPIRED},
      {"status: RespStatus_SERVER_ERROR saveRaid {}", LockAttemptStatus::OK}};  // no reason
  for (const auto& [reply, why] : cases) {
    client.Enter(AttackFort(client));
    client.Deploy();
    client.Retreat();
    // The world is gone before the reply arrives, so the refusal has to reach the subscriber
    // without it.
    client.world.reset();
    client.Answer(reply);
    // The exchange empties the list, so the next pass sees only its own refusal.
    EXPECT_EQ(std::exchange(refusals, {}), std::vector{why});
  }
  EXPECT_EQ(CountChat(client), 0) << "of an attack that didn't count";
}

// A mate was quicker. When the castle falls, all falls.
TEST(RaidBattle, ThereIsNoneOverABaseThatIsDestroyed) {
  RaidClient client;
  // This is the health of building 2, while building 1 gives none and so stands at 0. The base has
  // 0 or 100 health left in total, and both count as destroyed because building 1 is down.
  for (const std::string other : {"0", "100"}) {
    // The attack reply and the earlier attack hold the same entries under different field names,
    // so the name is passed in.
    const auto ruin = [&](const std::string& list) {
      return list + "{ buildingId: 1 totalHealth: 400 }" + list +
             "{ buildingId: 2 totalHealth: 100 health: " + other + " }";
    };
    AttackRaidBaseCommand command(client.Online(), "endless", client.Fort());
    const VornServiceResult result = command.Execute();
    client.Answer("attackRaidBase {" + ruin("buildingHealth") + "playerToAttack {" +
                  RaidOpponent() + "} }");
    EXPECT_EQ(command.MakeWorldSetup(result), nullptr);
    // The reply names no lock status, so DESTROYED is what the client itself concludes from the
    // health.
    EXPECT_EQ(command.Refusal(), LockAttemptStatus::DESTROYED);
    EXPECT_EQ(client.Tokens(), 3);

    // The same ruin, now coming back as an earlier attack, must not be restored either.
    const auto attack = FromText<commands::PlayerToAttackTO>(
        RaidOpponent() + "allianceRaidBattleInfo { allianceRaidBaseId: 'fort'" +
        ruin("buildingHealthTOs") + "}");
    EXPECT_FALSE(RestorePreviousRaid(client.Online().Host(), attack));
  }
}

TEST(RaidBattle, IsRestoredWhileItsBaseIsPartOfTheEvent) {
  RaidClient client;
  auto attack = FromText<commands::PlayerToAttackTO>(RaidOpponent() + R"(
      expiry: 9000000000000
      allianceRaidBattleInfo {
        allianceRaidBaseId: "fort" buildingHealthTOs { buildingId: 1 health: 90 totalHealth: 400 }
        startBuildingHealthTOs { buildingId: 1 health: 150 totalHealth: 400 } })");
  client.world = RestorePreviousRaid(client.Online().Host(), attack);
  ASSERT_TRUE(client.world);
  // The value comes from the health at the start, 150, and not from the 90 that the base has by
  // now.
  EXPECT_EQ(client.world->Setup().GetPreBattleHealth(), 150);
  // Restoring isn't paid for again.
  EXPECT_EQ(client.Tokens(), 3);

  // RaidClient's event has no base of this id, so the attack that could be restored a moment ago
  // no longer can.
  attack.allianceRaidBattleInfo->allianceRaidBaseId = "ruin";
  EXPECT_FALSE(RestorePreviousRaid(client.Online().Host(), attack));
}

TEST(RaidScouting, ShowsTheBaseUnderThePlayersLikenessIfItIsStillThere) {
  RaidClient client;
  const auto scout = [&](const char* event, const char* base, const std::string& reply) {
    ScoutAllianceRaidBaseCommand command(client.Online(), event, base);
    const VornServiceResult result = command.Execute();
    client.Answer(reply);
    return command.MakeWorldSetup(result);
  };
  const std::string reply = "scoutRaidBase {" + kDamagedFort + "}";
  // Three ways to get no setup: another event, a base that the event doesn't have, and a reply
  // without the base's health.
  EXPECT_FALSE(scout("over", "fort", reply));
  EXPECT_FALSE(scout("endless", "ruin", reply));
  EXPECT_FALSE(scout("endless", "fort", ""));

  client.Enter(scout("endless", "fort", reply));
  // The base has no owner of its own to show, so the defender carries the player's name and the
  // faction opposite to his.
  const WorldPlayerInfo& defender = client.world->Setup().players[WorldSetup::DEFENDER_IDX];
  EXPECT_EQ(defender.name, client.User().Name());
  EXPECT_EQ(defender.faction, GetOppositeFaction(client.Context()));
  EXPECT_EQ(client.world->Setup().GetPreBattleHealth(), 250);
  EXPECT_TRUE(client.Queued().empty());
}

TEST(RaidScouting, MockedPlayVisitsTheOwnBase) {
  RaidClient client(Start::Mocked);
  ScoutAllianceRaidBaseCommand command(client.Online(), "endless", "fort");
  const VornServiceResult result = command.Execute();
  // Mocked play needs no scripted reply: Flush completes the command, and the setup has as many
  // entities as the player's own village.
  client.Flush();
  client.Enter(command.MakeWorldSetup(result));
  EXPECT_EQ(client.world->Setup().layout.entities.size(),
            client.User().PopulateToTO().villageLayout->entities.size());
}

}  // namespace
}  // namespace vorn
