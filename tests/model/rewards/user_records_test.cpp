/*
 * Covers how rewards reach the player's stock, troops, cores, boosts, switches and buildings, and
 * how battles and alliance messages are recorded. Apply links a reward to the config and hands it
 * to ApplyReward, whose result says whether it took effect; what exceeds a cap is looked for in
 * the inventory. The battle tests fill the lists of recent battles and ask what is settled,
 * replayed or counted. Caps and clock come from the demo player and are shared by all steps of a
 * test, so the order of the steps matters.
 */
#include "model/rewards/user_records.h"

#include <gtest/gtest.h>

#include "model/alliance/alliance_registry.h"
#include "model/army/power_cores/player_power_cores.h"
#include "model/army/troops/player_troops.h"
#include "model/context/demo_player.h"
#include "model/context/live_fixture.h"
#include "model/profile/player_faction.h"
#include "model/profile/player_info.h"
#include "model/rewards/user_boosts.h"
#include "model/rewards/user_inventory.h"
#include "records/net/base_ops.h"
#include "records/record.h"

namespace vorn {
namespace {

using config::ResourceType;

struct UserRecordsTest : testing::Test, DemoPlayer {
  UserRecordsTest() {
    // The tests below reckon with these caps: gold beyond 1000 overflows and a refill brings the
    // stones to 5.
    World().caps = {{ResourceType::Gold, 1000}, {ResourceType::Stones, 5}};
    user.Faction().SetFaction(context.Data().GetFactionConfigById("lumarch"));
  }

  template <class Reward>
  bool Apply(Reward reward) {
    // The ids must be resolved against the config before the reward is applied.
    veskel::Link(reward, context.Data().Root());
    return records.ApplyReward(reward).applied;
  }
  bool ApplyCurrency(ResourceType type, int32_t amount) {
    config::CurrencyReward reward;
    reward.resource = config::Resource{type, amount};
    return Apply(reward);
  }
  int32_t Stock(ResourceType type) { return user.resources.Get(type); }

  UserRecords& records = user.Records();
};

TEST_F(UserRecordsTest, AddsCurrencies) {
  EXPECT_TRUE(ApplyCurrency(ResourceType::Gold, 700));
  EXPECT_TRUE(ApplyCurrency(ResourceType::Gold, 700));
  EXPECT_EQ(Stock(ResourceType::Gold), 1000);
  // Of 1400 gold the stock takes 1000, and the other 400 wait in the inventory. The second reward
  // still counts as applied.
  const auto& kept = user.Inventory().Items().at(0).reward;
  EXPECT_EQ(veskel::As<config::CurrencyReward>(kept.get())->resource->amount, 400);
  EXPECT_FALSE(Apply(config::CurrencyReward()));

  config::PlayerXPReward xp;
  xp.xp = 30;
  EXPECT_TRUE(Apply(xp));
  EXPECT_EQ(Stock(ResourceType::PlayerXp), 30);

  EXPECT_TRUE(Apply(config::RefillStonesReward()));
  EXPECT_EQ(Stock(ResourceType::Stones), 5);
  // A grant of stones may exceed the cap, unlike gold: 5 and 3 make 8, and the refill after it
  // leaves them alone.
  EXPECT_TRUE(ApplyCurrency(ResourceType::Stones, 3));
  EXPECT_TRUE(Apply(config::RefillStonesReward()));  // takes nothing away
  EXPECT_EQ(Stock(ResourceType::Stones), 8);
}

TEST_F(UserRecordsTest, LetsRaidTokensLastAsLongAsTheirEvent) {
  SetLive(context, EndlessRaid());
  ApplyCurrency(ResourceType::AllianceRaidToken, 3);
  ApplyCurrency(ResourceType::AllianceRaidToken, 3);
  // The raid allows 4 tokens, so 3 and 3 fill the stock and leave 2 for the inventory.
  EXPECT_EQ(Stock(ResourceType::AllianceRaidToken), 4);
  SetLive(context, "");
  ApplyCurrency(ResourceType::AllianceRaidToken, 3);
  // Without a live raid the old tokens no longer count, and the new 3 go to the inventory whole.
  EXPECT_EQ(Stock(ResourceType::AllianceRaidToken), 0);

  const auto tokensKept = [&] {
    int32_t sum = 0;
    for (const auto& item : user.Inventory().Items()) {
      // Alike items are stacked, so the amount has to be multiplied by the count.
      sum += veskel::As<config::CurrencyReward>(item.reward.get())->resource->amount * item.count;
    }
    return sum;
  };
  EXPECT_EQ(tokensKept(), 2 + 3) << "for another one";
}

TEST_F(UserRecordsTest, SaysWhetherARewardWasApplied) {
  int raised = 0;
  const Subscription onApplied =
      records.rewardApplied.Subscribe([&raised](const config::BaseReward&) { ++raised; });

  config::TroopUnlockReward troop;
  troop.troopUpgradePath_id = "lum-kestrel";
  EXPECT_TRUE(Apply(troop));
  EXPECT_TRUE(user.Troops().GetTroopLevelByUpgradePathId("lum-kestrel"));
  EXPECT_TRUE(Apply(troop)) << "its crystal must open all the same";

  config::PowerCoreReward core;
  core.powerCoreTemplate_id = "whetstone";
  EXPECT_FALSE(Apply(core)) << "those that a quest names come from the server";
  core.powerCoreIds = {"core-1"};
  EXPECT_TRUE(Apply(core));
  // The id "core-1" is already owned, so the same core is refused and the player still has one.
  EXPECT_FALSE(Apply(core));
  EXPECT_EQ(user.PowerCores().Cores().size(), 1u);

  config::BattleBoosterReward booster;
  booster.boost_id = "sunfall";
  booster.quantity = 2;
  EXPECT_TRUE(Apply(booster));
  EXPECT_EQ(user.Boosts().GetOwnedBoosts().at(0).count, 2);

  int switched = 0;
  const Subscription onSwitch = user.Info().switchesChanged.Subscribe([&switched] { ++switched; });
  config::SwitchReward playerSwitch;
  playerSwitch.playerSwitch_id = "bridge-open";
  EXPECT_TRUE(Apply(playerSwitch));
  EXPECT_TRUE(user.Info().HasSwitch("bridge-open"));
  EXPECT_EQ(switched, 1);

  EXPECT_FALSE(Apply(config::ChestReward()));
  EXPECT_FALSE(Apply(config::BaseReward()));
  // The troop twice, then the core, the booster and the switch make five. A refused reward raises
  // no event.
  EXPECT_EQ(raised, 5);
}

TEST_F(UserRecordsTest, PlacesABuildingAndTellsWhere) {
  config::BuildingReward reward;
  reward.building_id = "mortar-1";
  // Called directly because Apply keeps just the flag, while the results also tell the id of the
  // new building.
  const RewardResults results = records.ApplyReward(reward);
  EXPECT_TRUE(results.applied);
  EXPECT_EQ(results.PopulateToTO().buildingId, 1u);
  EXPECT_EQ(World().buildings.at(0).building->id, "mortar-1");

  reward.building_id = "no-building";
  EXPECT_FALSE(records.ApplyReward(reward).applied);
}

TEST_F(UserRecordsTest, SettlesADefenceOnce) {
  user.resources.Set(ResourceType::Gold, 500);
  model::BattleResultTO battle;
  battle.battleId = "night-raid";
  auto& lost = battle.raided.Ensure().resources.emplace_back();
  lost.type = ResourceType::Gold;
  lost.storageAmount = 100;
  records.AddDefenceBattle(battle);
  // The same battle id is neither listed nor charged again, so 500 gold become 400 and not 300.
  records.AddDefenceBattle(battle);
  battle.battleId = "dawn-raid";
  // A reconciled battle is listed, but its loss is taken as settled and leaves the stock as it is.
  battle.reconciled = true;
  records.AddDefenceBattle(battle);
  EXPECT_EQ(records.recentDefences.size(), 2u);
  EXPECT_EQ(Stock(ResourceType::Gold), 400);
}

TEST_F(UserRecordsTest, ReplaysTheLastDefenceSinceThePreviousVisit) {
  user.Info().SetSwitch("tutorialfinished", true, false);
  model::BattleResultTO battle;
  battle.reconciled = true;
  // A replay without inputs can't be shown, as the case that clears them proves.
  battle.replay.Ensure().inputs.emplace_back().type = model::PlayerInputTO::Type::Ended;

  const auto isReplayed = [&](const auto& change) {
    // Each case gets a later moment, since a battle that is not newer than the last one replayed
    // would be refused for that reason alone.
    now += std::chrono::minutes(1);
    model::PlayerTO to;
    to.profile.Ensure().previousOnlineTime = DateTimeToUnixMs(now) - 5000;
    model::BattleResultTO changed = battle;
    // The battle lies 1 second back and the previous visit 5 seconds, so the unchanged case falls
    // between them. Taking off another 10 seconds puts the battle 11 seconds back, before the
    // visit.
    changed.timestamp = static_cast<uint64_t>(DateTimeToUnixMs(now)) - 1000;
    change(*to.profile, changed);
    records.PopulateFromTO(to);
    // Set after PopulateFromTO, so that this battle is the one to choose from whatever the profile
    // has brought.
    records.recentDefences = {changed};
    return records.TryGetAutoReplayableDefence() != nullptr;
  };
  using Profile = model::ProfileTO;
  using Battle = model::BattleResultTO;
  EXPECT_TRUE(isReplayed([](Profile&, Battle&) {}));
  EXPECT_FALSE(records.TryGetAutoReplayableDefence()) << "a second time";
  EXPECT_FALSE(isReplayed([](Profile& profile, Battle&) { profile.previousOnlineTime = 0; }));
  EXPECT_FALSE(isReplayed([](Profile&, Battle& changed) { changed.timestamp -= 10'000; }));
  EXPECT_FALSE(isReplayed([](Profile&, Battle& changed) { changed.contestNodeId = "war"; }));
  EXPECT_FALSE(isReplayed([](Profile&, Battle& changed) { changed.replay->inputs.clear(); }));
  // By a clock that is behind the battle.
  EXPECT_TRUE(isReplayed([](Profile&, Battle& changed) { changed.timestamp += 10'000; }));
  EXPECT_FALSE(records.TryGetAutoReplayableDefence());
  // For a server that gives the time of the last login, he hasn't been here since.
  EXPECT_FALSE(isReplayed([&](Profile& profile, Battle& changed) {
    // The battle is the one replayed just before. It is later than the given visit, yet it must
    // not be shown again.
    changed = records.recentDefences.back();
    profile.previousOnlineTime = 1;
  }));
  constexpr int64_t kYear = TimeSpan(std::chrono::days(365)).count();
  EXPECT_TRUE(isReplayed([](Profile&, Battle& changed) { changed.timestamp += kYear; }));
  now += std::chrono::hours(1);
  // The battle here is almost a year older than the last one replayed, so a timestamp from the
  // future must not block those that follow.
  EXPECT_TRUE(isReplayed([](Profile&, Battle&) {})) << "after one from a clock that is far ahead";
}

TEST_F(UserRecordsTest, CountsAttacksFromAMomentOn) {
  for (const uint64_t timestamp : {1000u, 2000u, 3000u}) {
    records.recentAttacks.emplace_back().timestamp = timestamp;
  }
  // The given moment itself is included: 2000 and 3000 count.
  EXPECT_EQ(records.GetAttackCountSinceTime(2000), 2);
}

TEST_F(UserRecordsTest, GivesTheChatEachMessageOfTheDayOnce) {
  EXPECT_EQ(records.TakeNewMotd(), "");
  model::AllianceTO to;
  to.id = "lamplighters";
  to.motd = "Raid at eight";
  Alliance& alliance = context.Alliances().GetOrCreate(to.id, "Lamplighters");
  alliance.PopulateFromTO(to);
  user.JoinAlliance(alliance, nullptr);
  // The message is handed out once after joining; asking again gives an empty text, as it does
  // without an alliance.
  EXPECT_EQ(records.TakeNewMotd(), "Raid at eight");
  EXPECT_EQ(records.TakeNewMotd(), "");
}

}  // namespace
}  // namespace vorn
