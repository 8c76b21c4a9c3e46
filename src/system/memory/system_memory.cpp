#include "system/memory/system_memory.h"

#include <unistd.h>

#include "foundation/logging/logger.h"
#include "foundation/math/rounding.h"

namespace vorn::SystemMemory {

int32_t TotalMemory() {
  static const int32_t total = [] {
    constexpr int64_t kMiB = 1 << 20;
    const int32_t asked = Saturate(int64_t{::sysconf(_SC_PHYS_PAGES)} * ::getpagesize() / kMiB);
    Logger::InfoCh("memory", " Init SystemMemory", asked);
    return asked;
  }();
  return total;
}

}  // namespace vorn::SystemMemory
