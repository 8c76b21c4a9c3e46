// Shows a ready-made picture of the deployment zone while the user attacks and has troops to
// deploy. After that it is hidden, even if troops come back, unless somebody asks for it.
#pragma once

#include "engine/scene/scene_object.h"

namespace vorn {

class BattleDirector;
class TileWorld;

class WorldDeployabilityAsset : public Component {
 public:
  void WorldChanged(TileWorld* world);  // null for none

  // For what else must land there, as long as that object exists.
  void ShowFor(const SceneObject& object) { shownFor_ = &object; }
  bool IsShownForMore() const { return shownFor_; }

  void Declare(Settings& settings) override;

 private:
  void OnFrame() override;

  Handle<SceneObject> deployZoneAsset_;
  const BattleDirector* director_ = nullptr;  // until it is done
  Handle<const SceneObject> shownFor_;
};

}  // namespace vorn
