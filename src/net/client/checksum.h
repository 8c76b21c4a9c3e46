// A checksum of a moment, which only somebody who has the client's salt can make or check. No
// request carries one yet.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace vorn {

// The well-known linear congruential generator of 48 bits, so that any server has its like.
class JavaRng {
 public:
  explicit JavaRng(int64_t seed);

  int32_t Next(int bits);      // 1 to 32 of them
  int32_t NextInt(int32_t n);  // from 0, below n; throws std::out_of_range unless n is positive

 private:
  uint64_t seed_;
};

namespace Checksum {
// 32 hexadecimal digits in upper case. The salt is the app config's. [Unix ms]
std::string Generate(int64_t timestamp, std::string_view clientSalt);
}  // namespace Checksum

}  // namespace vorn
