// What the user's collection is made of and what each part is worth in points. All figures are
// those of the moment.
#pragma once

#include <cstdint>
#include <map>
#include <vector>

#include "model/collections/collection_rules.h"
#include "model/collections/collection_stat.h"
#include "model/collections/collections_troop_groups.h"

namespace vorn {

class CollectionPoints {
 public:
  explicit CollectionPoints(const UserProfile& user)
      : user_(user), rules_(user), troopGroups_(user) {}

  CollectionStat TotalPoints() const;
  // Those of the user's own faction, with the combiners, and those of the other.
  CollectionStat FactionPoints() const;
  CollectionStat AltFactionPoints() const;

  // ---- Troops ----
  CollectionStat AllBotsStat() const;
  CollectionStat FactionBotsStat() const { return BotsStat(rules_.Faction()); }
  CollectionStat AltFactionBotsStat() const { return BotsStat(rules_.RivalFaction()); }
  // Of the user's faction: one for each number of stars that a troop has.
  std::vector<CollectionStat> TroopStars() const;
  const CollectionsTroopGroups& TroopGroups() const { return troopGroups_; }

  // ---- Combiners: one with three stars counts for each of them ----
  CollectionStat CombinerStarsTotal() const;
  std::vector<CollectionStat> CombinerStars() const;

  // ---- Power cores, by category ----
  std::vector<CollectionStat> PowerCoreCategories() const;

 private:
  int32_t TroopPoints(const config::FactionConfig* faction) const;
  CollectionStat BotsStat(const config::FactionConfig* faction) const;

  std::map<int32_t, int32_t> CountCombinersByStars() const;
  std::vector<int32_t> CombinerStarsToReach() const;
  int32_t CombinerPoints() const;

  int32_t CountPowerCores(const config::CollectionsPowerCoreCategory& row) const;
  int32_t PowerCorePoints() const;

  const UserProfile& user_;
  CollectionRules rules_;
  CollectionsTroopGroups troopGroups_;
};

}  // namespace vorn
