// What the last frame has drawn over a still picture. A frame that would draw the same needn't.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/drawing/renderers/draw_list.h"

namespace vorn {

class ShownDraws {
 public:
  // Whether these cameras would draw what they did at the last call.
  bool AreRepeatedBy(const std::vector<const Camera*>& cameras, const Properties& globals);
  void Forget() { last_ = {}; }

 private:
  // With copies of all that it points to and may change.
  struct Shown {
    bool operator==(const Shown&) const = default;

    Draw draw;
    uint32_t mesh, meshVersion, material;
    Properties own, ofMaterial;
  };
  struct Frame {
    bool operator==(const Frame&) const = default;

    std::vector<Matrix4> views;
    std::vector<Shown> draws;
    Properties globals;
  };

  Frame last_;
  DrawList list_;
};

}  // namespace vorn
