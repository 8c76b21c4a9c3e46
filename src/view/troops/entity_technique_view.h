// While a unit uses its technique: the camera follows it, a flag stands over its target, and a
// charge that is fast enough leaves a streak.
#pragma once

#include "content/pools/pooled_handle.h"
#include "records/forward.h"
#include "view/entities/view_component.h"
#include "view/troops/technique_hud.h"

namespace vorn {

class EntityTechniqueView : public ViewComponent {
 private:
  void OnInit() override;
  void OnUpdate() override;
  void OnRelease() override;

  void OnStartedTechnique();
  void OnEndedTechnique();
  void OnBattleOver();
  void UpdateTargetFlag();
  float FlagHeight(Vector3 target) const;
  void ClearTargetFlag();
  void UpdateRamBehaviour();

  float secondsUntilFlag_ = 0;
  Handle<TechniqueTargetFlag> flag_;
  const config::TechniqueWarrior* ramInProgress_ = nullptr;
  PooledHandle ramSpeedVfx_;  // kept from one charge to the next
};

}  // namespace vorn
