// Spaces objects evenly between the outermost two, in the order that they have. It is for those
// that stand by their positions; widgets in a row take justify="spread". No template of the demo
// has one.
#pragma once

#include <vector>

#include "engine/scene/scene_object.h"

namespace vorn {

class SpreadElements : public Component {
 public:
  void Spread() { due_ = true; }  // again, in the next frame: after one was shown or hidden

  void Declare(Settings& settings) override;

 private:
  void OnFrame() override;

  std::vector<Handle<SceneObject>> toSpread_;  // the hidden ones count only for the ends
  bool due_ = true;
};

}  // namespace vorn
