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
  EXPECT_TRUE(RemoveFirst(list, 1));
  EXPECT_FALSE(RemoveFirst(list, 4));
  EXPECT_EQ(list, (std::vector<int>{2, 1, 3}));
}

}  // namespace
}  // namespace vorn
