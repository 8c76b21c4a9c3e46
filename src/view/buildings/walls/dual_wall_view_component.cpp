/*
 * Keeps one junction piece for each direction in which the entity's EntityLargeWall reports a
 * wall, and lays them out anew when the number of walls changes. At home the late frame also
 * watches for movement, has this wall and those around it update their joins, and sets the pieces
 * on the ground. ShowJoins puts the pieces at the object's own origin, so grounding has to come
 * after it. The portrait actions skip the simulation and show two fixed joins.
 */
#include "view/buildings/walls/dual_wall_view_component.h"

#include <utility>

#include "engine/scene/scene_object_utils.h"
#include "engine/templates/object_template.h"
#include "engine/templates/settings.h"
#include "records/config/entity.h"
#include "sim/world/buildings/entity_selectable.h"
#include "sim/world/entity/entity_position.h"
#include "sim/world/space/tile_map.h"
#include "view/buildings/building_view_utils.h"

namespace vorn {
namespace {

bool IsLongJoin(DualWallDirection direction) {
  using enum DualWallDirection;
  return direction == Top2 || direction == TopRight || direction == Right2 ||
         direction == BottomRight;
}

}  // namespace

REGISTER_COMPONENT(DualWallJunction);
REGISTER_COMPONENT(DualWallViewComponent);

void DualWallJunction::SetExtensionShown(bool shown) {
  SceneObjectUtils::SetActiveIfExists(extension_.Get(), shown);
}

void DualWallJunction::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("extension", extension_);
}

void DualWallViewComponent::Declare(Settings& settings) {
  ViewComponent::Declare(settings);
  settings.Require("junction", junction_);
  settings.Action("PrepareForPortrait", this, &DualWallViewComponent::PrepareForPortrait);
  settings.Action("PrepareFor3DPortrait", this, &DualWallViewComponent::PrepareFor3DPortrait);
}

void DualWallViewComponent::OnInit() {
  const TileWorld& world = Entity().World();
  wall_ = Entity().FindComponent<EntityLargeWall>();
  // Null away from home, which switches off all the work of OnLateFrame.
  selectable_ = wall_ && IsAtHome(world) ? Entity().Selectable() : nullptr;
  wasMoving_ = wasMoved_ = false;
  if (!wall_) return;

  ListenWhileBound(wall_->wallsCountChanged, [this] { UpdateVisuals(); });
  // Only noted here: several moves within a frame then cost one update in OnLateFrame.
  ListenWhileBound(Entity().Position().moved, [this](EntityPosition&) { wasMoved_ = true; });
  UpdateVisuals();
  if (!world.Tunables().Display_Walls) Object().SetActive(false);
}

// ---- The joins ----

void DualWallViewComponent::UpdateVisuals() {
  std::vector<DualWallDirection> joined;
  // The index is tested before it is lowered, so the unsigned count runs from the last direction
  // down to 0 and stops there.
  for (size_t i = kWallDirectionCount; i-- > 0;) {
    const auto direction = static_cast<DualWallDirection>(i);
    if (wall_->GetWall(direction)) joined.push_back(direction);
  }
  ShowJoins(joined);
  // ShowJoins has just put the pieces back at the height of the wall, which may be lifted while it
  // is selected.
  if (selectable_ && selectable_->Selected()) PutJunctionsOnGround();
}

void DualWallViewComponent::ShowJoins(const std::vector<DualWallDirection>& directions) {
  // Pieces are used again where possible: from three joins to two the last is destroyed, and from
  // two to three one copy is made. Each one left is then set up afresh, as it may now serve
  // another direction.
  for (; junctions_.size() > directions.size(); junctions_.pop_back()) {
    junctions_.back()->Object().Destroy();
  }
  while (junctions_.size() < directions.size()) {
    junctions_.emplace_back(Instantiate(junction_->Object(), &Object()).Get<DualWallJunction>());
  }
  for (size_t i = 0; i < directions.size(); ++i) {
    const Vector2 way = GetWallOffset(directions[i]).ToVector2();
    junctions_[i]->SetExtensionShown(IsLongJoin(directions[i]));
    SceneObject& piece = junctions_[i]->Object();
    // The junction that is copied is inactive, and so its copy has to be switched on.
    piece.SetActive(true);
    piece.SetLocalPosition({});
    // The y of a wall offset is the z of the scene. The piece runs along z, so turning it that way
    // lays it towards the neighbour.
    piece.SetRotation(LookRotation({way.x, 0, way.y}));
  }
}

// ---- While it is dragged ----

void DualWallViewComponent::OnLateFrame() {
  if (!IsBound() || !selectable_) return;
  const bool moving = selectable_->Moving();
  // The exchange comes first so that the flag is cleared during a drag too. Behind `moving` it
  // would be skipped and cause one more update after the drag.
  if (std::exchange(wasMoved_, false) || moving) {
    wall_->UpdateIfRequired();
    // Those that may be joined to it from their side.
    for (const TilePosition offset : {TilePosition{0, -2}, {2, -1}, {3, 1}}) {
      // For a wall at (10, 10) these are the tiles (10, 8), (12, 9) and (13, 11).
      UpdateWallAt(Entity().Position().Tile() + offset);
    }
    PutJunctionsOnGround();
  } else if (wasMoving_) {
    // The first frame after a drag: the joins are settled once more, and the pieces go back to the
    // wall's own height.
    wall_->UpdateIfRequired();
    RestoreFlight();
  }
  wasMoving_ = moving;
  const Vector3 position = Object().Position();
  // The pieces are children and move with the wall, so any change of its position, such as being
  // lifted, would take them off the ground.
  if (position != std::exchange(lastPosition_, position)) PutJunctionsOnGround();
}

void DualWallViewComponent::UpdateWallAt(TilePosition tile) const {
  const TileContainer* container = Entity().World().Tiles().Get(tile.x, tile.y);
  const TileEntity* other = container ? container->GetBuilding() : nullptr;
  auto* wall = other ? other->FindComponent<EntityLargeWall>() : nullptr;
  // Only walls of the same upgrade path are asked to update; an empty tile or another building is
  // passed over.
  if (wall && other->TemplateAsBuilding()->buildingUpgradePath_id ==
                  Entity().TemplateAsBuilding()->buildingUpgradePath_id) {
    wall->UpdateIfRequired();
  }
}

void DualWallViewComponent::PutJunctionsOnGround() {
  for (const auto& junction : junctions_) {
    const Vector3 position = junction->Object().Position();
    junction->Object().SetPosition({position.x, 0, position.z});
  }
}

void DualWallViewComponent::RestoreFlight() {
  for (const auto& junction : junctions_) junction->Object().SetLocalPosition({});
}

// ---- Portraits ----

void DualWallViewComponent::PrepareForPortrait(const config::BuildingTemplate* /*building*/) {
  ShowJoins({DualWallDirection::Top1, DualWallDirection::Right1});
}

// Moved so that the post and its two arms are in the middle together.
void DualWallViewComponent::PrepareFor3DPortrait(const config::BuildingTemplate* building) {
  PrepareForPortrait(building);
  Object().SetLocalPosition(Object().LocalPosition() + Vector3{0.75f, 0, -0.75f});
}

}  // namespace vorn
