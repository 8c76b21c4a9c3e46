// A scene's ambient light: in force while this is enabled, unless another came first.
//
//   <AmbientLight><ambient sky="#aeb4c8" equator="#a6abc2" ground="#6f7690"/></AmbientLight>
#pragma once

#include "engine/drawing/lights/lighting.h"
#include "engine/scene/component.h"

namespace vorn {

class AmbientLight : public Component {
 public:
  static AmbientLight* Current();  // null if none is in force

  Ambient ambient;

  void Declare(Settings& settings) override;

 private:
  void OnEnabled() override;
  void OnDisabled() override;

  Ambient previous_;
};

}  // namespace vorn
