// A player's life from the first start on: everything that belongs to a player has to work together
// and to survive until the next start.
#include <gtest/gtest.h>

#include <filesystem>

#include "foundation/logging/captured_log.h"
#include "model/army/power_cores/player_power_cores.h"
#include "model/army/squads/player_squads.h"
#include "model/army/troops/player_troops.h"
#include "model/context/demo_player.h"
#include "model/context/player_actions.h"
#include "model/profile/player_faction.h"
#include "model/profile/player_info.h"
#include "model/profile/player_stats.h"
#include "model/progress/user_quests.h"
#include "model/requirements/requirements.h"
#include "model/rewards/user_boosts.h"
#include "model/rewards/user_records.h"
#include "records/config/reward.h"
#include "records/record.h"

namespace vorn {
namespace {

using config::ResourceType;

// A device with the copy of the profile that it keeps between two starts.
class PlayerLife : public testing::Test {
 protected:
  PlayerLife() { std::filesystem::remove_all(path_); }
  ~PlayerLife() override { std::filesystem::remove_all(path_); }

  std::unique_ptr<DemoPlayer> Start() const {
    auto player = std::make_unique<DemoPlayer>();
    player->context.device.userStore.emplace(Folder(path_), "test");
    player->context.ports.makeHomeWorld = [](const config::VillageLayout& layout, PlayerProfile&) {
      auto world = std::make_unique<FakeHomeWorld>();
      world->layout = layout;
      for (const config::LayoutEntity& entity : layout.entities) {
        world->Build(*DemoGame().GetBuildingById(entity.entityId));
      }
      return world;
    };
    player->user.SetWorld(nullptr);
    player->user.Load(/*canCreateNew=*/true);
    return player;
  }

  const std::filesystem::path path_ = std::filesystem::path(testing::TempDir()) / "player_life";
  CapturedLog log_;
};

void Win(UserProfile& user, const std::string& troopId, int32_t xp) {
  model::BattleResultTO result;
  model::TroopExperienceEarnedTO& earned = result.troopsExperienceEarned.emplace_back();
  earned.troopId = troopId;
  earned.xpEarned = xp;
  user.Stats().AddStat("offence-won", 1);
  user.Troops().AddExperience(result);
  user.resources.Add(ResourceType::Gold, 50);
  user.resources.Add(ResourceType::PlayerXp, 15);
}

TEST_F(PlayerLife, GoesOnAfterARestart) {
  const auto player = Start();
  UserProfile& user = player->user;
  user.Faction().SetFaction(DemoGame().GetFactionConfigById("lumarch"));
  EXPECT_EQ(user.resources.Get(ResourceType::Gold), 1000);

  // Ten victories make a quest, the second level of the player, and a veteran.
  const auto quest = user.Quests().GetQuestStatus("quest-victories");
  for (int i = 0; i < 10; ++i) {
    EXPECT_FALSE(quest->CanComplete());
    Win(user, "lum-vanguard-1", 12);
  }
  EXPECT_EQ(user.resources.Get(ResourceType::Gold), 1500);
  EXPECT_EQ(user.Info().Level(), 2);
  EXPECT_EQ(user.resources.Get(ResourceType::PlayerXp), 50);  // 100 of 150 were spent
  EXPECT_EQ(user.resources.Get(ResourceType::Premium), 110);  // with the reward for the level
  ASSERT_TRUE(quest->CanComplete());
  quest->Complete();
  EXPECT_TRUE(quest->IsCompleted());
  ASSERT_EQ(user.Boosts().GetOwnedBoosts().size(), 1u);
  EXPECT_EQ(user.Boosts().GetOwnedBoosts()[0].count, 2);

  // The veteran is upgraded. His experience is enough for that, without a workshop.
  const config::TroopTemplate* upgraded = DemoGame().GetTroopById("lum-vanguard-2");
  Requirements::Eval(Requirements::GetTroopPredicate(*upgraded, user, true, false), {user})
      .Act([&](RequirementActionResult result) {
        ASSERT_TRUE(result.success);
        player->context.Actions().UpgradeTroopInstant(user, "lum-vanguard-1");
      });
  EXPECT_EQ(user.Troops().GetTroopLevelByUpgradePathId("lum-vanguard")->xp, 20);

  // It leads the squad, and a power core makes it stronger still.
  const config::TroopTemplate* squad[] = {upgraded, DemoGame().GetTroopById("lum-beacon-1")};
  user.Squads().SaveSquadToIndex(0, squad);
  user.Squads().UpdateBattleSetups();
  const int32_t power = user.Squads().GetCurrentSquadPower();
  config::PowerCoreReward core;
  core.powerCoreTemplate_id = "whetstone";
  core.powerCoreIds = {"core-1"};
  veskel::Link(core, DemoGame().Root());
  EXPECT_TRUE(user.Records().ApplyReward(core).applied);
  user.PowerCores().AssignCoreToTroop("core-1", "lum-vanguard");
  EXPECT_GT(user.Squads().GetCurrentSquadPower(), power);

  user.Save();
  const auto later = Start();
  EXPECT_EQ(veskel::ToJson(later->user.PopulateToTO()), veskel::ToJson(user.PopulateToTO()));
  EXPECT_EQ(later->user.Squads().GetCurrentSquadPower(), user.Squads().GetCurrentSquadPower());
  EXPECT_EQ(later->user.Boosts().GetOwnedBoosts()[0].count, 2);
  EXPECT_TRUE(later->user.Quests().IsQuestCompleted("quest-victories"));
}

}  // namespace
}  // namespace vorn
