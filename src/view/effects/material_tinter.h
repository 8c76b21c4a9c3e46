// Colours its renderers, and no others that share their material.
#pragma once

#include <vector>

#include "engine/drawing/renderers/renderer.h"

namespace vorn {

class MaterialTinter : public Component {
 public:
  void SetColor(Color color);
  void Declare(Settings& settings) override;

 private:
  std::vector<Handle<Renderer>> renderers_;
};

}  // namespace vorn
