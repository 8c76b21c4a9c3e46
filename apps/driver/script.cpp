/*
 * Splits a line of a script into words and hands them out from left to right. The constructor does
 * all the splitting; after it only next_ moves, and a Take or TakeNumber that doesn't fit leaves
 * it in place, so that callers can try one form after another.
 */
#include "driver/script.h"

#include <algorithm>
#include <charconv>

namespace vorn {

Step::Step(std::string_view line) {
  constexpr std::string_view kBlanks = " \t\r";
  // A quote or # inside an unquoted word is part of it: a#b is one word.
  for (size_t at = 0; (at = line.find_first_not_of(kBlanks, at)) != line.npos && line[at] != '#';) {
    const bool quoted = line[at] == '"';
    const size_t start = at + quoted;
    const size_t end = line.find_first_of(quoted ? "\"" : kBlanks, start);
    if (quoted && end == line.npos) throw StepFailure("a quote isn't closed");
    words_.push_back({std::string(line.substr(start, end - start)), quoted});
    at = std::min(end, line.size()) + quoted;
  }
}

std::string Step::Word() {
  if (AtEnd()) throw StepFailure("the step ends too early");
  return words_[next_++].text;
}

bool Step::Take(std::string_view keyword) {
  if (AtEnd() || NextIsText() || words_[next_].text != keyword) return false;
  ++next_;
  return true;
}

std::optional<float> Step::TakeNumber() {
  if (AtEnd() || NextIsText()) return std::nullopt;
  const std::string& text = words_[next_].text;
  float number = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  // The whole word must be a number: 3x is refused and stays next.
  if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
  ++next_;
  return number;
}

float Step::Number() {
  if (const auto number = TakeNumber()) return *number;
  throw StepFailure('"' + Word() + "\" is no number");
}

void Step::ExpectEnd() const {
  if (!AtEnd()) throw StepFailure('"' + words_[next_].text + "\" is a word too many");
}

}  // namespace vorn
