// The base of the panels that slide in once a scene on a stage has shown what has become of a power
// core; see ui/army/power_cores/scene.
#pragma once

#include <functional>
#include <string>

#include "screens/shared/showcase/dialog_background_scene.h"
#include "ui/dialogs/base_dialog.h"
#include "view/travel/scene_transitions.h"

namespace vorn {

class PowerCoreSceneDialog : public BaseDialog {
 public:
  void ShowUi();

  // Opens the scene's stage behind it. The panel comes when that has `finished`, or at once if
  // there is none.
  template <class Stage>
  void PlayOn(DialogBackgroundScene::AssetOfUIConfig asset, std::function<void(Stage&)> begin) {
    // It goes first: while the dialog fades, what was below it is there again.
    closed.Add(*this, [] { Stage::DestroyInstance(); });
    Scenes().Start(Stage::Show(asset, this, [this, begin] {
      Stage* stage = Stage::Instance();
      if (!stage) return ShowUi();
      Listen(stage->finished, [this] { ShowUi(); });
      begin(*stage);
    }));
  }

  bool HasBlurredBackground() const override { return false; }

  void Declare(Settings& settings) override;

 private:
  void OnFrame() override;

  Handle<SceneObject> panel_;  // hidden until then
  float secondsLeft_ = 12;     // for the scene, or else its panel comes all the same
  std::string sting_;          // the sound that comes with it
};

}  // namespace vorn
