// Times the steps of loading, and other costly ones, by their names. It is always on, and
// process-wide on purpose. On any thread but the main one it does nothing.
//
//   const LoadTimeRecord timing("canvas-bg");
#pragma once

#include <chrono>
#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/collections/event.h"
#include "foundation/logging/stack_trace.h"

namespace vorn {

// For a profiler to listen to: the text of each marker.
Event<const std::string&>& ProfilerMarkers();
// The marker {"Type":…,"Payload":…}; the payload is JSON.
void DispatchProfilerMessage(std::string_view type, std::string_view payload = "null");

class LoadTimeProfiler {
 public:
  struct PerformanceRecord {
    std::string name;
    StackTrace stackTrace;  // of its first start
    int32_t count = 0;
    float firstTimeTaken = 0, maxTimeTaken = 0, totalTimeTaken = 0;  // [ms]
    float firstTimeMem = 0, maxMem = 0, maxMemIncrease = 0;          // [bytes]

    bool sendToAnalytics = false;
    bool inProgress = false;
    std::chrono::steady_clock::time_point startTime;
    float startMem = 0;
  };

  static LoadTimeProfiler& Instance();

  // Starting what runs and ending what doesn't do nothing.
  void StartDebugRecord(std::string_view name, bool firstTimeOnly = false);
  void StartAnalyticRecord(std::string_view name, bool firstTimeOnly = false);
  void EndRecord(std::string_view name);
  void CancelTimer(std::string_view name);  // it isn't counted

  const std::vector<PerformanceRecord>& Records() const { return records_; }  // as first started
  std::string GetLoadTimesReport(bool tabbed) const;

  std::function<void(const std::string& name, float ms)> analyticsDelegate;
  std::function<std::chrono::steady_clock::time_point()> now = std::chrono::steady_clock::now;

 private:
  PerformanceRecord* Find(std::string_view name);
  PerformanceRecord* StartRecord(std::string_view name, bool firstTimeOnly);

  std::vector<PerformanceRecord> records_;
};

// Times its scope.
class LoadTimeRecord {
 public:
  enum Kind { kDebug, kAnalytic };

  explicit LoadTimeRecord(std::string name, Kind kind = kDebug);
  ~LoadTimeRecord() { LoadTimeProfiler::Instance().EndRecord(name_); }
  LoadTimeRecord(const LoadTimeRecord&) = delete;
  LoadTimeRecord& operator=(const LoadTimeRecord&) = delete;

 private:
  std::string name_;
};

}  // namespace vorn
