// On a camera: in a window narrower than the one that it was set up for, it sees as much from side
// to side as there, and more above and below. Its pose and its field of view stay whoever's they
// are: only the projection is this one's.
#pragma once

#include "engine/scene/component.h"

namespace vorn {

class KeepsWidth : public Component {
 public:
  void Declare(Settings& settings) override;

 private:
  void OnEnabled() override { OnLateFrame(); }
  void OnLateFrame() override;

  float aspect_ = 16.0f / 9;  // width by height
};

}  // namespace vorn
