// Makes an ability take effect, whoever casts it: finds its targets, rolls its chance, deals its
// damage, adds its effects and spawns what it names. Effects and projectiles deal their damage here
// too.
#pragma once

#include <cstdint>
#include <string_view>

#include "foundation/collections/event.h"
#include "foundation/collections/small_vector.h"
#include "records/forward.h"
#include "sim/combat/abilities/cast_data.h"
#include "sim/world/tile_world_component.h"

namespace vorn {

// Damage whose amount is settled, before any modifier.
struct Hit {
  float amount = 0;
  std::string_view type = {};
  float shake = 0;
  bool combatTextAllowed = true;
  bool percentage = false;  // the amount was worked out as a share of something
  bool blockLifeSteal = false;
};

bool HasDamage(const config::DamageInfo* damage);

class AbilityCaster : public TileWorldComponent {
 public:
  using Targets = SmallVector<TileEntity*, 32>;

  // `withinProximity`: a projectile passes by, which in an area only reaches those who can avoid
  // a knockback.
  void Cast(const config::AbilityTemplate& ability, CastData& castData,
            bool withinProximity = false);
  // Each once. Without an area it is the cast's target, eligible or not.
  Targets FindEligibleTargets(const config::AbilityTemplate& ability,
                              const CastData& castData) const;

  // Both hit the cast's target, if it has one. `origin` is the cast that an effect came of: its
  // producer steals life by the damage.
  void DoDamage(const CastData& castData, const config::DamageInfo* damage, float shake,
                bool combatTextAllowed, const CastData* origin = nullptr);
  void DoDamage(const CastData& castData, const Hit& hit, const CastData* origin = nullptr);

  // For views, which don't have its model yet.
  Event<const config::TroopTemplate&> outpostTroopComing;

 private:
  bool MayNest(const config::AbilityTemplate& ability);
  void ApplyToTargets(const config::AbilityTemplate& ability, CastData& castData,
                      bool withinProximity);
  void CastOnTarget(const config::AbilityTemplate& ability, CastData& castData);
  bool RollChance(const config::AbilityTemplate& ability, const CastData& castData);
  void AddEffect(const config::EffectTemplate& effect, CastData& castData);

  // Of the casts that the outermost one has set off.
  int32_t depth_ = 0;
  int32_t nestedCasts_ = 0;
  bool ranAway_ = false;
};

}  // namespace vorn
