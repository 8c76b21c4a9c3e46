/*
 * Checks that versions are read as lists of numbers and compared part by part, not as text.
 */
#include "foundation/text/versions.h"

#include <gtest/gtest.h>

namespace vorn {
namespace {

TEST(Versions, AreComparedPartByPart) {
  // A part that is no number or too large for an int32_t becomes 0 and keeps its place.
  EXPECT_EQ(ParseVersion("1.x.3b..99999999999.10"), (std::vector<int32_t>{1, 0, 0, 0, 0, 10}));
  // The difference is the second less the first where they first differ: 9 - 10 = -1. If one only
  // has more parts, their number decides.
  const struct {
    const char *first, *second;
    int64_t difference;
  } cases[] = {{"1.2", "1.3", 1}, {"1.10", "1.9.5", -1}, {"1.2", "1.2.0", 1}, {" 2.0 ", "2.0", 0}};
  for (const auto& [first, second, difference] : cases) {
    EXPECT_EQ(CompareVersions(first, second), difference) << first << " " << second;
  }
}

}  // namespace
}  // namespace vorn
