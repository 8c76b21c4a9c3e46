/*
 * Follows a troop living at the home base through the states its navigation can be in: guarding,
 * cheering, driving, making way for the editor, dispatched, watching a shuttle or taking part in a
 * set piece. A helper loads a home with one outpost, adds the troop and records its animations.
 * Tests give an order, tick the home until something observable happens, and then measure
 * position, facing or how long the troop stands still. Journeys belong to a separate component, so
 * their end is awaited separately from walking.
 */
#include "sim/movement/home/canvas_troop_nav.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "sim/home/test_home.h"
#include "sim/movement/journeys/entity_canvas_change_form.h"
#include "sim/world/entity/entity_position.h"
#include "sim/world/entity/entity_status.h"
#include "sim/world/space/tile_map.h"

namespace vorn {
namespace {

// The centre of the 3 by 3 outpost placed at (20, 20): 20 + 1.5 on both axes.
constexpr Vector3 kOutpost{21.5f, 21.5f, 0};

struct Resident : TestHome {
  // The comma operator loads the home before the troop is added. Members are initialised in the
  // order of their declaration, so troop must stay ahead of nav and animations, which are made
  // from it.
  explicit Resident(std::string_view id = "walker-1", Vector2 start = {12, 12})
      : troop((Load(Standing(1, "outpost-1", 20, 20)), AddTroop(id, start))),
        nav(*troop.FindComponent<CanvasTroopNav>()),
        animations(troop) {}

  bool OnJourney() const { return troop.FindComponent<EntityCanvasChangeForm>()->IsInProgress(); }
  float Off(Vector3 point) const { return Distance(troop.CenterPosition(), point); }
  // For how many ticks it stays where it is.
  int TicksStanding() {
    // The loop ticks before it compares, so the tick that moves the troop is not counted. It gives
    // up at 500, which the tests read as "did not move".
    const Vector3 place = troop.CenterPosition();
    int ticks = 0;
    for (Tick(); troop.CenterPosition() == place && ticks < 500; Tick()) ++ticks;
    return ticks;
  }

  TileEntity& troop;
  CanvasTroopNav& nav;
  Animations animations;
};

TEST(CanvasTroopNav, AGuardRestsNearItsOutpostWithItsBackToIt) {
  Resident r;
  r.nav.SetOutpost(1);
  r.nav.SetOutpost(77);  // there is none
  // A troop with an outpost to guard declines to celebrate. The unknown id 77 must not have
  // cleared that outpost either, as the distances below show.
  EXPECT_FALSE(r.nav.CelebrateNewBuilding(r.Building(1)));
  for (int round = 0; round < 10; ++round) {
    ASSERT_TRUE(r.TickUntil([&] { return r.nav.Travelling(); }));
    ASSERT_TRUE(r.TickUntil([&] { return !r.nav.Travelling(); }));
    EXPECT_LT(r.Off(kOutpost), 5.5);  // a corner of the square, and the middle of that tile
    // The angle is taken against the direction from the outpost to the troop, so a small one means
    // that it looks outwards.
    EXPECT_LT(Angle(r.troop.Position().Facing(), r.troop.CenterPosition() - kOutpost), 1);
  }
}

// Also where that doesn't block: there a model stands all the same.
TEST(CanvasTroopNav, ItWalksRoundABuilding) {
  TestHome home;
  home.Load(Standing(1, "outpost-1", 8, 15) + Standing(2, "gold-mine-1", 15, 15) +
            Standing(3, "outpost-1", 22, 15));
  const TileEntity& troop = home.AddTroop("walker-1", {9.5f, 13.5f});
  const TileEntity& mine = home.Building(2).Entity();
  int crossings = 0;
  int ticksOnIt = 0;
  for (int round = 0; round < 10; ++round) {
    const float before = troop.CenterPosition().x;
    // Even rounds send it to the right-hand outpost and odd ones to the left, so it has to get
    // past the mine in between in each round.
    troop.FindComponent<CanvasTroopNav>()->SetOutpost(round % 2 == 0 ? 3 : 1);
    for (int tick = 0; tick < 200; ++tick) {
      home.Tick();
      ticksOnIt += home.World().Tiles().Get(troop.CenterPosition())->GetBuilding() == &mine;
    }
    // Counts a round in which the troop changed sides of x = 16, which lies between the outposts'
    // centres at 9.5 and 23.5.
    crossings += (before < 16) != (troop.CenterPosition().x < 16);
  }
  EXPECT_EQ(crossings, 10);
  EXPECT_LT(ticksOnIt, 10);  // it may cut a corner
}

TEST(CanvasTroopNav, ItWalksToANewBuildingAndCheersThereOnce) {
  Resident r;
  ASSERT_TRUE(r.nav.CelebrateNewBuilding(r.Building(1)));
  ASSERT_TRUE(r.TickUntil([&] { return !r.animations.names.empty(); }));
  r.Tick();
  EXPECT_LT(r.Off(kOutpost), 6);
  EXPECT_LT(Angle(r.troop.Position().Facing(), kOutpost - r.troop.CenterPosition()), 1);
  EXPECT_NEAR(r.TicksStanding(), 75, 26);
  // Long enough for a second cheer to show up in the recorded names.
  r.Tick(600);
  EXPECT_EQ(r.animations.names, std::vector<std::string>{"Celebrate"});
}

TEST(CanvasTroopNav, ItDrivesOnlyWhenTheWayIsLongAndItHasNotJustCheered) {
  const struct {
    Vector2 start;
    bool cheered, drives;
  } cases[] = {{{18, 21}, false, false}, {{5, 5}, false, true}, {{5, 5}, true, false}};
  // From (18, 21) the outpost's centre is about 3.5 tiles away, from (5, 5) about 23. The third
  // case repeats the long way straight after a cheer, and the troop walks it.
  for (const auto& c : cases) {
    Resident r("lum-vanguard-1", c.start);
    r.nav.SetOutpost(1);
    if (c.cheered) {
      r.nav.CelebrateLevelUp();
      EXPECT_NEAR(r.TicksStanding(), 50, 2);
    }
    r.Tick();
    EXPECT_EQ(r.OnJourney(), c.drives) << c.start.x << " " << c.cheered;
  }
}

TEST(CanvasTroopNav, ItClearsTheBaseForTheEditorIfItCanDriveAndGoesOnAfterwards) {
  for (const char* id : {"lum-kestrel-1", "walker-1"}) {
    Resident r(id);
    r.Editing().SetActive(true);
    // Lets a journey begin first; otherwise the wait for its end could be over before it started.
    r.Tick();
    ASSERT_TRUE(r.TickUntil([&] { return !r.OnJourney(); }));
    // The one that can change form must have left across the edge at y = 0, and the walker must
    // still be on the base. Both then keep still until editing ends.
    EXPECT_EQ(r.troop.CenterPosition().y < 0, r.nav.CanChangeForm()) << id;
    EXPECT_EQ(r.TicksStanding(), 500) << id;
    r.Editing().SetActive(false);
    EXPECT_LT(r.TicksStanding(), 30) << id;
  }
}

TEST(CanvasTroopNav, ADispatchTakesItOffTheBaseUntilItIsCalledBack) {
  Resident r("lum-kestrel-1");
  r.Tick(30);  // it is on its way somewhere by now
  r.nav.SetDispatch(true);
  ASSERT_TRUE(r.TickUntil([&] { return !r.OnJourney(); }));
  // Repeating the order must not set it moving again.
  r.nav.SetDispatch(true);
  EXPECT_EQ(r.TicksStanding(), 500);
  EXPECT_NEAR(r.troop.CenterPosition().x, 120, 1.5);

  r.nav.SetDispatch(false);
  ASSERT_TRUE(r.TickUntil([&] { return !r.OnJourney(); }));
  EXPECT_NEAR(r.troop.CenterPosition().x, 40, 1.5);
  // The journey must hand control back to the troop's own navigation.
  EXPECT_EQ(r.troop.Navigation(), &r.nav);
}

TEST(CanvasTroopNav, AtLeisureItDrivesAboutTheIslandOrFliesOffAndComesBack) {
  const struct {
    const char* id;
    float least, most;  // [tiles] that it goes beyond the base
  } cases[] = {{"lum-vanguard-1", 3, 10}, {"lum-kestrel-1", 70, 80}};
  for (const auto& c : cases) {
    SCOPED_TRACE(c.id);
    Resident r(c.id);
    float farthest = 0;
    for (int tick = 0; tick < 10'000; ++tick) {
      r.Tick();
      // While the troop is away, the editor is switched on at ticks such as 300 and off again at
      // 301, so outings are also interrupted over and over.
      if (r.nav.IsOffBase() && tick % 100 < 2) r.Editing().SetActive(tick % 100 == 0);
      const Vector3 place = r.troop.CenterPosition();
      // The base reaches from 0 to 44 on both axes: x = 47 gives 3, and a troop that stays inside
      // leaves the value at 0.
      farthest = std::max({farthest, -place.x, -place.y, place.x - 44, place.y - 44});
    }
    EXPECT_GT(farthest, c.least);
    EXPECT_LT(farthest, c.most);
    EXPECT_TRUE(r.TickUntil([&] { return !r.nav.IsOffBase() && !r.OnJourney(); }, 700));
  }
}

TEST(CanvasTroopNav, ItWatchesALaunchUntilTheShuttleTurnsOrIsGone) {
  for (const bool removed : {false, true}) {
    Resident r;
    ShuttleNavigation& shuttle = r.AddShuttle({4, 20, 0});
    r.nav.WatchShuttleLaunch(shuttle);
    shuttle.SetState(ShuttleNavigation::State::LeavingForBattle);
    EXPECT_EQ(r.TicksStanding(), 500);
    // Either event has to end the watching, so a shuttle that is gone must not leave the troop
    // waiting.
    removed ? shuttle.Entity().Remove() : shuttle.SetState(ShuttleNavigation::State::LandedAtHome);
    EXPECT_LT(r.TicksStanding(), 3);
  }
}

TEST(CanvasTroopNav, ItGetsOutOfItsOwnShuttleAndElseTurnsUpAnywhere) {
  Resident r("lum-kestrel-1");  // which could fly home from anywhere
  const ShuttleNavigation& own = r.AddShuttle({4, 20, 0});
  r.nav.DisappearForShuttleEntrance(own);
  r.Tick(50);
  EXPECT_FALSE(r.OnJourney());
  // While hidden it is kept far from the map, and it must not start a journey home by itself.
  EXPECT_GT(r.Off({}), 1000);
  r.nav.ReappearForShuttleEntrance(own);
  r.Tick();
  // Coming out of its own shuttle takes a moment, at most 31 more ticks here.
  EXPECT_TRUE(r.nav.IsDisappearedForShuttle());
  ASSERT_TRUE(r.TickUntil([&] { return !r.nav.IsDisappearedForShuttle(); }, 31));
  EXPECT_LT(r.Off({4, 22.5f, 0}), 2.8);
  EXPECT_TRUE(r.nav.isBackFromBattle);

  r.nav.DisappearForShuttleEntrance(own);
  // Another shuttle is not its own, so it turns up without any tick, somewhere on the base rather
  // than at that shuttle.
  r.nav.ReappearForShuttleEntrance(r.AddShuttle({4, 30, 0}));
  EXPECT_LT(r.Off({25, 25, 0}), 22);
}

TEST(CanvasTroopNav, ASetPieceMovesItAtItsOwnPace) {
  Resident r;
  r.nav.StartSetPiece(5, {});
  r.nav.SetSetPieceTarget({13.5f, 12, 0});
  r.Tick();
  // The set piece's speed of 5 replaces its own: a tick of 0.1 s moves it 0.5, from 12 to 12.5.
  EXPECT_EQ(r.troop.CenterPosition(), (Vector3{12.5f, 12, 0}));
  r.nav.TriggerCelebrateIfNearSetPieceTarget();

  r.nav.SetSetPieceTarget({16, 30, 0});
  // About 18.3 tiles at 0.5 a tick take some 37 ticks, well within 60.
  ASSERT_TRUE(r.TickUntil([&] { return !r.nav.Travelling(); }, 60));
  EXPECT_EQ(r.troop.CenterPosition(), (Vector3{16, 30, 0}));
  r.nav.TriggerCelebrateIfNearSetPieceTarget();
  // Two calls, one animation: the first call came a whole tile short of the target, the second on
  // it.
  EXPECT_EQ(r.animations.names.size(), 1u);
}

}  // namespace
}  // namespace vorn
