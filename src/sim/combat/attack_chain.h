// What the projectiles of one chain share: a hit sends further projectiles on to new targets, each
// weaker than the last. It belongs to the world.
#pragma once

#include <cstdint>

#include "foundation/collections/small_vector.h"
#include "foundation/math/vector3.h"
#include "records/forward.h"

namespace vorn {

class TileEntity;

class AttackChain {
 public:
  explicit AttackChain(const config::ProjectileChaining& chaining);

  // Until the first hit has sent any on.
  bool IsProjectileFirstInChain() const { return count_ == 0; }

  // What a hit after the first deals, in place of its own damage: `damage` times `factor`. Each
  // call leaves that product as the damage of the next.
  struct Hit {
    float damage;
    float factor;
  };
  Hit TakeHit();

  // No later projectile of the chain goes for it.
  void AddTarget(TileEntity& target);
  // The projectile has ended; the next ones start where it is.
  void ContinueFrom(const TileEntity& projectile);

 private:
  uint32_t Remaining() const;
  TileEntity* FindNextTarget(TileEntity& caster, const config::AbilityTemplate& ability,
                             Vector3 position) const;
  void LaunchNext(const TileEntity& projectile, const config::AbilityTemplate& ability,
                  TileEntity& target);

  const config::ProjectileChaining& chaining_;
  SmallVector<const TileEntity*, 8> targets_;
  uint32_t count_ = 0;  // tries to send one on, whether they found a target or not
  float damage_;
};

}  // namespace vorn
