/*
 * Follows a player's campaign progress from the stored form to live groups and nodes and back, and
 * then into starting a battle. Stored progress is matched by id against the config, so each test
 * first builds its GameData and then a player on it. Play goes through the user interface and
 * actions ports, and stubs write their calls into one log, so the text left there shows how far an
 * attempt got.
 */
#include "model/progress/user_campaign.h"

#include <gtest/gtest.h>

#include "foundation/logging/captured_log.h"
#include "model/army/troops/player_troops.h"
#include "model/context/demo_player.h"
#include "model/context/player_actions.h"
#include "model/context/player_ui.h"
#include "model/profile/player_faction.h"
#include "records/record.h"
#include "system/files/packaged_resources.h"

namespace vorn {
namespace {

using config::ResourceType;

// The demo game with a second campaign, "second-light", which is as good as the first.
config::GameConfig MakeConfig() {
  const std::string bytes = PackagedResources().Read("gameconfig").value();
  auto game = veskel::FromBytes<config::GameConfig>(bytes);
  // A copy, so changing its id leaves the first campaign alone. Its nodes keep their ids, which is
  // why second-light is played with first-light-1 below.
  config::CampaignGroup second = game.campaignGroups.front();
  second.id = "second-light";
  second.equivalentCampaigns_id = {"first-light"};
  game.campaignGroups.push_back(second);
  return game;
}

// Builds stored progress in which each node named is already won.
model::PlayedCampaignGroupTO Played(std::string group, std::vector<std::string> nodesWon) {
  model::PlayedCampaignGroupTO to;
  to.groupId = std::move(group);
  for (std::string& node : nodesWon) {
    model::PlayedCampaignNodeTO& played = to.playedNodes.emplace_back();
    played.nodeId = std::move(node);
    played.completed = true;
  }
  return to;
}

// With first-light-1 won, first-light-2 becomes the current node and the won one can no longer be
// played.
TEST(UserCampaign, GoesOnWhereThePlayerWas) {
  CapturedLog log;
  const GameData data(MakeConfig());
  DemoPlayer player(data);
  model::PlayerTO to;
  to.campaignGroups.push_back(Played("first-light", {"first-light-1"}));
  to.campaignGroups[0].playedNodes[0].raided = {{ResourceType::Gold, 30}};
  player.user.Campaign().PopulateFromTO(to);

  PlayerCampaignGroup* group = player.user.Campaign().FindGroup("first-light");
  ASSERT_TRUE(group);
  // References, because the checks compare addresses and the changes below must reach the group
  // itself.
  PlayerCampaignNode& won = *group->FindNode("first-light-1");
  PlayerCampaignNode& next = *group->FindNode("first-light-2");
  EXPECT_EQ(won.raided.Get(ResourceType::Gold), 30);
  EXPECT_FALSE(won.CanPlay());
  EXPECT_TRUE(next.CanPlay());
  EXPECT_EQ(group->GetCurrentNode(), &next);
  EXPECT_FALSE(group->IsComplete());

  next.started = true;
  // The expected form gets a node that is started but not completed. Nodes that were not touched
  // must not be written, or the two texts would differ.
  to.campaignGroups[0].playedNodes.emplace_back().nodeId = "first-light-2";
  model::PlayerTO written;
  player.user.Campaign().PopulateToTO(written);
  EXPECT_EQ(veskel::ToJson(written), veskel::ToJson(to));

  for (PlayerCampaignNode& node : group->Nodes()) node.completed = true;
  EXPECT_TRUE(group->IsComplete());
  // A finished group has no current node, so callers have to check for null.
  EXPECT_EQ(group->GetCurrentNode(), nullptr);
}

TEST(UserCampaign, LeavesOutWhatTheConfigHasDropped) {
  CapturedLog log;
  const GameData data(MakeConfig());
  DemoPlayer player(data);
  model::PlayerTO to;
  // The first entry names an unknown group, the second a known group with an unknown node. The
  // group survives in the second case and only the node is lost.
  to.campaignGroups = {Played("old-light", {"old-1"}), Played("first-light", {"old-2"})};
  player.user.Campaign().PopulateFromTO(to);
  EXPECT_EQ(player.user.Campaign().FindGroup("old-light"), nullptr);
  EXPECT_EQ(player.user.Campaign().FindGroup("first-light")->GetCompletedCount(), 0);
}

TEST(UserCampaign, CountsTheBestOfEquivalentCampaigns) {
  const GameData data(MakeConfig());
  const config::CampaignGroup& second = *data.GetCampaignGroupById("second-light");
  struct Case {
    std::vector<model::PlayedCampaignGroupTO> played;
    int32_t count;
  };
  // The count is the highest of the equivalent campaigns and not their sum: 1 in one and 2 in the
  // other gives 2. It is asked for second-light throughout, so the second row shows that progress
  // in first-light alone is enough.
  const Case cases[] = {
      {{}, 0},
      {{Played("first-light", {"first-light-1", "first-light-2"})}, 2},
      {{Played("second-light", {"first-light-1"})}, 1},
      {{Played("second-light", {"first-light-1"}),
        Played("first-light", {"first-light-1", "first-light-2"})},
       2},
      {{Played("second-light", {"first-light-1"}), Played("first-light", {})}, 1},
  };
  for (const Case& each : cases) {
    DemoPlayer player(data);
    model::PlayerTO to;
    to.campaignGroups = each.played;
    player.user.Campaign().PopulateFromTO(to);
    EXPECT_EQ(player.user.Campaign().GetCompletedCountIncludingEquivalent(second), each.count);
  }
}

// Play has three obstacles here: the node may be locked, its cost may be too high and a troop it
// lends may still be on its way back. Each leaves its own trace in the log, and a node id appears
// only if the battle was started.
TEST(UserCampaign, StartsABattleThatIsPaidForWithTroopsThatAreBack) {
  struct Ui : PlayerUi {
    explicit Ui(std::string& to) : log(to) {}
    void OfferToSkipReturn(const config::TroopTemplate& troop) override { log += troop.id; }
    void ShowRequirement(const RequirementDialogData&, std::function<void(bool)> answer) override {
      log += "too dear";
      // The player declines, so nothing may be started after this and the log must end here.
      answer(false);
    }
    std::string& log;
  };
  struct Actions : PlayerActions {
    explicit Actions(std::string& to) : log(to) {}
    void StartCampaign(PlayerCampaignNode& node) override { log += node.Template().id; }
    std::string& log;
  };
  CapturedLog captured;
  config::GameConfig game = MakeConfig();
  // Given for the other side, it means the player's own vanguard.
  for (config::CampaignLevel& level : game.campaignLevels) level.troopList_id = {"vor-marauder"};
  // The config is moved away, so all changes to it have to be made before this.
  const GameData data(std::move(game));
  DemoPlayer player(data);
  // The side has to be set before Play, as it decides which troop the level's list stands for.
  player.user.Faction().SetFaction(data.GetFactionConfigById("lumarch"));
  std::string log;
  player.context.ports.ui = std::make_unique<Ui>(log);
  player.context.ports.actions = std::make_unique<Actions>(log);
  auto& group = player.user.Campaign().FindOrAddGroup(*data.GetCampaignGroupById("first-light"));
  // The log is emptied first, so the result holds the calls of this attempt alone.
  const auto play = [&](const char* node, bool onlyIfPlayable) {
    log.clear();
    group.FindNode(node)->Play(onlyIfPlayable);
    return log;
  };

  EXPECT_EQ(play("first-light-1", true), "too dear");
  player.user.resources.Set(ResourceType::Stones, 5);
  EXPECT_EQ(play("first-light-1", true), "first-light-1");
  // The first node has not been won, so the second is locked and the attempt ends without a word.
  // The next line passes false and gets past that same lock.
  EXPECT_EQ(play("first-light-2", true), "");
  EXPECT_EQ(play("first-light-2", false), "first-light-2");

  model::TroopLevelsTO troops;
  troops.levels.emplace_back().troopId = "lum-vanguard-1";
  // Used just now, the vanguard has not returned yet.
  troops.levels.back().lastUsedTime = DateTimeToUnixMs(player.now);
  player.user.Troops().PopulateFromTroopsTO(troops);
  // The offer to skip the return comes instead of the battle: the id of the troop is logged and
  // that of the node is not.
  EXPECT_EQ(play("first-light-1", true), "lum-vanguard-1");
}

}  // namespace
}  // namespace vorn
