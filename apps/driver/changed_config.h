// The gateway's databases with other configs than the program has with it.
#pragma once

#include <cstdint>
#include <string>

#include "system/files/folder.h"

namespace vorn {

void LinkPackagedResources(const Folder& resources);  // into an empty folder

// ---- Each changes the game config there, with what was changed before ----

// Tables, records and single fields are missing by chance, the same for the same seed.
void CutHolesIntoConfig(Folder& resources, uint32_t seed);
// A new player begins with a castle of that level. False if there is none.
bool RaiseCastleInConfig(Folder& resources, int32_t level);
// An alliance has room for so many.
void LimitSeatsInConfig(Folder& resources, uint32_t seats);

// That story opens by itself.
void PopUpStoryInNews(Folder& resources, const std::string& id);

}  // namespace vorn
