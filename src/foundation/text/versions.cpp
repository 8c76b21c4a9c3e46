/*
 * Splits versions at the dots and compares them part by part as numbers, so that 1.10 is newer
 * than 1.9.
 */
#include "foundation/text/versions.h"

#include <algorithm>
#include <charconv>

#include "foundation/text/split.h"

namespace vorn {
namespace {

int32_t ParseVersionPart(std::string_view part) {
  part = Trim(part);
  int32_t number = 0;
  const char* end = part.data() + part.size();
  // The number must fill the whole part: "2b" gives 0. So does one too large for int32_t, which
  // from_chars does not store.
  return std::from_chars(part.data(), end, number).ptr == end ? number : 0;
}

}  // namespace

std::vector<int32_t> ParseVersion(std::string_view version) {
  std::vector<int32_t> parts;
  for (size_t start = 0; start <= version.size();) {
    const size_t end = std::min(version.find('.', start), version.size());
    parts.push_back(ParseVersionPart(version.substr(start, end - start)));
    start = end + 1;
  }
  return parts;
}

int64_t CompareVersions(std::string_view first, std::string_view second) {
  const std::vector<int32_t> a = ParseVersion(first), b = ParseVersion(second);
  const auto [ofA, ofB] = std::ranges::mismatch(a, b);
  // The first differing part decides; widening to 64 bits keeps the difference from overflowing.
  if (ofA != a.end() && ofB != b.end()) return int64_t{*ofB} - *ofA;
  return std::ssize(b) - std::ssize(a);
}

}  // namespace vorn
