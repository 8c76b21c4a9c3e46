// Plays every packaged battle on several threads at once and prints the digests of its result and
// log: one line for each battle, as long as all threads agree. tools/same_bits.sh compares builds.
#include <fmt/format.h>

#include <future>
#include <set>
#include <string>
#include <vector>

#include "command_line.h"
#include "foundation/logging/logger.h"
#include "sim/battle/validation/packaged_battles.h"
#include "sim/battle/validation/recorded_battle.h"
#include "system/files/packaged_resources.h"

namespace {

using namespace vorn;

std::set<std::string> Digests(const GameData& data, const validator::ReqValidateBattle& request,
                              int threads) {
  // A build without optimisation may take its time.
  const ValidationLimits limits{.maxDuration = std::chrono::hours(1)};
  std::vector<std::future<std::string>> runs;
  for (int i = 0; i < threads; ++i) {
    runs.push_back(std::async(std::launch::async, [&] {
      return DigestOf(PlayRecordedBattle(data, request, limits)->Result());
    }));
  }
  std::set<std::string> digests;
  for (auto& run : runs) digests.insert(run.get());
  return digests;
}

}  // namespace

int main(int argc, char** argv) {
  CLI::App app("Prints the digest of each demo battle's result and log.");
  int threads = 1;
  app.add_option("--threads", threads, "How often each battle is played at once")
      ->check(CLI::Range(1, 1024));

  return RunProgram("battle_digests", app, argc, argv, [&] {
    Logger::Init({});
    const PackagedBattles battles{PackagedResources()};
    for (const std::string& name : battles.Names()) {
      for (const std::string& digest : Digests(battles.Data(), battles.Load(name), threads)) {
        fmt::print("{} {}\n", name, digest);
      }
    }
    return 0;
  });
}
