/*
 * Reads a smooth cubic between the two keys around a time, and derives key slopes from the
 * straight lines to the neighbours.
 */
#include "foundation/math/curve.h"

#include <algorithm>

namespace vorn {

float Curve::At(float time) const {
  if (keys_.empty()) return 0;
  // Finds the first key strictly later than `time`, so the span below is above zero even where
  // keys share a time.
  const auto next = std::ranges::upper_bound(keys_, time, {}, &Key::time);
  if (next == keys_.begin()) return next->value;
  const Key& last = next[-1];
  if (next == keys_.end()) return last.value;

  const float span = next->time - last.time;
  const float t = (time - last.time) / span, rest = 1 - t;
  return last.value + (next->value - last.value) * t * t * (3 - 2 * t) +
         span * t * rest * (last.slopeOut * rest - next->slopeIn * t);
}

float Curve::SlopeAfter(size_t key) const {
  if (key + 1 >= keys_.size()) return 0;
  return (keys_[key + 1].value - keys_[key].value) / (keys_[key + 1].time - keys_[key].time);
}

void Curve::Straighten(size_t key) {
  keys_[key].slopeIn = key > 0 ? SlopeAfter(key - 1) : 0;
  keys_[key].slopeOut = SlopeAfter(key);
}

void Curve::Smooth(size_t key) {
  Straighten(key);
  // Slopes 1 and 3 both become 1.5; opposite signs or a zero give 0.
  float &in = keys_[key].slopeIn, &out = keys_[key].slopeOut;
  // The harmonic mean never overshoots a neighbour.
  in = out = in * out > 0 ? 2 * in * out / (in + out) : 0;
}

}  // namespace vorn
