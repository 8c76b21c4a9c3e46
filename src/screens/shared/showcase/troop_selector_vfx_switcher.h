// The lights of a place on a stage: empty, taken, just taken, and a troop that has levelled up. It
// sits beside the place's Troop3DContainer.
#pragma once

#include <vector>

#include "config/entities/factions.h"
#include "engine/scene/scene_object.h"
#include "records/forward.h"

namespace vorn {

class FactionSpecificComponent;

class TroopSelectorVfxSwitcher : public Component {
 public:
  void Setup(const config::TroopTemplate* troop, bool locked);  // a locked place looks taken
  void SetFaction(const config::FactionConfig* faction);
  void TriggerLevelUpEffect();

  void Declare(Settings& settings) override;

 private:
  void OnCreated() override;
  void OnDisabled() override;

  Handle<SceneObject> empty_, troopPresent_;
  Handle<SceneObject> troopAddedEffect_, troopLevelUpEffect_;  // each plays when it is activated
  std::vector<Handle<FactionSpecificComponent>> factionSpecificComponents_;
  const config::TroopTemplate* currentTroop_ = nullptr;
};

}  // namespace vorn
