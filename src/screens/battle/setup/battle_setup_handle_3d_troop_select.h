// Has the player choose who takes a place in the squad. All troops of a squad are of one faction,
// so one of the other faction takes it over, if the player says so.
#pragma once

#include <memory>

#include "records/forward.h"

namespace vorn {

class BattleSetupTroopSelectorPresentation;
class ShuttleTroopSlot;

namespace BattleSetupHandle3DTroopSelect {

using SquadScreen = std::shared_ptr<BattleSetupTroopSelectorPresentation>;

void Handle3DTroopTap(const SquadScreen& screen, ShuttleTroopSlot& slot);
void TroopSelected(const SquadScreen& screen, ShuttleTroopSlot& slot,
                   const config::TroopTemplate* troop);  // null empties the place

}  // namespace BattleSetupHandle3DTroopSelect
}  // namespace vorn
