/*
 * Checks that an arena keeps small and very large objects at steady addresses side by side, and
 * that leaving its scope runs their destructors newest first, which each Numbered reports into a
 * vector that outlives the arena.
 */
#include "foundation/collections/arena.h"

#include <gtest/gtest.h>

#include <array>
#include <vector>

namespace vorn {
namespace {

struct Numbered {
  Numbered(int ofNumber, std::vector<int>& tells) : number(ofNumber), ended(tells) {}
  ~Numbered() { ended.push_back(number); }

  int number;
  std::vector<int>& ended;
};

TEST(Arena, KeepsObjectsOfAnySizeAndEndsThemLastFirst) {
  std::vector<int> ended;
  {
    Arena arena;
    const Numbered& first = arena.New<Numbered>(1, ended);
    arena.New<std::array<char, 200'001>>().fill('x');
    arena.New<Numbered>(2, ended);
    EXPECT_EQ(first.number, 1);
    EXPECT_TRUE(ended.empty());
  }
  EXPECT_EQ(ended, (std::vector{2, 1}));
}

}  // namespace
}  // namespace vorn
