/*
 * Takes samples of frame time, memory, processor and battery, and reduces a list of them to named
 * figures. Each Collect hands a sampling function to Record, and each Figures works on the samples
 * it is given, of which there may be none. The processor and battery recorders ask their source
 * once when they are made, and tell the base class whether it gave a usable value.
 */
#include "devtools/performance/recorders.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <numeric>

#include "foundation/collections/lists.h"
#include "system/profiling/memory_counters.h"

namespace vorn::PerformanceTesting {
namespace {

// [frames a second], both ends included.
constexpr std::pair<int, int> kRateRanges[] = {
    {0, 5},   {6, 10},  {11, 15}, {16, 20}, {21, 25}, {26, 30}, {31, 35},  {36, 40},
    {41, 45}, {46, 50}, {51, 55}, {56, 60}, {61, 65}, {66, 70}, {71, 120}, {120, 240}};

// The double that is written with the float's own digits: 0.1, not 0.10000000149.
LogFields FloatField(float number) {
  // Infinity and NaN have no form in JSON, so they become an empty field; this happens to the
  // average rate when there are no frames.
  return std::isfinite(number) ? LogFields(std::stod(fmt::format("{}", number))) : LogFields();
}

int32_t RateOf(float frameSeconds) {
  // A frame of 0.0167 s gives 59.88, so 60. A time of zero gives infinity, which, like a negative
  // rate or NaN, becomes INT32_MAX, as casting it to an integer would be undefined.
  const float rate = std::nearbyint(1 / frameSeconds);
  return rate >= 0 && rate < static_cast<float>(INT32_MAX) ? static_cast<int32_t>(rate) : INT32_MAX;
}

template <class Sample, class Get = std::identity>
int64_t MeanOf(const std::vector<Sample>& samples, Get get = {}) {
  int64_t sum = 0;
  for (const Sample& sample : samples) sum += std::invoke(get, sample);
  // Whole-number division: 10 and 11 give 10. No samples give 0 instead of a division by zero.
  return samples.empty() ? 0 : sum / std::ssize(samples);
}

}  // namespace

bool RecorderEvent::AreEqual(const RecorderEvent& other) const {
  if (name != other.name) return false;
  if (!customData) return !other.customData;
  return std::ranges::all_of(*customData, [&](const auto& entry) {
    return other.customData && Contains(*other.customData, entry);
  });
}

void FrameRateRecorder::Collect(float frameSeconds) {
  Record([frameSeconds] { return frameSeconds; });
}

LogFields FrameRateRecorder::Figures(const std::vector<float>& frames) const {
  const float total = std::accumulate(frames.begin(), frames.end(), 0.0f);
  const float mean = frames.empty() ? 0 : total / static_cast<float>(frames.size());
  // The average rate comes from the mean time, not from the mean of the rates: frames of 0.01 and
  // 0.03 s give 50, where their rates would average about 67.
  LogFields figures = {{"averageFrameTime", FloatField(mean)},
                       {"averageFPS", FloatField(1 / mean)}};

  std::vector<int32_t> rates;
  std::ranges::transform(frames, std::back_inserter(rates), RateOf);
  if (outputAllFrames_) figures["allFrames"] = rates;
  for (const auto& range : kRateRanges) {
    // A rate of 58 counts in "bucket_56_60". Those above 240 count in none, so the buckets needn't
    // add up to the number of frames.
    figures[fmt::format("bucket_{}_{}", range.first, range.second)] = std::ranges::count_if(
        rates, [&](int32_t rate) { return range.first <= rate && rate <= range.second; });
  }
  return figures;
}

void MemoryRecorder::Collect(float) {
  // Both counters are read in one sample, so they belong to the same moment.
  Record([] { return MemoryFrame{AllocatorMemory::Read().used, ProcessMemory::Read().allocated}; });
}

LogFields MemoryRecorder::Figures(const std::vector<MemoryFrame>& frames) const {
  const auto largest = [&](int64_t MemoryFrame::*counter) {
    // The maximum of an empty list is undefined, hence the test. Each counter has its own largest
    // frame, so the two maxima may come from different moments.
    return frames.empty() ? 0 : std::ranges::max(frames, {}, counter).*counter;
  };
  return {{"averageMono", MeanOf(frames, &MemoryFrame::allocatorUsed)},
          {"maxMono", largest(&MemoryFrame::allocatorUsed)},
          {"averageNative", MeanOf(frames, &MemoryFrame::processAllocated)},
          {"maxNative", largest(&MemoryFrame::processAllocated)}};
}

// The base is initialised first, so the source is called before it is moved into the member. An
// empty function would throw here.
CpuRecorder::CpuRecorder(std::function<int32_t()> megahertz)
    : BucketRecorder(megahertz() > 0), megahertz_(std::move(megahertz)) {}

LogFields CpuRecorder::Figures(const std::vector<int32_t>& frequencies) const {
  return {{"averageFrequency", MeanOf(frequencies)}};
}

BatteryLevelRecorder::BatteryLevelRecorder(std::function<float()> level, float intervalSeconds)
    : BucketRecorder(level() > -1), level_(std::move(level)), intervalSeconds_(intervalSeconds) {}

void BatteryLevelRecorder::Collect(float frameSeconds) {
  // With an interval of 1 s and frames of 0.4 s, the third frame, at 1.2 s, takes the sample. The
  // 0.2 s left over are dropped, so samples come somewhat further apart than the interval.
  if ((secondsSinceSample_ += frameSeconds) <= intervalSeconds_) return;
  secondsSinceSample_ = 0;
  Record(level_);
}

LogFields BatteryLevelRecorder::Figures(const std::vector<float>& levels) const {
  // The last level less the first: from 0.75 to 0.5 gives -0.25, so a draining battery shows a
  // negative figure. A single sample gives 0.
  return {{"totalConsumption", FloatField(levels.empty() ? 0 : levels.back() - levels.front())}};
}

}  // namespace vorn::PerformanceTesting
