/*
 * Flies a drone between its pad and a building under construction, and checks its states, places
 * and animations on the way. The pad's view is replaced by a stub that changes state at once,
 * which lets tests hold the pad in a state of their choosing. Most tests first dock the drone,
 * then start an upgrade and assign it, and tick until the wanted state appears. Interruptions such
 * as the editor, a dragged building or a busy pad are laid over that sequence.
 */
#include "sim/movement/home/drone_nav.h"

#include <gtest/gtest.h>

#include "sim/home/test_home.h"
#include "sim/movement/home/drone_pad_entity.h"
#include "sim/world/buildings/entity_selectable.h"
#include "sim/world/entity/entity_position.h"

namespace vorn {
namespace {

constexpr Vector3 kVault{31.5f, 21.5f, 0};
// Where the stub's node ends up in the world: view coordinates have the height in the middle, so y
// and z change places, and 11.3333 is rounded to two decimals.
constexpr Vector3 kDock{11.33f, 31, 0.25f};
// The root of 8, which is half the diagonal of a 4 by 4 square.
constexpr float kOrbit = 2.8284f;  // around 3 by 3 tiles

// Its animations take no time.
struct Cradle : DronePad {
  State CurrentState() const override { return state; }
  void DroneRelease() override { state = State::Empty; }
  void DroneReturn() override { state = State::Full; }
  std::optional<Vector3> DroneSpawnPosition() const override { return node; }

  State state = State::Full;
  std::optional<Vector3> node = Vector3{11.3333f, 0.25f, 31};
};

class DroneNavTest : public testing::Test, public TestHome {
 protected:
  DroneNavTest()
      : entity((Load(Standing(1, "drone-pad-1", 10, 30) + Standing(2, "vault-1", 30, 20)),
                AddTroop("drone-1", {11, 31}))),
        drone(*entity.FindComponent<DroneNav>()) {
    // The pad gets a plain pointer to the fixture's cradle. It is set before the drone learns of
    // its home, so that the docking point is there from the start.
    Building(1).Entity().FindComponent<DronePadEntity>()->view = &cradle;
    drone.SetHome(Building(1));
  }

  bool Becomes(DroneState state) {
    return TickUntil([&] { return drone.State() == state; });
  }
  // Leaves the drone docked, with the vault upgrading and assigned to it. The upgrade starts
  // before the assignment, so that there is a job to fly to. It returns void because gtest's fatal
  // assertions require that.
  void SendToWork() {
    ASSERT_TRUE(TickUntil([&] { return drone.AtHome(); }));
    ASSERT_TRUE(Becomes(DroneState::InactiveInCradle));
    Building(2).StartUpgrade(Building(2).FindNextLevel());
    drone.SetWork(&Building(2));
  }
  float FromVault() const { return Distance(entity.CenterPosition(), kVault); }

  Cradle cradle;
  TileEntity& entity;
  DroneNav& drone;
};

TEST_F(DroneNavTest, FliesToItsWorkCirclesItAndDocksWhenTheJobIsOver) {
  SendToWork();
  // Recording starts once the drone is docked, so the list below begins with its waking up.
  const Animations animations(entity);
  ASSERT_TRUE(Becomes(DroneState::Working));
  EXPECT_NEAR(FromVault(), kOrbit, 0.11);
  const Vector3 firstPlace = entity.CenterPosition();

  ASSERT_TRUE(Becomes(DroneState::Walking));
  // The checks inside the condition run on the way to the next working place: the drone must
  // follow the circle, not cut across, and keep facing the vault.
  ASSERT_TRUE(TickUntil([&] {
    EXPECT_NEAR(FromVault(), kOrbit, 0.2);
    EXPECT_LT(Angle(entity.Position().Facing(), kVault - entity.CenterPosition()), 1);
    return drone.State() == DroneState::Working;
  }));
  EXPECT_NE(entity.CenterPosition(), firstPlace);

  Building(2).FinishWork();
  ASSERT_TRUE(Becomes(DroneState::InactiveInCradle));
  EXPECT_EQ(entity.CenterPosition(), kDock);
  EXPECT_EQ(cradle.state, DronePad::State::Full);
  EXPECT_EQ(animations.names,
            (std::vector<std::string>{"ActiveInCradle", "TakingOff", "Walking", "Working",
                                      "Walking", "Working", "Walking", "InactiveInCradle"}));
}

TEST_F(DroneNavTest, DocksFromAHairsBreadthAndFollowsItsPad) {
  entity.Position().SetCenterPosition(kDock + Vector3{0.05f, 0, 0});
  // Even 0.05 away does not count as docked; it has to close the gap first.
  EXPECT_FALSE(drone.AtHome());
  EXPECT_TRUE(TickUntil([&] { return drone.AtHome(); }, 10));

  cradle.node.reset();
  Building(1).Position().SetTopLeftPosition({14, 30, 0});
  // Without a docking point it settles on the ground at (15, 31), one tile in on both axes from
  // the pad's new corner at (14, 30).
  EXPECT_TRUE(TickUntil([&] { return entity.CenterPosition() == Vector3{15, 31, 0}; }));
}

TEST_F(DroneNavTest, WaitsWhileItsWorkIsDraggedAbout) {
  SendToWork();
  Building(2).Entity().Selectable()->SetMoving(true);
  // The assignment stands during the drag, but the drone does not leave until the building is put
  // down.
  Tick(100);
  EXPECT_EQ(drone.State(), DroneState::InactiveInCradle);
  Building(2).Entity().Selectable()->SetMoving(false);
  EXPECT_TRUE(Becomes(DroneState::Working));
}

TEST_F(DroneNavTest, HurriesOffTheNearestEdgeForTheEditorAndComesBack) {
  SendToWork();
  ASSERT_TRUE(Becomes(DroneState::Working));
  const float y = entity.CenterPosition().y;
  Editing().SetActive(true);
  EXPECT_FLOAT_EQ(drone.WalkSpeed(), 3 * 1.5f);
  ASSERT_TRUE(TickUntil([&] { return !drone.HasTask(); }));
  // From the vault at (31.5, 21.5) the edge at x = 44 is 12.5 away and the others more than 20. It
  // flies straight out, so y hardly changes.
  EXPECT_GT(entity.CenterPosition().x, 44.3);
  EXPECT_NEAR(entity.CenterPosition().y, y, 0.1);

  Editing().SetActive(false);
  EXPECT_FLOAT_EQ(drone.WalkSpeed(), 3);
  ASSERT_TRUE(Becomes(DroneState::Walking));
  ASSERT_TRUE(Becomes(DroneState::Working));
  EXPECT_NEAR(FromVault(), kOrbit, 0.11);
}

TEST_F(DroneNavTest, TakesWorkOnItsWayHomeAndWhileItsPadTakesItIn) {
  Editing().SetActive(true);
  ASSERT_TRUE(TickUntil([&] { return !drone.HasTask(); }));
  Editing().SetActive(false);
  ASSERT_TRUE(Becomes(DroneState::Walking));
  // The pad already counts as full while the drone is still in the air, and new work must be taken
  // up all the same.
  ASSERT_EQ(cradle.state, DronePad::State::Full);
  Building(2).StartUpgrade(Building(2).FindNextLevel());
  drone.SetWork(&Building(2));
  ASSERT_TRUE(Becomes(DroneState::Working));

  Building(2).FinishWork();
  ASSERT_TRUE(TickUntil([&] { return drone.AtHome(); }));
  // The drone is at home but the pad is still taking it in, so it has to hold back until the pad
  // is full, and then go without being asked again.
  cradle.state = DronePad::State::Reclaiming;
  Building(2).StartUpgrade(Building(2).FindNextLevel());
  drone.SetWork(&Building(2));
  Tick(40);
  EXPECT_NE(drone.State(), DroneState::Working);
  cradle.state = DronePad::State::Full;
  EXPECT_TRUE(Becomes(DroneState::Working));
}

}  // namespace
}  // namespace vorn
