// The base of the panels that the context menu shows for a building. The info template of the
// building's type names the panel's template.
#pragma once

#include "engine/scene/handlers.h"
#include "engine/widgets/ui_utils.h"
#include "view/anchors/world_tracking_ui.h"

namespace vorn {

class CanvasContextBase : public WorldTrackingUI {
 public:
  // Comes again for each building that shares the template, and whenever a job starts or ends on
  // the one that is shown. Who overrides it calls it first.
  virtual void Populate(TileEntity& entity) { entity_ = &entity; }
  virtual bool TryGoBack() { return false; }  // true: it has gone back a page of its own

  // The menu then closes, destroys the panel and clears the selection.
  void End() { ended.Raise(); }
  Handlers<> ended;

 protected:
  // One that floats over its entity can be read whole even where that stands at the screen's edge.
  void OnLateFrame() override {
    constexpr float kMargin = 128;  // [units] clear of the HUD's buttons
    WorldTrackingUI::OnLateFrame();
    if (TrackingEntity()) UIUtils::ClampWithinScreen(Object(), kMargin);
  }

  TileEntity* CurrentEntity() const { return entity_; }  // null until it is populated

 private:
  TileEntity* entity_ = nullptr;
};

}  // namespace vorn
