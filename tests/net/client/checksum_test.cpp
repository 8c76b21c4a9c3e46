#include "net/client/checksum.h"

#include <gtest/gtest.h>
#include <stdlib.h>

namespace vorn {
namespace {

// The C library has the same generator, without the scrambling of the seed.
TEST(JavaRng, DrawsAsThePublishedGenerator) {
  const uint64_t scrambled = 42 ^ 0x5DEECE66D;
  unsigned short state[] = {uint16_t(scrambled), uint16_t(scrambled >> 16),
                            uint16_t(scrambled >> 32)};
  JavaRng rng(42);
  for (int i = 0; i < 100; ++i) {
    ASSERT_EQ(rng.Next(32), ::jrand48(state));
    ASSERT_EQ(rng.NextInt(16), ::nrand48(state) >> 27);
    ASSERT_EQ(rng.NextInt(10), ::nrand48(state) % 10);
  }
  EXPECT_THROW(rng.NextInt(0), std::out_of_range);
}

TEST(Checksum, IsPinnedForWhoeverChecksIt) {
  EXPECT_EQ(Checksum::Generate(1'700'000'123'456, "salt"), "C68276D6119234C04877F67144EF5251");
  EXPECT_EQ(Checksum::Generate(-5, "salt"), "01E739FF2077D0802CF103539EE709B2");
  EXPECT_EQ(Checksum::Generate(86'400'000, "salt"), Checksum::Generate(-5, "salt"));
}

}  // namespace
}  // namespace vorn
