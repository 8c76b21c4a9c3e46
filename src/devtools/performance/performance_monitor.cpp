/*
 * Shows the frame rate, the device class and the memory in an overlay that Toggle adds to the root
 * UI from a template. Each reading of the frame rate recorder leads to Refresh, which captures the
 * memory once and writes all texts from that capture. The spike counts are kept from one reading
 * to the next.
 */
#include "devtools/performance/performance_monitor.h"

#include <fmt/format.h>

#include "content/device/vorn_device.h"
#include "engine/assets/assets.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "session/client.h"
#include "system/memory/system_memory.h"
#include "ui/dialogs/root_ui.h"

namespace vorn {
namespace {

// Held against each recorder that isn't a total, not against their sum.
constexpr float kMemoryCeilingMb = 500;

}  // namespace

bool PerformanceMonitor::Toggle() {
  if (auto* monitor = Scene::Current().Find<PerformanceMonitor>()) {
    monitor->Object().Destroy();
  } else {
    RootUI::Instance().Add(Service<Assets>().Load<ObjectTemplate>("ui/devtools/MemoryMonitor"));
  }
  return Scene::Current().Find<PerformanceMonitor>() != nullptr;
}

void PerformanceMonitor::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("box", box_);
  settings.Require("fps", fps_);
  settings.Require("device", device_);
  settings.Require("lines", lines_);
  settings.Require("alarms", alarms_);
}

void PerformanceMonitor::OnCreated() {
  Listen(Object().GetOrAdd<SwitchableFpsRecorder>().fpsUpdated,
         [this](float fps) { Refresh(fps); });
  // Fills the labels before the first reading comes.
  Refresh(0);
}

void PerformanceMonitor::OnFrame() {
  box_->SetActive(Client::Instance().settings.showPerformance.Get());
}

void PerformanceMonitor::Refresh(float fps) {
  memory_.Capture();
  fps_->SetText(fmt::format("FPS: {:.1f} -- Spikes recorded at {}mb", fps, kMemoryCeilingMb));
  device_->SetText(fmt::format("Device class: {} -- System Memory Size: {}mb",
                               Name(Service<VornDevice>().generalLOD),
                               SystemMemory::TotalMemory()));
  std::string text;
  bool alarm = false;
  for (size_t i = 0, line = 0; i < spikes_.size(); ++i) {
    const MemoryRecorder& recorder = memory_.all[i];
    Spikes& spikes = spikes_[i];
    const bool over = !recorder.isTotal && recorder.current > kMemoryCeilingMb;
    // Counts only the step over the ceiling: 480, 510, 520, 490, 505 makes two spikes, as 520
    // continues the first.
    if (!std::exchange(spikes.spiking, over) && over) ++spikes.count;
    alarm |= over;
    text += fmt::format("{}:{:.1f} ({:.1f} Max{}) ", recorder.shortKey, recorder.current,
                        recorder.max, spikes.count ? fmt::format(" {} spikes", spikes.count) : "");
    if (!recorder.isTotal) continue;
    lines_.at(line)->SetText(std::exchange(text, {}));
    alarms_.at(line++)->SetActive(std::exchange(alarm, false));
  }
}

REGISTER_COMPONENT(PerformanceMonitor);

}  // namespace vorn
