// The gateway's databases with another game config than the program has with it.
#pragma once

#include <cstdint>

#include "system/files/folder.h"

namespace vorn {

// Each makes `resources` such a folder.

// Tables, records and single fields are missing by chance, the same for the same seed.
void WriteHoledConfig(const Folder& resources, uint32_t seed);
// A new player begins with a castle of that level.
void WriteConfigWithCastle(const Folder& resources, int32_t level);
// An alliance has room for so many.
void WriteConfigWithSeats(const Folder& resources, uint32_t seats);

}  // namespace vorn
