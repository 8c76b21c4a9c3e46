/*
 * Checks a profile as a whole: reading and writing its record, its name, its alliance and its
 * faction. Most tests load the same full record, built anew by each call, so that no test or
 * profile can change another's. The second argument of PopulateFromTO tells a snapshot of a player
 * from the live user, and the two treat worlds and alliances differently. The later tests change
 * membership and faction on a live user and look at what has to change along with them.
 */
#include "model/profile/player_profile.h"

#include <gtest/gtest.h>

#include "model/alliance/alliance_registry.h"
#include "model/alliance/alliance_roles.h"
#include "model/chat/chats_manager.h"
#include "model/context/demo_player.h"
#include "model/profile/player_faction.h"
#include "model/profile/player_info.h"
#include "records/record.h"

namespace vorn {
namespace {

using config::ResourceType;

// A player who has something of everything.
model::PlayerTO Ada() {
  model::PlayerTO to;
  model::ProfileTO& profile = to.profile.Ensure();
  profile.clide = "ada";
  profile.name = "Ada";
  profile.nameId = 42;
  profile.faction = "lumarch";
  profile.resources = {{ResourceType::Stones, 2}, {ResourceType::Gold, 1500}};
  profile.flag.Ensure().avatar_id = "avatar-beacon";
  profile.level = 3;
  profile.league = 2;
  profile.registrationTimestamp = 1'600'000'000'000;
  profile.lastLoginTimestamp = 1'699'000'000'000;
  profile.previousOnlineTime = 1'698'000'000'000;
  profile.lastPollTime = 1'699'500'000'000;
  profile.iapBanned = true;
  profile.muted = true;  // this and what follows only the servers know
  profile.language = "de";
  profile.trackingIds = {{.id = "device-1"}};
  profile.allianceRole = "officer";

  model::ProfileExtraTO& extra = to.profileExtra.Ensure();
  extra.switches = {"tutorialfinished", "alliancejoined"};
  extra.boosts = {{"sunfall", 2}};
  extra.nameChangesAvailable = 1;
  extra.roosterData = {{"vt_lum-beacon", 1}, {"LogViewTime", 1'699'000'000}};
  extra.rateGameClientVersion = "1.9";
  extra.unlockedSquadSlots = 1;
  extra.timelineStatuses.emplace_back().timelineId = "first-days";
  extra.lastRecommendationStartTime = 1'700'000'000'000;  // just now

  model::AllianceTO& alliance = to.alliance.Ensure();
  alliance.id = "amber-hall";
  alliance.name = "Amber Hall";
  alliance.level = 4;
  alliance.membersCount = 12;
  alliance.perkIds = {"thick-walls"};

  model::TroopLevelsTO& troops = to.troopLevels.Ensure();
  // The avatar and these troops belong to the lumarch side, so a change of faction in a later test
  // has something to replace.
  for (const char* id : {"lum-vanguard-2", "lum-beacon-1", "lum-mender-1"}) {
    troops.levels.emplace_back().troopId = id;
    troops.levels.back().unlockedTime = 1'600'000'000'000;
  }
  troops.slots.emplace_back();

  to.snsPreference.Ensure().disabledNotifications.emplace_back();
  to.stats = {{"offence-won", 7, {{7, 1'698'969'600'000}}}, {"defence-won", 1, {}}};
  to.completedQuests = {{"a-giant", 1'650'000'000'000}};
  to.claimedTutorialGiftIds = {"first-steps"};
  to.collections.Ensure().points = 30;

  model::CombinerLevelTO& combiner = to.combinerLevels.Ensure().levels.emplace_back();
  combiner.combinerId = "vor-nadir";  // from before she changed sides
  combiner.starRank = 2;
  combiner.playerHasUnlocked = true;

  model::PowerCoreLevelTO& core = to.powerCores.Ensure().levels.emplace_back();
  core.powerCoreId = "core-1";
  core.powerCoreTemplateId = "whetstone";
  // Names the upgrade path and not a troop of one level, so the core stays with the line when the
  // troop is upgraded.
  core.assignedTroopUpgradePathId = "lum-vanguard";

  config::CurrencyReward gold;
  gold.resource.Ensure() = {ResourceType::Gold, 100};
  model::InventoryItemTO& item = to.inventory.Ensure().items.emplace_back();
  item.reward = gold;
  item.count = 3;

  to.villageLayout.Ensure();
  // Ties the ids in the record to the demo's configuration. This comes last, when all entries are
  // in place.
  veskel::Link(to, DemoGame().Root());
  return to;
}

TEST(PlayerProfile, IsWrittenAsItWasRead) {
  DemoPlayer player;
  player.user.PopulateFromTO(Ada(), false);
  model::PlayerTO expected = Ada();
  // The one difference that is allowed. A field that is read but forgotten in writing, or written
  // with another value, makes the comparison below fail, so a new field of the record belongs in
  // Ada() too.
  expected.alliance->perkIds.clear();  // an alliance is written as others may see it
  EXPECT_EQ(veskel::ToJson(player.user.PopulateToTO()), veskel::ToJson(expected));
}

TEST(PlayerProfile, TellsOfItsName) {
  DemoPlayer player;
  PlayerProfile profile(player.context);
  // The unique name is the name, "#" and the name's number. Before anything is loaded that leaves
  // "#0".
  EXPECT_EQ(profile.UniqueName(), "#0");
  profile.PopulateFromTO(Ada(), true);
  int told = 0;
  const Subscription subscription = profile.nameChanged.Subscribe([&] { ++told; });
  profile.SetName("Ada");
  // Setting the name it already has is no change, so listeners hear nothing.
  EXPECT_EQ(told, 0);
  profile.SetName("Ada L");
  EXPECT_EQ(told, 1);
  EXPECT_EQ(profile.UniqueName(), "Ada L#42");
}

TEST(PlayerProfile, OfAnEmptyRecordIsNobody) {
  DemoPlayer player;
  player.user.PopulateFromTO({}, false);
  EXPECT_EQ(player.user.clide, "");
  // The record holds no level, yet a profile does not go below 1.
  EXPECT_EQ(player.user.Info().Level(), 1);
  EXPECT_FALSE(player.user.Faction().HasFaction());
}

TEST(PlayerProfile, ASnapshotKeepsToItself) {
  DemoPlayer player;
  player.user.PopulateFromTO(Ada(), false);
  PlayerProfile seen(player.context);
  seen.PopulateFromTO(Ada(), true);
  seen.PopulateFromTO(Ada(), true);  // a newer one replaces its alliance
  // A snapshot has no world to ask, but it still knows its castle's level.
  EXPECT_EQ(seen.World(), nullptr);
  EXPECT_EQ(seen.CastleLevel(), 2);
  ASSERT_TRUE(seen.InAlliance());
  EXPECT_EQ(seen.AllianceMembership()->alliance->Name(), "Amber Hall");
  // The snapshot has an alliance object of its own, while the user's is the shared one from the
  // registry, found by its id. Were they the same, loading an old view of another player could
  // overwrite the user's alliance.
  EXPECT_NE(seen.AllianceMembership()->alliance, player.user.AllianceMembership()->alliance);
  EXPECT_EQ(player.user.AllianceMembership()->alliance,
            &player.context.Alliances().GetOrCreate("amber-hall", ""));
}

TEST(PlayerProfile, FollowsItsMembership) {
  DemoPlayer player;
  Alliance& amber = player.context.Alliances().GetOrCreate("amber-hall", "Amber Hall");
  Alliance& violet = player.context.Alliances().GetOrCreate("violet-hall", "Violet Hall");
  UserProfile& user = player.user;
  ChatsManager& chat = player.context.Chat();
  // Comes as new, so it counts as unread until the chat is cleared.
  chat.AddToAllianceChat("Welcome", player.now, /*isOld=*/false);

  user.JoinAlliance(amber, GetRole(DemoGame(), "no-such-role"));
  // A role the configuration does not know falls back to "member", which may not change the flag.
  EXPECT_EQ(user.AllianceMembership()->Role()->id, "member");
  EXPECT_FALSE(user.CanChangeAllianceFlag());
  // Joining the same alliance again just changes the role. The unread message survives, as the
  // chat is cleared on a change of alliance and not on each join.
  user.JoinAlliance(amber, GetRole(DemoGame(), "commander"));
  EXPECT_TRUE(user.CanChangeAllianceFlag());
  EXPECT_EQ(chat.TotalUnreadCount(), 1);

  user.JoinAlliance(violet, nullptr);
  // Joining another alliance takes the user off the first one's list as well, so he is never a
  // member of both.
  EXPECT_TRUE(amber.Members().All().empty());
  EXPECT_EQ(chat.TotalUnreadCount(), 0);

  // Here the change starts from the alliance, and the user's own membership has to end with it.
  // The switch stays, since it tells that he has joined one at some time.
  violet.Members().Remove(*user.AllianceMembership());  // thrown out
  EXPECT_FALSE(user.InAlliance());
  EXPECT_TRUE(user.Info().HasSwitch("alliancejoined"));
}

TEST(PlayerFaction, BringsAvatarAndTroopsAlong) {
  DemoPlayer player;
  player.user.PopulateFromTO(Ada(), false);
  const config::FactionConfig* vorthane = DemoGame().GetFactionConfigById("vorthane");
  player.user.Faction().SetFaction(vorthane);
  EXPECT_EQ(player.user.Faction().Faction(), vorthane);
  // The avatar Ada had was of the old side, so it must have been replaced by one of the new
  // faction.
  const auto* avatar = DemoGame().GetAvatarById(player.user.Info().Flag()->avatar_id);
  ASSERT_NE(avatar, nullptr);
  EXPECT_EQ(avatar->faction(), vorthane);
  const model::PlayerTO to = player.user.PopulateToTO();
  const auto& troops = to.troopLevels->levels;
  // The first troop of the new side is not in Ada's record, so it can come from the change of
  // faction alone.
  EXPECT_TRUE(std::any_of(troops.begin(), troops.end(),
                          [](const auto& troop) { return troop.troopId == "vor-marauder-1"; }));
}

TEST(PlayerFaction, ByChanceIsOneThatPlayersCanBeOf) {
  config::GameConfig config;
  config.factionConfigs.resize(3);
  // This one has no rival, which is what keeps it out of the draw.
  config.factionConfigs[0].id = "raid";
  config.factionConfigs[1].id = "day";
  config.factionConfigs[1].rivalFaction_id = "night";
  config.factionConfigs[2].id = "night";
  config.factionConfigs[2].rivalFaction_id = "day";
  const GameData data(std::move(config));
  // One draw could miss "raid" by luck. If all three could be drawn, 20 rounds would pass with a
  // chance of (2/3)^20, about 1 in 3300.
  for (int i = 0; i < 20; ++i) {
    DemoPlayer player(data);
    player.user.Faction().AssignRandom();
    ASSERT_TRUE(player.user.Faction().HasFaction());
    EXPECT_NE(player.user.Faction().Faction()->id, "raid");
  }
}

}  // namespace
}  // namespace vorn
