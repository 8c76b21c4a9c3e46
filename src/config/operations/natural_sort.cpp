/*
 * Compares two texts piece by piece after putting both in lower case. Where both have a digit, the
 * whole numbers are taken off and compared by value; otherwise one UTF-16 unit is taken off each.
 * The first difference decides, and both rests shrink in step until one is used up.
 */
#include "config/operations/natural_sort.h"

#include <string>

#include "foundation/text/letter_case.h"
#include "foundation/text/utf8.h"

namespace vorn {
namespace {

std::u16string LowerCaseUnits(std::string_view text) {
  std::u16string units;
  ForEachUtf16Unit(ToLower(text), [&units](char16_t unit) {
    units += unit;
    return true;
  });
  return units;
}

bool IsDigit(char16_t unit) {
  return unit >= u'0' && unit <= u'9';
}

// Takes the number at the start of the text, without its leading zeros.
std::u16string_view TakeNumber(std::u16string_view& text) {
  size_t end = 0;
  while (end < text.size() && IsDigit(text[end])) ++end;
  std::u16string_view number = text.substr(0, end);
  text.remove_prefix(end);
  // "007" becomes "7". For zeros alone the search finds nothing and the minimum removes them all,
  // so "0" and "000" are both empty and equal.
  number.remove_prefix(std::min(number.find_first_not_of(u'0'), number.size()));
  return number;
}

}  // namespace

std::weak_ordering NaturalSortCompare(std::string_view a, std::string_view b) {
  const std::u16string unitsOfA = LowerCaseUnits(a);
  const std::u16string unitsOfB = LowerCaseUnits(b);
  std::u16string_view restOfA = unitsOfA;
  std::u16string_view restOfB = unitsOfB;
  while (!restOfA.empty() && !restOfB.empty()) {
    if (IsDigit(restOfA.front()) && IsDigit(restOfB.front())) {
      const std::u16string_view numberInA = TakeNumber(restOfA);
      const std::u16string_view numberInB = TakeNumber(restOfB);
      // Numbers of any length: the longer one is greater.
      if (const auto order = numberInA.size() <=> numberInB.size(); order != 0) return order;
      // At equal length the order of the digits is the order of the numbers.
      if (const auto order = numberInA <=> numberInB; order != 0) return order;
    } else {
      if (const auto order = restOfA.front() <=> restOfB.front(); order != 0) return order;
      restOfA.remove_prefix(1);
      restOfB.remove_prefix(1);
    }
  }
  // The text that ends first comes first: "step" before "step-2". "a01" and "a1" are both used up
  // and count as equivalent, hence the weak ordering.
  return restOfA.size() <=> restOfB.size();
}

}  // namespace vorn
