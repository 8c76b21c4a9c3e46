// The gateway's databases with a game config that has gaps.
#pragma once

#include <cstdint>

#include "system/files/folder.h"

namespace vorn {

// Makes `resources` such a folder: of the game config tables, records and single fields are missing
// by chance, the same for the same seed. Nothing else is.
void WriteHoledConfig(const Folder& resources, uint32_t seed);

}  // namespace vorn
