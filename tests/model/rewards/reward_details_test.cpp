/*
 * Checks which id, name and quantity are shown for each kind of reward. Rewards are written as
 * text, parsed, linked to the demo data and described for the fixture's player, whose faction and
 * live events influence the result.
 */
#include "model/rewards/reward_details.h"

#include <gtest/gtest.h>

#include "foundation/text/lang.h"
#include "model/context/demo_player.h"
#include "model/context/live_fixture.h"
#include "model/profile/player_faction.h"

namespace vorn {
namespace {

struct RewardDetailsTest : testing::Test, DemoPlayer {
  std::optional<RewardDetailObject> Describe(const std::string& kind,
                                             const RewardDetailOptions& options = {}) {
    // The kind begins inside the bracket and closes it itself, so a case such as "playerXPReward]
    // { xp: 250 }" supplies both the type and the content.
    auto holder = FromText<config::EventReward>("reward { [com.tavrin.vorn.config." + kind + "}");
    // The text holds only ids; linking lets the description find the chest, core or building
    // behind them.
    veskel::Link(holder, context.Data().Root());
    return RewardDetailsFactory::Create(user, holder.reward.get(), options);
  }
};

TEST_F(RewardDetailsTest, NameAndCountEachKind) {
  // The faction must be set first: it turns the unlock of 'lum-vanguard' into 'vor-marauder'. The
  // XP reward keeps the troop that it names.
  user.Faction().SetFaction(context.Data().GetFactionConfigById("vorthane"));
  // The count of 2 multiplies a reward's own quantity, so 3 chests become 6. Currency and XP have
  // their amount in the name, and their quantity is just the count. Unlocks and the refill show 0.
  // Unknown ids give empty names instead of failing.
  const struct {
    std::string kind, id, name;
    int32_t quantity;
  } cases[] = {{"currencyReward] { resource { type: ResourceType_Gold amount: 1500 } }", "",
                "1,500 " + Lang::Tran("resource-gold"), 2},
               {"playerXPReward] { xp: 250 }", "", "250 " + Lang::Tran("resource-playerxp"), 2},
               {"chestReward] { chestId_id: 'copper-crystal' quantity: 3 }", "",
                Lang::Tran("copper-crystal"), 6},
               {"chestReward] { chestId_id: 'unknown' }", "", "", 2},
               {"powerCoreReward] { powerCoreTemplate_id: 'whetstone' quantity: 2 }", "whetstone",
                Lang::Tran("whetstone"), 4},
               {"buildingReward] { building_id: 'mortar-1' }", "mortar-1", Lang::Tran("mortar"), 2},
               {"troopUnlockReward] { troopUpgradePath_id: 'lum-vanguard' }", "vor-marauder",
                Lang::Tran("vor-marauder"), 0},
               {"troopUnlockReward] { troopUpgradePath_id: 'unknown' }", "", "", 0},
               {"adminTroopXpReward] { troopUpgradePath_id: 'lum-vanguard' xp: 2500 }",
                "lum-vanguard", "2,500 XP for " + Lang::Tran("lum-vanguard"), 2},
               {"refillStonesReward] {}", "stones-refill", Lang::Tran("stones-refill-title"), 0}};
  for (const auto& c : cases) {
    const RewardDetailObject details = Describe(c.kind, {.count = 2}).value();
    EXPECT_EQ(std::tie(details.id, details.name, details.quantity),
              std::tie(c.id, c.name, c.quantity));
  }
  EXPECT_EQ(Describe(cases[0].kind, {.forceAmount = false})->name, Lang::Tran("resource-gold"));
  // This kind has no details to show, so the result is empty. The table's call to value() would
  // throw in such a case.
  EXPECT_FALSE(Describe("leagueLevelReward] { level: 2 }"));
}

TEST_F(RewardDetailsTest, ShowEventPointsAsTheirEventDoes) {
  // The event has to be live before the reward is described, since the picture comes from the
  // event and not from the reward.
  SetLive(context, EndlessEvent("pointsVisual { portraitImage { sprite: 'ember' } }"));
  EXPECT_EQ(Describe("currencyReward] { resource { type: ResourceType_EventPoints } }")
                ->liveImage->sprite,
            "ember");
}

}  // namespace
}  // namespace vorn
