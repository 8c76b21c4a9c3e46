// What a log call costs that nobody listens to, beside {fmt} composing the same text.
#include <fmt/format.h>

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <string>

#include "allocation_count.h"
#include "foundation/logging/logger.h"

namespace {

// The best of several rounds, in nanoseconds a call.
template <class Call>
double Measure(Call call) {
  constexpr int kCalls = 200'000;
  double best = 1e9;
  for (int round = 0; round < 10; ++round) {
    const auto start = std::chrono::steady_clock::now();
    for (int i = 0; i < kCalls; ++i) call(i);
    const std::chrono::duration<double, std::nano> time = std::chrono::steady_clock::now() - start;
    // Other programs can only make a round slower, so the lowest of the ten averages comes nearest
    // to the call's own cost. A round of 5 ms makes 25 ns a call.
    best = std::min(best, time.count() / kCalls);
  }
  return best;
}

}  // namespace

int main() {
  using vorn::Logger;
  Logger::Init({});
  const std::string troop = "lumarch_scout_03";
  const auto log = [&](int i) {
    Logger::InfoCh(vorn::LogChannels::TileWorld, "placed", troop, "at", i);
  };
  std::printf("log.call_ns %.1f\n", Measure(log));

  fmt::memory_buffer buffer;
  std::printf("log.fmt_ns %.1f\n", Measure([&](int i) {
                // Clearing keeps the memory, so each text is composed in the same place. Without
                // it the buffer would grow through all 2,000,000 calls.
                buffer.clear();
                fmt::format_to(fmt::appender(buffer), "{} {} {} {}", "placed", troop, "at", i);
              }));

  // Measure has called log 2,000,000 times by now, so what is allocated only at first use isn't
  // counted.
  const size_t before = allocations;
  constexpr int kCalls = 10'000;
  for (int i = 0; i < kCalls; ++i) log(i);
  std::printf("log.allocs_per_call %g\n", static_cast<double>(allocations - before) / kCalls);
}
