// Moves its object so that the middle of its active children comes to lie at its parent's origin.
// No template of the demo has one.
#pragma once

#include "engine/scene/scene_object.h"

namespace vorn {

class CentralizeForChildren : public Component {
 public:
  void Apply();  // its first frame does

  void Declare(Settings& settings) override;

 private:
  void OnFirstFrame() override { Apply(); }

  bool centraliseX_ = false, centraliseY_ = false, centraliseZ_ = false;
};

}  // namespace vorn
