// What a building shows of a fight: hits, smoke as it weakens, a tremble, and its fall to rubble.
#pragma once

#include <cstdint>
#include <optional>

#include "content/pools/pooled_handle.h"
#include "records/forward.h"

namespace vorn {

class TileEntity;
struct AttackData;

const config::MavelAsset* GetRubble(const TileEntity& building);  // may be null
// After a fight, where it stood. It stays for as long as the world is shown.
void ShowRubble(const TileEntity& building);

class BuildingDamage {
 public:
  BuildingDamage(TileEntity& building, SceneObject& model);
  ~BuildingDamage() { EndSmoke(); }

  void UpdateShake();  // each frame
  void ShowFall();

 private:
  void HandleReceivedAttack(const AttackData& attack);
  void ShowHit();
  void ShowSmoke();
  void EndSmoke();

  TileEntity& building_;
  const Handle<SceneObject> model_;
  const config::BuildingFxGroup* const fx_;  // may be null
  const Quaternion atRest_;

  std::optional<double> lastHitTime_;  // [s] of game time
  int32_t damageLevel_ = 0;            // up to 2
  PooledHandle smoke_;
  float shakeSecondsLeft_ = 0;
  float shakeStrength_ = 0;
  Subscription onAttack_, onHealth_;
};

}  // namespace vorn
