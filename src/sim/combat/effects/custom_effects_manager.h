// Keeps effects on a changing set of entities, for an aura or a charged building: who joins the set
// gets them once, and loses them on leaving it.
#pragma once

#include <span>

#include "sim/combat/effects/entity_effect.h"

namespace vorn {

class CustomEffectsManager {
 public:
  // All that it applies comes of one cast by `producer`.
  explicit CustomEffectsManager(TileEntity& producer,
                                const config::CastModifier* modifier = nullptr);

  // Both lists may hold nulls. A stack that was only refreshed on arrival is not taken away again.
  void Update(std::span<TileEntity* const> newTargets, EffectList effectTemplates);
  void RemoveAll();
  // Forgets its targets, which keep their effects.
  void ClearTargetMap();

 private:
  void Arrive(TileEntity& target, EffectList effectTemplates);
  void RemoveEffectsOf(const TileEntity& target);

  CastData& cast_;
  SmallVector<TileEntity*, 8> activeTargets_;
  SmallVector<EntityEffect*, 8> applied_;  // to any of them
};

}  // namespace vorn
