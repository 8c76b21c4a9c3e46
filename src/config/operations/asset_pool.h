// How many instances of an asset are kept ready for use.
#pragma once

#include <cstdint>

#include "records/config/view.h"

namespace vorn {

inline int32_t GetPoolSize(const config::AssetPoolConfig* pool, bool isLowPerformanceDevice) {
  if (!pool) return 0;
  return isLowPerformanceDevice ? pool->sizeLowLOD : pool->sizeHighLOD;
}

}  // namespace vorn
