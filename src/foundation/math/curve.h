// A number over time, through keys with slopes. Before the first key and after the last it is
// level.
#pragma once

#include <cstddef>
#include <utility>
#include <vector>

namespace vorn {

class Curve {
 public:
  struct Key {
    float time = 0;
    float value = 0;
    float slopeIn = 0;
    float slopeOut = 0;
  };

  Curve() = default;                                                 // 0 at all times
  explicit Curve(std::vector<Key> keys) : keys_(std::move(keys)) {}  // their times grow
  static Curve Constant(float value) { return Curve({{0, value}}); }

  float At(float time) const;
  const std::vector<Key>& Keys() const { return keys_; }
  float EndTime() const { return keys_.empty() ? 0 : keys_.back().time; }

  // These set one key's slopes: straight at its neighbours; or without a corner, and level at the
  // curve's ends, peaks and valleys.
  void Straighten(size_t key);
  void Smooth(size_t key);

 private:
  float SlopeAfter(size_t key) const;

  std::vector<Key> keys_;
};

}  // namespace vorn
