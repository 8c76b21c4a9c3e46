// For scripted performance runs: while an event is active, a recorder takes a sample each frame
// into that event's bucket, and at the end it sums each bucket up.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "system/remote_log/log_fields.h"

namespace vorn::PerformanceTesting {

using TextFields = std::vector<std::pair<std::string, std::string>>;

struct RecorderEvent {
  // One-sided: the other may have more data. But without any, this one matches only its like.
  bool AreEqual(const RecorderEvent& other) const;

  std::string name;
  std::optional<TextFields> customData;
};

class IRecorder {
 public:
  struct Summary {
    RecorderEvent event;
    LogFields figures;
  };

  virtual ~IRecorder() = default;
  virtual std::string Type() const = 0;
  // The first bucket that matches, or a new one.
  virtual void SetActive(const RecorderEvent& event, bool active) = 0;
  virtual void Collect(float frameSeconds) = 0;
  virtual std::vector<Summary> Summarise() const = 0;  // in the order of the buckets' making
};

template <class Sample>
class BucketRecorder : public IRecorder {
 public:
  void SetActive(const RecorderEvent& event, bool active) override {
    if (!isSupported_) return;
    auto bucket =
        std::ranges::find_if(buckets_, [&](auto& each) { return each.event.AreEqual(event); });
    if (bucket == buckets_.end()) bucket = buckets_.insert(bucket, {event});
    bucket->active = active;
  }
  std::vector<Summary> Summarise() const override {
    std::vector<Summary> summaries;
    for (const Bucket& bucket : buckets_)
      summaries.push_back({bucket.event, Figures(bucket.samples)});
    return summaries;
  }

 protected:
  // One for what the device doesn't tell ignores all events.
  explicit BucketRecorder(bool isSupported = true) : isSupported_(isSupported) {}

  virtual LogFields Figures(const std::vector<Sample>& samples) const = 0;

  // It is read only if somebody wants it.
  void Record(std::invocable auto read) {
    std::optional<Sample> sample;
    for (Bucket& bucket : buckets_) {
      if (bucket.active) bucket.samples.push_back(sample ? *sample : sample.emplace(read()));
    }
  }

 private:
  struct Bucket {
    RecorderEvent event;
    bool active = false;
    std::vector<Sample> samples;
  };

  const bool isSupported_;
  std::vector<Bucket> buckets_;
};

class FrameRateRecorder : public BucketRecorder<float> {
 public:
  explicit FrameRateRecorder(bool outputAllFrames = false) : outputAllFrames_(outputAllFrames) {}
  std::string Type() const override { return "FPS"; }
  void Collect(float frameSeconds) override;

 private:
  LogFields Figures(const std::vector<float>& frames) const override;
  const bool outputAllFrames_;
};

struct MemoryFrame {
  int64_t allocatorUsed, processAllocated;  // [bytes]
};
class MemoryRecorder : public BucketRecorder<MemoryFrame> {
 public:
  std::string Type() const override { return "Memory"; }
  void Collect(float frameSeconds) override;

 private:
  LogFields Figures(const std::vector<MemoryFrame>& frames) const override;
};

class CpuRecorder : public BucketRecorder<int32_t> {
 public:
  explicit CpuRecorder(std::function<int32_t()> megahertz);
  std::string Type() const override { return "CpuFrequency"; }
  void Collect(float) override { Record(megahertz_); }

 private:
  LogFields Figures(const std::vector<int32_t>& frequencies) const override;
  std::function<int32_t()> megahertz_;
};

class BatteryLevelRecorder : public BucketRecorder<float> {
 public:
  BatteryLevelRecorder(std::function<float()> level, float intervalSeconds);
  std::string Type() const override { return "BatteryLevel"; }
  void Collect(float frameSeconds) override;

 private:
  LogFields Figures(const std::vector<float>& levels) const override;
  std::function<float()> level_;
  const float intervalSeconds_;
  float secondsSinceSample_ = 0;
};

}  // namespace vorn::PerformanceTesting
