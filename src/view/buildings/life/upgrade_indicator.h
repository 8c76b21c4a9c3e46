// At home, marks a building whose next level the player could start now. The mark is the config's
// buildingUpgradeOverlay, which is sent "SetBuildingSize" with the building's width.
#pragma once

#include <optional>

#include "engine/scene/scene_object.h"

namespace vorn {

class TileEntity;

class UpgradeIndicator {
 public:
  UpgradeIndicator(TileEntity& building, SceneObject& model);
  ~UpgradeIndicator() { Hide(); }

  void Update();  // each frame
  void Hide();

 private:
  bool CanUpgradeNow();
  void Show();

  TileEntity& building_;
  const Handle<SceneObject> model_;
  std::optional<double> nextLook_;  // [s] of game time
  Handle<SceneObject> mark_;
  Subscription onContextEvaluated_;
};

}  // namespace vorn
