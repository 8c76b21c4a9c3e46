/*
 * Feeds the runner, the app tester and the monitor with chosen frame times and compares the
 * figures they give. Recorders collect while an event runs, and the runner turns their figures
 * into JSON documents, which the second test sends to a local collector. The app tester runs a
 * coroutine as its test sequence and hands over one text report, whether the sequence ends or a
 * tap stops it.
 */
#include <gtest/gtest.h>

#include <regex>

#include "devtools/performance/app_performance_tester.h"
#include "devtools/performance/performance_monitor.h"
#include "devtools/performance/performance_runner.h"
#include "system/remote_log/log_server.h"
#include "ui/support/ui_scene.h"

namespace vorn {
namespace {

using namespace PerformanceTesting;

LogFields FiguresOf(const std::string& document) {
  return LogFields::parse(document)["@perf"];
}

TEST(PerformanceRunner, SumsUpEachEvent) {
  UiScene scene;
  float level = 0.9f;
  Runner runner;
  runner.Add(std::make_unique<FrameRateRecorder>());
  // The average of several samples at this limit comes out right only if their sum is kept in a
  // wider type.
  runner.Add(std::make_unique<CpuRecorder>([] { return INT32_MAX; }));
  runner.Add(std::make_unique<BatteryLevelRecorder>([&] { return level -= 0.125f; }, 0));
  runner.Add(std::make_unique<BatteryLevelRecorder>([] { return -1.0f; }, 0));

  runner.StartEvent({"x", TextFields{{"a", "1"}}});
  for (const float seconds : {0.016f, 0.017f}) runner.Update(seconds);
  // The extra field does not keep this from ending the event: the one-second update that follows
  // would otherwise count in bucket_0_5.
  runner.StopEvent({"x", TextFields{{"a", "1"}, {"b", "2"}}});
  runner.Update(1);
  runner.StartEvent({"x", TextFields{{"a", "1"}}});
  for (const float seconds : {0.0083f, 0.0f}) runner.Update(seconds);
  runner.StopEvent({"x"});  // another event

  const std::vector<std::string> documents = runner.Documents();
  // Two events for each of three recorders; the one that reads -1 gives no document. They are
  // ordered by recorder, so 0 and 1 are frames, 2 and 3 CPU, 4 and 5 battery.
  ASSERT_EQ(documents.size(), 6u);
  LogFields frames = FiguresOf(documents[0]);
  for (const auto* range : {"56_60", "61_65", "71_120", "120_240"}) {
    EXPECT_EQ(frames["bucket_" + std::string(range)], 1) << range;
  }
  EXPECT_EQ(frames["bucket_0_5"], 0);
  EXPECT_EQ(frames["a"], "1");
  EXPECT_TRUE(FiguresOf(documents[1])["averageFPS"].is_null());
  EXPECT_EQ(FiguresOf(documents[2])["averageFrequency"], INT32_MAX);
  EXPECT_NEAR(FiguresOf(documents[4])["totalConsumption"].get<float>(), -0.25, 1e-6);

  runner.gameData = {{"type", "mine"}};
  EXPECT_THROW(runner.Documents(), std::invalid_argument);
}

TEST(PerformanceRunner, SendsItsDocumentsAndEndsAlsoWhenItCannot) {
  UiScene scene;
  LogServer collector;
  Runner& runner = RunnerComponent::Create({{"build", "17"}});
  runner.host = "localhost";
  runner.localPort = collector.Port();
  runner.Add(std::make_unique<FrameRateRecorder>());
  runner.StartEvent({"idle"});
  scene.frameTime = std::chrono::milliseconds(100);
  scene.RunFrames(3);

  EXPECT_EQ(runner.Write(), 1u);
  // Compared as text, since a float widened to double would read 0.10000000149011612.
  EXPECT_EQ(collector.Next()["@perf"]["averageFrameTime"].dump(), "0.1");
  collector.Stop();
  EXPECT_EQ(runner.Write(), 0u);
  EXPECT_TRUE(scene.Logged("Failed to upload data"));
}

struct ShortTest : QVAppPerformanceTester {
  FrameRoutine StartTestSequence() override {
    StartTimer("load");
    co_await Seconds(1);
    EndTimer("load");
    AddPassMarker("P1");
    co_await MeasureFps("idle", 3);
  }
  void SendReport(const std::string& report) override { reports.push_back(report); }

  // Static, as RunTest makes the tester itself and the reports have to outlast it.
  static inline std::vector<std::string> reports;
};

TEST(AppPerformanceTester, ReportsOnceWhetherItEndsOrIsStopped) {
  UiScene scene;
  scene.frameTime = std::chrono::milliseconds(125);
  ShortTest::reports.clear();
  auto& first = QVAppPerformanceTester::RunTest<ShortTest>();
  EXPECT_EQ(&QVAppPerformanceTester::RunTest<ShortTest>(), &first);
  scene.RunSeconds(10);
  ASSERT_EQ(ShortTest::reports.size(), 1u);
  // The sequence itself waits for 1 + 3 seconds; the tester adds the other 2 of the 6000 ms.
  // Memory differs from run to run, so its figures are matched as plain digits.
  EXPECT_TRUE(std::regex_search(
      ShortTest::reports[0],
      std::regex("TestSuite:ms,6000\nload:ms,1000\nTestSuite:mb,\\d+\nload:mb,\\d+\nP1\n"
                 "idle:minfps,8.0\nidle:fps,8.0\nidle:maxfps,8.0\nidle:mb,")))
      << ShortTest::reports[0];

  QVAppPerformanceTester::RunTest<ShortTest>();
  scene.RunFrames(2);
  // Stops the run during the load, before idle is measured. The ten seconds after it must not
  // bring another report.
  scene.Tap("amount");
  scene.RunSeconds(10);
  ASSERT_EQ(ShortTest::reports.size(), 2u);
  EXPECT_EQ(ShortTest::reports[1].find("idle"), std::string::npos);
}

TEST(PerformanceMonitor, ShowsItselfOnlyWhileTheSettingIsOn) {
  UiScene scene;
  PerformanceMonitor::Toggle();
  scene.RunSeconds(2);
  EXPECT_FALSE(scene.Object("box").IsActive());
  scene.client.settings.showPerformance.Set(true);
  scene.RunSeconds(1);
  EXPECT_TRUE(scene.Object("box").IsActive());
  EXPECT_EQ(scene.TextOf("fps"), "FPS: 30.0 -- Spikes recorded at 500mb");

  PerformanceMonitor::Toggle();
  scene.RunFrames();
  EXPECT_FALSE(Scene::Current().Find<PerformanceMonitor>());
}

}  // namespace
}  // namespace vorn
