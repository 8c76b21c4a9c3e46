// A battle that was running when the application stopped goes on at the next login. Its world is
// built anew from what the server kept, and races through the inputs that were recorded. Nothing
// is paid again, and none of those inputs is sent again.
#pragma once

#include <memory>
#include <string>

#include "records/forward.h"

namespace vorn {

class BattleWorldSetup;
class TileWorld;
class WorldHost;

// Any that a player can fight. Null if it can't be built again.
std::unique_ptr<TileWorld> RestoreBattle(WorldHost& host, const commands::PlayerToAttackTO& attack);

// Against a player, also in a points event.
std::unique_ptr<TileWorld> RestorePreviousFindPlayerToAttack(
    WorldHost& host, const commands::PlayerToAttackTO& attack);

std::unique_ptr<TileWorld> RestorePreviousWarNodeAttack(WorldHost& host,
                                                        const commands::PlayerToAttackTO& attack,
                                                        std::string nodeId);

// Null unless its base is among those of the points event that is visible, and still stood.
std::unique_ptr<TileWorld> RestorePreviousRaid(WorldHost& host,
                                               const commands::PlayerToAttackTO& attack);

// Null unless the user has a node to play in that campaign.
std::unique_ptr<TileWorld> RestoreCampaign(WorldHost& host,
                                           const commands::PlayerToAttackTO& attack);

// The world as it stood after the last input of the setup's `previousProgress`. Null if that can't
// be from a battle.
std::unique_ptr<TileWorld> CreateRestoredWorld(std::unique_ptr<BattleWorldSetup> setup);

}  // namespace vorn
