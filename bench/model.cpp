// How fast requirements on the army are evaluated for a player with 300 troops: over and over, and
// when something about the troops has changed before each.
#include <fmt/format.h>

#include <chrono>
#include <cstdio>
#include <cstdlib>

#include "config/game_data.h"
#include "model/army/troops/player_troops.h"
#include "model/context/model_context.h"
#include "model/profile/user_profile.h"
#include "model/requirements/requirements.h"
#include "records/record.h"
#include "system/files/packaged_resources.h"

namespace {

using namespace vorn;

constexpr int kTroops = 300;

// The demo game with 300 troops more, each the like of one that it has, and a requirement to own
// some of each class.
config::GameConfig MakeConfig() {
  const std::string bytes = PackagedResources().Read("gameconfig").value();
  auto game = veskel::FromBytes<config::GameConfig>(bytes);
  // Copies, not references: the loop below appends to game.troopUpgradePaths, which may move its
  // elements. At least one line must have stars, as the list's size is a divisor there.
  std::vector<config::TroopUpgradePath> playable;
  for (const config::TroopUpgradePath& line : game.troopUpgradePaths) {
    if (line.troopStars > 0) playable.push_back(line);
  }
  for (int i = 0; i < kTroops; ++i) {
    config::TroopUpgradePath line = playable[i % playable.size()];
    line.id = fmt::format("line-{}", i);
    config::TroopTemplate troop;
    troop.id = fmt::format("troop-{}", i);
    troop.level = 1;
    troop.troopUpgradePath_id = line.id;
    game.troopUpgradePaths.push_back(line);
    game.troops.push_back(troop);
  }

  game.requirements.clear();
  for (const config::TroopClass& troopClass : game.troopClasses) {
    config::TroopRequirement some;
    some.id = "some-" + troopClass.id;
    some.troopClassRequired_id = troopClass.id;
    some.quantityRequired = config::IntRange{5, kTroops};
    game.requirements.emplace_back(some);
  }
  return game;
}

// Goes through all requirements again and again for at least half a second. The clock is read once
// a pass, and what before() costs is part of the result.
template <class Before>
double EvaluationsPerSecond(UserProfile& user, Before before) {
  using Clock = std::chrono::steady_clock;
  const auto& requirements = user.Context().Data().requirements;
  const auto start = Clock::now();
  std::chrono::duration<double> time{};
  int64_t evaluations = 0, met = 0;
  // The time is assigned in the condition, so after the loop it covers the last pass too, just as
  // the count does.
  while ((time = Clock::now() - start).count() < 0.5) {
    for (const auto& requirement : requirements) {
      before();
      met += Requirements::Eval(requirement.get(), {user});
      ++evaluations;
    }
  }
  // If nothing is met, the army or the requirements weren't set up as meant, and the speed would
  // say little.
  if (met == 0) {
    std::fprintf(stderr, "no requirement is met\n");
    std::exit(1);
  }
  return static_cast<double>(evaluations) / time.count();
}

}  // namespace

int main() {
  const GameData data(MakeConfig());
  ModelContext context(data);
  UserProfile user(context);
  context.user = &user;
  model::TroopLevelsTO troops;
  // These ids must be the ones that MakeConfig gives its troops, "troop-0" to "troop-299".
  for (int i = 0; i < kTroops; ++i)
    troops.levels.emplace_back().troopId = fmt::format("troop-{}", i);
  user.Troops().PopulateFromTroopsTO(troops);

  std::printf("model.evaluations_per_s %.0f\n", EvaluationsPerSecond(user, [] {}));
  std::printf("model.evaluations_after_change_per_s %.0f\n",
              EvaluationsPerSecond(user, [&] { user.Troops().ClearTroopReturnTime("troop-0"); }));
}
