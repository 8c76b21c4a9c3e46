#include "system/compression/gzip.h"

#include <gtest/gtest.h>

#include <random>

namespace vorn {
namespace {

TEST(Gzip, UnpacksWhatTheProgramGzipMade) {
  const std::string hello(
      "\x1f\x8b\x08\0\0\0\0\0\0\x03\xcb\x48\xcd\xc9\xc9\x07\0\x86\xa6\x10\x36\x05\0\0\0", 25);
  EXPECT_EQ(Gzip("hello"), hello);
  EXPECT_EQ(Gunzip(hello + hello), "hellohello");
}

TEST(Gzip, GivesBackAnyBytes) {
  std::string noise(200'000, '\0');
  std::mt19937 chance;
  for (char& byte : noise) byte = static_cast<char>(chance());
  for (const std::string& bytes : {std::string(), std::string(1 << 20, 'x'), noise}) {
    EXPECT_EQ(Gunzip(Gzip(bytes), bytes.size()), bytes);
  }
}

TEST(Gzip, RefusesAStreamThatIsDamagedOrTooLarge) {
  const std::string good = Gzip("some text");
  std::string flipped = good;
  flipped[12] ^= 1;
  for (const std::string& bad :
       {std::string(), good.substr(0, good.size() - 1), good + "x", flipped}) {
    EXPECT_THROW(Gunzip(bad), GzipError);
  }
  EXPECT_THROW(Gunzip(good, 8), GzipError);
}

}  // namespace
}  // namespace vorn
