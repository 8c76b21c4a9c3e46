// How a troop gets its next weapon: after a wait in the workshop, or at once where all of that may
// be skipped for free.
#pragma once

#include <string>

#include "records/forward.h"

namespace vorn {

class BaseDialog;

// `next` is the level that takes the weapon.
bool IsForgedAtOnce(const config::TroopTemplate& next);

// Tells of the experience that the troop has beyond what it takes, for it is lost; empty for none.
std::string DescribeLostXp(const model::TroopLevelTO& owned, const config::TroopTemplate& next);

// What the player lacks is offered first, and may take him elsewhere. In the end the dialog closes.
void ForgeNextWeapon(const config::TroopTemplate& current, BaseDialog& asker);

}  // namespace vorn
