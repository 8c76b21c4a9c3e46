// A client that fights, against a base of a keep and a till with 300 gold that doesn't shoot back.
#pragma once

#include <memory>
#include <string>
#include <utility>

#include "foundation/time/world_time.h"
#include "model/army/squads/player_squads.h"
#include "net/commands/battle/attack_player_command.h"
#include "net/support/test_client.h"
#include "sim/battle/battle_director.h"
#include "sim/battle/inputs/input_provider.h"
#include "sim/battle/setups/attacks/pvp_world_setup.h"
#include "sim/world/tile_world.h"

namespace vorn {

// Both buildings are named by the numeric ids here: kTillOwner puts its raidable gold in building
// 2, the till. The entityId values must match the building templates that WithTill adds.
inline const std::string kTillBase = R"(
    entities { type: LayoutEntityType_Building id: 1 entityId: "keep" x: 26 y: 20 building {} }
    entities { type: LayoutEntityType_Building id: 2 entityId: "till" x: 36 y: 20 building {} })";

// The inside of a playerToAttack message, so Search can wrap it in a reply and tests can parse it
// alone as a PlayerToAttackTO. Expected sums rest on these amounts: a win turns 100 gold into 100
// + 300 + 50 = 450, and a defeat turns 20 honour into 17.
inline const std::string kTillOwner = R"(
    battleId: "b7" battleType: BattleType_BTPvP villageSnapshotTimestamp: 77
    player { profile { clide: "you" name: "Ada" faction: "vorthane" }
             troopLevels { levels { troopId: "vor-cinder-1" assignedBuildingId: 9 }
                           levels { troopId: "vor-shade-1" } }
             villageLayout {)" + kTillBase +
                                      R"(} }
    raidable { buildings { buildingId: 2 type: RaidableBuildingType_Storage
                           resource { type: ResourceType_Gold amount: 300 } } }
    winResources { type: ResourceType_Honour amount: 10 }
    winResources { type: ResourceType_Gold amount: 50 }
    lossResources { type: ResourceType_Honour amount: -3 })";

class BattleClient : public TestClient {
 public:
  // WithTill runs before the base constructor, so the extra templates are already in the config
  // that TestClient is built from.
  explicit BattleClient(TestClientOptions options = {}) : TestClient(WithTill(std::move(options))) {
    User().resources.Set(config::ResourceType::Gold, 100);
    User().resources.Set(config::ResourceType::Honour, 20);
    User().Squads().GetActiveShuttle();  // the first squad is made and sent
    // Empties the queue of what the setup above caused, so a test finds its own commands in
    // Queued() and Last().
    Flush();
  }

  int32_t Stock(config::ResourceType type) { return User().resources.Get(type); }
  const config::BattleZoneTemplate* Zone() { return Data().GetBattleZoneConfigById("tills"); }
  // Needs a world, so Enter must have run and the world must not have been reset.
  BattleDirector& Director() { return *world->BattleDirector(); }

  // Null when it comes to nothing.
  std::unique_ptr<PVPWorldSetup> Search(AttackPlayerCommand&& command,
                                        const std::string& opponent = kTillOwner) {
    // Execute returns before there is a reply. Answer supplies it, and MakeWorldSetup can read the
    // result after that, so the three steps can't change places.
    const VornServiceResult result = command.Execute();
    Answer("findPlayerToAttack { playerToAttack {" + opponent + "} }");
    return command.MakeWorldSetup(result);
  }
  void Attack() { Enter(Search(FindPlayerToAttackPvPCommand(Online(), Zone()))); }
  void Enter(std::unique_ptr<WorldSetup> setup) {
    // The new world is built first and then replaces the old one, which is destroyed with its
    // director.
    world = std::make_unique<TileWorld>(std::move(setup));
  }

  void Tick(int ticks = 1) {
    for (int i = 0; i < ticks; ++i) world->Tick(Constants::WORLD_DELTA_TIME);
  }
  void Deploy(std::string_view troop = "lum-vanguard-1") {
    // This only hands the input to the provider; the tick that follows lets the world take it up.
    world->InputProvider()->AddTroopDeploy(43, 20, *Data().GetTroopById(troop), 1);
    Tick();
  }
  // Doesn't stop when the battle is decided: all 2000 ticks are called.
  void FightToTheEnd() { Tick(2000); }
  void Retreat() {
    Director().Retreat();
    Tick();
  }

  std::unique_ptr<TileWorld> world;

 private:
  static TestClientOptions WithTill(TestClientOptions options) {
    // Appended, so a caller's own config stays in front and may name these templates, as the
    // campaign level's layout does. The xpReward values add up to 30 + 4 = 34 for a base that is
    // wholly destroyed, which the tests multiply by their zone's or node's factor.
    options.moreConfig += R"(
        entityCommonTemplates { id: "keep" tags: "castle" physicalRadius: 0.9 }
        entityCommonTemplates { id: "till" physicalRadius: 0.9 }
        buildingUpgradePaths { id: "keep" entityCommon_id: "keep" }
        buildingUpgradePaths { id: "till" entityCommon_id: "till" }
        buildings { id: "keep" buildingUpgradePath_id: "keep" type: BuildingType_Castle width: 2
                    height: 2 defensiveValue: 1 mana: 2 xpReward: 30 base_entity { hp: 400 level: 4 } }
        buildings { id: "till" buildingUpgradePath_id: "till" width: 2 height: 2 defensiveValue: 1
                    mana: 1 xpReward: 4 base_entity { hp: 100 }
                    resourceStorageType: ResourceType_Gold resourceStorageAmount: 500 }
        battleZoneConfig { id: "tills" xpMultiplier: 1 recommendedPower: 250
            battleCost { type: ResourceType_Stones amount: 2 }
            rewards { [com.tavrin.vorn.config.currencyReward] {
                resource { type: ResourceType_Premium amount: 7 } } } }
        eventBattleZoneConfig { id: "fair" battleZoneConfig { id: "fair"
            battleCost { type: ResourceType_Stones amount: 3 } } })";
    return options;
  }
};

}  // namespace vorn
