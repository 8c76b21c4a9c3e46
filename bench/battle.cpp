// What validating the demo's battles costs, from the request to its result with the log: time on
// one core, throughput on eight, memory, and allocations. Arguments name other battles than the
// usual.
#include <fmt/core.h>
#include <malloc.h>

#include <algorithm>
#include <atomic>
#include <chrono>
#include <memory>
#include <string>
#include <thread>
#include <vector>

#include "allocation_count.h"
#include "foundation/logging/logger.h"
#include "foundation/time/world_time.h"
#include "sim/battle/validation/battle_validator.h"
#include "sim/battle/validation/packaged_battles.h"
#include "sim/battle/validation/recorded_battle.h"
#include "system/files/packaged_resources.h"
#include "system/memory/keep_freed_memory.h"

namespace {

using namespace vorn;
using Clock = std::chrono::steady_clock;
using validator::ReqValidateBattle;

// Of all threads together, each of which validates for two seconds.
double BattlesPerSecond(const GameData& data, const ReqValidateBattle& request, int threads) {
  BattleValidator validator(data);
  std::atomic<double> rate = 0;
  {
    std::vector<std::jthread> workers;
    for (int i = 0; i < threads; ++i) {
      workers.emplace_back([&] {
        const auto start = Clock::now();
        std::chrono::duration<double> time{};
        int battles = 0;
        for (; time.count() < 2; time = Clock::now() - start, ++battles)
          validator.Validate(request);
        rate += battles / time.count();
      });
    }
  }
  return rate;
}

// A world only grows, so it is largest at its end.
double KilobytesOfOneMore(const GameData& data, const ReqValidateBattle& request) {
  const auto heapInUse = [] { return mallinfo2().uordblks + mallinfo2().hblkhd; };
  const auto first = PlayRecordedBattle(data, request);
  const size_t before = heapInUse();
  const auto second = PlayRecordedBattle(data, request);
  return static_cast<double>(heapInUse() - before) / 1024;
}

// The mean over the middle half of the battle, in which it neither begins nor ends.
double AllocationsPerTick(const GameData& data, const ReqValidateBattle& request, uint32_t ticks) {
  RecordedBattle battle(data, request);
  while (battle.TicksPlayed() < ticks / 4) battle.Tick();
  const size_t before = allocations;
  for (uint32_t i = 0; i < ticks / 2; ++i) battle.Tick();
  return static_cast<double>(allocations - before) / (ticks / 2);
}

void Measure(const PackagedBattles& battles, const std::string& name) {
  const GameData& data = battles.Data();
  const ReqValidateBattle request = battles.Load(name);
  const uint32_t ticks = PlayRecordedBattle(data, request)->TicksPlayed();
  const double alone = BattlesPerSecond(data, request, 1);
  const double together = BattlesPerSecond(data, request, 8);

  const auto print = [&](std::string_view figure, double value, int decimals) {
    fmt::print("battle.{}.{} {:.{}f}\n", name, figure, value, decimals);
  };
  print("ticks", ticks, 0);
  print("realtime", alone * ticks * Constants::WORLD_DELTA_TIME, 0);
  print("ms", 1000 / alone, 2);
  print("per_s8", together, 0);
  print("threads8", together / alone, 2);
  print("kb", KilobytesOfOneMore(data, request), 0);
  print("allocs_per_tick", AllocationsPerTick(data, request, ticks), 3);
}

}  // namespace

int main(int argc, char** argv) {
  Logger::Init({});
  KeepFreedMemory();  // both as in the validator
  const PackagedBattles battles{PackagedResources()};
  std::vector<std::string> names(argv + 1, argv + argc);
  if (names.empty()) names = {"small", "big"};
  for (const std::string& name : names) Measure(battles, name);
}
