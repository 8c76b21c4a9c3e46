/*
 * Holds the steps that overlays on buildings share: making the copy in the world view, checking in
 * the first frame that it belongs there, and passing on taps. A subclass gets Begin once the
 * checks are passed, and OnTap after that.
 */
#include "screens/home/buildings/overlays/canvas_building_overlay_ui.h"

#include "config/game_data.h"
#include "content/loading/resource_loader.h"
#include "engine/widgets/touch/touch_area.h"
#include "sim/home/editor/world_editor.h"
#include "sim/world/entity/tile_entity.h"
#include "ui/buttons/button_symbol_message.h"
#include "view/world/world_view.h"

namespace vorn {

SceneObject* AddOverlay(OverlayAsset asset) {
  WorldView* view = WorldView::Current();
  if (!view) return nullptr;
  const auto* original = Service<ResourceLoader>().LoadWithFallback<ObjectTemplate>(asset);
  return original ? &view->AddOverlayUiPrefab(*original) : nullptr;
}

void CanvasBuildingOverlayUI::OnFirstFrame() {
  TileEntity* building = TrackingEntity();
  if (!building) return;
  // A world without a WorldEditor isn't the player's to edit; the overlay ends before Begin is
  // called.
  if (!building->World().FindComponent<WorldEditor>()) return Object().Destroy();
  // Inactive areas count too, since an overlay may start with its display hidden.
  if (TouchArea* area = Object().GetInChildren<TouchArea>(Inactive::kInclude)) {
    area->Object().GetOrAdd<ButtonSymbolMessage>().clicked.Add(*this, [this] {
      // Asked again at each tap, as the building may have been removed since the first frame.
      if (TrackingEntity() && !TrackingEntity()->IsRemoved()) OnTap();
    });
  }
  Begin(*building);
  WorldCanvasOverlayUI::OnFirstFrame();
}

bool SlowRefresh::IsDue() {
  constexpr float kPeriodSeconds = 5;
  // The first wait is random: one that draws 3.2 is due after 3.2 seconds, and then about every 5.
  if (!secondsLeft_) secondsLeft_ = Scene::Current().chance.Range(0.0f, kPeriodSeconds);
  *secondsLeft_ -= SceneClock().DeltaTime();
  if (*secondsLeft_ > 0) return false;
  // Starts from the full period, so what the last frame overshot is dropped and a long frame makes
  // it due only once.
  secondsLeft_ = kPeriodSeconds;
  return true;
}

void SelectBuilding(TileEntity& building) {
  if (auto* editor = building.World().FindComponent<WorldEditor>()) {
    editor->Selection().Select(&building);
  }
}

}  // namespace vorn
