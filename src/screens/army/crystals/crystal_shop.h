// The ways to the crystals: to those that the player has stored, and to those that are sold.
#pragma once

#include <string_view>

#include "records/forward.h"
#include "system/routines/routine_scheduler.h"

namespace vorn {

// With a faction its crystals in the shop open over the bridge.
void ShowSpaceBridge(const config::FactionConfig* shopFaction = nullptr);
// One of that kind, which the player has stored. Null only opens the bridge.
void OpenOnSpaceBridge(const config::ChestReward* crystal);
RoutineHandle PreloadSpaceBridge();  // the curtain shows how far it is

// The tab with the crystals of that faction. Without one, or if there is no such tab, the player
// chooses whose he wants.
void GoToCrystalShop(const config::FactionConfig* faction = nullptr);
// For a crystal that no tab of its own may sell. The demo has none.
void GoToCrystalShop(std::string_view chestId);

}  // namespace vorn
