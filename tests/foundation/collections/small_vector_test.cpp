/*
 * Runs the same inserts, erases and clears on a SmallVector and a std::vector and compares them
 * after each step. The generator has its default seed, so a failure repeats.
 */
#include "foundation/collections/small_vector.h"

#include <gtest/gtest.h>

#include <random>
#include <vector>

namespace vorn {
namespace {

TEST(SmallVector, BehavesLikeAVectorInsideAndBeyondItsOwnRoom) {
  std::minstd_rand random;
  SmallVector<int, 4> small;
  std::vector<int> plain;
  for (int step = 0; step < 2000; ++step) {
    const size_t place = random() % (plain.size() + 1);
    // Regular clearing brings the list back to within its four elements, so that it outgrows them
    // again and again.
    if (step % 50 == 0) {
      small.clear();
      plain.clear();
    } else if (place < plain.size() && random() % 3 == 0) {
      small.erase(small.begin() + place);
      plain.erase(plain.begin() + place);
    } else {
      small.insert(small.begin() + place, step);
      plain.insert(plain.begin() + place, step);
    }
    SmallVector<int, 4> assigned;
    assigned = SmallVector<int, 4>(small);
    ASSERT_EQ(std::vector(assigned.begin(), assigned.end()), plain);
  }
}

}  // namespace
}  // namespace vorn
