/*
 * Compares the text that announces a reward with what is expected, first while the reward has no
 * message of its own and then with one that has placeholders.
 */
#include "model/rewards/reward_message.h"

#include <gtest/gtest.h>

#include "model/army/troops/demo_army.h"
#include "model/profile/player_env.h"
#include "records/config/reward.h"

namespace vorn {
namespace {

TEST(RewardMessage, IsTheRewardsOwnOrThatOfItsKind) {
  DemoArmy player;
  KeysAsTexts texts;
  config::CurrencyReward gold, nothing;
  gold.resource.Ensure() = {config::ResourceType::Gold, 1500};
  config::BattleBoosterReward booster, unknownBooster;
  booster.boost_id = "sunfall";
  config::LeagueLevelReward promotion, demotion;
  promotion.level = 1;
  demotion.level = 0;
  config::ChestReward chest;

  const struct {
    config::BaseReward& reward;
    std::string usual;
    std::string own;
  } cases[] = {
      {gold, "1,500 resource-gold received!", "1,500 [Booster]"},
      {nothing, "", "[Amount] [Booster]"},
      {booster, "Booster: sunfall received!", "[Amount] sunfall"},
      {unknownBooster, "", "[Amount] [Booster]"},
      {promotion, "You were promoted in league!", "[Amount] [Booster]"},
      {demotion, "You were demoted in league!", "[Amount] [Booster]"},
      {chest, "", "[Amount] [Booster]"},
  };
  const QueryEnv env = GetQueryEnv(player.user);
  for (const auto& [reward, usual, own] : cases) {
    EXPECT_EQ(GetRewardMessage(env, reward), usual);
    // The table holds references, so this changes the reward itself, after its usual text has been
    // checked. A placeholder is filled where the reward has a value for it and stays as written
    // otherwise: 1500 gold turns "[Amount] [Booster]" into "1,500 [Booster]".
    reward.message = "[Amount] [Booster]";
    EXPECT_EQ(GetRewardMessage(env, reward), own);
  }
}

}  // namespace
}  // namespace vorn
