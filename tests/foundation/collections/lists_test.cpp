/*
 * Checks the small list helpers for searching, removing and reading with a fallback, mainly where
 * an index or a condition fits no element.
 */
#include "foundation/collections/lists.h"

#include <gtest/gtest.h>

#include <vector>

namespace vorn {
namespace {

TEST(Lists, FindAndRemoveTheFirstMatch) {
  std::vector<int> list = {1, 2, 1, 3};
  EXPECT_TRUE(Contains(list, 3));
  EXPECT_FALSE(Contains(list, 4));
  EXPECT_EQ(Find(list, [](int element) { return element > 1; }), &list[1]);
  EXPECT_EQ(Find(list, [](int element) { return element > 3; }), nullptr);
  // Only the first 1 goes, and the later one keeps its place.
  EXPECT_TRUE(RemoveFirst(list, 1));
  EXPECT_FALSE(RemoveFirst(list, 4));
  EXPECT_EQ(list, (std::vector<int>{2, 1, 3}));
}

TEST(Lists, GiveTheNearestElementWhereThereIsNone) {
  const int steps[] = {10, 20, 30};
  EXPECT_EQ(ElementAtClamped(steps, 7), 30);
  EXPECT_EQ(ElementAtClamped(steps, -2), 10);
  // A limit of 5 passes no step and gives the first, 25 passes 10 and 20 and gives 20, 99 passes
  // all.
  for (const auto& [reached, step] : {std::pair(5, 10), {25, 20}, {99, 30}}) {
    const auto isReached = [limit = reached](int each) { return each <= limit; };
    EXPECT_EQ(GetElementAtLastPassedPredicate(steps, isReached), step);
  }

  const std::vector<const int*> main = {&steps[2], nullptr},
                                fallback = {steps, steps + 1, steps + 2};
  // Index 1 is null in main and index 2 lies past its end, so both come from the fallback. Index 3
  // is past both.
  const int* const expected[] = {&steps[2], &steps[1], &steps[2], nullptr};
  for (size_t i = 0; i < 4; ++i) EXPECT_EQ(GetFromMainOrFallback(main, fallback, i), expected[i]);
}

}  // namespace
}  // namespace vorn
