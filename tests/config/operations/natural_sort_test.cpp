#include "config/operations/natural_sort.h"

#include <gtest/gtest.h>

#include <vector>

namespace vorn {
namespace {

TEST(NaturalSort, OrdersAsPeopleDo) {
  // Each group comes after those before it; within a group all are equal.
  const std::vector<std::vector<std::string_view>> groups = {
      {""},
      {"2-x", "002-X"},
      {"10-x"},
      {"99999999999999999999"},
      {"100000000000000000000"},
      {"step"},
      {"step-0", "Step-00"},
      {"step-9", "STEP-09"},
      {"step-9a"},
      {"step-10"},
      {"step\u00E9", "STEP\u00C9"},
      {"step\U0001F600"},  // its first unit comes before U+FF01, though the character doesn't
      {"step\uFF01"}};
  for (size_t i = 0; i < groups.size(); ++i) {
    for (size_t j = 0; j < groups.size(); ++j) {
      for (const std::string_view a : groups[i]) {
        for (const std::string_view b : groups[j]) {
          EXPECT_TRUE(NaturalSortCompare(a, b) == (i <=> j)) << a << " and " << b;
        }
      }
    }
  }
}

}  // namespace
}  // namespace vorn
