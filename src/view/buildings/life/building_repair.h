// At home, shows that a building is mending what the last attack did to it: rubble, and an effect
// that fades as its health comes back.
#pragma once

#include <vector>

#include "engine/scene/scene_object.h"

namespace vorn {

class Particles;
class SpriteRenderer;
class TileEntity;

class BuildingRepair {
 public:
  BuildingRepair(TileEntity& building, SceneObject& model);
  ~BuildingRepair() { End(); }

  void Update();  // each frame

 private:
  bool IsHurt() const;
  void BeginIfHurt();
  void End();

  TileEntity& building_;
  const Handle<SceneObject> model_;
  bool repairing_ = false;
  Handle<SceneObject> effect_;
  std::vector<Handle<SpriteRenderer>> sprites_;
  std::vector<Handle<Particles>> particles_;
  Subscription onHealthChanged_;
};

}  // namespace vorn
