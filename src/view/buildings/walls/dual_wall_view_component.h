// Draws the joins of a wall, which the simulation decides: a copy of its junction towards each
// neighbour. While the wall is dragged they stay on the ground and keep up with the walls around.
#pragma once

#include <vector>

#include "engine/scene/scene_object.h"
#include "records/forward.h"
#include "sim/world/buildings/entity_large_wall.h"
#include "view/entities/view_component.h"

namespace vorn {

// A piece of wall from the middle of its own along z. Its extension is for the long joins.
class DualWallJunction : public Component {
 public:
  void SetExtensionShown(bool shown);
  void Declare(Settings& settings) override;

 private:
  Handle<SceneObject> extension_;
};

class DualWallViewComponent : public ViewComponent {
 public:
  const std::vector<Handle<DualWallJunction>>& Junctions() const { return junctions_; }

  void Declare(Settings& settings) override;

 private:
  void OnInit() override;
  void OnLateFrame() override;

  void UpdateVisuals();
  void ShowJoins(const std::vector<DualWallDirection>& directions);
  void UpdateWallAt(TilePosition tile) const;
  void PutJunctionsOnGround();
  void RestoreFlight();
  void PrepareForPortrait(const config::BuildingTemplate* building);
  void PrepareFor3DPortrait(const config::BuildingTemplate* building);

  Handle<DualWallJunction> junction_;  // an inactive child, to be copied
  std::vector<Handle<DualWallJunction>> junctions_;

  EntityLargeWall* wall_ = nullptr;
  const EntitySelectable* selectable_ = nullptr;  // only at home
  bool wasMoving_ = false;
  bool wasMoved_ = false;  // since the last frame
  Vector3 lastPosition_;
};

}  // namespace vorn
