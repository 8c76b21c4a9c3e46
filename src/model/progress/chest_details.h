// Chests as a player sees them: their name, pictures and promoted rewards depend on the faction.
#pragma once

#include <string>

#include "records/config/meta.h"

namespace vorn {

class PlayerProfile;

// All that a chest shows this player. Of troops it promotes those of the player's own side.
config::ChestFactionOverrides GetChestDetails(const PlayerProfile& player,
                                              const config::ClientChestTemplate& chest);

// What the offer is called; empty when it has no chest.
std::string GetChestName(const PlayerProfile& player, const config::ShopChestItem& offer);

}  // namespace vorn
