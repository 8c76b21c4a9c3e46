// The text by which two runs of a battle are compared: a line for each decisive event and, between
// them, lines that tell who drew random numbers, such as "S 4!# $" (four draws by the first site,
// one by the second).
#pragma once

#include <cstddef>
#include <string>
#include <string_view>
#include <vector>

namespace vorn {

class DeterminismLog {
 public:
  // [bytes], a hundred times what an honest battle fills. Whoever makes the config decides how long
  // the names in it are.
  static constexpr size_t kMaxSize = 4 << 20;

  // Throws std::length_error beyond that.
  void AddLine(std::string_view line);
  // Goes ahead of the draws since the last line, so that they read the same once it is stripped.
  void AddInteractionLine(std::string_view line);
  // `site` is "Class::Method" and outlives the log.
  void RecordStack(std::string_view site);
  // Appends the tables that say which site each code stands for. At the end of a battle.
  void LogStackTraces();

  const std::string& Text() const { return text_; }

 private:
  void FlushLastTraceCount();
  void FlushStack();

  std::string text_;
  std::vector<std::string_view> sites_;  // in the order of their first draws
  size_t lastTraceIndex_ = 0;
  size_t numberOfLastTraceIndex_ = 0;
  bool needNewline_ = false;
};

// Without the lines about what happened outside the simulation.
std::string StripNonDeterministicLog(std::string_view log);

// The number in base 92, with the digits '#' to '~'.
std::string GetShortNumberCode(size_t number);

// A fraction as the log has it: so many decimals, halves away from zero, always with a point.
std::string LogNumber(float number, int decimals);

}  // namespace vorn
