// How sprites and pictures are greyed out: they lose their colours or, where the program can't
// afford that, are only darkened.
#pragma once

#include "engine/scene/scene.h"
#include "engine/widgets/panels/widget_geometry.h"

namespace vorn {

struct Greying {
  bool losesColours = true;

  // What to draw the texture with.
  struct Look {
    Color color;
    Ink ink = Ink::kTexture;
  };
  static Look LookOf(bool grey, Color color) {
    if (!grey) return {color};
    if (Service<Greying>().losesColours) return {color, Ink::kGreyTexture};
    return {{0.5f, 0.5f, 0.5f, color.a}};
  }
};

}  // namespace vorn
