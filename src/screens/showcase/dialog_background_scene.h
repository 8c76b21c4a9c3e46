// A small 3D stage behind a dialog: a root of the scene with cameras of its own. While one is shown
// the world is hidden. Its own dialog has no veil; others above that one see it blurred and veiled.
//
//   class SquadStage : public OneStage<SquadStage, DialogBackgroundScene> { ... };
//   SquadStage::Ensure(*loadedTemplate, /*tied=*/true);
#pragma once

#include <utility>
#include <vector>

#include "engine/scene/scene.h"
#include "engine/scene/scene_object.h"

namespace vorn {

class Camera;
class ObjectTemplate;
class QVBaseDialog;

class DialogBackgroundScene : public Component {
 public:
  virtual std::vector<Handle<Camera>> GetCameras() const { return {}; }

 protected:
  // With `tied` it ends with the dialog that is on top now. Null (logged) if the template has no T.
  template <class T>
  static T* Open(const ObjectTemplate& stage, bool tied) {
    SceneObject& object = Instantiate(stage);
    T* opened = object.Get<T>();
    Present(object, opened, tied);
    return opened;
  }

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnDestroyed() override;

 private:
  static SceneObject& Instantiate(const ObjectTemplate& stage);
  static void Present(SceneObject& object, DialogBackgroundScene* opened, bool tied);
  void TieTo(QVBaseDialog& dialog);
};

// Of each class T there is one live stage at a time.
template <class T, class Base>
class OneStage : public Base {
 public:
  static void Ensure(const ObjectTemplate& stage, bool tied) {  // in the place of a live one
    DestroyInstance();
    Live() = Base::template Open<T>(stage, tied);
  }
  static T* Instance() { return Live(); }  // null for none
  static void DestroyInstance() {
    if (T* live = std::exchange(Live(), nullptr)) live->Object().Destroy();
  }

 private:
  struct Slot {
    Handle<T> live;
  };
  static Handle<T>& Live() { return Service<Slot>().live; }
};

}  // namespace vorn
