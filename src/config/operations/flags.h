// The flags and avatars of players and alliances, also of those who have not chosen any: theirs
// follow from a seed or from the player's id (`clide`), so that every client shows the same.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "records/config/values.h"
#include "records/forward.h"

namespace vorn {

class GameData;

// One emblem in one colour; null for none.
config::AllianceFlag MakeAllianceFlag(const config::EmblemLayer* emblem,
                                      const config::FlagColour* colour);
config::AllianceFlag RandomAllianceFlag(const GameData& data, int32_t seed);

// An empty player id gives a flag by chance, a config without avatars one without an avatar.
config::PersonalFlag RandomPersonalFlag(const GameData& data, int32_t seed);
config::PersonalFlag RandomPersonalFlag(const GameData& data, std::string_view clide);
std::string RandomAvatarId(const GameData& data, std::string_view clide);

// With one of the faction's own avatars, of those that are free for everybody and show a troop.
config::PersonalFlag RandomPersonalFlagForFaction(const GameData& data, std::string_view clide,
                                                  const config::FactionConfig& faction);

// Whether players of the faction may choose the avatar. `allowNeutral` admits those of no faction.
bool IsAvatarAvailable(const config::AvatarTemplate& avatar, const config::FactionConfig& faction,
                       bool allowNeutral);

// Whether texts speak of the player as a woman: so it is when the avatar is one.
bool IsFemale(const GameData& data, const config::PersonalFlag* flag, std::string_view clide);

}  // namespace vorn
