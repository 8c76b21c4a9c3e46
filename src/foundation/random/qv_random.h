// The generator behind every world's random source: two multiply-with-carry lanes. The same seed
// gives the same draws on every device, which replays and the validation on the server rely on.
#pragma once

#include <cstdint>
#include <functional>
#include <iterator>
#include <utility>

namespace vorn {

class QVRandom {
 public:
  struct State {
    int32_t seed;
    int32_t seed2;
    bool operator==(const State&) const = default;
  };

  // Seeding discards the first draw; the seed 0 counts as 1. Restoring a state discards nothing.
  explicit QVRandom(int32_t seed = 1) { SetSeed(seed); }
  explicit QVRandom(State state) : state_(state) {}

  void SetSeed(int32_t newSeed) {
    const int32_t seed = newSeed == 0 ? 1 : newSeed;
    state_ = {seed, static_cast<int32_t>(static_cast<uint32_t>(seed) * 5431 + 4397)};
    GetNext();
  }
  State GetState() const { return state_; }
  void SetState(State state) { state_ = state; }

  // The draws so far, the discarded one included.
  uint32_t DrawCount() const { return drawCount_; }
  void SetDrawCount(uint32_t count) { drawCount_ = count; }

  // Called before each draw, for whoever looks for the place where two runs of a battle part.
  void SetDrawObserver(std::function<void()> observer) { observer_ = std::move(observer); }

  // One draw, from 0 to 2^31. All others are made of it.
  uint32_t GetNext() {
    if (observer_) [[unlikely]]
      observer_();
    ++drawCount_;
    state_.seed = Step(state_.seed, 36969);
    state_.seed2 = Step(state_.seed2, 18000);
    const uint32_t draw =
        static_cast<uint32_t>(state_.seed2) + (static_cast<uint32_t>(state_.seed) << 16);
    return Magnitude(draw);
  }

  // In [0, 1), in steps of 1/16384.
  float GetFloat() {
    // The draw becomes a float first and loses its low bits; only then is the remainder taken.
    const auto rounded = static_cast<uint32_t>(static_cast<float>(GetNext()));
    return static_cast<float>(rounded % 16384) * (1.0f / 16384);
  }

  // In [min, max).
  float Range(float min, float max) {
    const float width = max - min;
    return width * GetFloat() + min;
  }

  // In [min, max); `min` if there is nothing between them. Always one draw.
  int32_t Range(int32_t min, int32_t max) {
    const uint32_t draw = GetNext();
    const uint32_t width = Magnitude(static_cast<uint32_t>(max) - static_cast<uint32_t>(min));
    return width == 0 ? min : static_cast<int32_t>(static_cast<uint32_t>(min) + draw % width);
  }

  // True with the given probability. What is certain or impossible takes no draw.
  bool Chance(float probability) {
    if (probability >= 1) return true;
    if (probability <= 0) return false;
    return GetFloat() <= probability;
  }

  // At most `delta` away from `value`.
  float Shake(float value, float delta) {
    const float offset = (delta + delta) * GetFloat() - delta;
    return offset + value;
  }

  // An element of the list; nullptr, without a draw, if it is empty.
  template <class List>
  auto PickOne(List& list) -> decltype(&*std::begin(list)) {
    const auto count = static_cast<int32_t>(std::size(list));
    return count == 0 ? nullptr : &std::begin(list)[Range(0, count)];
  }

 private:
  // The high half is carried over with its sign, unlike in the textbook form of this generator.
  static int32_t Step(int32_t lane, uint32_t factor) {
    return static_cast<int32_t>((static_cast<uint32_t>(lane) & 0xFFFF) * factor +
                                static_cast<uint32_t>(lane >> 16));
  }
  static uint32_t Magnitude(uint32_t twosComplement) {
    return static_cast<int32_t>(twosComplement) < 0 ? 0 - twosComplement : twosComplement;
  }

  State state_{};
  uint32_t drawCount_ = 0;
  std::function<void()> observer_;
};

}  // namespace vorn
