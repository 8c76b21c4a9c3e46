// What drives a unit during its special move: it picks a target near the point that the player
// chose, moves in its own way, casts the technique's ability and tells when it is done. Each serves
// one move only. There is a kind for each kind of technique record.
#pragma once

#include <cstdint>
#include <optional>

#include "sim/movement/entity_navigation.h"

namespace vorn {

class TechniqueNavigation : public EntityNavigation {
 public:
  // Not yet added to the entity. Null for a record of the plain kind, which makes no move.
  static TechniqueNavigation* Create(TileEntity& entity, const config::TechniqueTemplate& technique,
                                     int32_t techniqueLevel);

  // Once it is the entity's navigation.
  virtual void StartTechnique(Vector3 chosenPoint) = 0;
  virtual bool IsComplete() const = 0;
  // The move is over, complete or not, and another navigation has taken its place.
  virtual void EndTechnique() {}
  // Where the move is aimed.
  virtual std::optional<Vector3> GetTechniqueTarget() const;

 protected:
  explicit TechniqueNavigation(const config::TechniqueTemplate& technique);

  const config::AbilityTemplate* Ability() const { return ability_; }  // null in a faulty config
  bool IsDefender() const;
  bool Busy() const;

  // ---- The target: a hack or a second chance may take it away at any time ----
  // A search for the best target of the ability around that point.
  TargetSearch SearchAround(Vector3 point) const;
  // What it finds becomes the target, even if that is nothing.
  TileEntity* FindAndSetSpecialTarget(const TargetSearch& search);
  bool CanCastAtTarget() const;  // false without one
  // These two need a target.
  bool IsTargetInRange() const;       // also for an ability without a range
  Vector3 PointBehindTarget() const;  // the far side of its body

  // ---- Casting ----
  // The unit is busy until one of the two hooks is called, which may be at once.
  void Cast(CastData& castData);
  void CastAtTarget(Vector3 offset = {});
  // At the target, with the modifier of the technique's level.
  CastData& CreateCastData(Vector3 position, Vector3 offset = {}) const;
  virtual void OnCastComplete(const CastData& /*castData*/) {}
  virtual void OnCastCancelled() {}

  // Seconds that count down no further once they are below 0.
  static void CountDown(float& seconds, float deltaTime) {
    if (seconds >= 0) seconds -= deltaTime;
  }

 private:
  const config::TechniqueTemplate& technique_;
  const config::AbilityTemplate* const ability_;
  int32_t techniqueLevel_ = 0;
};

}  // namespace vorn
