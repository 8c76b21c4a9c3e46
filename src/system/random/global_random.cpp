#include "system/random/global_random.h"

#include <random>

namespace vorn {
namespace {

std::mt19937& Generator() {
  thread_local std::mt19937 generator(std::random_device{}());
  return generator;
}

}  // namespace

int32_t GlobalRandomInteger(int32_t min, int32_t max) {
  if (min >= max) return min;
  return std::uniform_int_distribution<int32_t>(min, max - 1)(Generator());
}

void SeedGlobalRandom(uint32_t seed) {
  Generator().seed(seed);
}

}  // namespace vorn
