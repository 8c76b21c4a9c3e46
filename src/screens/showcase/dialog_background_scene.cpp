/*
 * Counts the enabled stages in one shared ShownStages and sets the root UI's background lock by
 * that count and by which dialog is on top. Present enters a new stage in the session's scene
 * cache, and OnDestroyed takes it out again. A tied stage binds itself to whatever dialog is on
 * top at that moment, so its dialog has to be open first.
 */
#include "screens/showcase/dialog_background_scene.h"

#include <cstdint>

#include "engine/drawing/cameras/camera.h"
#include "engine/templates/object_template.h"
#include "foundation/logging/logger.h"
#include "session/session.h"
#include "ui/dialogs/dialog_scene_handle.h"
#include "ui/dialogs/root_ui.h"
#include "view/surroundings/camera_background_ui_blur.h"
#include "view/travel/scene_transitions.h"
#include "view/world/world_disabler.h"

namespace vorn {
namespace {

struct ShownStages {
  int32_t count = 0;
};

SceneCache* FindSceneCache() {
  Session* session = Session::Find();
  auto* scenes = session ? session->Get<SceneTransitions>() : nullptr;
  return scenes ? &scenes->sceneCache : nullptr;
}

}  // namespace

SceneObject& DialogBackgroundScene::Instantiate(const ObjectTemplate& stage) {
  return stage.Instantiate();
}

void DialogBackgroundScene::Present(SceneObject& object, DialogBackgroundScene* opened, bool tied) {
  if (!opened) {
    Logger::ErrorCh(LogChannels::UI, 0, "The stage", object.name, "is of another kind.");
    // Open hands back null in this case, so nobody else could remove the object.
    return object.Destroy();
  }
  if (SceneCache* cache = FindSceneCache()) cache->AddScene(object);
  QVBaseDialog* dialog = RootUI::Instance().GetCurrentDialog();
  if (tied && dialog) opened->TieTo(*dialog);
}

void DialogBackgroundScene::TieTo(QVBaseDialog& dialog) {
  dialog.Object().Add<DialogSceneHandle>().Setup(Object(), dialog);
  // A handle, because the dialog may be gone by the time a later one opens or is revealed.
  const auto onTopChanged = [own = Handle<QVBaseDialog>(&dialog)](const QVBaseDialog& top) {
    if (!own || own->IsClosed()) return;  // the stage below decides
    RootUI::Instance().SetBackgroundLock(own == &top, /*refreshBackground=*/true);
  };
  Listen(RootUI::Instance().dialogOpened, onTopChanged);
  Listen(RootUI::Instance().dialogRevealed, onTopChanged);
}

void DialogBackgroundScene::OnCreated() {
  WorldDisabler::Attach(Object());
  Object().Add<CameraBackgroundUIBlur>(
      [this](CameraBackgroundUIBlur& blur) { blur.SetCameras(GetCameras()); });
}

void DialogBackgroundScene::OnEnabled() {
  ++Service<ShownStages>().count;
  RootUI::Instance().SetBackgroundLock(true, true);
}

// Another stage may have taken its place by now, and needs the veil to stay away.
void DialogBackgroundScene::OnDisabled() {
  // If a new stage is enabled before the old one goes, the count runs 1, 2, 1 and the lock stays.
  if (--Service<ShownStages>().count > 0) return;
  if (RootUI* root = RootUI::Find()) root->SetBackgroundLock(false, root->HasDialog());
}

void DialogBackgroundScene::OnDestroyed() {
  if (SceneCache* cache = FindSceneCache()) cache->RemoveScene(Object());
}

}  // namespace vorn
