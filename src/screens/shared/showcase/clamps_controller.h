// The clamps that hold a troop on its place in the shuttle:
//
//   <ClampsController>
//     <clamps clampSlider="left" openPosition="-1.2 0 0" closedPosition="-0.8 0 0"/>
//   </ClampsController>
#pragma once

#include <vector>

#include "engine/scene/scene_object.h"
#include "engine/tweens/tween.h"

namespace vorn {

class ClampsController : public Component {
 public:
  void SetClamps(bool close, bool animated);

  void Declare(Settings& settings) override;

 private:
  struct TroopClamp {
    void Declare(Settings& settings);

    Handle<SceneObject> clampSlider;
    Vector3 openPosition, closedPosition;  // in the slider's parent
    Handle<SceneObject> closedLight;       // on while it is closed
    Tween moving;
  };

  std::vector<TroopClamp> clamps_;
  float clampAnimationDuration_ = 0.125f;  // [s]
};

}  // namespace vorn
