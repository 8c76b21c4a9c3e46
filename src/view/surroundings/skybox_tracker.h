// Keeps the sky on its object in view of the main camera, and turns it slowly. The shader puts the
// mesh round the camera, by the material's _Scale and _RotationMatrix.
#pragma once

#include <string_view>

#include "engine/drawing/materials/material.h"
#include "engine/scene/component.h"

namespace vorn {

class SkyboxTracker : public Component {
 private:
  void OnEnabled() override;
  void OnFrame() override;
  void GiveUp(std::string_view why);

  Handle<Material> material_;
};

}  // namespace vorn
