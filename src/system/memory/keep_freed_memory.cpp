#include "system/memory/keep_freed_memory.h"

#include <malloc.h>

namespace vorn {

void KeepFreedMemory() {
  mallopt(M_TRIM_THRESHOLD, 32 << 20);
  mallopt(M_MMAP_THRESHOLD, 4 << 20);  // or a world's grid would be mapped by itself
}

}  // namespace vorn
