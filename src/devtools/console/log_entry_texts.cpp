/*
 * Makes the texts for log entries: a shortened message, a time or count, and the stack as plain
 * text or with markup. GetStackMarkup builds on the helpers above it, which find the function's
 * own name in a frame and escape the pieces around it, and falls back to GetStackText when it has
 * no line to show.
 */
#include "devtools/console/log_entry_texts.h"

#include <fmt/format.h>

#include <algorithm>
#include <cctype>
#include <filesystem>

namespace vorn {
namespace {

std::string PlaceOf(const StackFrame& frame) {
  return std::filesystem::path(frame.file).stem().string();
}

std::string LineOf(const StackFrame& frame) {
  return frame.line >= 1 ? fmt::format(" @ {}", frame.line) : std::string();
}

// Before it stand name spaces, which are in lower case; behind it the parameters.
std::string_view OwnNameIn(std::string_view method) {
  // This prefix has to go before the search below, which would take its '(' for the start of the
  // parameters and leave an empty name.
  constexpr std::string_view kUnnamed = "(anonymous namespace)::";
  for (;;) {
    if (method.starts_with(kUnnamed)) {
      method.remove_prefix(kUnnamed.size());
      continue;
    }
    const size_t end = method.find_first_of(":<( ");
    // "vorn::ShopDialog::Open()" loses "vorn::", then stops at the capital S and gives
    // "ShopDialog::Open", so the class stays part of the name.
    const bool isNameSpace = end != method.npos && method.substr(end).starts_with("::") &&
                             std::islower(static_cast<unsigned char>(method.front()));
    if (!isNameSpace) return method.substr(0, method.find('('));
    method.remove_prefix(end + 2);
  }
}

// What would be a tag prints as it stands.
std::string WithoutTags(std::string_view text) {
  std::string escaped;
  for (const char letter : text) escaped += letter == '[' ? "[[/b]" : std::string(1, letter);
  return escaped;
}

}  // namespace

std::string_view StartOf(std::string_view text, size_t maxBytes, size_t maxLines) {
  size_t end = 0;
  for (size_t line = 0; line < maxLines && end < text.size(); ++line) {
    // Moves end behind the next line break, or to the end of the text if there is none. With two
    // lines allowed, "ab\ncd\nef" gives 3, then 6, and the break at the end is dropped below.
    end = std::min(text.find('\n', end), text.size() - 1) + 1;
  }
  if (end > maxBytes) {
    // In UTF-8 the bytes 10xxxxxx continue a character. The cut moves back to the character's
    // first byte: "aé" has three bytes, and with a limit of two only "a" is left.
    const auto continues = [&](size_t place) { return (text[place] & 0xC0) == 0x80; };
    for (end = maxBytes; end > 0 && continues(end);) --end;
  }
  if (end > 0 && text[end - 1] == '\n') --end;
  return text.substr(0, end);
}

std::string GetTimeOrCount(const LogEntry& entry) {
  if (entry.repetitions > 1) return fmt::format("{}x", entry.repetitions);
  constexpr size_t kToTheSecond = 8;  // of 18:42:17.250
  CharArray time;
  WriteLogTime(time, entry.timestamp);
  return std::string(time.View().substr(0, kToTheSecond));
}

std::string GetStackText(const LogEntry& entry) {
  if (entry.stackTrace.empty()) return "Stack trace disabled";
  std::string text;
  for (const StackFrame& frame : entry.stackTrace) {
    text += fmt::format("{}:\t{}{}{}\n", PlaceOf(frame), frame.method, frame.parameterTypes,
                        LineOf(frame));
  }
  return text;
}

std::string GetStackMarkup(const LogEntry& entry, std::string_view dimColor) {
  std::string text;
  for (const StackFrame& frame : entry.stackTrace) {
    if (frame.method.empty()) continue;  // of a library without names
    const std::string method = frame.method + frame.parameterTypes;
    const std::string_view own = OwnNameIn(method);
    // The own name is a view into `method`, so the distance of the pointers is its offset; a copy
    // would break this.
    const size_t start = own.data() - method.data(), end = start + own.size();
    const std::string place = frame.file.empty() ? "" : PlaceOf(frame) + ": ";
    text += fmt::format("[{0}]{1}{2}[-]{3}[{0}]{4}{5}[-]\n", dimColor, WithoutTags(place),
                        WithoutTags(std::string_view(method).substr(0, start)), WithoutTags(own),
                        WithoutTags(std::string_view(method).substr(end)), LineOf(frame));
  }
  // Empty if there are no frames or none has a name.
  return text.empty() ? GetStackText(entry) : text;
}

}  // namespace vorn
