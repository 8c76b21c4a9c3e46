/*
 * Builds one battle of each kind and checks that its rules are the same whether they are read from
 * the live world or worked out from the saved result. Each setup goes into the client, is
 * compared, and is then ended by a retreat, since the second comparison needs the result. A replay
 * has only that result to go by, so a difference here would let it run under other rules than the
 * battle did.
 */
#include "sim/battle/setups/battle_rules.h"

#include <gtest/gtest.h>

#include "model/alliance/alliance_registry.h"
#include "sim/battle/setups/attacks/campaign_world_setup.h"
#include "sim/battle/setups/attacks/pvp_world_setup.h"
#include "sim/battle/setups/attacks/raid_world_setup.h"
#include "sim/battle/setups/small_client.h"

namespace vorn {
namespace {

TEST(BattleRules, ABattleAndItsRecordingHaveTheSame) {
  SmallClient client(R"(leagueLevels { id: "second" level: 2 }
                        campaignLevels { id: "camp" layout {)" +
                     kSmallBase + "} }");
  client.user.PopulateFromTO(
      FromText<model::PlayerTO>("profile { clide: 'me' faction: 'lum' } alliance { league: 2 }"),
      false);
  const auto attack = [&](const std::string& type) {
    return PVPWorldSetup::Create(client.host, SmallClient::Opponent("villageSnapshotTimestamp: 77 "
                                                                    "battleType: BattleType_" +
                                                                    type));
  };
  // The rules hold a pointer into the game data, so the expected league has to be this very entry
  // and not a copy.
  const config::LeagueLevelConfig* league = &client.data->leagueLevels[0];
  auto war = attack("BTWar");
  war->SetUpForWar("node");
  auto level = std::make_unique<CampaignWorldSetup>(client.host, client.data->campaignLevels[0]);
  auto raid =
      RaidWorldSetup::Create(client.host, SmallClient::Opponent("villageSnapshotTimestamp: 77"),
                             {.lockExpiry = client.now + std::chrono::hours(1)});
  // Only the attacks made through PVPWorldSetup keep the snapshot time. The raid's opponent also
  // says 77, yet its rules expect 0.
  struct {
    const char* name;
    std::unique_ptr<BattleWorldSetup> setup;
    BattleRules rules;
  } cases[] = {
      {"player", attack("BTPvP"), {.snapshotTimestamp = 77}},
      {"event", attack("BTPointEvent"), {.snapshotTimestamp = 77}},
      {"war",
       std::move(war),
       {.canHaveUpgradingState = false, .snapshotTimestamp = 77, .league = league}},
      {"campaign",
       std::move(level),
       {.snapshotTimestamp = 0, .takesOutpostTroopsFromLayout = true}},
      {"raid",
       std::move(raid),
       {.snapshotTimestamp = 0, .hasStrongholdDamage = false, .countsHealth = true}},
  };
  // The binding is a non-const reference because every setup is moved into the client, which
  // leaves the pointer in the table empty.
  for (auto& [name, setup, rules] : cases) {
    client.Build(std::move(setup));
    EXPECT_TRUE(client.world->Rules() == rules) << name;
    client.Retreat();
    EXPECT_TRUE(GetBattleRules(*client.data, client.Result()) == rules) << name;
  }
}

}  // namespace
}  // namespace vorn
