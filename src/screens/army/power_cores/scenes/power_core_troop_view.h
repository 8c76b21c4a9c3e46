// The stage on which a troop gets a power core, which comes down to him from above.
#pragma once

#include "screens/shared/showcase/troop_3d_container.h"
#include "screens/shared/showcase/troop_select_view.h"

namespace vorn {

class PowerCoreTroopView : public OneStage<PowerCoreTroopView, GenericTroopSelectView> {
 public:
  // Begins once the curtain has gone. `previous` is what he had, or null.
  void Equip(const config::TroopTemplate& troop, const config::PowerCoreTemplate& core,
             const config::PowerCoreTemplate* previous);
  Event<> finished;  // as far as the panel waits for it

  void Declare(Settings& settings) override;

 private:
  void ShowAbove(const config::PowerCoreTemplate& core);
  void SpawnAppliedFX(const Troop3DContainer& place, const config::PowerCoreTemplate& core);

  Handle<SceneObject> troopFX_, absorbPowerCore_;  // the second moves to where the core goes in
  Handle<SceneObject> powerCoreSpawn_;
  Subscription onEvent_;
};

}  // namespace vorn
