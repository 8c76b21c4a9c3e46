// The least that a player does in a battle.
#pragma once

namespace vorn {

class TileWorld;

// Puts the whole squad on one of the places where that is allowed: `along` runs from 0 to 1 over
// them all.
void DeploySquad(TileWorld& battle, float along);

// Stops at the battle's end. Gives whether that has come.
bool TickBattle(TileWorld& battle, int ticks);

}  // namespace vorn
