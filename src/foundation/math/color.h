// A colour with an alpha, each part from 0 to 1. Without values it is transparent black.
#pragma once

namespace vorn {

struct Color {
  float r = 0;
  float g = 0;
  float b = 0;
  float a = 0;

  bool operator==(const Color&) const = default;
};

}  // namespace vorn
