// The work on a building as it is seen and heard: its start, the scaffolding while it lasts, and
// its finish. That work is a construction, an upgrade or the removal of an obstacle.
#pragma once

#include "engine/scene/scene_object.h"
#include "records/forward.h"

namespace vorn {

class TileEntity;

class BuildingSite {
 public:
  BuildingSite(TileEntity& building, SceneObject& model);
  ~BuildingSite() { Clear(); }

  void Clear();  // takes down what shows that work goes on

 private:
  void HandleWorkStarted(const config::BuildingTemplate* target);
  void HandleWorkFinished(const config::BuildingTemplate* target);
  void Raise();
  const config::MavelAsset* ScaffoldingAsset() const;

  TileEntity& building_;
  const Handle<SceneObject> model_;
  bool raised_ = false;
  Handle<SceneObject> scaffolding_;
  Subscription onStarted_, onFinished_;
};

}  // namespace vorn
