// Lets out minions: the unit stays where it is, turns to its target once that is in range, and
// casts once in its direction.
#pragma once

#include "sim/movement/techniques/technique_navigation.h"

namespace vorn {

class EntitySpawnerNavigation final : public TechniqueNavigation {
 public:
  explicit EntitySpawnerNavigation(const config::TechniqueSpawner& technique);

  void StartTechnique(Vector3 chosenPoint) override;
  void Tick(float deltaTime) override { ApplyNavigation(deltaTime); }
  void ApplyNavigation(float deltaTime) override;
  bool IsComplete() const override { return phase_ == Phase::Done; }

 private:
  enum class Phase { Waiting, Casting, Done };

  void OnCastComplete(const CastData&) override { phase_ = Phase::Done; }
  void OnCastCancelled() override { phase_ = Phase::Waiting; }
  void FindSpecialAttackTarget(Vector3 around);
  void MakeMinionOf(TileEntity& spawned) const;

  const config::TechniqueSpawner& technique_;
  Phase phase_ = Phase::Waiting;
  // It outlasts the technique: such troops are thrown out however the unit spawns them later.
  Subscription onSpawnedEntity_;
};

}  // namespace vorn
