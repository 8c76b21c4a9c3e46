#include "system/profiling/load_time_profiler.h"

#include <gtest/gtest.h>

#include <thread>

namespace vorn {
namespace {

TEST(LoadTimeProfiler, AddsUpTheMeasurementsOfTheMainThread) {
  using namespace std::chrono_literals;
  std::chrono::steady_clock::time_point now;
  LoadTimeProfiler profiler;
  profiler.now = [&] { return now; };
  std::vector<std::string> markers;
  const Subscription listening =
      ProfilerMarkers().Subscribe([&](const std::string& text) { markers.push_back(text); });

  for (const auto half : {50ms, 150ms}) {
    profiler.StartDebugRecord("a/b");
    now += half;
    profiler.StartDebugRecord("a/b");  // it runs already
    now += half;
    profiler.EndRecord("a/b");
  }
  profiler.StartAnalyticRecord("a/b", /*firstTimeOnly=*/true);
  profiler.EndRecord("a/b");
  profiler.StartDebugRecord("a/b");
  profiler.CancelTimer("a/b");
  profiler.EndRecord("a/b");
  std::thread([&] { profiler.StartDebugRecord("worker"); }).join();

  EXPECT_EQ(profiler.Records().size(), 1u);
  const std::string report = profiler.GetLoadTimesReport(/*tabbed=*/true);
  EXPECT_NE(report.find("\nb\t300\t400\t200\t2\t"), report.npos) << report;
  EXPECT_EQ(markers.at(0), R"({"Type":"LoadTimeSample","Payload":{"name":"a/b","duration":100}})");
}

}  // namespace
}  // namespace vorn
