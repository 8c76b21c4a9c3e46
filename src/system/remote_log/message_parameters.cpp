#include "system/remote_log/message_parameters.h"

#include <array>
#include <string>
#include <vector>

namespace vorn {
namespace {

constexpr std::string_view kBlanks = " \t\n\v\f\r";
constexpr std::string_view kStructuredOpeners = "{[(";
constexpr std::string_view kStructuredClosers = "}])";
constexpr size_t kNone = std::string_view::npos;

// Any character beyond ASCII counts as a letter.
bool IsLetterOrDigit(char c) {
  return (c >= '0' && c <= '9') || (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') ||
         static_cast<unsigned char>(c) >= 0x80;
}

// For each opening bracket of the text the place of its closing one, if it has one. What stands
// between them may hold whole structures and stray brackets of other kinds. One pass from the back:
// texts may come with any number of brackets.
std::vector<size_t> FindStructureEnds(std::string_view text) {
  std::vector<size_t> ends(text.size(), kNone);
  // Where a search from here on for the closer of each kind would end.
  std::vector<std::array<size_t, 3>> found(text.size() + 1, {kNone, kNone, kNone});
  for (size_t i = text.size(); i-- > 0;) {
    found[i] = found[i + 1];
    if (const size_t kind = kStructuredClosers.find(text[i]); kind != kNone) {
      found[i][kind] = i;
    } else if (const size_t opened = kStructuredOpeners.find(text[i]); opened != kNone) {
      ends[i] = found[i + 1][opened];
      if (ends[i] != kNone) found[i] = found[ends[i] + 1];
    }
  }
  return ends;
}

std::string_view LastWord(std::string_view text) {
  while (!text.empty() && !IsLetterOrDigit(text.back()) && text.back() != '_') {
    text.remove_suffix(1);
  }
  size_t start = text.size();
  while (start > 0 && IsLetterOrDigit(text[start - 1])) --start;
  return text.substr(start);
}

}  // namespace

void ExtractExtraParameters(LogFields& fields, std::string_view message) {
  if (message.find('=') == kNone) return;
  const std::vector<size_t> structureEnds = FindStructureEnds(message);

  for (size_t start = 0; start < message.size();) {
    const size_t equals = message.find('=', start);
    if (equals == kNone) return;
    const size_t valueStart = message.find_first_not_of(kBlanks, equals + 1);
    if (valueStart == kNone) return;
    size_t valueEnd = valueStart;
    while (valueEnd < message.size() && kBlanks.find(message[valueEnd]) == kNone) {
      if (structureEnds[valueEnd] != kNone) valueEnd = structureEnds[valueEnd];
      ++valueEnd;
    }
    const std::string name(LastWord(message.substr(start, equals - start)));
    if (!name.empty() && !fields.contains(name)) {
      fields[name] = message.substr(valueStart, valueEnd - valueStart);
    }
    start = valueEnd + 1;
  }
}

}  // namespace vorn
