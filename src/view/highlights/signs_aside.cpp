/*
 * Walks the overlay's signs on each call, hides those that cover the building pointed out, and
 * measures how high its own signs reach. The hidden ones are listed, and the destructor shows them
 * again.
 */
#include "view/highlights/signs_aside.h"

#include <algorithm>
#include <limits>

#include "engine/widgets/bounds.h"
#include "sim/home/edit_mode.h"
#include "sim/world/entity/tile_entity.h"
#include "sim/world/tile_world.h"
#include "view/anchors/world_tracking_ui.h"
#include "view/world/tile_view_utils.h"
#include "view/world/world_view.h"

namespace vorn {
namespace {

bool Covers(const Rect& sign, Vector2 building) {
  constexpr Vector2 kHalfBuilding{32, 32};  // [units]
  // Growing the sign by half a building on each side turns the overlap of two rectangles into a
  // test of one point.
  return Rect::Between(sign.Min() - kHalfBuilding, sign.Max() + kHalfBuilding).Contains(building);
}

}  // namespace

SignsAside::~SignsAside() {
  for (WorldTrackingUI* sign : aside_) {
    const TileEntity* building = sign ? sign->TrackingEntity() : nullptr;
    const auto* editMode = building ? building->World().FindComponent<EditMode>() : nullptr;
    // Signs that are gone or track nothing are skipped, and in edit mode they stay hidden.
    if (building && !(editMode && editMode->Active())) sign->SetActive(true);
  }
}

float SignsAside::MakeRoomFor(const TileEntity& building) {
  constexpr float kNothing = std::numeric_limits<float>::lowest();
  SceneObject& signs = WorldView::Current()->OverlayUi();
  if (!signs.IsActiveInHierarchy()) return kNothing;  // behind a dialog
  const Matrix4 toWorld = SpaceBetween(signs, nullptr);
  const Vector3 place = signs.WorldToLocal().TransformPoint(
      TileViewUtils::UIPositionFromWorldView(building.ViewPosition(), signs));
  float top = kNothing;
  for (WorldTrackingUI* sign : signs.GetAllInChildren<WorldTrackingUI>()) {
    const Rect bounds = WidgetBounds(sign->Object(), signs);
    if (bounds.IsEmpty()) continue;
    if (sign->TrackingEntity() == &building) {
      // Taken into scene space, where the caller compares it with the arrow's height.
      top = std::max(top, toWorld.TransformPoint(ToVector3(bounds.Max())).y);
    } else if (dynamic_cast<WorldCanvasOverlayUI*>(sign) && Covers(bounds, ToVector2(place))) {
      sign->SetActive(false);
      aside_.emplace_back(sign);
    }
  }
  return top;
}

}  // namespace vorn
