// The plainest view: its model trails after the entity, and a building's is as wide as it is.
// No model of the demo has one.
#pragma once

#include "view/entities/view_component.h"

namespace vorn {

class DefaultViewComponent : public ViewComponent {
 public:
  void Declare(Settings& settings) override;

 private:
  void OnInit() override;
  void OnUpdate() override;

  float lerpFactor_ = 0.33f;  // of the way that is left, in each frame at a time scale of 1
};

}  // namespace vorn
