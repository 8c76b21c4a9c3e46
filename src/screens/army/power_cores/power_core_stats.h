// The figures of a power core at one level, each beside what it is at a higher one.
#pragma once

#include <cstdint>
#include <span>

#include "engine/scene/handle.h"
#include "records/forward.h"

namespace vorn {

class SimpleStatBarSymbol;

// Rows that are left over are hidden.
void ShowCoreStats(std::span<const Handle<SimpleStatBarSymbol>> rows,
                   const config::PowerCoreTemplate& core, int32_t level, int32_t nextLevel);

}  // namespace vorn
