/*
 * Checks that noise follows the global seed: the next image drawn differs, and seeding with 1
 * again brings back the first one byte for byte.
 */
#include "engine/drawing/textures/random_texture.h"

#include <gtest/gtest.h>

#include <set>

#include "system/random/global_random.h"

namespace vorn {
namespace {

TEST(RandomTexture, IsNoiseThatOnlyTheSameSeedRepeats) {
  SeedGlobalRandom(1);
  const Image first = GenerateRandomTexture();
  EXPECT_GT(std::set(first.bytes.begin(), first.bytes.end()).size(), 200u);
  EXPECT_FALSE(GenerateRandomTexture() == first);
  SeedGlobalRandom(1);
  EXPECT_TRUE(GenerateRandomTexture() == first);
}

}  // namespace
}  // namespace vorn
