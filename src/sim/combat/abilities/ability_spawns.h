// What a cast brings into the world: a building, troops, a combiner and projectiles. They fight for
// the side for which their producer fights at that moment.
#pragma once

#include "foundation/math/vector3.h"
#include "records/forward.h"

namespace vorn {

class TileEntity;
struct CastData;

// All that the ability names, in the order above.
void SpawnEntities(const config::AbilityTemplate& ability, CastData& castData);

// Towards the producer's target or else scattered, which takes two draws: from the world's
// synchronised source when `deterministic`.
Vector3 GenerateSpawnPosition(const CastData& castData, const config::AbilityTemplate& ability,
                              bool deterministic = true);

// Makes a projectile that is in the world the producer's, and sends it at the cast's target.
void PrepProjectile(const config::AbilityTemplate& ability, TileEntity& projectile,
                    const CastData& castData, Vector3 spawnPoint);

}  // namespace vorn
