// The teams that troops belong to, and how far the user's collection fills them.
#pragma once

#include <cstdint>
#include <vector>

#include "config/entities/factions.h"
#include "model/collections/collection_rules.h"
#include "model/collections/collection_stat.h"

namespace vorn {

class CollectionsTroopGroups {
 public:
  explicit CollectionsTroopGroups(const UserProfile& user) : user_(user), rules_(user) {}

  // For the troops of that faction; 0 for none.
  int32_t GetPoints(const config::FactionConfig* faction) const;

  // With the troops of both factions.
  CollectionStat GetStat(const config::CollectionsTroopGroup& row) const;
  // One for each group that the faction has troops in, the fullest first.
  std::vector<CollectionStat> GetStats(const config::FactionConfig* faction) const;

  // How many troops there are to collect. Without a faction, in both.
  int32_t TotalTroopsInGroup(const config::TroopGroup* group,
                             const config::FactionConfig* faction) const;
  // The one with the most of its troops; the user's own on a tie.
  Factions GetFactionFromTroopGroup(const config::CollectionsTroopGroup& row) const;

  TroopList TroopsOwnedInGroup(const config::TroopGroup* group) const;
  // One for each identity and number of stars.
  TroopList TroopsUnownedInGroup(const config::TroopGroup* group) const;

 private:
  const UserProfile& user_;
  CollectionRules rules_;
};

}  // namespace vorn
