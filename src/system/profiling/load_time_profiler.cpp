#include "system/profiling/load_time_profiler.h"

#include <fmt/format.h>
#include <unistd.h>

#include <algorithm>
#include <utility>

#include "system/logging/call_stack.h"
#include "system/profiling/memory_counters.h"

namespace vorn {
namespace {

bool OnMainThread() {
  static thread_local const bool kIsMain = ::gettid() == ::getpid();
  return kIsMain;
}

float AllocatedNow() {
  return static_cast<float>(ProcessMemory::Read().allocated);
}

std::string ReportLine(const LoadTimeProfiler::PerformanceRecord& record, bool tabbed) {
  const size_t slash = record.name.rfind('/');
  const std::string name = record.name.substr(slash == 0 ? 0 : slash + 1);
  std::string stack;
  for (const StackFrame& frame : record.stackTrace) {
    if (!frame.method.empty()) stack += frame.method + "|";
  }
  const std::string_view format =
      tabbed ? "{}\t{:.0f}\t{:.0f}\t{:.0f}\t{}\t{:.1f}\t{}\n"
             : "{} -> {:.0f}ms  |  total:{:.0f} | {:.0f} x {} | mem:{:.1f}MB | {}\n";
  return fmt::format(fmt::runtime(format), name, record.maxTimeTaken, record.totalTimeTaken,
                     record.totalTimeTaken / std::max(record.count, 1), record.count,
                     record.firstTimeMem / kBytesInMiB, stack);
}

}  // namespace

Event<const std::string&>& ProfilerMarkers() {
  static Event<const std::string&> markers;
  return markers;
}

void DispatchProfilerMessage(std::string_view type, std::string_view payload) {
  ProfilerMarkers().Raise(fmt::format(R"({{"Type":"{}","Payload":{}}})", type, payload));
}

LoadTimeProfiler& LoadTimeProfiler::Instance() {
  static LoadTimeProfiler profiler;
  return profiler;
}

LoadTimeProfiler::PerformanceRecord* LoadTimeProfiler::Find(std::string_view name) {
  if (!OnMainThread()) return nullptr;
  const auto found = std::ranges::find(records_, name, &PerformanceRecord::name);
  return found == records_.end() ? nullptr : &*found;
}

LoadTimeProfiler::PerformanceRecord* LoadTimeProfiler::StartRecord(std::string_view name,
                                                                   bool firstTimeOnly) {
  PerformanceRecord* record = Find(name);
  if (!OnMainThread() || (record && firstTimeOnly)) return nullptr;
  if (!record) {
    records_.push_back({std::string(name), CaptureCallStack()});
    record = &records_.back();
  }
  if (!std::exchange(record->inProgress, true)) {
    record->startTime = now();
    record->startMem = AllocatedNow();
  }
  return record;
}

void LoadTimeProfiler::StartDebugRecord(std::string_view name, bool firstTimeOnly) {
  StartRecord(name, firstTimeOnly);
}

void LoadTimeProfiler::StartAnalyticRecord(std::string_view name, bool firstTimeOnly) {
  if (PerformanceRecord* record = StartRecord(name, firstTimeOnly)) record->sendToAnalytics = true;
}

void LoadTimeProfiler::EndRecord(std::string_view name) {
  PerformanceRecord* record = Find(name);
  if (!record || !std::exchange(record->inProgress, false)) return;
  const float ms = std::chrono::duration<float, std::milli>(now() - record->startTime).count();
  const float memory = AllocatedNow();
  if (record->count++ == 0) {
    record->firstTimeTaken = ms;
    record->firstTimeMem = memory;
  }
  record->maxTimeTaken = std::max(record->maxTimeTaken, ms);
  record->totalTimeTaken += ms;
  record->maxMem = std::max(record->maxMem, memory);
  record->maxMemIncrease = std::max(record->maxMemIncrease, memory - record->startMem);

  if (record->sendToAnalytics && analyticsDelegate) analyticsDelegate(std::string(name), ms);
  if (ProfilerMarkers().HasSubscribers()) {
    DispatchProfilerMessage("LoadTimeSample",
                            fmt::format(R"({{"name":{:?},"duration":{}}})", name, ms));
  }
}

void LoadTimeProfiler::CancelTimer(std::string_view name) {
  if (PerformanceRecord* record = Find(name)) record->inProgress = false;
}

std::string LoadTimeProfiler::GetLoadTimesReport(bool tabbed) const {
  std::string report = tabbed ? "GetLoadTimesReport\tmax\ttotal\taverage\tcount\tmem\tstack\n"
                              : "GetLoadTimesReport START\n";
  float total = 0, maxMem = 0;
  for (const PerformanceRecord& record : records_) {
    report += ReportLine(record, tabbed);
    total += record.totalTimeTaken;
    maxMem = std::max(maxMem, record.maxMem);
  }
  const std::string_view footer =
      tabbed ? "Total load time\t{:.0f}\nMax mem\t{:.1f}\n"
             : "GetLoadTimesReport ENDED. total load time: {:.0f}ms. maxMem: {:.1f}MB.\n";
  return report + fmt::format(fmt::runtime(footer), total, maxMem / kBytesInMiB);
}

LoadTimeRecord::LoadTimeRecord(std::string name, Kind kind) : name_(std::move(name)) {
  LoadTimeProfiler& profiler = LoadTimeProfiler::Instance();
  kind == kAnalytic ? profiler.StartAnalyticRecord(name_) : profiler.StartDebugRecord(name_);
}

}  // namespace vorn
