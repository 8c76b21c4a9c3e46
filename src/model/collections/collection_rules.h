// What counts for the user's collection: the config has rules for the troops of the user's own
// faction and for those of the other. Each can leave out stars and single lines.
#pragma once

#include <vector>

#include "model/army/troops/troop_roster.h"

namespace vorn {

class UserProfile;

class CollectionRules {
 public:
  using Lines = std::vector<const config::TroopUpgradePath*>;

  explicit CollectionRules(const UserProfile& user) : user_(user) {}

  // Of defaults when the game has no collections.
  const config::CollectionsTemplate& Template() const;
  // The user's own faction and its rival; null before the user has one.
  const config::FactionConfig* Faction() const;
  const config::FactionConfig* RivalFaction() const;

  // The troops of one faction, none for null: the lines that there are, and what the user has.
  Lines GetUpgradePaths(const config::FactionConfig* faction) const;
  Lines GetTroopsUnlockedUpgradePath(const config::FactionConfig* faction) const;
  TroopList GetTroopsUnlocked(const config::FactionConfig* faction) const;

  // Those of all factions.
  TroopList GetTroopsUnlockedAcrossAllFactions() const;
  TroopList GetTroopsUnavailable() const;

 private:
  bool Counts(const config::TroopUpgradePath* line) const;

  const UserProfile& user_;
};

}  // namespace vorn
