// For tests that something allocates nothing.
#pragma once

#include <cstddef>

namespace vorn {

// How often this thread has called operator new.
size_t AllocationCount();

}  // namespace vorn
