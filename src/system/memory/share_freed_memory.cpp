#include "system/memory/share_freed_memory.h"

#include <malloc.h>

namespace vorn {

void ShareFreedMemory() {
  mallopt(M_ARENA_MAX, 2);  // the main thread's, and one for all others
}

void ReturnFreedMemory() {
  malloc_trim(0);
}

}  // namespace vorn
