/*
 * Checks weighted picks by replacing the random source with a function that hands out each
 * possible draw in turn.
 */
#include "foundation/collections/drop_table.h"

#include <gtest/gtest.h>

#include <string>

namespace vorn {
namespace {

struct Drop {
  char name;
  int32_t weight;
};

// What comes up for each number that can be drawn.
std::string AllPicks(const std::vector<Drop>& drops) {
  const DropTable table(drops, [](const Drop& drop) { return drop.weight; });
  std::string picks;
  // One round is certain, and its callback then sets the real bound. For weights 1, 3 and 0 that
  // is 4, giving abbb.
  int32_t total = 1;
  for (int32_t draw = 0; draw < total; ++draw) {
    const Drop* pick = table.Evaluate([&](int32_t, int32_t below) {
      total = below;
      return draw;
    });
    picks += pick ? pick->name : '-';
  }
  return picks;
}

TEST(DropTable, PicksByWeight) {
  EXPECT_EQ(AllPicks({{'a', 1}, {'b', 3}, {'c', 0}}), "abbb");
  EXPECT_EQ(AllPicks({{'a', 0}, {'b', 2}, {'c', -5}, {'d', 1}}), "bbd");
  EXPECT_EQ(AllPicks({{'a', 0}, {'b', 0}}), "b");
  EXPECT_EQ(AllPicks({}), "-");
}

TEST(DropTable, StandsWeightsWithAHugeSum) {
  const std::vector<Drop> drops = {{'a', INT32_MAX}, {'b', INT32_MAX}};
  const DropTable table(drops, [](const Drop& drop) { return drop.weight; });
  // The two weights add up to more than 32 bits hold, yet the highest draw still finds an entry.
  EXPECT_EQ(table.Evaluate([](int32_t, int32_t below) { return below - 1; })->name, 'a');
}

}  // namespace
}  // namespace vorn
