#include "system/profiling/memory_counters.h"

#include <malloc.h>
#include <unistd.h>

#include <fstream>

namespace vorn {

ProcessMemory ProcessMemory::Read() {
  int64_t size = 0, resident = 0, shared = 0, text = 0, unused = 0, data = 0;  // [pages]
  std::ifstream("/proc/self/statm") >> size >> resident >> shared >> text >> unused >> data;
  const int64_t page = ::sysconf(_SC_PAGESIZE);
  return {(resident - shared) * page, resident * page, data * page};
}

AllocatorMemory AllocatorMemory::Read() {
  const struct mallinfo2 heap = ::mallinfo2();
  return {static_cast<int64_t>(heap.uordblks + heap.hblkhd),
          static_cast<int64_t>(heap.arena + heap.hblkhd)};
}

}  // namespace vorn
