// The picture of its power core over a building, until work on that building starts.
#pragma once

#include "view/anchors/world_tracking_ui.h"

namespace vorn {

class PowerCore2D;
class Session;

class PowerCoreBuildingOverlay : public WorldTrackingUI {
 public:
  // Null without a world view or a template.
  static PowerCoreBuildingOverlay* Create(TileEntity& entity, Vector3 offset);
  // Or hides them, with those that are still to come to this world.
  static void ShowAll(bool shown);

  void Declare(Settings& settings) override;

 private:
  void UpdateDisplay();

  Handle<PowerCore2D> coreImage_;
};

// From now on each building that carries a core has one.
void ConnectPowerCoreOverlays(Session& session);

}  // namespace vorn
