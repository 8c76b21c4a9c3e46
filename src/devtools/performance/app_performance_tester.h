// The base of scripted performance tests on a device. A test plays its scenario in
// StartTestSequence and times its steps; the base shows a status bar, and at the end logs a report
// and offers it as a mail. The game has no such test yet.
//
//   QVAppPerformanceTester::RunTest<BattleTest>();
#pragma once

#include <cstdint>
#include <deque>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "engine/scene/scene_object.h"

namespace vorn {

class SwitchableFpsRecorder;

class QVAppPerformanceTester : public Component {
 public:
  // While one runs, that one is given.
  template <std::derived_from<QVAppPerformanceTester> Test>
  static QVAppPerformanceTester& RunTest() {
    QVAppPerformanceTester* running = WarnIfRunning();
    return running ? *running : SceneObject::Create("PerformanceTester").Add<Test>();
  }
  static void Stop();

  bool sendEmailReport = true;
  bool showGui = true;

 protected:
  using Facts = std::vector<std::pair<std::string, std::string>>;

  virtual FrameRoutine StartTestSequence() = 0;
  virtual void PopulateEmailReport(Facts& /*report*/) {}
  virtual void SendReport(const std::string& report);

  // ---- For the sequence ----
  void StartTimer(std::string name);
  // The earliest of that name. It reports its time, or else its frame rates.
  void EndTimer(const std::string& name, bool timingUsed = true);
  FrameRoutine MeasureFps(std::string name, float seconds);
  void AddPassMarker(std::string name);  // begins a group of the report
  void SetText(std::string text) { text_ = std::move(text); }

 private:
  struct PerformancePoint {
    void RecordFps(float fps);
    void UpdateMem();
    int64_t TimeTakenMs() const;
    float AverageFps() const { return fpsCount > 0 ? fpsSum / fpsCount : 0; }

    std::string name;
    bool isPassMarker = false, timingUsed = false;
    double startTime = 0, endTime = 0;  // [s] of real time
    float minFps = 100'000, maxFps = 0, fpsSum = 0;
    int32_t fpsCount = 0;
    int32_t maxMem = 0;  // [MiB]
  };

  static QVAppPerformanceTester* WarnIfRunning();
  void OnFirstFrame() override { Start(Run()); }
  void OnFrame() override;
  void OnDestroyed() override;
  FrameRoutine Run();
  void End();
  void ShowStatus();
  std::string GenerateReportString();

  std::deque<PerformancePoint> points_;
  std::vector<PerformancePoint*> active_;
  std::string text_, currentTimer_;
  Handle<SwitchableFpsRecorder> fpsRecorder_;
  Handle<SceneObject> bar_;
  bool ended_ = false;
};

}  // namespace vorn
