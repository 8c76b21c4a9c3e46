/*
 * Measures frame rate and memory use. SwitchableFpsRecorder raises its rate to listeners once per
 * period, while FpsRecorder sends rate and memory to analytics at long intervals and also shortly
 * after the player has changed place. Both count frames against unscaled time, so slowing or
 * pausing the game's time doesn't distort the rate.
 */
#include "session/diagnostics/fps_recorder.h"

#include <algorithm>

#include "engine/scene/scene.h"
#include "engine/templates/component_class.h"
#include "model/context/analytics.h"
#include "session/session.h"
#include "system/profiling/memory_counters.h"

namespace vorn {
namespace {

constexpr double kSecondsBetweenFpsReports = 120;
constexpr double kSecondsBetweenMemoryCaptures = 10;

double UnscaledNow() {
  return SceneClock().UnscaledTime();
}

}  // namespace

void MemoryRecorders::Capture() {
  const ProcessMemory process = ProcessMemory::Read();
  const AllocatorMemory heap = AllocatorMemory::Read();
  // The order must match that of the recorders in `all`, since the loop pairs them by index.
  const std::array bytes{process.heapUsed, process.allocated, process.reserved, heap.used,
                         heap.size};
  for (size_t i = 0; i < all.size(); ++i) {
    all[i].current = static_cast<float>(bytes[i]) / kBytesInMiB;
    // Capture only raises the peak, so a report gives the highest value so far and not that of its
    // own interval.
    all[i].max = std::max(all[i].max, all[i].current);
  }
}

void SwitchableFpsRecorder::Reset() {
  start_ = UnscaledNow();
  frames_ = 0;
}

void SwitchableFpsRecorder::OnFrame() {
  ++frames_;
  const double seconds = UnscaledNow() - start_;
  // The second test keeps a period of zero from dividing by zero.
  if (seconds < periodSeconds || seconds <= 0) return;
  // For example, 30 frames in 0.5 seconds give 60.
  fps_ = static_cast<float>(frames_ / seconds);
  // The new period starts before listeners are called, so their work counts towards it.
  Reset();
  fpsUpdated.Raise(fps_);
}

void FpsRecorder::OnFirstFrame() {
  lastTime_ = lastMemoryTime_ = UnscaledNow();
  if (Session* session = Session::Find()) {
    // Waiting a second lets the new place settle. Another change within that second moves the
    // capture on.
    Listen(session->Context().newContext, [this](const auto*) { captureAt_ = UnscaledNow() + 1; });
  }
}

void FpsRecorder::OnFrame() {
  const double now = UnscaledNow();
  // True once the second after a change of place is over; it then forces both a memory capture and
  // a report.
  const bool early = captureAt_ && now >= *captureAt_;
  if (early || now >= lastMemoryTime_ + kSecondsBetweenMemoryCaptures) {
    memory_.Capture();
    lastMemoryTime_ = now;
  }
  ++frames_;
  // No report goes out while no time has passed, as the rate is divided by it. An early capture
  // then stays due for the next frame.
  if ((!early && now < lastTime_ + kSecondsBetweenFpsReports) || now <= lastTime_) return;
  // The rate covers the time since the last report, early or not: 7200 frames over 120 seconds
  // give 60.
  ReportFps(static_cast<float>(std::exchange(frames_, 0) / (now - lastTime_)));
  lastTime_ = now;
  captureAt_.reset();
}

void FpsRecorder::ReportFps(float fps) const {
  Session* session = Session::Find();
  // Without a session the measurement is dropped, as the caller starts a new interval all the
  // same.
  if (!session) return;
  AnalyticsParameters parameters = {
      {"prf_timing", AnalyticsFloat(fps)},
      {"app_funnel_page", session->Context().GetContextTrackingString()}};
  for (const MemoryRecorder& recorder : memory_.all) {
    parameters[std::string(recorder.key)] = AnalyticsFloat(recorder.current);
    parameters[std::string(recorder.key) + "_max"] = AnalyticsFloat(recorder.max);
  }
  TrackEvent(session->Online().Context(), "performance.track.fps", std::move(parameters));
}

REGISTER_COMPONENT(SwitchableFpsRecorder);

}  // namespace vorn
