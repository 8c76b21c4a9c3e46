/*
 * Checks how many ticks a routine takes, depending on what it yields: a time, the next tick, an
 * inner routine or another task. Routines are started either on the wall or on the world's runner,
 * and the difference matters because the two are stepped at different points of a tick.
 */
#include "sim/world/tile_task.h"

#include <gtest/gtest.h>

#include "sim/support/test_world.h"
#include "sim/world/entity/entity_status.h"

namespace vorn {
namespace {

TickRoutine Wait(float seconds) {
  co_yield seconds;
}

TickRoutine Skip(int ticks) {
  for (int i = 0; i < ticks; ++i) co_yield kNextTick;
}

// The inner routine is moved along and belongs to the outer one from then on.
TickRoutine Nest(TickRoutine inner) {
  co_yield std::move(inner);
}

// Only a reference is held here, so the awaited task has to outlive the routine.
TickRoutine Await(const TileTask& task) {
  co_yield task;
}

class TileTasks : public testing::Test {
 protected:
  TileTask& Start(TickRoutine routine) { return wall.Status().StartTask(std::move(routine)); }
  uint32_t TicksUntilEnd(const TileTask& task) {
    const uint32_t start = field.World().TickNumber();
    EXPECT_TRUE(field.TickUntil([&] { return task.Ended(); }));
    return field.World().TickNumber() - start;
  }

  TestWorld field;
  TileEntity& wall = field.AddBuilding("wall-1", {10, 10});
};

TEST_F(TileTasks, WaitByRepeatedSubtractionWhateverTheEntitysRate) {
  // The entity runs at half speed, yet the waits do not get longer.
  wall.tickRate = 0.5f;
  // The first tick starts the wait; 0.3 leaves a crumb after three subtractions.
  const std::pair<float, uint32_t> cases[] = {{0, 2}, {0.1f, 3}, {0.3f, 6}, {0.5f, 8}, {1, 12}};
  // One tick starts the wait and one ends it. Between them 0.1 takes one subtraction and 1 takes
  // ten, which gives 3 and 12.
  for (const auto& [seconds, ticks] : cases) {
    EXPECT_EQ(TicksUntilEnd(Start(Wait(seconds))), ticks) << seconds;
  }
}

TEST_F(TileTasks, AnInnerRoutineBeginsInTheNextTick) {
  EXPECT_EQ(TicksUntilEnd(Start(Skip(3))), 4u);
  // Skip(3) takes three ticks to yield and one to finish. Nesting costs one more, in which the
  // outer routine only hands over the inner one.
  EXPECT_EQ(TicksUntilEnd(Start(Nest(Skip(3)))), 5u);
}

TEST_F(TileTasks, ATaskThatIsWaitedForIsSteppedOnlyByItsOwner) {
  const TileTask& other = field.World().TaskRunner().Start(wall, Skip(5));
  // The other task ends in tick 6, after the wall has had its turn, so the wall notices in tick 7.
  EXPECT_EQ(TicksUntilEnd(Start(Await(other))), 7u);  // the world's tasks tick after the entities
}

TEST_F(TileTasks, EndWithTheirEntity) {
  const TileTask& task = field.World().TaskRunner().Start(wall, Skip(100));
  wall.Remove();
  EXPECT_EQ(TicksUntilEnd(task), 1u);
}

}  // namespace
}  // namespace vorn
