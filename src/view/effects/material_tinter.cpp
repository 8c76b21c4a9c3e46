/*
 * Writes one colour into the own materials of the renderers that the template lists, and passes
 * over null renderers and those without a material.
 */
#include "view/effects/material_tinter.h"

#include "engine/templates/settings.h"

namespace vorn {

REGISTER_COMPONENT(MaterialTinter);

void MaterialTinter::SetColor(Color color) {
  for (Renderer* renderer : renderers_) {
    if (Material* material = renderer ? renderer->OwnMaterial() : nullptr) {
      material->Set(kMainColor, color);
    }
  }
}

void MaterialTinter::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("renderers", renderers_);
}

}  // namespace vorn
