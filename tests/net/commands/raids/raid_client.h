// A client whose alliance raids the base "fort", which is that of BattleClient.
#pragma once

#include <string>

#include "model/alliance/alliance_registry.h"
#include "model/context/live_fixture.h"
#include "net/commands/battle/battle_client.h"

namespace vorn {

class RaidClient : public BattleClient {
 public:
  // Joins the alliance first and then makes the raid live, as raid commands need both. The closing
  // Flush empties the queue, so a test starts with three tokens and sees only its own requests.
  explicit RaidClient(Start start = Start::LoggedIn) : BattleClient(WithFort(start)) {
    User().JoinAlliance(Context().Alliances().GetOrCreate("amber", "Amber"), nullptr);
    SetLive(Context(), EndlessEvent(R"(
        allianceRaidBases { id: "fort" templateId: "fort" reward { amount: 500 }
                            cost { type: ResourceType_AllianceRaidToken amount: 1 } }
        allianceRaidConfig { maximumRaidTokens: 5 seededRaidTokens: 3
                             raidTokenRechargeTimeSeconds: 600 })"));
    Flush();
  }

  int32_t Tokens() { return Stock(config::ResourceType::AllianceRaidToken); }
  // Refers into the current live config, so don't keep the reference across another SetLive.
  const liveconfig::AllianceRaidBase& Fort() {
    return Context().Live().pointsEvents.at(0).allianceRaidBases.at(0);
  }

 private:
  // Static because it supplies the argument of the base constructor, when no member can be used
  // yet. The base config and the level are added together, as level_id refers to the level.
  static TestClientOptions WithFort(Start start) {
    return {
        .moreConfig = R"(allianceRaidBaseConfig { id: "fort" level_id: "fort" name: "fort-name" }
                             campaignLevels { id: "fort" layout {)" +
                      kTillBase + "} }",
        .start = start};
  }
};

}  // namespace vorn
