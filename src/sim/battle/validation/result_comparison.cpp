/*
 * Decides whether a client's result matches the simulated one, and lays both out as a table. Both
 * functions walk the raided resources of the reported result and look each up by type in the
 * simulated one, so a resource that only the simulation raided doesn't break the agreement by
 * itself and gets no row. The two destruction figures stand in the table but aren't compared.
 */
#include "sim/battle/validation/result_comparison.h"

#include <fmt/core.h>

#include <algorithm>
#include <span>

#include "foundation/collections/lists.h"
#include "records/net/model.h"
#include "sim/world/determinism_log.h"

namespace vorn {
namespace {

using model::BattleResultTO;
using model::RaidedResourceTO;

std::span<const RaidedResourceTO> Raided(const BattleResultTO& result) {
  if (!result.raided) return {};
  return result.raided->resources;
}

// Null when there is no entry of that type. The pointer leads into `result`, which must outlive
// it.
const RaidedResourceTO* FindRaided(const BattleResultTO& result, config::ResourceType type) {
  const std::span<const RaidedResourceTO> all = Raided(result);
  return Find(all, [type](const RaidedResourceTO& raided) { return raided.type == type; });
}

// fmt would write a bool in lower case.
std::string_view Text(bool value) {
  return value ? "True" : "False";
}

}  // namespace

bool ResultsAgree(const BattleResultTO& reported, const BattleResultTO& simulated) {
  for (const RaidedResourceTO& claimed : Raided(reported)) {
    const RaidedResourceTO* found = FindRaided(simulated, claimed.type);
    if (!found || found->mineAmount != claimed.mineAmount ||
        found->storageAmount != claimed.storageAmount) {
      return false;
    }
  }
  // The defender loses what every entry says.
  for (const RaidedResourceTO& loot : Raided(simulated)) {
    // Two reported entries of 500 would each match a single simulated 500 above, yet cost the
    // defender 1000, so a repeated type is refused. A type that the simulation lacks has failed
    // already.
    if (std::ranges::count(Raided(reported), loot.type, &RaidedResourceTO::type) > 1) return false;
  }
  return reported.attackerWon == simulated.attackerWon &&
         StripNonDeterministicLog(reported.debugInfo) ==
             StripNonDeterministicLog(simulated.debugInfo);
}

std::string TabulateResults(const BattleResultTO& reported, const BattleResultTO& simulated) {
  std::string table = "Result     \tIn\tSim";
  const auto addRow = [&](std::string_view name, const auto& in, const auto& sim) {
    table += fmt::format("\n{}\t{}\t{}", name, in, sim);
  };
  addRow("attackerWon", Text(reported.attackerWon), Text(simulated.attackerWon));
  addRow("castleDestr", reported.castleDestruction, simulated.castleDestruction);
  addRow("destruction", reported.destruction, simulated.destruction);
  for (const RaidedResourceTO& claimed : Raided(reported)) {
    const RaidedResourceTO* found = FindRaided(simulated, claimed.type);
    const std::string name = fmt::format("raided{}", Name(claimed.type));
    addRow(name + "Mine", claimed.mineAmount,
           found ? std::to_string(found->mineAmount) : "Not found");
    addRow(name + "Stor", claimed.storageAmount,
           found ? std::to_string(found->storageAmount) : "Not found");
  }
  return table + "\nIn debugInfo\t" + reported.debugInfo + "\nSim debugInfo\t" +
         simulated.debugInfo;
}

}  // namespace vorn
