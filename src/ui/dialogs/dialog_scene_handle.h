// On a dialog's object: ties a scene of the world to that dialog. The scene lasts until the dialog
// has faded out and is gone.
#pragma once

#include "engine/scene/scene_object.h"

namespace vorn {

class QVBaseDialog;

class DialogSceneHandle : public Component {
 public:
  void Setup(SceneObject& background, QVBaseDialog& dialog);
  void Unlink() { background_ = nullptr; }  // it is left alone from now on

 private:
  void OnEnabled() override;
  void OnFrame() override;
  void OnDestroyed() override { DestroyBackground(); }
  void DestroyBackground();

  Handle<SceneObject> background_;
  Handle<QVBaseDialog> dialog_;
};

}  // namespace vorn
