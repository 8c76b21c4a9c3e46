#include "net/client/checksum.h"

#include <algorithm>
#include <bit>
#include <limits>
#include <stdexcept>

#include "foundation/text/letter_case.h"
#include "system/digest/md5.h"

namespace vorn {
namespace {

constexpr uint64_t kMultiplier = 0x5DEECE66D;
constexpr uint64_t kAddend = 0xB;
constexpr int kStateBits = 48;
constexpr uint64_t kStateMask = (uint64_t{1} << kStateBits) - 1;

// Whoever checks a checksum must use the same four.
constexpr int64_t kSeedPeriodMs = 86'400'000;
constexpr int64_t kFallbackSeed = 7;
constexpr int64_t kBoundPeriodMs = 3'600'000;
constexpr int32_t kMinBound = 1000;

}  // namespace

JavaRng::JavaRng(int64_t seed) : seed_((static_cast<uint64_t>(seed) ^ kMultiplier) & kStateMask) {}

int32_t JavaRng::Next(int bits) {
  seed_ = (seed_ * kMultiplier + kAddend) & kStateMask;
  return static_cast<int32_t>(seed_ >> (kStateBits - bits));
}

int32_t JavaRng::NextInt(int32_t n) {
  if (n <= 0) throw std::out_of_range("n must be positive");
  if (std::has_single_bit(static_cast<uint32_t>(n))) {
    return static_cast<int32_t>(int64_t{n} * Next(31) >> 31);
  }
  // A draw from the last run of n, which isn't whole, would favour the small values.
  for (;;) {
    const int32_t draw = Next(31);
    const int32_t value = draw % n;
    if (int64_t{draw} - value + (n - 1) <= std::numeric_limits<int32_t>::max()) return value;
  }
}

std::string Checksum::Generate(int64_t timestamp, std::string_view clientSalt) {
  const int64_t seed = timestamp % kSeedPeriodMs;
  const int32_t bound = std::max(static_cast<int32_t>(timestamp % kBoundPeriodMs), kMinBound);
  const int32_t draw = JavaRng(seed > 0 ? seed : kFallbackSeed).NextInt(bound);
  return ToUpper(Md5Hex(std::string(clientSalt) + std::to_string(draw)));
}

}  // namespace vorn
