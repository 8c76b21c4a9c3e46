/*
 * Opens a 3D stage behind a dialog, enters it in the session's scene cache, and sets the veil of
 * the UI to suit it. Present gets a fresh copy of the template and either refuses it or adds it to
 * the cache and ties it to its dialog. From then on the stages share one count of those enabled,
 * and the last to be disabled gives the veil back. The cache belongs to the session and may be
 * missing, so it is looked up anew for each use.
 */
#include "screens/shared/showcase/dialog_background_scene.h"

#include <cstdint>

#include "config/access/config.h"
#include "config/game_data.h"
#include "content/loading/resource_loader.h"
#include "engine/drawing/cameras/camera.h"
#include "engine/templates/object_template.h"
#include "foundation/logging/logger.h"
#include "records/config/ui.h"
#include "session/session.h"
#include "ui/dialogs/dialog_scene_handle.h"
#include "ui/dialogs/root_ui.h"
#include "view/surroundings/camera_background_ui_blur.h"
#include "view/travel/scene_transitions.h"
#include "view/world/world_disabler.h"

namespace vorn {
namespace {

constexpr float kVeilWithoutBlur = 0.5f;

struct ShownStages {
  int32_t count = 0;
};

SceneCache* FindSceneCache() {
  Session* session = Session::Find();
  auto* scenes = session ? session->Get<SceneTransitions>() : nullptr;
  return scenes ? &scenes->sceneCache : nullptr;
}

}  // namespace

// ---- Opening ----

const ObjectTemplate* DialogBackgroundScene::Load(AssetOfUIConfig asset) {
  return Service<ResourceLoader>().LoadWithFallback<ObjectTemplate>(asset);
}

FrameRoutine DialogBackgroundScene::LoadAsync(AssetOfUIConfig asset,
                                              Handle<const ObjectTemplate>& stage) {
  const config::MavelAsset* record = (Config::UIConfig().*asset)();
  // The caller's stage stays empty then, which OneStage::Show takes for having none.
  if (!record) co_return;
  // This writes through a reference, so the caller's variable has to live until the routine ends.
  // An asset of another type becomes null by the cast.
  const auto keep = [&stage](Asset* loaded) { stage = dynamic_cast<ObjectTemplate*>(loaded); };
  co_await Service<ResourceLoader>().LoadAsyncTask(record->id, keep);
}

SceneObject& DialogBackgroundScene::Instantiate(const ObjectTemplate& stage) {
  return stage.Instantiate();
}

void DialogBackgroundScene::Present(SceneObject& object, DialogBackgroundScene* opened,
                                    QVBaseDialog* dialog) {
  // A refused object is destroyed before it gets into the cache.
  if (!opened) {
    Logger::ErrorCh(LogChannels::UI, 0, "The stage", object.name, "is of another kind.");
    return object.Destroy();
  }
  if (SceneCache* cache = FindSceneCache()) cache->AddScene(object);
  if (dialog) opened->TieTo(*dialog);
}

// ---- Its dialog ----

void DialogBackgroundScene::TieTo(QVBaseDialog& dialog) {
  handle_ = &dialog.Object().Add<DialogSceneHandle>();
  handle_->Setup(Object(), dialog);
  // While the dialog fades out, the one below it is back already, and needs its own stage.
  dialog.closed.Add(*this, [this] {
    const SceneCache* cache = FindSceneCache();
    // If the cache knows of no other stage beneath, the closing alone doesn't end this one here.
    // Nor does it after RemoveDialogHandle, which empties handle_.
    if (handle_ && cache && cache->IsOverAnother(Object())) End();
  });
}

void DialogBackgroundScene::RemoveDialogHandle() {
  if (!handle_) return;
  handle_->Unlink();
  handle_->Destroy();
  handle_ = nullptr;
}

// ---- Its life ----

void DialogBackgroundScene::OnCreated() {
  WorldDisabler::Attach(Object());
  Object().Add<CameraBackgroundUIBlur>(
      [this](CameraBackgroundUIBlur& blur) { blur.SetCameras(GetCameras()); });
  const auto refresh = [this](const QVBaseDialog& /*top*/) {
    // A disabled stage must not set the veil for the one that is shown. OnEnabled catches up when
    // it comes back.
    if (IsActiveAndEnabled()) RefreshVeil();
  };
  Listen(RootUI::Instance().dialogOpened, refresh);
  Listen(RootUI::Instance().dialogRevealed, refresh);
}

void DialogBackgroundScene::OnEnabled() {
  ++Service<ShownStages>().count;
  RefreshVeil();
}

void DialogBackgroundScene::RefreshVeil() {
  RootUI& root = RootUI::Instance();
  const QVBaseDialog* top = root.GetCurrentDialog();
  // A dialog that is closed but still on top counts as none, so its wish for a blur no longer
  // holds.
  const bool veiled = top && !top->IsClosed() && top->HasBlurredBackground();
  root.SetBackgroundLock(!veiled, /*refreshBackground=*/true);
  root.SetBackgroundAlpha(GetCameras().empty() ? std::optional(kVeilWithoutBlur) : std::nullopt);
}

// Another stage may have taken its place by now, and needs the veil to stay away.
void DialogBackgroundScene::OnDisabled() {
  // If stage B is enabled before stage A is disabled, the count goes 1, 2, 1, and A returns here
  // without touching B's veil.
  if (--Service<ShownStages>().count > 0) return;
  RootUI* root = RootUI::Find();
  if (!root) return;
  root->SetBackgroundLock(false, root->HasDialog());
  root->SetBackgroundAlpha({});
}

void DialogBackgroundScene::End() {
  if (SceneCache* cache = FindSceneCache()) cache->RemoveScene(Object());
  Object().SetActive(false);
  Object().Destroy();
}

// Covers a stage that is destroyed without End. After End it is the second removal of the same
// object, so RemoveScene has to accept one that has already left.
void DialogBackgroundScene::OnDestroyed() {
  if (SceneCache* cache = FindSceneCache()) cache->RemoveScene(Object());
}

}  // namespace vorn
