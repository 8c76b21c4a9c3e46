/*
 * Sends a troop on journeys in which it changes into a vehicle, drives or flies, and changes back.
 * During the drive another navigation component takes the place of the troop's own, and automatic
 * casting is switched off; the shared check at the end makes sure that both are restored however
 * the journey went. A helper builds a world without enemies and records the form changes.
 * Variations cover redirection, a troop with no vehicle, a wall put in the way, and journeys with
 * no destination.
 */
#include "sim/movement/journeys/entity_canvas_change_form.h"

#include <gtest/gtest.h>

#include "sim/combat/abilities/entity_abilities.h"
#include "sim/home/test_home.h"
#include "sim/movement/units/entity_form_change.h"
#include "sim/world/entity/entity_position.h"

namespace vorn {
namespace {

// In a battle without enemies, where it does nothing of its own accord.
struct Traveller : TestWorld {
  // The troop's own navigation is noted before any journey starts, since Driving() works by
  // comparing it with the current one.
  explicit Traveller(std::string_view id = "lum-vanguard-1")
      : TestWorld(kWalker),
        troop(AddTroop(id, {10.5f, 10.5f})),
        ownNavigation(troop.Navigation()),
        journeys(troop.Add<EntityCanvasChangeForm>()),
        onChange(troop.FormChange()->changedForm.Subscribe([this](const FormChange& change, float) {
          // Appends the number of the new form, so "10" reads as into form 1 and back to form 0.
          forms += std::to_string(static_cast<int>(change.toForm));
        })) {}

  bool Driving() const { return troop.Navigation() != ownNavigation; }
  float Off(Vector2 point) const { return Distance(ToVector2(troop.CenterPosition()), point); }
  // Run after each kind of journey: its own navigation, automatic casting and its usual height
  // must all be back.
  void ExpectToEndAsItself() {
    EXPECT_TRUE(TickUntil([&] { return !journeys.IsInProgress(); }));
    EXPECT_FALSE(Driving());
    EXPECT_TRUE(troop.Abilities().canAutoCast);
    EXPECT_EQ(troop.CenterPosition().z, troop.Position().FlightHeight());
  }

  TileEntity& troop;
  const EntityNavigation* ownNavigation;
  EntityCanvasChangeForm& journeys;
  std::string forms;
  // Declared after forms, which its callback writes to, so that it is destroyed first.
  Subscription onChange;
};

TEST(Journey, TheTroopWaitsChangesDrivesAndChangesBack) {
  Traveller t;
  const uint32_t draws = t.World().RandomDrawCount();
  t.journeys.StartJourney(30.5f, 10.5f);
  // The wait lasts more than 4 ticks, and the change is over within 12 more.
  t.Tick(4);
  EXPECT_FALSE(t.Driving());
  ASSERT_TRUE(t.TickUntil([&] { return t.Driving(); }, 12));
  EXPECT_EQ(t.World().RandomDrawCount() - draws, 2u);  // the wait, and the one form that it has
  EXPECT_FALSE(t.troop.Abilities().canAutoCast);
  EXPECT_TRUE(t.troop.Position().Flying());

  t.ExpectToEndAsItself();
  EXPECT_FALSE(t.troop.Position().Flying());
  EXPECT_LT(t.Off({30.5f, 10.5f}), 1.5);
  EXPECT_EQ(t.forms, "10");
}

TEST(Journey, OneThatIsRedirectedStillEndsWithTheTroopAsItWas) {
  // Static, so the lambdas below can use it without a capture; with one they would not convert to
  // function pointers.
  static constexpr Vector3 kBend[] = {{20, 20, 0}, {20, 30, 0}};
  const struct {
    const char* name;
    bool aimless;
    void (*redirect)(EntityCanvasChangeForm&);
  } cases[] = {
      {"rerouted", false, [](auto& journeys) { journeys.StartJourney(20, 30); }},
      {"given an aim", true, [](auto& journeys) { journeys.StartJourney(20, 30); }},
      {"dispatched", false, [](auto& journeys) { journeys.StartDispatchJourney(kBend); }},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.name);
    Traveller t;
    c.aimless ? t.journeys.StartAimlessJourney() : t.journeys.StartJourney(35, 10);
    // Longer than the wait and the change together, so the redirection comes in the middle of the
    // drive.
    t.Tick(30);
    ASSERT_TRUE(t.Driving());
    c.redirect(t.journeys);
    t.ExpectToEndAsItself();
    // The three cases lead to the same point, where the old destination at (35, 10) or an aimless
    // drive would hardly end.
    EXPECT_LT(t.Off({20, 30}), 2);
  }
}

TEST(Journey, ATroopWithoutAVehicleDropsIt) {
  Traveller t("walker-1");
  t.journeys.StartJourney(30, 10);
  // Dropped within the time another troop needs to set off, and with no form change needed to get
  // there.
  t.Tick(16);
  EXPECT_FALSE(t.journeys.IsInProgress());
  t.ExpectToEndAsItself();
}

TEST(Journey, AWallEndsADriveButNotAFlight) {
  // The second value is where x should end: at the wall for the one on the ground, at the
  // destination for the one that flies over it.
  for (const auto& [id, endX] : {std::pair{"lum-vanguard-1", 20.f}, {"lum-kestrel-1", 30.f}}) {
    Traveller t(id);
    t.journeys.StartJourney(30.5f, 10.5f);
    ASSERT_TRUE(t.TickUntil([&] { return t.Driving(); }));
    // Across its way, which it has found already.
    for (float y = 0; y < 20; y += 2) t.AddBuilding("wall-1", {20, y}, Side::Attacker);
    t.ExpectToEndAsItself();
    EXPECT_NEAR(t.troop.CenterPosition().x, endX, 1.5) << id;
  }
}

TEST(Journey, AnAimlessOneCoversItsDistanceOnTheBaseAndLandsInTime) {
  for (const auto& [id, height] : {std::pair{"lum-vanguard-1", 0.f}, {"lum-kestrel-1", 5.f}}) {
    SCOPED_TRACE(id);
    Traveller t(id);
    t.journeys.StartAimlessJourney();
    ASSERT_TRUE(t.TickUntil([&] { return t.Driving(); }));
    float covered = 0;
    float highest = 0;
    // The second form change ends the loop, so the height checked below is that at the very moment
    // of changing back.
    for (int tick = 0; tick < 500 && t.forms.size() < 2; ++tick) {
      const Vector2 before = ToVector2(t.troop.CenterPosition());
      t.Tick();  // it begins by heading for the edge
      // Adds up the horizontal distance of single ticks, because a wandering route covers far more
      // than the gap between its ends.
      covered += t.Off(before);
      highest = std::max(highest, t.troop.CenterPosition().z);
      ASSERT_GT(before.y, -10);  // the grid ends at -8, and it drifts as it turns back
    }
    EXPECT_NEAR(covered, 35, 16);
    // Exact on purpose: the ground vehicle must not leave the ground, and the flyer must reach 5
    // and not overshoot.
    EXPECT_EQ(highest, height);
    EXPECT_EQ(t.troop.CenterPosition().z, t.troop.Position().FlightHeight());
    t.ExpectToEndAsItself();
  }
}

}  // namespace
}  // namespace vorn
