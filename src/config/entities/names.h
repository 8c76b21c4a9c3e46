// What entities are called in the player's language. Given a faction, the texts are in its wording
// where there is one, else in that of the player's own.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "records/forward.h"

namespace vorn {

struct QueryEnv;

// The id of an entity without a name; empty without an entity.
std::string GetName(const QueryEnv& env, const config::EntityTemplate* entity,
                    const config::FactionConfig* faction = nullptr);

// That of the chosen look for a building that has one.
std::string GetDesc(const QueryEnv& env, const config::EntityTemplate* entity,
                    std::string_view selectedVariant,
                    const config::FactionConfig* faction = nullptr);

// "Level 5".
std::string GetLevelString(const QueryEnv& env, int32_t level);

// The story of the troop's identity and, below the top level, a line that urges the player on.
std::string GenerateTranslatedBackstory(const QueryEnv& env, const config::TroopTemplate* troop);

// Text keys; empty when there is none.
std::string_view GetDescription(const config::TroopUpgradePath* upgradePath);
std::string_view GetDescriptionLong(const config::TroopTemplate* troop);

}  // namespace vorn
