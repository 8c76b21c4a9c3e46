// An overlay with the frame rate and the memory, drawn while the device setting "ShowPerformance"
// is on.
#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "engine/scene/scene_object.h"
#include "session/diagnostics/fps_recorder.h"

namespace vorn {

class Label;

class PerformanceMonitor : public Component {
 public:
  // Makes it, or removes it at the frame's end. Gives whether one is there now.
  static bool Toggle();

  void Declare(Settings& settings) override;

 private:
  struct Spikes {
    bool spiking = false;
    int32_t count = 0;
  };

  void OnCreated() override;
  void OnFrame() override;
  void Refresh(float fps);

  Handle<SceneObject> box_;
  Handle<Label> fps_, device_;
  std::vector<Handle<Label>> lines_;
  std::vector<Handle<SceneObject>> alarms_;  // behind each line, while it spikes

  MemoryRecorders memory_;
  std::array<Spikes, 5> spikes_;
};

}  // namespace vorn
