// The scene's service that keeps what only the HUD of a battle has seen, for its result.
#pragma once

#include <map>

#include "model/profile/stored_resources.h"
#include "records/forward.h"

namespace vorn {

class TileWorld;

struct BattleReport {
  const TileWorld* battle = nullptr;  // of which it tells. It may have ended: only to compare
  StoredResources ownedBefore;        // by the attacker
  std::map<const config::EntityTemplate*, float> damageTaken;  // by his troops, from each kind
  const config::TroopTemplate* firstToFall = nullptr;          // of his squad
  bool fellAlone = false;                                      // with the others far behind
};

}  // namespace vorn
