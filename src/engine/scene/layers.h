// Every object is on one of 32 layers, by which cameras and rays choose what they see. The theme
// gives them names.
#pragma once

#include <cstdint>

namespace vorn {

inline constexpr int kLayerCount = 32;

struct LayerMask {
  static constexpr LayerMask Only(int layer) { return {1u << layer}; }

  bool Has(int layer) const { return (bits >> layer & 1) != 0; }
  bool operator==(const LayerMask&) const = default;

  uint32_t bits = ~0u;  // all of them
};

}  // namespace vorn
