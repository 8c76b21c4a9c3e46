/*
 * Caps the address space and then allocates chunks as large as the cap; the failed allocation
 * throws, which ends a noexcept function's process.
 */
#include "devtools/capture/crash_report_trigger.h"

#include <sys/resource.h>

#include <cstdlib>
#include <memory>
#include <vector>

namespace vorn {

void CrashReportTrigger::CrashApp() noexcept {
  constexpr size_t kChunkBytes = 1'048'576'000;
  const rlimit limit{kChunkBytes, kChunkBytes};
  if (::setrlimit(RLIMIT_AS, &limit) != 0) std::abort();
  for (std::vector<std::unique_ptr<char[]>> kept;;) {
    kept.push_back(std::make_unique_for_overwrite<char[]>(kChunkBytes));
  }
}

}  // namespace vorn
