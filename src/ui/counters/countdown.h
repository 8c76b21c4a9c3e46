// A label that counts down to a moment of the server's clock, as in ui/parts/countdown: "2h 5m",
// alone or as the [Time] of a sentence. Until it has a target it leaves the label alone.
#pragma once

#include <chrono>
#include <map>
#include <string>

#include "engine/scene/component.h"
#include "foundation/time/date_time.h"

namespace vorn {

class Label;

class Countdown : public Component {
 public:
  // ---- Both come only while it is shown; a handler may set the next target ----
  Event<> finished;  // once, when the time runs out
  Event<> overdue;   // instead, and each second, for a target that had passed when it was set

  void SetTargetTime(DateTime serverTime);
  DateTime TargetServerTime() const { return target_; }
  TimeSpan TimeRemaining() const;  // below 0 after the target
  bool IsFinished() const { return isFinished_; }

  // The key of the sentence; empty for the bare time.
  void SetFormatTran(std::string key);
  // For a further mark in that sentence.
  void AddReplacement(const std::string& name, std::string text);

  // Both stop the count until the next target.
  void OverrideLabel(std::string text);
  void OverrideWithTimeSpan(TimeSpan time);  // with all its units, in the sentence

  void Declare(Settings& settings) override;
  void OnRead(Reading& reading) override;

 private:
  void OnFrame() override;
  void DrawIfCounting();
  std::string InSentence(std::string time) const;

  Handle<Label> label_;  // left out: the first on or below its object
  std::string formatTran_;
  bool fullTime_ = false;  // "1d 2h 3m 4s" instead of "1d 2h"

  std::map<std::string, std::string> replacements_;
  DateTime target_;
  std::chrono::seconds shown_{};
  bool isCounting_ = false;
  bool isFinished_ = false;
};

}  // namespace vorn
