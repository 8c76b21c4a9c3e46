/*
 * Scales and turns a sky's material to suit the main camera. OnEnabled needs a renderer, a mesh
 * and a material, in this order; if one is missing, GiveUp logs which and disables the component.
 */
#include "view/surroundings/skybox_tracker.h"

#include "engine/drawing/cameras/camera.h"
#include "engine/drawing/renderers/mesh_renderer.h"
#include "engine/scene/scene.h"
#include "engine/templates/component_class.h"
#include "foundation/logging/logger.h"

namespace vorn {
namespace {

constexpr int32_t kBrokenSkyboxError = 95;
constexpr float kDegreesPerSecond = 0.57f;  // of real time
const PropertyName kSkyScale = "_Scale", kSkyRotation = "_RotationMatrix";

}  // namespace

REGISTER_COMPONENT(SkyboxTracker);

void SkyboxTracker::OnEnabled() {
  auto* renderer = Object().Get<MeshRenderer>();
  if (!renderer) return GiveUp("No model renderer on skybox");
  if (!renderer->mesh) return GiveUp("No mesh assigned to the skybox Mesh Filter");
  material_ = renderer->OwnMaterial();
  if (!material_) return GiveUp("No material assigned to the renderer on skybox");
  renderer->OwnMesh().bounds = {};  // it is never culled
}

void SkyboxTracker::GiveUp(std::string_view why) {
  Logger::ErrorCh("Graphics", kBrokenSkyboxError, why);
  SetEnabled(false);
}

void SkyboxTracker::OnFrame() {
  const Camera* camera = Camera::Main();
  if (!camera || !material_) return;
  // The scale follows the camera's own clip distances: near 1 and far 1001 give 999.
  material_->Set(kSkyScale, camera->far - camera->near - 1);
  // The angle comes from the total time, not from a sum of frames, so the frame rate doesn't
  // change it. After 100 s it is 57 degrees, and a full turn takes about 632 s.
  const auto degrees = static_cast<float>(SceneClock().UnscaledTime() * kDegreesPerSecond);
  material_->Set(kSkyRotation, Matrix4::Pose({}, Euler(0, degrees, 0), {1, 1, 1}));
}

}  // namespace vorn
