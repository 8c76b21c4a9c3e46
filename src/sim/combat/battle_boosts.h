// A battle boost is a spell that the attacker can use once: an ability that he casts himself, as
// the entity of his side's owner.
#pragma once

#include <vector>

#include "records/forward.h"

namespace vorn {

class TileEntity;
struct CastData;

void CastBattleBoost(CastData& castData, const config::BattleBoost& boost);

// Whom it would reach, each once.
std::vector<TileEntity*> FindEligibleBoostTargets(const CastData& castData,
                                                  const config::BattleBoost& boost);

}  // namespace vorn
