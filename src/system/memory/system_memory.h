// How much memory the device has.
#pragma once

#include <cstdint>

namespace vorn::SystemMemory {

int32_t TotalMemory();  // [MiB]; asked of the system and logged once

}  // namespace vorn::SystemMemory
