// Frame rate and memory, as the game measures them on every device.
#pragma once

#include <array>
#include <cstdint>
#include <string_view>

#include "engine/scene/component.h"

namespace vorn {

// One counter of memory_counters.h. [MiB]
struct MemoryRecorder {
  std::string_view key, shortKey;  // for the analytics, and for the overlay
  bool isTotal;                    // it ends a line of the overlay
  float current = 0, max = 0;
};

class MemoryRecorders {
 public:
  void Capture();

  std::array<MemoryRecorder, 5> all = {{{"prf_heap_used", "HU", false},
                                        {"prf_total_allocated", "TA", false},
                                        {"prf_total_reserved", "TR", true},
                                        {"prf_mono_heap_used", "MU", false},
                                        {"prf_mono_heap_size", "MS", true}}};
};

// Tells the frame rate of each period.
class SwitchableFpsRecorder : public Component {
 public:
  float periodSeconds = 1;
  float Fps() const { return fps_; }
  Event<float> fpsUpdated;

  void Reset();

 private:
  void OnEnabled() override { Reset(); }
  void OnFrame() override;

  double start_ = 0;  // [s] of real time
  int32_t frames_ = 0;
  float fps_ = 0;
};

// Reports both to the analytics every two minutes. If there is a session when it begins, also a
// second after each change of that session's context.
class FpsRecorder : public Component {
 private:
  void OnFirstFrame() override;
  void OnFrame() override;
  void ReportFps(float fps) const;

  MemoryRecorders memory_;
  int32_t frames_ = 0;
  double lastTime_ = 0, lastMemoryTime_ = 0;  // [s] of real time
  std::optional<double> captureAt_;
};

}  // namespace vorn
