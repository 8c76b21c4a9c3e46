// A small 3D stage behind a dialog: a root of the scene with cameras of its own. While one is shown
// the world is hidden, and so is any stage below it. No dialog veils it but those that want a
// blurred background, which its own one therefore doesn't.
//
//   class SquadStage : public OneStage<SquadStage, DialogBackgroundScene> { ... };
//
//   auto* dialog = RootUI::LoadShowDialog<SquadDialog>(&config::UIConfig::squadDialog);
//   Scenes().Start(SquadStage::Show(&config::UIConfig::squadStage, dialog, [dialog] {
//     dialog->FillPads(*SquadStage::Instance());
//   }));
#pragma once

#include <functional>
#include <utility>
#include <vector>

#include "engine/scene/scene.h"
#include "engine/scene/scene_object.h"
#include "records/forward.h"
#include "ui/curtain/transition.h"
#include "ui/dialogs/qv_base_dialog.h"

namespace vorn {

class Camera;
class DialogSceneHandle;
class ObjectTemplate;

class DialogBackgroundScene : public Component {
 public:
  using AssetOfUIConfig = const config::MavelAsset* (config::UIConfig::*)() const;

  // Without any it isn't blurred but veiled, and a little darker than the world would be.
  virtual std::vector<Handle<Camera>> GetCameras() const { return {}; }

  void RemoveDialogHandle();  // it outlives its dialog, until somebody ends it

 protected:
  // Null (logged) if the template has no T.
  template <class T>
  static T* Open(const ObjectTemplate& stage, QVBaseDialog* dialog) {
    SceneObject& object = Instantiate(stage);
    T* opened = object.Get<T>();
    Present(object, opened, dialog);
    return opened;
  }
  static const ObjectTemplate* Load(AssetOfUIConfig asset);
  static FrameRoutine LoadAsync(AssetOfUIConfig asset, Handle<const ObjectTemplate>& stage);
  void End();  // what is below it shows at once

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnDestroyed() override;

 private:
  static SceneObject& Instantiate(const ObjectTemplate& stage);
  static void Present(SceneObject& object, DialogBackgroundScene* opened, QVBaseDialog* dialog);
  void TieTo(QVBaseDialog& dialog);
  void RefreshVeil();

  Handle<DialogSceneHandle> handle_;
};

// Of each class T there is one live stage at a time. A class that derives from T takes its place.
template <class T, class Base>
class OneStage : public Base {
 public:
  // For a dialog that is open, behind the loading curtain. Then `setUp`, unless the dialog has
  // closed meanwhile; there is no stage if the config names none. Another routine puts it into a
  // variable before it awaits that: gcc 12 destroys what is made for the arguments of an awaited
  // call twice.
  static FrameRoutine Show(DialogBackgroundScene::AssetOfUIConfig asset,
                           Handle<QVBaseDialog> dialog, std::function<void()> setUp) {
    const Transition::Lock curtain = Transition::Show(TransitionType::UiScene);
    co_await Transition::WaitUntilFadedIn();
    Handle<const ObjectTemplate> stage;
    co_await Base::LoadAsync(asset, stage);
    if (!dialog || dialog->IsClosed()) co_return;
    if (stage) Ensure(*stage, dialog);
    setUp();
    co_await NextFrame();
  }
  // The same for one that is loaded, such as a setting of the dialog's template.
  static FrameRoutine Show(Handle<const ObjectTemplate> stage, Handle<QVBaseDialog> dialog,
                           std::function<void()> setUp) {
    const Transition::Lock curtain = Transition::Show(TransitionType::UiScene);
    co_await Transition::WaitUntilFadedIn();
    if (!dialog || dialog->IsClosed()) co_return;
    if (stage) Ensure(*stage, dialog);
    setUp();
    co_await NextFrame();
  }

  // At once. It ends with that dialog; without one, when somebody ends it. The first leaves a live
  // stage alone, with all that goes on there; the second takes its place.
  static void Ensure(DialogBackgroundScene::AssetOfUIConfig asset, QVBaseDialog* dialog = nullptr) {
    const ObjectTemplate* stage = Instance() ? nullptr : Base::Load(asset);
    if (stage) Ensure(*stage, dialog);
  }
  static void Ensure(const ObjectTemplate& stage, QVBaseDialog* dialog = nullptr) {
    T* before = Live();
    Live() = Base::template Open<T>(stage, dialog);
    if (before) before->End();
  }

  static T* Instance() { return Live(); }  // null for none
  static void DestroyInstance() {
    if (T* live = std::exchange(Live(), nullptr)) live->End();
  }

 private:
  struct Slot {
    Handle<T> live;
  };
  static Handle<T>& Live() { return Service<Slot>().live; }
};

}  // namespace vorn
