// A round of casts: the unit stays where it is and casts at one target after another, never at the
// same one twice.
#pragma once

#include <cstdint>

#include "sim/movement/techniques/technique_navigation.h"

namespace vorn {

class EntityHealerNavigation final : public TechniqueNavigation {
 public:
  explicit EntityHealerNavigation(const config::TechniqueHealer& technique);

  void StartTechnique(Vector3 chosenPoint) override { FindSpecialAttackTarget(chosenPoint); }
  void Tick(float deltaTime) override;
  void ApplyNavigation(float deltaTime) override;
  bool IsComplete() const override { return HasCastAll() && endCountdown_ <= 0; }

 private:
  void OnCastComplete(const CastData& castData) override;
  void FindSpecialAttackTarget(Vector3 around);
  bool HasCastAll() const { return castsDone_ >= maxNumCasts_; }

  const int32_t maxNumCasts_;
  int32_t castsDone_ = 0;  // a search that finds nobody counts as one
  SmallVector<TileEntity*, 8> targetsCast_;
  float startCountdown_;  // [s] before the first cast
  float endCountdown_;    // [s] after the last
};

}  // namespace vorn
