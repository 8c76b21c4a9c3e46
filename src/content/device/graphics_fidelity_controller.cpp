/*
 * Sets two global shader keywords from the levels in VornDevice and tints the mood mesh. The
 * keywords follow the device on the first frame and at each later call of UpdateShading; a change
 * of level in between doesn't show by itself.
 */
#include "content/device/graphics_fidelity_controller.h"

#include "content/device/vorn_device.h"
#include "engine/drawing/drawing.h"
#include "engine/drawing/renderers/renderer.h"
#include "engine/templates/settings.h"
#include "sim/home/canvas_world_setup.h"
#include "sim/world/tile_world.h"

namespace vorn {

void GraphicsFidelityController::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("moodMesh", moodMesh_);
  settings.Add("moodColorEdit", moodColorEdit_);
  settings.Add("moodColorAttack", moodColorAttack_);
}

void GraphicsFidelityController::UpdateShading() {
  const VornDevice& device = Service<VornDevice>();
  Properties& globals = Service<Drawing>().globals;
  globals.SetKeyword("LOD_LIGHTING_LOW", device.lightingLOD == ELODLevel::Low);
  globals.SetKeyword("LOD_WATER_LOW", device.waterLOD == ELODLevel::Low);
}

void GraphicsFidelityController::UpdateMoodVisuals(const TileWorld& shown) {
  Material* material = moodMesh_ ? moodMesh_->OwnMaterial() : nullptr;
  if (!material) return;
  // Home is known by the type of the world's setup: CanvasWorldSetup or a class derived from it.
  const bool isHome = dynamic_cast<const CanvasWorldSetup*>(&shown.Setup()) != nullptr;
  material->Set(kMainColor, isHome ? moodColorEdit_ : moodColorAttack_);
}

REGISTER_COMPONENT(GraphicsFidelityController);

}  // namespace vorn
