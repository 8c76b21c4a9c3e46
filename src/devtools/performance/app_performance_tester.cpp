/*
 * Runs a scripted test as a routine and keeps a point for each step it times. Run opens a timer
 * for the whole suite, waits for the test's sequence and calls End, which closes that timer, sends
 * the report and destroys the object; Stop and the status bar's button reach the same End early.
 * Open points are listed in active_, which points into points_. Each new frame rate goes to all of
 * them, so steps that overlap are each measured in full.
 */
#include "devtools/performance/app_performance_tester.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "engine/assets/assets.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/url_escape.h"
#include "foundation/time/device_clock.h"
#include "session/client.h"
#include "session/diagnostics/device_description.h"
#include "session/diagnostics/fps_recorder.h"
#include "system/profiling/load_time_profiler.h"
#include "system/profiling/memory_counters.h"
#include "system/remote_log/date_text.h"
#include "ui/buttons/button_symbol.h"
#include "ui/dialogs/root_ui.h"

namespace vorn {
namespace {

// Steps need other names: EndTimer closes the earliest of a name, which would be the suite, and
// the status bar leaves this name out.
constexpr char kTestSuite[] = "TestSuite";

int32_t AllocatedMiB() {
  // The fraction is cut off: 300.9 becomes 300.
  return static_cast<int32_t>(static_cast<float>(ProcessMemory::Read().allocated) / kBytesInMiB);
}

}  // namespace

// The first reading replaces both starting limits. Readings of 60, 30 and 45 give a minimum of 30,
// a maximum of 60 and, from 135 over 3, an average of 45.
void QVAppPerformanceTester::PerformancePoint::RecordFps(float fps) {
  minFps = std::min(minFps, fps);
  maxFps = std::max(maxFps, fps);
  fpsSum += fps;
  ++fpsCount;
  UpdateMem();
}

void QVAppPerformanceTester::PerformancePoint::UpdateMem() {
  // A peak of the moments sampled, which are each frame rate reading and the end of the timer; a
  // short rise between them goes unseen.
  maxMem = std::max(maxMem, AllocatedMiB());
}

int64_t QVAppPerformanceTester::PerformancePoint::TimeTakenMs() const {
  // Rounds to the nearest: from 12 s to 12.3456 s is 346 ms. It has a meaning only once EndTimer
  // has set the end.
  return std::llrint((endTime - startTime) * 1000);
}

// ---- Its life ----

QVAppPerformanceTester* QVAppPerformanceTester::WarnIfRunning() {
  auto* running = Scene::Current().Find<QVAppPerformanceTester>();
  if (running) Logger::Warn("Already running.");
  return running;
}

void QVAppPerformanceTester::Stop() {
  auto* running = Scene::Current().Find<QVAppPerformanceTester>();
  running ? running->End() : Logger::Warn("Not running.");
}

FrameRoutine QVAppPerformanceTester::Run() {
  DispatchProfilerMessage("PerformanceTestStarted");
  SetText("Performance testing suite. Starting...");
  // Lets the scenario load other scenes without ending the test.
  Object().survivesSceneLoads = true;
  fpsRecorder_ = &Object().Add<SwitchableFpsRecorder>();
  Listen(fpsRecorder_->fpsUpdated, [this](float fps) {
    for (PerformancePoint* point : active_) point->RecordFps(fps);
  });
  StartTimer(kTestSuite);
  co_await StartTestSequence();
  SetText("Test concluded... Have a great day!");
  co_await Seconds(2);
  End();
}

void QVAppPerformanceTester::End() {
  // Several ways lead here, and only the first call gets past, so there is one report.
  if (std::exchange(ended_, true)) return;
  // Must come before the report, which lists a point by its time only after EndTimer has marked it
  // so.
  EndTimer(kTestSuite);
  SendReport(GenerateReportString());
  Logger::Log("Performance test ended.");
  Object().Destroy();
  DispatchProfilerMessage("PerformanceTestEnded");
  StopRoutines();
}

void QVAppPerformanceTester::OnFrame() {
  // Raised each frame for the timer started last. Ending any timer clears the name, even while
  // others are still open.
  if (!currentTimer_.empty()) ProfilerMarkers().Raise("$PerformanceTester." + currentTimer_);
  if (showGui && fpsRecorder_) ShowStatus();
}

void QVAppPerformanceTester::OnDestroyed() {
  // The bar hangs under the root UI and not under this object, so it has to be removed separately.
  if (bar_) bar_->Destroy();
}

void QVAppPerformanceTester::ShowStatus() {
  if (!bar_) {
    bar_ =
        &RootUI::Instance().Add(Service<Assets>().Load<ObjectTemplate>("ui/devtools/tester_bar"));
    bar_->GetInChildren<ButtonSymbol>()->AddOnClick(*this, [this] { End(); });
  }
  std::vector<std::string_view> steps;
  for (const PerformancePoint* point : active_) {
    if (point->name != kTestSuite) steps.push_back(point->name);
  }
  // With two steps open the second line reads like "load, battle | 60fps | 512mb"; with none, the
  // first separator is left out.
  bar_->GetInChildren<Label>()->SetText(
      fmt::format("{}\n{}{}{:.0f}fps | {}mb", text_, fmt::join(steps, ", "),
                  steps.empty() ? "" : " | ", fpsRecorder_->Fps(), AllocatedMiB()));
}

// ---- For the sequence ----

void QVAppPerformanceTester::StartTimer(std::string name) {
  currentTimer_ = name;
  // A deque leaves its elements in place when it grows at the back, which keeps the pointers in
  // active_ valid. The name was copied above, before it is moved from here.
  points_.push_back({.name = std::move(name), .startTime = SceneClock().SinceStart().count()});
  active_.push_back(&points_.back());
}

void QVAppPerformanceTester::EndTimer(const std::string& name, bool timingUsed) {
  currentTimer_.clear();
  // Timers stand in the order they were started, so the earliest is found. An unknown name, or one
  // already ended, changes no point.
  const auto found = std::ranges::find(active_, name, &PerformancePoint::name);
  if (found == active_.end()) return;
  PerformancePoint& point = **found;
  // Only the pointer goes; the point stays in points_ for the report.
  active_.erase(found);
  point.timingUsed = timingUsed;
  point.endTime = SceneClock().SinceStart().count();
  point.UpdateMem();
  const std::string details = timingUsed ? fmt::format("{}ms", point.TimeTakenMs())
                                         : fmt::format("{:.0f}/{:.0f}/{:.0f}fps", point.minFps,
                                                       point.AverageFps(), point.maxFps);
  SetText(fmt::format("{}: {}, {}mb.", name, details, point.maxMem));
}

FrameRoutine QVAppPerformanceTester::MeasureFps(std::string name, float seconds) {
  StartTimer(name);
  co_await Seconds(seconds);
  EndTimer(name, /*timingUsed=*/false);
}

void QVAppPerformanceTester::AddPassMarker(std::string name) {
  // An empty name raises no marker, but still begins a group, under a blank line.
  if (!name.empty()) ProfilerMarkers().Raise("@PerformanceTester." + name);
  SetText(name);
  points_.push_back({.name = std::move(name), .isPassMarker = true});
}

// ---- The report ----

std::string QVAppPerformanceTester::GenerateReportString() {
  const DeviceDescription device = DeviceDescription::Read();
  Facts facts = {{"Date", LocalDateText(DeviceClock::Now())},
                 {"deviceModel", device.model},
                 {"deviceName", device.name},
                 {"systemMemorySize", std::to_string(device.memoryMb)},
                 {"graphicsDeviceVersion", device.graphicsVersion}};
  // Comes after the usual facts, so a test can add to them or change them.
  PopulateEmailReport(facts);
  std::string report = "\n";
  for (const auto& [key, value] : facts) report += fmt::format("{},{}\n", key, value);
  report += "\n";

  // Gathered apart, so that each group lists its times first, then its rates, then its memory,
  // whatever order the steps had. Points before the first pass marker form a group without a
  // heading.
  std::string times, rates, memory;  // of the present group
  const auto endGroup = [&] {
    for (std::string* lines : {&times, &rates, &memory}) report += std::exchange(*lines, {});
  };
  for (const PerformancePoint& point : points_) {
    if (point.isPassMarker) {
      endGroup();
      report += point.name + "\n";
      continue;
    }
    if (point.timingUsed) {
      times += fmt::format("{}:ms,{}\n", point.name, point.TimeTakenMs());
    } else {
      // The example of 30, 45 and 60 in a step "battle" gives "battle:minfps,30.0",
      // "battle:fps,45.0" and "battle:maxfps,60.0".
      rates += fmt::format("{0}:minfps,{1:.1f}\n{0}:fps,{2:.1f}\n{0}:maxfps,{3:.1f}\n", point.name,
                           point.minFps, point.AverageFps(), point.maxFps);
    }
    memory += fmt::format("{}:mb,{}\n", point.name, point.maxMem);
  }
  // No marker follows the last group, so it is written out here.
  endGroup();
  return report + "\nEND OF REPORT. Have a good day!\n";
}

void QVAppPerformanceTester::SendReport(const std::string& report) {
  Logger::Log(report);
  // Escaped because line breaks or an ampersand in the report would otherwise break up the link.
  if (sendEmailReport) Client::Instance().urlOpener.Open("mailto:?&body=" + UrlEscape(report));
}

}  // namespace vorn
