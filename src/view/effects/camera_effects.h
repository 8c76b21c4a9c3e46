// The parts of effects that have to do with the world's camera.
#pragma once

#include <string_view>
#include <utility>
#include <vector>

#include "foundation/math/curve.h"
#include "view/entities/view_component.h"

namespace vorn {

class Renderer;

// Fades all that is drawn on and below its object by the zoom, and hides it while a special mode
// has the camera: for clouds and mist that mustn't be in the way of a close look.
class VFXZoomFader : public Component {
 public:
  void Declare(Settings& settings) override;

 private:
  void OnCreated() override;
  void OnFrame() override;

  Curve alphaCurve_ = Curve::Constant(1);                   // from nearest at 0 to farthest at 1
  std::vector<std::pair<Handle<Renderer>, float>> alphas_;  // as the template has them
};

// Shakes the camera once, so long after its effect appears or its model gets an entity.
class ShakeCamera : public ViewComponent {
 public:
  void Declare(Settings& settings) override;

 private:
  enum class Scale { kLow = 2, kMid, kHigh };  // as the config numbers them
  friend constexpr std::string_view NamesOf(Scale) { return "low=2 mid high"; }

  void OnEnabled() override { left_ = delaySeconds_; }
  void OnInit() override { left_ = delaySeconds_; }
  void OnFrame() override;

  float delaySeconds_ = 0;  // with 0 it never does
  Scale scale_ = Scale::kLow;
  float left_ = 0;  // [s]
};

}  // namespace vorn
