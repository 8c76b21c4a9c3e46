/*
 * Follows a player's troops from loaded records through upgrades, rewards and outposts to the
 * power they add up to. A typical test sets the owned levels by id, acts through army.troops, and
 * reads the record back by its line, because the troopId in a record changes as the troop rises.
 * Time passes when a test moves army.now, and events are gathered by subscriptions made before the
 * action. Expected numbers come from the demo game's data, so a change there can break these tests
 * without any change in the code.
 */
#include "model/army/troops/player_troops.h"

#include <gtest/gtest.h>

#include "config/entities/troop_progress.h"
#include "model/army/power_cores/player_power_cores.h"
#include "model/army/troops/demo_army.h"
#include "model/army/troops/power_level.h"
#include "model/army/troops/troop_upgrades.h"
#include "model/profile/user_rooster_data.h"
#include "records/config/game.h"
#include "records/record.h"

namespace vorn {
namespace {

using config::ResourceType;
using List = std::vector<std::string>;

// With room for three in the workshop.
const GameData& RoomyGame() {
  // Being static, the data is read once and the returned reference stays good for later tests. The
  // lambda lets the config be changed before GameData is built from it.
  static const GameData data([] {
    auto config =
        veskel::FromBytes<config::GameConfig>(PackagedResources().Read("gameconfig").value());
    // The first slot names no amount and is the free one, which AutoUnlockSlots opens. The other
    // two have a price and stay locked until they are unlocked one by one.
    config.globals->workshopSlots = {
        {ResourceType::Premium}, {ResourceType::Premium, 250}, {ResourceType::Premium, 1000}};
    return config;
  }());
  return data;
}

TEST(PlayerTroops, KeepTheirRecords) {
  DemoArmy army(RoomyGame());
  model::TroopLevelsTO to;
  // This record fills several fields, so that a field lost on the way in or out shows up in the
  // comparison. The next two are of the other faction and of level 0, which must be kept as well.
  model::TroopLevelTO& vanguard = to.levels.emplace_back();
  vanguard.troopId = "lum-vanguard-2";
  vanguard.xp = 70;
  vanguard.spark = 3;
  vanguard.assignedMissionId = "patrol";
  to.levels.emplace_back().troopId = "vor-cinder-1";
  to.levels.emplace_back().troopId = "lum-beacon-0";
  // Two slots are open: the first holds the vanguard, the second is empty.
  to.slots.emplace_back().troopId = "lum-vanguard-2";
  to.slots.emplace_back();
  army.troops.PopulateFromTroopsTO(to);
  // Comparing the JSON covers the fields, the slots and the order of the records in one go.
  EXPECT_EQ(veskel::ToJson(army.troops.PopulateToTroopTO()), veskel::ToJson(to));

  // The third slot is still locked.
  ASSERT_EQ(army.troops.GetUpgradeSlots().size(), 3u);
  // The list is as long as the workshop in the config, not as the record, so a slot without a
  // record is an empty entry.
  EXPECT_FALSE(army.troops.GetUpgradeSlots()[2]);
  EXPECT_EQ(army.troops.GetUpgradingTroopId(), "lum-vanguard-2");

  // Loading again starts afresh. An unknown id and a troop of no faction are dropped, and a
  // technique level of 0 is raised to 1, so the mender alone remains.
  to.levels = {};
  to.levels.emplace_back().troopId = "no-troop";
  to.levels.emplace_back().troopId = "drone-1";  // of no faction
  to.levels.emplace_back().troopId = "lum-mender-1";
  to.levels.back().techniqueLevel = 0;
  army.troops.PopulateFromTroopsTO(to);
  EXPECT_EQ(Ids(army.troops.GetTroopsAvailableAcrossAllFactions()), List({"lum-mender-1"}));
  EXPECT_EQ(army.Get("lum-mender")->techniqueLevel, 1);
}

TEST(PlayerTroops, ALineThatCameAnewWhileItsLevelWasMissingIsOneAgain) {
  DemoArmy army;
  model::PlayerTO to;
  // Records of one line are joined into one that keeps the highest level and the sum of the
  // experience: 70 + 8 = 78 for the vanguard and 5 + 60 = 65 for the beacon. The higher level
  // comes first in one line and last in the other, so the result can't hang on the order.
  to.troopLevels.Ensure().levels = {{.troopId = "lum-vanguard-2", .xp = 70},
                                    {.troopId = "lum-beacon-0", .xp = 5},
                                    {.troopId = "lum-vanguard-1", .xp = 8},
                                    {.troopId = "lum-beacon-3", .xp = 60}};
  army.troops.PopulateFromTO(to);
  ASSERT_EQ(army.troops.PopulateToTroopTO().levels.size(), 2u);
  EXPECT_EQ(army.Get("lum-vanguard")->troopId, "lum-vanguard-2");
  EXPECT_EQ(army.Get("lum-vanguard")->xp, 78);
  EXPECT_EQ(army.Get("lum-beacon")->troopId, "lum-beacon-3");
  EXPECT_EQ(army.Get("lum-beacon")->xp, 65);
}

TEST(PlayerTroops, AreListed) {
  DemoArmy army;
  army.SetTroops({"vor-cinder-1", "lum-beacon-0", "lum-vanguard-2"});
  // Available includes the beacon at level 0, which is owned but still locked. Unlocked leaves it
  // out.
  EXPECT_EQ(Ids(army.troops.GetTroopsAvailable("lumarch")),
            List({"lum-beacon-0", "lum-vanguard-2"}));
  EXPECT_EQ(Ids(army.troops.GetTroopsUnlocked("lumarch")), List({"lum-vanguard-2"}));
  // The player's own faction comes first here, although the Vorthane troop was set first.
  EXPECT_EQ(Ids(army.troops.GetTroopsUnlockedAcrossAllFactions()),
            List({"lum-vanguard-2", "vor-cinder-1"}));
  // Battle takes unlocked troops of the player's faction, so both the locked beacon and the cinder
  // are missing.
  EXPECT_EQ(Ids(army.troops.GetTroopsAvailableForBattle()), List({"lum-vanguard-2"}));
  EXPECT_TRUE(army.troops.GetTroopsUnlocked("raid").empty());

  const List others = Ids(army.troops.GetTroopsUnavailable());
  // What is counted here are levels, not lines. Just the three owned levels are taken off, so
  // lum-vanguard-1 is unavailable although the player has the same line at level 2.
  EXPECT_EQ(others.size(), DemoGame().troops.size() - 3);
  EXPECT_TRUE(std::count(others.begin(), others.end(), "lum-vanguard-1"));
  EXPECT_FALSE(std::count(others.begin(), others.end(), "lum-vanguard-2"));

  // The debug switch widens the lists but must not reach the records: three were loaded and three
  // would be saved.
  army.troops.SetDebugTroops(true);
  EXPECT_EQ(army.troops.GetTroopsUnlocked("vorthane").size(), 12u);
  EXPECT_EQ(army.troops.PopulateToTroopTO().levels.size(), 3u);
}

TEST(PlayerTroops, AreFoundByTheirLine) {
  DemoArmy army;
  army.SetTroops({"lum-vanguard-2"});
  // Without the flag the id must be the very level that is owned. With it, another level of the
  // same line will do, but an unknown id belongs to no line and still finds nothing.
  EXPECT_FALSE(army.troops.GetTroopLevelByTroopId("lum-vanguard-1"));
  EXPECT_EQ(army.troops.GetTroopLevelByTroopId("lum-vanguard-1", true), army.Get("lum-vanguard"));
  EXPECT_FALSE(army.troops.GetTroopLevelByTroopId("no-troop", true));

  const auto atLevel = [&](const char* line) {
    return army.troops.GetTemplateByUpgradePath(DemoGame().GetTroopUpgradePathById(line))->id;
  };
  EXPECT_EQ(atLevel("lum-vanguard"), "lum-vanguard-2");
  // The player has no beacon, and a line that isn't owned answers with its level 0.
  EXPECT_EQ(atLevel("lum-beacon"), "lum-beacon-0");
}

TEST(PlayerTroops, ChangeWithTheFaction) {
  DemoArmy army;
  EXPECT_EQ(Ids(army.troops.GetTroopsUnlocked("lumarch")),
            List({"lum-vanguard-1", "lum-beacon-1", "lum-mender-1"}));

  // The lists were asked for before; they must follow.
  const TroopList given = {Troop("vor-marauder-2"), Troop("lum-beacon-3"), Troop("drone-1")};
  army.troops.SetNewTroops(given, /*ensureFaction=*/true, 2);
  EXPECT_EQ(Ids(army.troops.GetTroopsUnlocked("lumarch")),
            List({"lum-vanguard-2", "lum-beacon-3"}));
  EXPECT_TRUE(army.troops.IsAvailableForBattle(Troop("lum-vanguard-2")));
  EXPECT_EQ(army.troops.GetTechniqueLevelForTemplate(Troop("lum-beacon-3")), 2);

  // The vanguard and the beacon keep the levels they have instead of falling back to the first.
  army.troops.EnsureDefaultTroops();  // only who is missing
  EXPECT_EQ(Ids(army.troops.GetTroopsUnlocked("lumarch")),
            List({"lum-vanguard-2", "lum-beacon-3", "lum-mender-1"}));

  army.SetTroops({"vor-cinder-1", "lum-beacon-1"});
  army.troops.PruneInvalidTroops();  // players of the demo may have both factions
  EXPECT_TRUE(army.troops.HasTroopsOfFaction("vorthane"));
  // Pruning drops the other faction once this feature is off. The same call just before, with the
  // feature on, had to leave it alone.
  army.context.clientFeatures.DebugForceFeatureEnabled(ClientFeatureType::FactionSelect, false);
  army.troops.PruneInvalidTroops();
  EXPECT_FALSE(army.troops.HasTroopsOfFaction("vorthane"));
  EXPECT_TRUE(army.troops.HasTroopsOfFaction("lumarch"));
}

TEST(PlayerTroops, RiseByExperience) {
  DemoArmy army;
  // There is Alloy at hand, so the refusal below comes from the missing experience and not from an
  // empty purse.
  army.user.resources.SetFrom(std::vector<config::Resource>{{ResourceType::Alloy, 300}});
  const OwnedTroop vanguard = army.Get("lum-vanguard");
  const int32_t before = army.troops.GetCombinedPower();

  EXPECT_FALSE(army.troops.ApplyUpgradeTroop(vanguard));  // without experience
  EXPECT_EQ(army.Stock(ResourceType::Alloy), 300);

  // The power is read inside the handler to prove that the new level already counts when
  // subscribers are told. The slot of -1 stands for a rise outside the workshop.
  int32_t powerAtEvent = 0;
  const auto finished = army.troops.upgradeFinished.Subscribe([&](int32_t slot, OwnedTroop troop) {
    EXPECT_EQ(slot, -1);
    EXPECT_EQ(troop, vanguard);
    powerAtEvent = army.troops.GetCombinedPower();
  });
  // Level 2 takes 100 experience, so 130 leaves 30.
  army.AddXp("lum-vanguard-1", 130);
  EXPECT_TRUE(army.troops.ApplyUpgradeTroop(vanguard));
  // The troop is changed in place, so a handle fetched before the upgrade shows the new level.
  EXPECT_EQ(vanguard->troopId, "lum-vanguard-2");
  EXPECT_EQ(vanguard->xp, 30);
  EXPECT_EQ(army.Stock(ResourceType::Alloy), 300);  // experience is its whole price
  EXPECT_EQ(powerAtEvent, before + 25);

  army.SetTroops({"lum-vanguard-7"});
  EXPECT_FALSE(army.troops.ApplyUpgradeTroop(army.Get("lum-vanguard")));  // the highest level
  // SetTroops has replaced the records, yet the old handle can still be used. The upgrade has to
  // notice that it is no longer among the player's troops.
  EXPECT_FALSE(army.troops.ApplyUpgradeTroop(vanguard));                  // no longer the player's
}

TEST(PlayerTroops, LearnTechniques) {
  DemoArmy army;
  // The steps to technique levels 2 and 3 cost 10 and 20, so 50 falls to 20. Level 3 is the
  // highest, so the third call neither pays nor tells anyone.
  army.user.resources.SetFrom(std::vector<config::Resource>{{ResourceType::Spark, 50}});
  const OwnedTroop vanguard = army.Get("lum-vanguard");
  // Both subscriptions write into one list, which pins the order between them: first the new
  // level, then the purchase, then the report of the level reached.
  List events;
  const auto upgraded =
      army.troops.techniqueLevelUpgraded.Subscribe([&](int32_t previous, const OwnedTroop& troop) {
        events.push_back(std::to_string(previous) + "-" + std::to_string(troop->techniqueLevel));
      });
  const auto tracked = army.context.events.analytics.Subscribe(
      [&](const std::string& name, const std::map<std::string, std::string>& parameters) {
        // at() throws when a parameter is missing, so an event without an item or a quantity fails
        // the test too.
        events.push_back(name + " " + parameters.at("ig_item") + " " +
                         parameters.at("ig_currency_quantity_spend"));
      });

  const std::vector<config::Resource> price = army.troops.GetCostApplyUpgradeTechnique(*vanguard);
  ASSERT_EQ(price.size(), 1u);
  EXPECT_EQ(price[0].amount, 10);
  for (int i = 0; i < 3; ++i) army.troops.ApplyUpgradeTechnique(vanguard);  // one too many
  EXPECT_EQ(army.Stock(ResourceType::Spark), 20);
  // The purchase names the technique alone, while the level report adds the level reached, such as
  // dawn-charge-2.
  EXPECT_EQ(events, List({"1-2", "ig.buy lum-vanguard-1|dawn-charge 10",
                          "troop.ability.level.up lum-vanguard-1|dawn-charge-2 10", "2-3",
                          "ig.buy lum-vanguard-1|dawn-charge 20",
                          "troop.ability.level.up lum-vanguard-1|dawn-charge-3 20"}));
  EXPECT_EQ(GetTroopPower(army.user, Troop("lum-vanguard-1")), 110);
}

TEST(PlayerTroops, RiseInTheWorkshop) {
  DemoArmy army(RoomyGame());
  // Level 5 is reached through the workshop, so both troops at level 4 are waiting for a slot.
  army.SetTroops({"lum-vanguard-4", "lum-beacon-4"});
  const OwnedTroop vanguard = army.Get("lum-vanguard");
  const TroopList waiting = army.troops.FindStageUpgradeableTroops();
  EXPECT_EQ(Ids(waiting), List({"lum-vanguard-4", "lum-beacon-4"}));

  // army.now is read at each call, so a start after the clock has moved gets the new time.
  const auto start = [&](int32_t slot, const char* troop) {
    return army.troops.ApplyStartUpgradeTroopStage(slot, *Troop(troop), army.now);
  };
  std::vector<int32_t> unlockedSlots;
  const Subscription onUnlock = army.troops.workshopSlotUnlocked.Subscribe(
      [&](int32_t slot) { unlockedSlots.push_back(slot); });
  EXPECT_FALSE(start(0, "lum-vanguard-4"));  // locked
  army.troops.AutoUnlockSlots();             // the free one
  // Unlocking an open slot again must not send a second event, which is why the list below holds a
  // single 0.
  army.troops.ApplyUnlockSlot(0);            // once more
  EXPECT_EQ(unlockedSlots, std::vector<int32_t>{0});
  EXPECT_TRUE(army.troops.GetUpgradeSlots()[0]);
  EXPECT_FALSE(army.troops.GetUpgradeSlots()[1]);
  // The slots are 0 to 2, so 3 is the first index out of range.
  EXPECT_FALSE(start(3, "lum-vanguard-4"));
  EXPECT_TRUE(start(0, "lum-vanguard-4"));
  // Slot 0 is taken by now. Until the stage is done its troop is also kept from battles and
  // outposts.
  EXPECT_FALSE(start(0, "lum-beacon-4"));
  EXPECT_FALSE(army.troops.IsAvailableForBattle(Troop("lum-vanguard-4")));
  EXPECT_FALSE(army.troops.IsAvailableForOutpost(Troop("lum-vanguard-4")));
  // Slot 1 is opened so that the lack of a target for the vanguard can't be blamed on a locked
  // slot; the beacon does find one there.
  army.troops.ApplyUnlockSlot(1);
  EXPECT_FALSE(FindTroopStageTarget(army.user, *Troop("lum-vanguard-4"), 1)) << "it is in there";
  EXPECT_TRUE(FindTroopStageTarget(army.user, *Troop("lum-beacon-4"), 1));

  List events;
  const auto finished = army.troops.upgradeFinished.Subscribe([&](int32_t slot, OwnedTroop troop) {
    events.push_back(std::to_string(slot) + " " + troop->troopId);
  });
  army.AddXp("lum-vanguard-4", 1100);
  // The stage takes 1800 seconds, and at that exact moment it isn't done yet. The time must have
  // passed, so a single tick more finishes it.
  army.now += std::chrono::seconds(1800);
  EXPECT_FALSE(army.troops.TryFinishUpgrades());
  army.now += TimeSpan(1);
  EXPECT_TRUE(army.troops.TryFinishUpgrades());
  // The event carries the slot and the troop already at its new level.
  EXPECT_EQ(events, List({"0 lum-vanguard-5"}));
  // Experience earned while the stage was running isn't carried over: the 1100 are gone.
  EXPECT_EQ(vanguard->xp, 0);
  // A start time of 0 marks a troop that isn't in the workshop. Finishing has also emptied the
  // slot, so the beacon can start in it below.
  EXPECT_EQ(vanguard->upgradeStageStartTime, 0);
  EXPECT_TRUE(army.troops.IsAvailableForBattle(Troop("lum-vanguard-5")));
  EXPECT_TRUE(start(0, "lum-beacon-4"));
}

TEST(PlayerTroops, AreUnlockedByRewards) {
  DemoArmy army;
  List events;
  const auto unlocked = army.troops.troopUnlocked.Subscribe(
      [&](const OwnedTroop& troop) { events.push_back(troop->troopId); });
  const auto spark = army.troops.sparkAdded.Subscribe(
      [&](const OwnedTroop& troop) { events.push_back("spark " + troop->troopId); });

  const auto unlock = [&](const char* line, bool useTroopFaction) {
    // The ids are set before Link ties the reward to the demo's data. An unknown line such as
    // no-line makes UnlockTroop return false.
    config::TroopUnlockReward reward;
    reward.troopUpgradePath_id = line;
    reward.useTroopFaction = useTroopFaction;
    veskel::Link(reward, DemoGame().Root());
    return army.troops.UnlockTroop(reward);
  };
  const int32_t experience = army.Stock(ResourceType::PlayerXp);
  // Without useTroopFaction a Vorthane line gives its Lumarch rival, here the courier. A new troop
  // also brings 25 player experience.
  EXPECT_TRUE(unlock("vor-shade", false));  // the player gets the rival
  EXPECT_EQ(army.Stock(ResourceType::PlayerXp), experience + 25);
  EXPECT_TRUE(army.troops.HasJustUnlockedTroop("lum-courier"));
  EXPECT_EQ(army.troops.GetTroopUnlockTime("lum-courier-1"), DateTimeToUnixMs(army.now));
  EXPECT_TRUE(unlock("vor-shade", true));
  // A reward for a troop already owned still succeeds, but it gives spark only and takes away the
  // mark of being just unlocked.
  EXPECT_TRUE(unlock("lum-courier", false));  // the player has it
  EXPECT_FALSE(army.troops.HasJustUnlockedTroop("lum-courier"));
  EXPECT_FALSE(unlock("no-line", false));
  // A new troop gets its spark while it is still at level 0 and is announced after it has reached
  // level 1. The last entry is the courier owned before: spark at level 1, and no unlocking.
  EXPECT_EQ(events, List({"spark lum-courier-0", "lum-courier-1", "spark vor-shade-0",
                          "vor-shade-1", "spark lum-courier-1"}));
}

// Levels that need the workshop aren't reached by a gift of experience.
TEST(PlayerTroops, RiseByGiftsOfExperience) {
  DemoArmy army;
  army.user.resources.SetFrom(std::vector<config::Resource>{{ResourceType::Alloy, 5000}});
  config::AdminTroopXpReward reward;
  reward.troopUpgradePath_id = "lum-vanguard";
  // Far more than is needed: the rise to level 2 takes 100 and leaves 4900, and there the gift
  // stops, because the next level belongs to the workshop.
  reward.xp = 5000;
  army.troops.AddXpTroopXpReward(reward);
  EXPECT_EQ(army.Get("lum-vanguard")->troopId, "lum-vanguard-2");
  EXPECT_EQ(army.Get("lum-vanguard")->xp, 4900);
  // The direct upgrade is refused for the same level, and no Alloy may be taken for the attempt.
  EXPECT_FALSE(army.troops.ApplyUpgradeTroop(army.Get("lum-vanguard")));
  EXPECT_EQ(army.Stock(ResourceType::Alloy), 5000);

  reward.troopUpgradePath_id = "lum-kestrel";  // which he lacks
  army.troops.AddXpTroopXpReward(reward);
  // A gift to a missing line makes a record at level 0 that holds the whole 5000. It doesn't
  // unlock the troop.
  EXPECT_EQ(army.Get("lum-kestrel")->troopId, "lum-kestrel-0");
  EXPECT_EQ(army.Get("lum-kestrel")->xp, 5000);
}

TEST(PlayerTroops, GuardOutposts) {
  DemoArmy army;
  // The vanguard and its prime are two lines of one robot, which the outposts have to treat as
  // one.
  army.SetTroops({"lum-vanguard-1", "lum-vanguard-prime-1", "lum-beacon-1"});
  army.troops.AssignTroopToBuilding(*Troop("lum-vanguard-1"), 7);
  EXPECT_EQ(army.troops.GetTroopAssignedToBuilding(7), Troop("lum-vanguard-1"));
  // Building 0 means no building, so it must not match the troops that guard nothing.
  EXPECT_FALSE(army.troops.GetTroopAssignedToBuilding(0));
  EXPECT_TRUE(army.troops.IsAssignedToOutpost(Troop("lum-vanguard-1")));

  // The prime is the same robot, who can't be in two places.
  EXPECT_EQ(Ids(army.troops.GetTroopsAvailableForOutpost(8)), List({"lum-beacon-1"}));
  // For building 7 itself the present guard and its prime are offered as well, since choosing them
  // there puts nobody in two places.
  EXPECT_EQ(army.troops.GetTroopsAvailableForOutpost(7).size(), 3u);

  // The world keeps its own note of the guard. Giving the outpost to the beacon has to free the
  // vanguard and clear this entry too.
  army.World().assignedTroops[7] = Troop("lum-vanguard-1");
  army.troops.AssignTroopToBuilding(*Troop("lum-beacon-1"), 7);
  EXPECT_EQ(army.troops.GetTroopAssignedToBuilding(7), Troop("lum-beacon-1"));
  EXPECT_FALSE(army.troops.IsAssignedToOutpost(Troop("lum-vanguard-1")));
  EXPECT_FALSE(army.World().assignedTroops[7]);
}

TEST(PlayerTroops, AddUpTheirPower) {
  DemoArmy army;
  // 190 and 150 are the same robot; 175, 165, 160, 150 follow; locked ones don't count.
  army.SetTroops({"lum-vanguard-prime-1", "lum-vanguard-4", "lum-mender-4", "lum-rampart-1",
                  "lum-prism-1", "lum-kestrel-1", "lum-beacon-0", "vor-cinder-1"});
  // The combined power counts both forms of the robot and the other faction's troop, 1095 in
  // total, but not the beacon at level 0.
  EXPECT_EQ(army.troops.GetCombinedPower(), 150 + 195 + 175 + 165 + 160 + 150 + 100);
  // The hangar has room for four. The vanguard's 195 beats the prime's 150, and one robot fills
  // one place, so the next three follow: 695 in total.
  EXPECT_EQ(army.troops.GetMaxSquadPower(), 195 + 175 + 165 + 160);
  EXPECT_EQ(
      Ids(army.troops.GetStrongestSquad().troops),
      (std::vector<std::string>{"lum-vanguard-4", "lum-mender-4", "lum-rampart-1", "lum-prism-1"}));

  model::PowerCoreLevelsTO cores;
  model::PowerCoreLevelTO& core = cores.levels.emplace_back();
  core.powerCoreId = "core";
  core.powerCoreTemplateId = "whetstone";
  core.powerCoreLevel = 2;
  army.user.PowerCores().PopulateFromPowerCoresTO(cores);
  // The core goes to the line, not to a level. It lifts the prism from 160 to 176, and the squad's
  // power has to follow although it was asked for before.
  army.user.PowerCores().AssignCoreToTroop("core", "lum-prism");
  EXPECT_EQ(army.troops.GetMaxSquadPower(), 195 + 175 + 165 + 176);
}

TEST(PlayerTroops, CountThoseThatWantAttention) {
  DemoArmy army;
  army.SetTroops({"lum-vanguard-3", "lum-beacon-1", "lum-mender-0", "vor-cinder-1"});
  EXPECT_EQ(army.troops.GetTeamRoosterCount(), 3);
  // Looking at a troop takes it off the count, and the mark is set for the line.
  army.user.RoosterData().SetTroopViewed("lum-vanguard");
  EXPECT_EQ(army.troops.GetTeamRoosterCount(), 2);
  army.SetTroops({"lum-vanguard-4", "lum-beacon-1", "lum-mender-0", "vor-cinder-1"});
  // The vanguard has been viewed but counts again at level 4, where the workshop is the next step.
  EXPECT_EQ(army.troops.GetTeamRoosterCount(), 3);  // one is ready for the workshop
}

TEST(PlayerTroops, TakeTheLevelsThatADeveloperSets) {
  // The steps run on one army, so each starts from what the last one left. A -1 leaves that value
  // as it is, a level the line doesn't have (99) changes nothing, and going down from 4 to 2 is
  // allowed.
  const struct {
    int32_t level, techniqueLevel;
    std::string result;
  } steps[] = {
      {4, 2, "lum-vanguard-4 2"},
      {-1, 3, "lum-vanguard-4 3"},
      {99, -1, "lum-vanguard-4 3"},
      {2, -1, "lum-vanguard-2 3"},
  };
  DemoArmy army;
  for (const auto& [level, techniqueLevel, result] : steps) {
    army.troops.SetOwnedTroopLevel("lum-vanguard", level, techniqueLevel);
    const OwnedTroop owned = army.Get("lum-vanguard");
    EXPECT_EQ(owned->troopId + " " + std::to_string(owned->techniqueLevel), result);
  }
  // Setting levels doesn't hand out troops: a line the player lacks stays missing.
  army.troops.SetOwnedTroopLevel("lum-prism", 1, 1);
  EXPECT_FALSE(army.Get("lum-prism"));
}

TEST(PlayerTroops, LogTheirPowerLevelsOnceTheBaseIsThere) {
  config::BuildingTemplate tower;
  tower.defensivePower = 12;
  DemoArmy army;
  army.user.clide = "me";
  // Without a world the defensive power can't be worked out, so the answer is 0 with a warning.
  // That 0 must not be remembered.
  army.user.SetWorld(nullptr);
  const CapturedLog log;
  EXPECT_EQ(army.troops.DefensivePower(), 0);

  army.user.SetWorld(std::make_unique<FakeHomeWorld>());
  army.World().Build(tower);
  EXPECT_EQ(army.troops.DefensivePower(), 12);
  // The first value found is kept: a second tower leaves it at 12, and the log has a single line
  // for it.
  army.World().Build(tower);
  EXPECT_EQ(army.troops.DefensivePower(), 12);
  EXPECT_EQ(log.Lines(), List({"Warn analytics: can't determine power levels",
                               "Info analytics: defensive:  12 offensive:  0 me"}));
}

}  // namespace
}  // namespace vorn
