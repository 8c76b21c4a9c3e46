#include <gtest/gtest.h>

#include "model/army/squads/player_squads.h"
#include "model/context/live_fixture.h"
#include "model/events/user_event_points.h"
#include "model/profile/perks_collection.h"
#include "records/support/text_records.h"
#include "screens/battle/results/battle_result_rewards.h"
#include "screens/battle/results/post_battle_manager.h"
#include "screens/shared/portraits/connect_portraits.h"
#include "sim/battle/battle_director.h"
#include "sim/battle/setups/attacks/battle_world_setup.h"
#include "sim/battle/setups/replays/replay_world_setup.h"
#include "sim/battle/setups/setup_queries.h"
#include "sim/world/tile_world.h"
#include "ui/support/ui_scene.h"

namespace vorn {
namespace {

using config::ResourceType;

constexpr char kPost[] = R"(
  buildings { id: "post" xpReward: 100 }
  battleZoneConfig { id: "steep" xpMultiplier: 1.5 }
  perks { id: "half-more" [com.tavrin.vorn.config.valueModifierPerk] {
    perkType: PerkModifierType_OffensiveGoldBonus value: 0.5 } })";

// "gold 200 [00FF00]+50%"
std::string Describe(const std::vector<BattleReward>& rewards) {
  std::string text;
  for (const BattleReward& reward : rewards) {
    text += std::string(Name(reward.resource.type)) + " " + std::to_string(reward.resource.amount) +
            reward.postfix + "\n";
  }
  return text;
}

TEST(BattleRewards, TellWhatAPerkAddsAndWhatEachTroopCanLearn) {
  UiScene scene({.moreConfig = kPost});
  BattleWorldSetup setup(Online().Host());
  const PerksCollection perks(Data(), {"half-more"});
  setup.players[WorldSetup::ATTACKER_IDX].perks = &perks;
  setup.raidable.Ensure().buildings.emplace_back().resource = {{ResourceType::Gold, 300},
                                                               {ResourceType::Alloy, 7}};
  setup.layout.entities.resize(10);
  for (config::LayoutEntity& entity : setup.layout.entities) {
    entity.entityId = "post";
    entity.building.Ensure();
  }
  PopulateToBattleSetup(User().Squads(), setup);
  setup.shuttle->ClearTroops();
  EXPECT_EQ(CalculatePossibleXPPerTroop(setup), 0);
  for (const char* id : {"lum-vanguard-1", "lum-beacon-1", "lum-mender-1"}) {
    setup.shuttle->AddTroop(*Data().GetTroopById(id), &User());
  }
  EXPECT_EQ(CalculatePossibleXPPerTroop(setup), 0);  // outside the zones
  setup.battleZone = Data().GetBattleZoneConfigById("steep");
  EXPECT_EQ(CalculatePossibleXPPerTroop(setup), 499);
  EXPECT_EQ(Describe(GetRewardsToWin(setup)), "Gold 200 [00FF00]+50%\nAlloy 7\n");
}

// They were counted when the battle ended, and by now the event is over for him.
TEST(BattleRewards, HoldThePointsThatHaveWonTheLastPrizeOfAnEvent) {
  UiScene scene;
  SetLive(Online().Context(),
          EndlessEvent("maxEventRunThroughs: 1 totaliserRewards { eventPointsRequired: 7 }"));
  User().EventPoints().SetPoints(7);
  model::BattleResultTO result;
  result.attackerClide = User().clide;
  result.deltaEventPoints = 7;
  TileWorld replay(std::make_unique<ReplayWorldSetup>(Online().Host(), config::VillageLayout(),
                                                      std::move(result)));
  replay.BattleDirector()->OnEndedInput();
  replay.BattleDirector()->attackerWon = true;
  EXPECT_EQ(Describe(GetRewardsWon(*replay.BattleDirector())), "EventPoints 7\n");
}

TEST(BattleResult, OfOthersSaysWhoWonAndCountsNoPointsForTheUser) {
  UiScene scene({.moreConfig = kPost}, ConnectPortraits);
  const auto base = FromText<config::VillageLayout>(R"(
      entities { type: LayoutEntityType_Building id: 1 entityId: 'post' building {} })");
  auto setup =
      std::make_unique<ReplayWorldSetup>(Online().Host(), base, FromText<model::BattleResultTO>(R"(
          attackerClide: 'corwin' attackerName: 'Corwin' attackerFaction: 'lumarch'
          defenderClide: 'tansy' defenderName: 'Tansy' defenderFaction: 'vorthane'
          type: BattleType_BTAllianceRaid deltaEventPoints: 27)"));
  setup->buildingHealth = {{.buildingId = 1, .health = 300, .totalHealth = 600}};
  TileWorld replay(std::move(setup));
  Online().Host().primary = &replay;
  replay.BattleDirector()->attackerWon = true;
  EXPECT_EQ(Describe(GetRewardsWon(*replay.BattleDirector())), "");
  PostBattleManager::Show(replay);
  scene.RunFrames(2);
  EXPECT_EQ(scene.TextOf("defeatedWhoLabel"), "Corwin defeated [ee4444]Tansy[-]");
  EXPECT_EQ(scene.TextOf("destructionLabel"), "50% destruction");  // as a raid counts it
  scene.ui.CloseAllDialogs();
  Online().Host().primary = nullptr;
}

}  // namespace
}  // namespace vorn
