// What the widgets over the buildings of the home base share.
#pragma once

#include <optional>

#include "content/loading/load_into.h"
#include "records/forward.h"
#include "view/anchors/world_tracking_ui.h"

namespace vorn {

using OverlayAsset = const config::MavelAsset* (config::UIConfig::*)() const;

// The one that the config names, among the overlays of the world view. Null without either.
SceneObject* AddOverlay(OverlayAsset asset);

// The same, over that entity. Null also, with an error logged, if the template has no such class.
template <class Overlay>
Overlay* CreateOverlay(TileEntity& entity, OverlayAsset asset) {
  Overlay* overlay = ComponentOfCopy<Overlay>(AddOverlay(asset));
  if (overlay) overlay->Track(entity);
  return overlay;
}

// One that lives only on the player's own base, and hears of taps on its first TouchArea.
class CanvasBuildingOverlayUI : public WorldCanvasOverlayUI {
 protected:
  void OnFirstFrame() final;
  virtual void Begin(TileEntity& building) = 0;  // in its first frame, if it stays
  virtual void OnTap() {}
};

// Tells when to look again at what changes slowly. Each has a phase of its own, so that no frame
// has to look at them all.
class SlowRefresh {
 public:
  bool IsDue();  // once a frame

 private:
  std::optional<float> secondsLeft_;
};

// As a tap on it does: its context menu opens.
void SelectBuilding(TileEntity& building);

}  // namespace vorn
