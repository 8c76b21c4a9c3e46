#include "system/memory/system_memory.h"

#include <gtest/gtest.h>

#include <fstream>
#include <string>

namespace vorn {
namespace {

TEST(SystemMemory, IsWhatTheKernelSaysInMiB) {
  std::string name;
  int64_t kibibytes = 0;
  std::ifstream("/proc/meminfo") >> name >> kibibytes;
  ASSERT_EQ(name, "MemTotal:");
  // A container may show less than the machine has.
  EXPECT_GE(SystemMemory::TotalMemory(), kibibytes / 1024);
  EXPECT_LT(SystemMemory::TotalMemory(), kibibytes / 2);
}

}  // namespace
}  // namespace vorn
