// The scene's service that keeps the hits and casts of a battle from all showing and sounding at
// once. Each raises the score of its kind, each tick lowers it, and at the cap the next is left
// out.
#pragma once

#include <array>
#include <cstdint>
#include <optional>

namespace vorn {

enum class WorldVFXType : uint8_t { StartCast, Attacked, AttackedSound, CastedSound };

class WorldViewFilter {
 public:
  static constexpr int32_t kTriggerScore = 10;

  bool CanTrigger(WorldVFXType type);
  // For what may still fail after CanTrigger. It counts also beyond the cap.
  void Triggered(WorldVFXType type, int32_t score = kTriggerScore);
  bool TryTrigger(WorldVFXType type, int32_t score = kTriggerScore);

  void Tick();                  // before each of the world's
  void Reset() { *this = {}; }  // for each new world

 private:
  std::array<int32_t, 4> scores_{};
  std::optional<int32_t> cap_;  // the config's for this device, when it is first needed
};

}  // namespace vorn
