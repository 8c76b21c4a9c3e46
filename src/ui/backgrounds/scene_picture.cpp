/*
 * Draws a scene from a template into the widget's texture, and keeps only the texture. Each late
 * frame checks the view first and the size second, so a picture out of view borrows nothing.
 * Disabling drops the target, which makes the next frame in view draw again.
 */
#include "ui/backgrounds/scene_picture.h"

#include "content/loading/resource_loader.h"
#include "engine/drawing/cameras/camera.h"
#include "engine/scene/scene.h"
#include "engine/templates/component_class.h"
#include "engine/templates/object_template.h"
#include "engine/templates/settings.h"

namespace vorn {

void ScenePicture::OnLateFrame() {
  if (IsInView() && FitTarget()) DrawScene();
}

void ScenePicture::OnDisabled() {
  DrawnPicture::OnDisabled();
  DropTarget();
}

void ScenePicture::DrawScene() const {
  const auto* look = Service<ResourceLoader>().Load<ObjectTemplate>(scene_);
  if (!look) return;
  // The scene exists just for this one drawing, and is destroyed before the method returns.
  SceneObject& scene = look->Instantiate();
  if (auto* camera = scene.GetInChildren<Camera>(Inactive::kInclude)) {
    camera->target = &Target();
    if (aspect_ > 0) {
      // A half height of 3 and an aspect of 2 give a half width of 6, whatever the widget's shape;
      // the texture then squeezes that view to fit.
      const float halfWidth = camera->halfHeight * aspect_;
      camera->projection = Matrix4::Orthographic(-halfWidth, halfWidth, -camera->halfHeight,
                                                 camera->halfHeight, camera->near, camera->far);
    }
    camera->DrawNow();
  }
  scene.SetActive(false);  // no other camera may see it
  scene.Destroy();
}

void ScenePicture::Declare(Settings& settings) {
  DrawnPicture::Declare(settings);
  settings.Require("scene", scene_);
  settings.Add("aspect", aspect_);
}

REGISTER_ELEMENT(ScenePicture, "scenePicture");

}  // namespace vorn
