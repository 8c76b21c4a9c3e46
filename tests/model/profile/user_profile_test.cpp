/*
 * Takes a user profile through syncs, saves and loads, and checks the rules it keeps while
 * playing. The Device tests let several sessions run over one folder, so that what one session
 * stores is all that the next can know. The other tests work on a single DemoPlayer in memory and
 * move its clock, player.now, by hand wherever the order or age of events matters.
 */
#include "model/profile/user_profile.h"

#include <gtest/gtest.h>

#include <filesystem>

#include "model/alliance/alliance.h"
#include "model/context/demo_player.h"
#include "model/profile/player_faction.h"
#include "model/profile/player_stats.h"
#include "model/rewards/user_records.h"
#include "records/net/base_ops.h"
#include "records/record.h"

namespace vorn {
namespace {

using config::ResourceType;

// A device, on which several sessions follow one another.
class Device : public testing::Test {
 protected:
  // The folder is emptied before as well as after each test, since a run that was broken off would
  // leave its files behind and IsNewInstall would then answer no.
  Device() : path_(std::filesystem::path(testing::TempDir()) / "user_profile_test") {
    std::filesystem::remove_all(path_);
  }
  ~Device() override { std::filesystem::remove_all(path_); }

  // Each call makes a new player over the same path, which acts as a restart of the game.
  std::unique_ptr<DemoPlayer> Start() {
    auto player = std::make_unique<DemoPlayer>();
    player->context.device.userStore.emplace(Folder(path_), "test");
    // A DemoPlayer has a world from the start. It is taken away here, so that a world found later
    // must come from the load or the sync.
    player->user.SetWorld(nullptr);
    return player;
  }

  std::filesystem::path path_;
};

// The least a server answer needs for these tests: a name, some gold, a village layout, a shield
// and one attack. Two calls give equal answers, so a difference between sessions comes from what
// was done in them.
commands::RespSync Sync() {
  commands::RespSync sync;
  model::PlayerTO& to = sync.player.Ensure();
  to.profile.Ensure().name = "Ada";
  to.profile->resources = {{ResourceType::Gold, 1234}};
  to.villageLayout.Ensure();
  sync.shieldExpiry = 1'700'000'500'000;
  sync.attackLog.emplace_back().battleId = "b1";
  return sync;
}

TEST_F(Device, KeepsTheProfileOfTheLastSync) {
  const auto online = Start();
  EXPECT_TRUE(UserProfile::IsNewInstall(online->context));
  // The sync alone writes the copy on the device: no Save is called, and yet the install no longer
  // counts as new.
  online->user.PopulateFromSync(Sync());
  EXPECT_FALSE(UserProfile::IsNewInstall(online->context));
  EXPECT_EQ(online->user.Records().shieldExpiryTime, UnixMsToDateTime(1'700'000'500'000));
  EXPECT_EQ(online->user.Records().recentAttacks.size(), 1u);

  const auto offline = Start();
  offline->user.Load(/*canCreateNew=*/false);
  EXPECT_EQ(offline->user.Name(), "Ada");
  EXPECT_EQ(offline->user.resources.Get(ResourceType::Gold), 1234);
  // Comparing the whole written form covers the fields that are not checked one by one.
  EXPECT_TRUE(veskel::Equal(offline->user.PopulateToTO(), online->user.PopulateToTO()));
}

// Four sessions: a sync, an offline game that changes and saves, another sync, and an offline game
// again. The last one must find 2000 gold and not the 1234 of the second sync, so the two kinds of
// play cannot share one copy.
TEST_F(Device, WhoPlaysWithoutAServerIsAPlayerOfHisOwn) {
  Start()->user.PopulateFromSync(Sync());
  const auto offline = Start();
  offline->user.Load(/*canCreateNew=*/false);
  offline->user.resources.Set(ResourceType::Gold, 2000);
  offline->user.offlineAttack.Ensure().campaignGroupId = "first-light";
  offline->user.Records().recentAttacks.emplace_back().battleId = "b2";
  offline->user.Save();
  Start()->user.PopulateFromSync(Sync());

  const auto later = Start();
  later->user.Load(/*canCreateNew=*/false);
  EXPECT_EQ(later->user.resources.Get(ResourceType::Gold), 2000);
  EXPECT_EQ(later->user.offlineAttack->campaignGroupId, "first-light");
  // Index 0 is b2, so the attack b1 of the sync is not carried into the offline player's records.
  EXPECT_EQ(later->user.Records().recentAttacks.at(0).battleId, "b2");
}

TEST_F(Device, DoesWithoutACopyThatCannotBeReadAndKeepsIt) {
  Folder folder(path_);
  // The damaged copy goes in before the session starts, under the name the profile is read from.
  folder.Write("test/MyProfile.bytes", "\x0a\xff damaged");
  const auto player = Start();
  player->user.Load(/*canCreateNew=*/false);
  EXPECT_EQ(player->user.World(), nullptr);
  // The file is renamed and not deleted, and with canCreateNew off no new profile takes its place.
  EXPECT_EQ(folder.Below("test").Names(), std::vector<std::string>{"MyProfile.bytes.unreadable-1"});
}

TEST_F(Device, BeginsANewGame) {
  const auto player = Start();
  // The world is made during Load, and its caps must be set before it is handed back, because the
  // starting resources are measured against them.
  player->context.ports.makeHomeWorld = [](const config::VillageLayout& layout, PlayerProfile&) {
    auto world = std::make_unique<FakeHomeWorld>();
    world->layout = layout;
    world->caps[ResourceType::Gold] = 600;
    world->caps[ResourceType::Stones] = 1;
    return world;
  };
  player->user.Load(/*canCreateNew=*/true);
  const UserProfile& user = player->user;
  EXPECT_TRUE(user.Faction().HasFaction());
  EXPECT_FALSE(user.PopulateToTO().troopLevels->levels.empty());
  EXPECT_EQ(veskel::ToJson(player->World().layout),
            veskel::ToJson(*DemoGame().GetCampaignLevelById("start-0-a")->layout));
  EXPECT_EQ(user.resources.Get(ResourceType::Gold), 600);  // of 1000, as much as the base can store
  // The base holds only 1 of these, yet all 10 arrive: their cap does not bind the starting gift
  // as that of gold does.
  EXPECT_EQ(user.resources.Get(ResourceType::Stones), 10);
  EXPECT_EQ(user.resources.Get(ResourceType::AllianceRaidToken), 3);
}

// The time moves only while the stock was at or above its cap before spending. With a cap of 3,
// going from 4 to 3 and from 3 to 2 each set it to now. Going from 2 to 1 leaves it, as otherwise
// each purchase would throw away the waiting already done.
TEST(UserProfile, StonesRegenerateFromWhenTheStockWasFull) {
  DemoPlayer player;
  player.World().caps[ResourceType::Stones] = 3;
  UserProfile& user = player.user;
  user.resources.Set(ResourceType::Stones, 4);
  EXPECT_EQ(user.profileExtra.stonesHarvestTime, 0);
  user.resources.Spend(ResourceType::Stones, 1);
  const int64_t full = DateTimeToUnixMs(player.now);
  EXPECT_EQ(user.profileExtra.stonesHarvestTime, full);
  player.now += std::chrono::hours(1);
  user.resources.Spend(ResourceType::Stones, 1);
  EXPECT_EQ(user.profileExtra.stonesHarvestTime, DateTimeToUnixMs(player.now));  // from 3 of 3
  player.now += std::chrono::hours(1);
  user.resources.Spend(ResourceType::Stones, 1);
  EXPECT_LT(user.profileExtra.stonesHarvestTime, DateTimeToUnixMs(player.now));
}

// Jade was declined at 3 after the request at 2, so it drops out. Violet was asked again at 5
// after the refusal at 4, so it stays. Opal is the current request and is not listed a second time
// among the earlier ones.
TEST(UserProfile, OfAnApplicationOnlyTheLatestChangeCounts) {
  DemoPlayer player;
  commands::RespSync sync = Sync();
  const auto change = [](std::string alliance, MembershipStatus status, int64_t time) {
    return model::AllianceMembershipRequestTO{
        .timestamp = time, .clide = "ada", .status = status, .allianceId = std::move(alliance)};
  };
  // The profile carries the same clide as the requests, which marks them as this player's own.
  sync.player->profile->clide = "ada";
  sync.player->membershipRequest = change("opal", MembershipStatus::Requested, 9);
  sync.recentMembershipNotifications = {change("jade", MembershipStatus::Declined, 3),
                                        change("jade", MembershipStatus::Requested, 2),
                                        change("violet", MembershipStatus::Declined, 4),
                                        change("violet", MembershipStatus::Requested, 5),
                                        change("opal", MembershipStatus::Requested, 9)};
  player.user.PopulateFromSync(sync);
  ASSERT_EQ(player.user.earlierMembershipRequests.size(), 1u);
  EXPECT_EQ(player.user.earlierMembershipRequests.front().allianceId, "violet");
}

TEST(UserProfile, OnyxCountsAsLoyaltyOfTheDay) {
  DemoPlayer player;
  Alliance alliance(player.context, "a", "Amber");
  // The statistic belongs to the membership, so the player has to join before any onyx moves.
  player.user.JoinAlliance(alliance, nullptr);
  player.user.resources.Add(ResourceType::Onyx, 30);
  player.user.resources.Spend(ResourceType::Onyx, 10);
  // Spending counts against earning: 30 - 10 = 20.
  EXPECT_EQ(player.user.AllianceMembership()->stats.GetStatSum("loyalty-earned", 1, player.now),
            20);
}

TEST(UserProfile, RemembersTheAnswersToItsPrompts) {
  DemoPlayer player;
  player.context.device.appVersion = "2.0";
  UserProfile& user = player.user;
  EXPECT_FALSE(user.HasAlreadyRatedGame());
  user.ConfirmRateGame();
  // The answer given under 2.0 still holds under 2.1, so a new version does not bring the question
  // back.
  player.context.device.appVersion = "2.1";
  EXPECT_TRUE(user.HasAlreadyRatedGame());
  user.ClearRateGame();
  EXPECT_FALSE(user.HasAlreadyRatedGame());

  user.ConfirmPushNotification();
  EXPECT_TRUE(user.LastTimeWeAskedUserConfirmedPushRegistration());
  // The clock moves on so that the dismissal is later than the confirmation, and the later answer
  // is the one that counts.
  player.now += std::chrono::hours(1);
  user.DismissPushNotification();
  EXPECT_FALSE(user.LastTimeWeAskedUserConfirmedPushRegistration());
}

}  // namespace
}  // namespace vorn
