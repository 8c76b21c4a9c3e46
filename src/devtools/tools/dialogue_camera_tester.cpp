/*
 * Keeps one object in the current scene that carries a dialogue camera manager, and hands it the
 * shot to try. The object is made at the first request and found again afterwards, until Cleanup()
 * removes it; the getters read the manager's camera and give nothing while there is none.
 */
#include "devtools/tools/dialogue_camera_tester.h"

#include "engine/drawing/cameras/camera.h"
#include "engine/scene/scene.h"
#include "engine/templates/component_class.h"
#include "foundation/math/quaternion.h"
#include "view/cameras/dialogue_prompt_camera_manager.h"

namespace vorn {

DialogueCameraTester& DialogueCameraTester::Instance() {
  if (auto* found = Scene::Current().Find<DialogueCameraTester>()) return *found;
  return SceneObject::Create("DialogueCameraTester").Add<DialogueCameraTester>();
}

void DialogueCameraTester::Cleanup() {
  auto* tester = Scene::Current().Find<DialogueCameraTester>();
  if (!tester) return;
  // The shot is ended first, while the manager that has to end it still exists.
  tester->SetCameraConfig(nullptr);
  tester->Object().Destroy();
}

void DialogueCameraTester::OnCreated() {
  // Added at creation, so the other methods can use the manager without a check.
  dialoguePromptCameraManager_ = &Object().Add<DialoguePromptCameraManager>();
}

void DialogueCameraTester::SetCameraConfig(const config::DialogCameraConfig* shot) {
  dialoguePromptCameraManager_->SetCameraConfig(shot);
}

Camera* DialogueCameraTester::GetCamera() const {
  return dialoguePromptCameraManager_->DialogCamera();
}

std::optional<Vector3> DialogueCameraTester::GetCameraPosition() const {
  return GetCamera() ? std::optional(GetCamera()->Object().Position()) : std::nullopt;
}

std::optional<Vector3> DialogueCameraTester::GetCameraRotation() const {
  return GetCamera() ? std::optional(EulerAngles(GetCamera()->Object().Rotation())) : std::nullopt;
}

REGISTER_COMPONENT(DialogueCameraTester);

}  // namespace vorn
