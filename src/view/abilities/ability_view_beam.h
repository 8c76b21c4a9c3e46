// The beam from a caster to its target. It stays for a moment after each cast, and follows both.
#pragma once

#include "content/pools/pooled_handle.h"
#include "records/forward.h"

namespace vorn {

struct CastData;

class AbilityViewBeam {
 public:
  AbilityViewBeam() = default;
  ~AbilityViewBeam() { DestroyBeam(); }
  AbilityViewBeam(const AbilityViewBeam&) = delete;
  AbilityViewBeam& operator=(const AbilityViewBeam&) = delete;

  // For an ability that has a beam. Casts of the same one go on with the same effect.
  void HandleAbilityCasted(const config::AbilityTemplate& ability, const CastData& cast);
  void Step(float seconds);
  void DestroyBeam();  // it goes back to its pool, for whoever casts next

 private:
  void UpdateBeamPosition();
  Vector3 StartPosition() const;
  Vector3 EndPosition() const;

  const config::AbilityTemplate* ability_ = nullptr;
  const CastData* cast_ = nullptr;  // lasts as long as its world
  PooledHandle model_;
  PooledHandle muzzle_;
  float killCountdown_ = 0;  // [s]
};

}  // namespace vorn
