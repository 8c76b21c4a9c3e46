// A charge: the unit runs straight at its target, rams the walls and buildings on its way, and
// strikes when it gets there or has rammed as many as it may.
#pragma once

#include "sim/movement/techniques/technique_navigation.h"

namespace vorn {

class EntityWarriorNavigation final : public TechniqueNavigation {
 public:
  explicit EntityWarriorNavigation(const config::TechniqueWarrior& technique);

  void StartTechnique(Vector3 chosenPoint) override;
  void Tick(float deltaTime) override;
  bool IsComplete() const override { return chargeIsOver_ && endCountdown_ <= 0; }
  void EndTechnique() override;

 private:
  void OnCastComplete(const CastData& castData) override;
  Vector3 GetProjectedViewPosInternal(float deltaTime) const override;

  void Charge(const TileEntity& target, float deltaTime);
  void StepTowards(const TileEntity& target, float deltaTime);
  float GetSpeedForDistance(float distance) const;
  bool TreatAsUnit(const TileEntity& target) const;
  bool HasLostItsPoint(float distance) const;
  void RamWhatIsUnderfoot();
  void Ram(TileEntity& victim, float multiplier);

  const config::TechniqueWarrior& technique_;
  SmallVector<const EntityStatus*, 4> buildingsHit_;
  float initialDistance_ = 0;
  float lastSpeed_ = 0;  // [tiles/s]
  bool chargeIsOver_ = false;
  float endCountdown_;  // [s] it stands still after the charge
};

}  // namespace vorn
