// What a world costs in which nothing happens: the demo's largest base, filled up to 500 entities
// with mines, each of which looks round for an enemy in every tick.
#include <fmt/core.h>

#include <chrono>

#include "foundation/logging/logger.h"
#include "foundation/time/world_time.h"
#include "sim/battle/validation/packaged_battles.h"
#include "sim/battle/validation/recorded_battle.h"
#include "sim/world/factories/entity_factory.h"
#include "sim/world/space/placement.h"
#include "sim/world/world_entities.h"
#include "system/files/packaged_resources.h"

int main() {
  using namespace vorn;
  using Clock = std::chrono::steady_clock;
  using Microseconds = std::chrono::duration<double, std::micro>;
  constexpr size_t kEntities = 500;
  constexpr int kBuilds = 200, kTicks = 50'000;
  constexpr uint32_t kLongAfterTheInputs = 1'000'000;

  Logger::Init({});
  const PackagedBattles battles{PackagedResources()};
  validator::ReqValidateBattle request = battles.Load("big");

  auto start = Clock::now();
  for (int i = 0; i < kBuilds; ++i) RecordedBattle(battles.Data(), request).World();
  fmt::print("world.build_us {:.0f}\n", Microseconds(Clock::now() - start).count() / kBuilds);

  const RecordedBattle battle(battles.Data(), request);
  TileWorld& world = battle.World();
  world.SetTickNumber(kLongAfterTheInputs);
  const config::BuildingTemplate& mine = *battles.Data().GetBuildingById("mine-1");
  while (world.Entities().All().size() < kEntities) {
    const TilePosition free = FindFreeSpaceToFit(world, Vector3{}, mine).value();
    world.Factory().Add(mine, *world.DefensiveOwner(), 0, free.ToVector3());
    for (int i = 0; i < 2; ++i) world.Tick(Constants::WORLD_DELTA_TIME);  // walls join up anew
  }

  const uint32_t firstTick = world.TickNumber();
  start = Clock::now();
  for (int i = 0; i < kTicks; ++i) world.Tick(Constants::WORLD_DELTA_TIME);
  const Microseconds time = Clock::now() - start;
  if (world.TickNumber() != firstTick + kTicks)
    return 1;  // it stood paused, which would be cheating
  fmt::print("world.entities {}\n", world.Entities().All().size());
  fmt::print("world.idle_tick_us {:.2f}\n", time.count() / kTicks);
}
