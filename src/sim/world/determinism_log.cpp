/*
 * Builds the log as one growing text. RecordStack only counts while the same site keeps drawing;
 * the count is written once another site draws or a line is added. `needNewline_` says that an "S"
 * line is still open at the end of the text, and FlushStack closes it.
 */
#include "sim/world/determinism_log.h"

#include <fmt/core.h>

#include <algorithm>
#include <iterator>
#include <stdexcept>

#include "foundation/text/number_text.h"

namespace vorn {

void DeterminismLog::AddLine(std::string_view line) {
  // Draws made before this event have to stand ahead of its line.
  FlushStack();
  if (text_.size() + line.size() >= kMaxSize)
    throw std::length_error("The battle's log is too long.");
  text_.append(line).push_back('\n');
}

void DeterminismLog::AddInteractionLine(std::string_view line) {
  // This is the start of an open "S" line, if there is one. The pending count isn't flushed, so
  // the draws before and after still add up.
  const size_t afterLastLine = text_.rfind('\n') + 1;  // 0 without one
  text_.insert(afterLastLine, std::string(line) + '\n');
}

void DeterminismLog::RecordStack(std::string_view site) {
  // A site's code is its place in this list, so entries must never be reordered or removed.
  const auto index = static_cast<size_t>(std::ranges::find(sites_, site) - sites_.begin());
  if (index == sites_.size()) sites_.push_back(site);
  if (index != lastTraceIndex_) FlushLastTraceCount();
  lastTraceIndex_ = index;
  ++numberOfLastTraceIndex_;
}

void DeterminismLog::FlushLastTraceCount() {
  if (numberOfLastTraceIndex_ == 0) return;
  text_ += needNewline_ ? " " : "S ";
  // A single draw is written without its count. Two draws by site 0 and one by site 1 give "S 2!#
  // $".
  if (numberOfLastTraceIndex_ > 1) {
    fmt::format_to(std::back_inserter(text_), "{}!", numberOfLastTraceIndex_);
  }
  text_ += GetShortNumberCode(lastTraceIndex_);
  numberOfLastTraceIndex_ = 0;
  needNewline_ = true;
}

void DeterminismLog::FlushStack() {
  FlushLastTraceCount();
  if (needNewline_) text_ += '\n';
  needNewline_ = false;
}

void DeterminismLog::LogStackTraces() {
  AddLine("TRCEL");
  for (size_t i = 0; i < sites_.size(); ++i) {
    std::string site(sites_[i]);
    if (const size_t colons = site.find("::"); colons != site.npos) site.replace(colons, 2, " ");
    AddLine(fmt::format("{} {}", GetShortNumberCode(i), site));
  }
  // The format has room for a chain of callers; a site is a chain of one.
  AddLine("TRCSTK");
  for (size_t i = 0; i < sites_.size(); ++i) AddLine(fmt::format("{0} {0}", GetShortNumberCode(i)));
}

std::string StripNonDeterministicLog(std::string_view log) {
  std::string kept;
  // The newline ahead of '#' is dropped and the one after the line stays, so "A\n#x\nB" becomes
  // "A\nB" and a '#' line that follows directly is still found.
  for (size_t start; (start = log.find("\n#")) != log.npos;) {
    kept += log.substr(0, start);
    log.remove_prefix(std::min(log.find('\n', start + 1), log.size()));
  }
  return kept += log;
}

std::string GetShortNumberCode(size_t number) {
  // The digits leave out the space and '!', which the "S" lines use as separators. 91 gives "~"
  // and 92 gives "$#".
  constexpr size_t kBase = '~' - '#' + 1;
  const auto last = static_cast<char>('#' + number % kBase);
  return number < kBase ? std::string(1, last) : GetShortNumberCode(number / kBase) + last;
}

std::string LogNumber(float number, int decimals) {
  return FormatFixed(number, decimals, NumberFormat{});
}

}  // namespace vorn
