/*
 * Checks the two readings of BooleanOrDontCare, as a condition to match and as an instruction to
 * change a value, and what counts as a range.
 */
#include "config/operations/config_values.h"

#include <gtest/gtest.h>

namespace vorn {
namespace {

using config::BooleanOrDontCare;

TEST(ConfigValues, ReadsBooleanOrDontCareAsConditionAndAsInstruction) {
  struct Case {
    BooleanOrDontCare value;
    bool matchesTrue, matchesFalse, changesTrueTo, changesFalseTo;
  };
  // DontCare matches both values and leaves either unchanged. The 9 stands outside the enum: it
  // matches neither, and as an instruction it gives false.
  for (const Case& c : {Case{BooleanOrDontCare::True, true, false, true, true},
                        Case{BooleanOrDontCare::False, false, true, false, false},
                        Case{BooleanOrDontCare::DontCare, true, true, true, false},
                        Case{BooleanOrDontCare(9), false, false, false, false}}) {
    SCOPED_TRACE(static_cast<int>(c.value));
    EXPECT_EQ(MatchesBooleanOrDontCare(true, c.value), c.matchesTrue);
    EXPECT_EQ(MatchesBooleanOrDontCare(false, c.value), c.matchesFalse);
    EXPECT_EQ(NewValueIfWeCare(true, c.value), c.changesTrueTo);
    EXPECT_EQ(NewValueIfWeCare(false, c.value), c.changesFalseTo);
  }
}

TEST(ConfigValues, RangeFromZeroToZeroIsNone) {
  EXPECT_FALSE(HasRange(veskel::Box<config::IntRange>()));
  // A range from 0 to 0 counts as unset, just like an empty box.
  EXPECT_FALSE(HasRange(veskel::Box<config::IntRange>(config::IntRange{0, 0})));
  EXPECT_TRUE(HasRange(veskel::Box<config::IntRange>(config::IntRange{0, 1})));
  // One bound other than zero is enough, even a negative one.
  EXPECT_TRUE(HasRange(veskel::Box<config::FloatRange>(config::FloatRange{-0.5f, 0})));
}

}  // namespace
}  // namespace vorn
