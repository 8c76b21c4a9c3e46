// What it costs to load a game config of some 20 MB ready for use: decoded, linked and indexed.
#include <malloc.h>

#include <algorithm>
#include <chrono>
#include <cstdio>

#include "config/game_data.h"
#include "config_writer.h"
#include "records/record.h"

namespace {

// The result is freed after the clock has stopped.
template <class Work>
void Measure(double& best, Work work) {
  malloc_trim(0);  // as in a new process
  const auto start = std::chrono::steady_clock::now();
  const auto result = work();
  const std::chrono::duration<double, std::milli> time = std::chrono::steady_clock::now() - start;
  best = std::min(best, time.count());
}

}  // namespace

int main() {
  const std::string bytes =
      veskel::ToBytes(veskel::FromBytes<vorn::config::GameConfig>(bench::ConfigWriter().Write()));
  double decode = 1e9, load = 1e9;
  for (int round = 0; round < 10; ++round) {
    Measure(decode, [&] { return veskel::FromBytes<vorn::config::GameConfig>(bytes); });
    Measure(load, [&] { return vorn::GameData::FromBytes(bytes); });
  }
  std::printf("config.load_ms %.1f\n", load);
  std::printf("config.load_vs_decode %.2f\n", load / decode);
}
