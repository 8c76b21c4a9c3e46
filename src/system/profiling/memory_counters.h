// How much memory this process has. [bytes]
#pragma once

#include <cstdint>

namespace vorn {

inline constexpr float kBytesInMiB = 1 << 20;

// What the operating system says; quick to ask.
struct ProcessMemory {
  static ProcessMemory Read();

  int64_t heapUsed = 0;   // resident, without what files back
  int64_t allocated = 0;  // resident
  int64_t reserved = 0;   // mapped for data and stacks, touched or not
};

// What the allocator says, which reports call the scripting heap. It walks its free lists for this.
struct AllocatorMemory {
  static AllocatorMemory Read();

  int64_t used = 0;
  int64_t size = 0;  // with what it keeps free
};

}  // namespace vorn
