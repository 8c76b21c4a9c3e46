/*
 * Takes a real home base through loading, ticking, building work, dragging and saving, and checks
 * what the profile and its world hold afterwards. Layouts go in as text through TestHome::Load and
 * come back through PopulateToTO, often compared as JSON. Time passes with home.Tick, or by moving
 * home.now alone when no tick is wanted. An upgrade puts a new entity under the old id, so
 * buildings are looked up again after one instead of being kept by pointer.
 */
#include "sim/home/home_base.h"

#include <gtest/gtest.h>

#include "foundation/logging/captured_log.h"
#include "model/army/power_cores/player_power_cores.h"
#include "model/profile/player_faction.h"
#include "records/record.h"
#include "sim/home/test_home.h"
#include "sim/world/buildings/entity_power_core.h"
#include "sim/world/buildings/entity_selectable.h"
#include "sim/world/buildings/stores/resource_harvest_entity.h"
#include "sim/world/buildings/troop_assignable_building.h"

namespace vorn {
namespace {

using config::ResourceType;
using std::chrono::seconds;

// The reference points into the home's game data, so use it no longer than the home lives.
const config::VillageLayout& StartBase(const TestHome& home) {
  return *home.data->GetCampaignLevelById("start-0-a")->layout;
}

TEST(HomeBase, AnUntouchedBaseIsWrittenBackAsItWas) {
  TestHome home;
  home.Load(StartBase(home));
  home.AddTroop("lum-vanguard-1", {8, 12});
  home.Tick(100);
  // A troop and ten seconds of ticks must leave no trace: the troop is no part of the layout, and
  // no building gains a field that it did not come with.
  EXPECT_EQ(veskel::ToJson(*home.user.PopulateToTO().villageLayout),
            veskel::ToJson(StartBase(home)));
}

// Config can lack what a saved base names: here a whole building, the target of an upgrade and a
// variant. Saving must return such names unchanged, or a player would lose them by logging in
// once.
TEST(HomeBase, WhatTheConfigLacksIsWrittenBackAsItCame) {
  TestHome home;
  const std::string layout =
      Standing(1, "no-such-tower", 10, 12, "upgradeStartTime: 5") +
      Standing(2, "castle-1", 20, 20, "upgradeStartTime: 5 upgradeTargetId: 'no-such-castle'") +
      Standing(3, "chill-lamp-1", 30, 20, "variant: 'no-such-look' charges: 1 chargedTime: 7");
  home.Load(layout);
  // The castle has a start time, but its target is unknown, so it counts as idle while the text is
  // still kept for saving.
  EXPECT_FALSE(home.Building(2).WorkInProgress());
  EXPECT_EQ(veskel::ToJson(*home.user.PopulateToTO().villageLayout),
            veskel::ToJson(FromText<config::VillageLayout>(layout)));
  EXPECT_GT(home.World().Factory().GenerateId(), 3);

  // Something new takes its place.
  home.Building(2).StartRemove();
  home.Building(3).ChooseVariant("");
  // The kept names must give way once the player acts: the removal clears the unknown target and
  // the chosen empty variant replaces the unknown look. Otherwise the old text would come back
  // with the next save.
  const auto written = home.user.PopulateToTO().villageLayout->entities;
  EXPECT_EQ(written[1].building->upgradeTargetId, "");
  EXPECT_EQ(written[2].building->variant, "");
}

// What one run leaves behind, in forms that compare with ==, so that two runs can be held against
// each other after their homes are gone.
struct Stay {
  std::string layout;
  std::vector<Vector3> troops;
  std::vector<std::string> log;
};

// The player starts three jobs, and comes by every minute to tap what is ready.
Stay TenMinutesAtHome() {
  // Declared before the home, so that it catches the lines of loading and outlives the home that
  // logs to it.
  const CapturedLog log({}, 100'000);
  TestHome home;
  home.host.trace = true;
  home.Load(StartBase(home));
  HomeWorld& base = *home.user.World();
  std::vector<TileEntity*> troops;
  for (const char* id : {"lum-vanguard-1", "lum-kestrel-1", "lum-prism-1", "walker-1"}) {
    troops.push_back(&home.AddTroop(id, {8, 12}));
  }
  auto& mine = *home.Building(5).Entity().FindComponent<ResourceHarvestEntity>();
  // Harvesting here sets the mine's starting point. The 600 seconds that follow, at 0.5 a second,
  // give the 300 checked at the end.
  mine.Harvest(home.now, 0);

  std::string finished;
  // Ids are appended in the order in which jobs finish, so the string checks the order as well as
  // the set. The removed boulder does not appear in it.
  const Subscription onFinished = base.buildingFinished.Subscribe(
      [&](const HomeBuilding& building) { finished += building.building->id + " "; });
  home.Building(7).StartUpgrade(home.data->GetBuildingById("vault-2"));
  // The start is put 900 seconds into the past, so that the upgrade can end within the 600 seconds
  // of the loop.
  home.Building(7).SetWorkStartTime(1200, home.now - seconds(900));
  home.Building(17).StartRemove();
  base.PlaceReward(*home.data->GetBuildingById("bolt-tower-1"));
  // The vault still adds its old 5000 while it is being upgraded. Its share becomes 15000 when
  // vault-2 is finished, and the other 2000 stay the same.
  EXPECT_EQ(base.GetResourceCap(ResourceType::Gold), 2000 + 5000);

  for (int minute = 0; minute < 10; ++minute) {
    // 600 ticks of 100 milliseconds make the minute between two visits.
    home.Tick(600);
    // A job whose time is up is finished by the tap, not by the clock, so each visit presses
    // whatever stands on the base.
    for (const HomeBuilding& building : base.Buildings()) {
      home.Building(static_cast<uint32_t>(building.id)).PressedOnCanvasView();
    }
  }
  EXPECT_EQ(finished, "bolt-tower-1 vault-2 ");
  EXPECT_EQ(base.Buildings().size(), 50u);  // a tower more, a boulder less
  EXPECT_EQ(base.NumBuildersInUse(), 0);
  EXPECT_EQ(base.GetResourceCap(ResourceType::Gold), 2000 + 15000);
  EXPECT_EQ(mine.GetResourceAmountForTime(home.now), 300);  // 0.5 in a second

  Stay stay{veskel::ToJson(*home.user.PopulateToTO().villageLayout), {}, log.Lines()};
  // That line differs between two runs even when they go the same way, so it has to go before the
  // logs are compared.
  std::erase_if(stay.log, [](const std::string& line) {
    return line.find("Creating new tileworld") != std::string::npos;  // with its address
  });
  for (const TileEntity* troop : troops) stay.troops.push_back(troop->CenterPosition());
  return stay;
}

// The simulation must be deterministic: the same start and the same taps give the same layout,
// troop positions and log. Anything that depends on addresses or on the real clock would break
// this.
TEST(HomeBase, TenMinutesGoTheSameWayTwice) {
  const Stay first = TenMinutesAtHome();
  const Stay second = TenMinutesAtHome();
  EXPECT_EQ(first.layout, second.layout);
  EXPECT_EQ(first.troops, second.troops);
  EXPECT_EQ(first.log, second.log);

  // The checks from here on make sure that the runs had something to compare: the upgrade went
  // through, lines were logged and the troops left the spot where they were put.
  EXPECT_NE(first.layout.find("vault-2"), std::string::npos);
  EXPECT_FALSE(first.log.empty());
  for (const Vector3& troop : first.troops) EXPECT_NE(troop, (Vector3{8, 12, 0}));
  for (const std::string& line : first.log) EXPECT_FALSE(line.starts_with("Error")) << line;
}

TEST(HomeBase, AWonBuildingWaitsNearTheMiddleAndAnOpenEditorSelectsIt) {
  TestHome home;
  home.Load(Standing(4, "castle-1", 5, 5));
  const config::BuildingTemplate& tower = *home.data->GetBuildingById("bolt-tower-1");

  const PlacedBuilding placed = home.user.World()->PlaceReward(tower);
  // The castle has id 4, so the reward gets the next one.
  EXPECT_EQ(placed.id, 5);
  EXPECT_EQ(std::pair(placed.position.x, placed.position.y), std::pair(22, 22));
  // The job is dated back 30 seconds, which makes the reward ready at once. It still waits for
  // FinishWork, as the player has to take it into use.
  EXPECT_EQ(placed.workStartTime, home.now - seconds(30));
  EXPECT_TRUE(home.Building(5).CanFinishWork());
  // Outside edit mode a reward leaves the selection alone.
  EXPECT_FALSE(home.Editor().Selection().Only());

  home.Editor().StartEditMode();
  const PlacedBuilding next = home.user.World()->PlaceReward(tower);
  // The first tower holds the middle, so the second has to be at least 2 tiles off along x or y.
  // The larger of the two distances is what counts: being level with it on one axis is fine.
  EXPECT_GE(std::max(std::abs(next.position.x - 22), std::abs(next.position.y - 22)), 2);
  EXPECT_EQ(home.Editor().Selection().Only(), &home.Building(6).Entity());
}

// A type counts from its first FinishWork on. A later upgrade does not take it away, though the
// building is under work again.
TEST(HomeBase, HasOnlyWhatIsFinishedOnceAndForAll) {
  TestHome home;
  home.Load(Standing(4, "castle-1", 5, 5));
  HomeWorld& base = *home.user.World();
  const auto hasLab = [&] { return base.HasBuildingOfType(config::BuildingType::CombinerLab); };
  const int32_t won = base.PlaceReward(*home.data->GetBuildingById("combiner-lab-1")).id;
  EXPECT_FALSE(hasLab()) << "nobody has taken it into use yet";
  home.Building(won).FinishWork();
  EXPECT_TRUE(hasLab());
  home.Building(won).StartUpgrade(home.data->GetBuildingById("combiner-lab-2"));
  EXPECT_TRUE(hasLab());
}

TEST(HomeBase, ACoreGoesFromBuildingToBuilding) {
  TestHome home;
  home.Load(Standing(1, "bolt-tower-1", 10, 10) + Standing(2, "bolt-tower-1", 20, 10));
  home.user.PowerCores().PopulateFromPowerCoresTO(FromText<model::PowerCoreLevelsTO>(
      R"(levels { powerCoreId: "c" powerCoreTemplateId: "keystone" powerCoreLevel: 1 })"));
  // Writes the core of both towers as text, with empty brackets for none, so that one comparison
  // shows both where the core is and where it is not.
  const auto cores = [&] {
    std::string text;
    for (const int32_t id : {1, 2}) {
      const EntityPowerCore* fitted = home.World().Entities().FindStandingBuilding(id)->PowerCore();
      text += "[" + (fitted ? fitted->PowerCoreTemplate()->id : "") + "]";
    }
    return text;
  };

  home.user.PowerCores().AssignCoreToBuilding("c", 1);
  EXPECT_EQ(cores(), "[keystone][]");
  // The player is loaded again from his own save while the base stands, which must fit the core to
  // building 1 alone, although both towers are of the same kind.
  home.user.PopulateFromTO(home.user.PopulateToTO(), false);
  EXPECT_EQ(cores(), "[keystone][]") << "it has not spread to the other tower";
  home.Building(2).DebugUpgrade();  // the old entity is still listed under the same id
  home.user.PowerCores().AssignCoreToBuilding("c", 2);
  EXPECT_EQ(cores(), "[][keystone]");
  home.Building(2).DebugUpgrade();
  // Addresses are compared here, not values. The new entity has to refer to the player's own core
  // object, since a copy would miss later changes to it.
  EXPECT_EQ(&home.World().Entities().FindStandingBuilding(2)->PowerCore()->PowerCore(),
            home.user.PowerCores().FindPowerCoreFromId("c").get())
      << "it no longer follows the player's";
  // Building id 0 takes the core out of whatever building holds it.
  home.user.PowerCores().AssignCoreToBuilding("c", 0);
  EXPECT_EQ(cores(), "[][]");
}

// The feature asks for a castle of level 3, which is known only once the base is there. With
// castle-2 the core is neither listed nor fitted, yet it must still be written back, or the player
// would lose it by saving.
TEST(HomeBase, CoresMayNeedSomethingOfTheBaseThatTheyAreIn) {
  for (const char* castle : {"castle-3", "castle-2"}) {
    TestHome home(R"(clientFeatures {
        id: "PowerCores" enabledNonDebug: true requirement_id: "castle-level-3" })");
    home.Load(FromText<config::VillageLayout>(Standing(1, castle, 10, 10) +
                                              Standing(2, "bolt-tower-1", 20, 10)),
              FromText<model::PlayerTO>(R"(powerCores { levels {
                  powerCoreId: "c" powerCoreTemplateId: "keystone" assignedBuildingId: 2 } })"));
    const bool isOn = castle == std::string("castle-3");
    EXPECT_EQ(home.user.PowerCores().Cores().size(), isOn ? 1u : 0u);
    EXPECT_EQ(home.Building(2).Entity().PowerCore() != nullptr, isOn);
    EXPECT_EQ(home.user.PopulateToTO().powerCores->levels.size(), 1u);
  }
}

// Its fuse begins anew with each core, and is armed for good a tick after its first second.
TEST(HomeBase, AMineStaysWheneverItsCoreChanges) {
  TestHome home;
  home.Load(Standing(1, "mine-1", 10, 10));
  home.user.PowerCores().PopulateFromPowerCoresTO(FromText<model::PowerCoreLevelsTO>(
      R"(levels { powerCoreId: "c" powerCoreTemplateId: "keystone" powerCoreLevel: 1 })"));
  // The waits run from 8 to 12 ticks, on both sides of the ten that make a second. Odd ones fit
  // the core and even ones take it out, so changes fall just before, on and just after the end of
  // the first second.
  for (int ticks = 8; ticks <= 12; ++ticks) {
    home.Tick(ticks);
    home.user.PowerCores().AssignCoreToBuilding("c", ticks % 2);
    ASSERT_EQ(home.user.World()->Buildings().size(), 1u) << ticks;
  }
}

TEST(HomeBase, FollowsThePlayersSideAndOutposts) {
  TestHome home;
  home.Load(Standing(1, "outpost-1", 10, 10));
  for (const char* side : {"lumarch", "vorthane"}) {
    home.user.Faction().SetFaction(home.data->GetFactionConfigById(side));
    EXPECT_EQ(home.user.World()->Faction(), home.data->GetFactionConfigById(side));
  }

  const config::TroopTemplate* guard = home.data->GetTroopById("walker-1");
  home.user.World()->SetAssignedTroop(1, guard);
  // No building has id 99, and such a call must pass without harm to the assignment made before
  // it.
  home.user.World()->SetAssignedTroop(99, nullptr);
  EXPECT_EQ(home.Building(1).Entity().FindComponent<TroopAssignableBuilding>()->GetAssignedTroop(),
            guard);
}

// Loading replaces the world while the host and the ports still point at it. Both pointers have to
// be cleared, or they would dangle.
TEST(HomeBase, OneThatIsReplacedWhileItIsShownIsNoLongerPointedAt) {
  TestHome home;
  home.host.primary = &home.World();
  home.World().OnPromotedToPrimaryWorld();
  // Without this check the test could pass although the world had never been shown.
  ASSERT_NE(home.context.ports.shownWorld, nullptr);

  home.Load("");
  EXPECT_EQ(home.host.primary, nullptr);
  EXPECT_EQ(home.context.ports.shownWorld, nullptr);
}

TEST(HomeBase, TellsOnceBeforeItEndsWhileItsProfileStillHasIt) {
  for (const bool replaced : {true, false}) {
    int told = 0;
    // Declared outside the inner block, because in the second round the event comes while the home
    // is being destroyed.
    Subscription onEnding;
    {
      TestHome home;
      home.Load(Standing(1, "bolt-tower-1", 10, 10));
      onEnding = home.World().ending.Subscribe([&] {
        ++told;
        // The listener saves the base from within the event, so the context must still know the
        // user and the profile must still hold its one building.
        ASSERT_EQ(home.context.user, &home.user);
        EXPECT_EQ(home.user.PopulateToTO().villageLayout->entities.size(), 1u);
      });
      if (replaced) home.Load("");
      // With a replacement the event has come by now. Without one it comes only when the home
      // ends, so the expected count is 1 or 0.
      EXPECT_EQ(told, replaced);
    }
    // In the first round the old world is gone already, and the end of the home must not announce
    // it a second time.
    EXPECT_EQ(told, 1);
  }
}

TEST(HomeBase, AnUpgradedCastleIsTheCastleAtOnce) {
  TestHome home;
  home.Load(Standing(1, "castle-1", 10, 10));
  home.Building(1).DebugUpgrade();
  const TileEntity* castle = home.World().Entities().FindCastle();
  // No tick has passed since the upgrade, so the lookup must already prefer the new castle to the
  // entity it replaced.
  EXPECT_EQ(castle->TemplateAsBuilding()->id, "castle-2");
  castle->Building()->DebugUpgrade();
  home.Tick();
  EXPECT_EQ(home.World().Entities().FindCastle()->TemplateAsBuilding()->id, "castle-3");
}

TEST(HomeBase, DraggedWallsUseTheirSegmentsAgain) {
  TestHome home;
  home.Load(Standing(1, "wall-1", 20, 20) + Standing(2, "wall-1", 18, 20));
  EntitySelectable& drag = *home.Building(1).Entity().Selectable();
  // Dragging builds and drops the segment between two neighbouring walls again and again, so the
  // world must reuse segments instead of taking new memory for them.
  const auto dragTo = [&](float x) {
    drag.UpdateMoving({x, 0, 0});
    home.Tick(2);
    // Counts the segments after two ticks. At 5 the walls are too far apart for one, and at 0 the
    // wall is home and a single segment links them.
    return std::ranges::count_if(home.World().Entities().All(), &TileEntity::IsWallSlave);
  };
  drag.StartMoving();
  // Measured once the drag has begun, so that what the start itself takes is not counted as
  // growth. After a thousand trips the figure has to be the same.
  const size_t owned = home.World().BytesOwned();
  for (int step = 0; step < 1000; ++step) {
    ASSERT_EQ(dragTo(5), 0);
    ASSERT_EQ(dragTo(0), 1);
  }
  EXPECT_EQ(home.World().BytesOwned(), owned);

  // The last trip ended at 0, so the segment in use is the newest in the list. A reused one must
  // stand in its place and be targetable again.
  const TileEntity& segment = *home.World().Entities().All().back();
  EXPECT_EQ(segment.CenterPosition(), (Vector3{20, 21, 0}));
  EXPECT_TRUE(segment.Targetable());
}

TEST(BuildingCounts, WalkTheBaseOnlyAfterAChangeAndMissNone) {
  TestHome home;
  home.Load(Standing(1, "bolt-tower-1", 10, 10) + Standing(2, "bolt-tower-1", 20, 10) +
            Standing(3, "boulder-1", 30, 10));
  // The counts are cached. Each step below makes one change and then checks two things: that the
  // numbers follow, and that asking again without a relevant change does not walk the base anew.
  BuildingCounts counts(home.World(), home.Editing());
  const auto selector = [](const std::string& text) {
    return FromText<config::BuildingSelector>("underConstruction: BooleanOrDontCare_DontCare " +
                                              text);
  };
  const std::string readyOrNot = "readyToFinish: BooleanOrDontCare_DontCare ";
  const auto levelOne = selector(readyOrNot + "levelRange { min: 1 max: 1 }");
  const auto levelTwo = selector(readyOrNot + "levelRange { min: 2 max: 2 }");
  const auto ready = selector("readyToFinish: BooleanOrDontCare_True");
  // The numbers come in this order: towers by upgrade path, level one, level two, ready to finish.
  // At first they are 2, 3, 0, 0, as the boulder is of level one too but not on the tower's path.
  const auto ask = [&] {
    return std::vector{counts.ByUpgradePath("bolt-tower"), counts.Matching(levelOne),
                       counts.Matching(levelTwo), counts.Matching(ready)};
  };

  const auto tower = FromText<config::LayoutEntity>(R"(entityId: "bolt-tower-1")");
  TileEntity* comer = nullptr;
  // In the third step nothing but the clock moves, so the ready count must follow time without any
  // event. A tower put aside raises the count by path from 1 to 2, while the selectors, which look
  // at the base, stay as they were. A placeholder is left out of the path count until it is
  // bought.
  const struct {
    const char* name;
    std::function<void()> change;
    std::vector<int32_t> expected;
  } steps[] = {
      {"at first", [] {}, {2, 3, 0, 0}},
      {"job begun",
       [&] { home.Building(1).StartUpgrade(home.Building(1).FindNextLevel()); },
       {2, 3, 0, 0}},
      {"its time is up", [&] { home.now += seconds(1800); }, {2, 3, 0, 1}},
      {"finished", [&] { home.Building(1).FinishWork(); }, {2, 2, 1, 0}},
      {"removed", [&] { home.Building(2).Entity().Remove(); }, {1, 1, 1, 0}},
      {"put aside", [&] { home.Editing().SetInventoryItems({tower}); }, {2, 1, 1, 0}},
      {"added",
       [&] {
         comer = &home.World().Factory().Add(*home.data->GetBuildingById("bolt-tower-1"),
                                             *home.World().DefensiveOwner(), 9, {10, 20, 0});
       },
       {3, 1, 1, 0}},
      {"as a placeholder", [&] { comer->Selectable()->placeholder = true; }, {2, 1, 1, 0}},
      {"bought", [&] { comer->Selectable()->placeholder = false; }, {3, 1, 1, 0}},
  };
  for (const auto& step : steps) {
    step.change();
    EXPECT_EQ(ask(), step.expected) << step.name;
    const uint64_t walks = counts.Walks();
    // A new troop and three ticks change the world but no building, so the walk count has to stand
    // still.
    home.AddTroop("walker-1", {5, 30});
    home.Tick(3);
    EXPECT_EQ(ask(), step.expected) << step.name;
    EXPECT_EQ(counts.Walks(), walks) << step.name;
  }
}

}  // namespace
}  // namespace vorn
