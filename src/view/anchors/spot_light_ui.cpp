/*
 * Projects a fixed world point onto the interface in every late frame, so the object keeps its
 * place over it while the camera moves.
 */
#include "view/anchors/spot_light_ui.h"

#include "engine/drawing/cameras/camera.h"
#include "engine/templates/component_class.h"
#include "view/world/tile_view_utils.h"

namespace vorn {

void SpotLightUI::Track(Vector3 worldPosition, Camera* camera) {
  worldPosition_ = worldPosition;
  camera_ = camera;
}

void SpotLightUI::OnLateFrame() {
  // An empty handle means the world's camera.
  const Camera* camera = camera_ ? camera_.Get() : TileViewUtils::WorldCamera();
  Object().SetPosition(TileViewUtils::UIPositionFromView(camera, worldPosition_, Object()));
}

REGISTER_COMPONENT(SpotLightUI);

}  // namespace vorn
