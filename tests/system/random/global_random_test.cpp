#include "system/random/global_random.h"

#include <gtest/gtest.h>

#include <limits>
#include <set>
#include <vector>

namespace vorn {
namespace {

TEST(GlobalRandom, DrawsFromTheWholeRange) {
  std::set<int32_t> drawn;
  for (int i = 0; i < 1000; ++i) drawn.insert(GlobalRandomInteger(-1, 2));
  EXPECT_EQ(drawn, (std::set<int32_t>{-1, 0, 1}));

  constexpr int32_t kMin = std::numeric_limits<int32_t>::min();
  constexpr int32_t kMax = std::numeric_limits<int32_t>::max();
  EXPECT_NE(GlobalRandomInteger(kMin, kMax), kMax);
  EXPECT_EQ(GlobalRandomInteger(0, 0), 0);
  EXPECT_EQ(GlobalRandomInteger(5, 3), 5);
}

TEST(GlobalRandom, RepeatsWithTheSameSeed) {
  std::vector<int32_t> draws[2];
  for (auto& list : draws) {
    SeedGlobalRandom(7);
    for (int i = 0; i < 5; ++i) list.push_back(GlobalRandomInteger(0, 1'000'000));
  }
  EXPECT_EQ(draws[0], draws[1]);
}

}  // namespace
}  // namespace vorn
