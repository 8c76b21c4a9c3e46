// Who a troop is and how it fights, by its line and the identity behind it. Without a troop, or
// when a link on the way is missing, the answer is null, 0, false or empty.
#pragma once

#include <cstdint>
#include <string_view>

#include "config/entities/entity_common.h"

namespace vorn {

class GameData;

const config::TroopIdentityTemplate* GetTroopIdentity(const config::TroopTemplate* troop);
const config::TroopClass* GetTroopClass(const config::TroopTemplate* troop);
const config::FactionConfig* GetTroopFaction(const config::TroopTemplate* troop);
const config::EntranceTemplate* GetEntrance(const config::EntityTemplate* entity);
float GetFlightHeight(const config::TroopTemplate* troop);  // above 0 for flyers
int32_t GetStarRating(const config::TroopTemplate* troop);

AbilityList GetAbilitiesVsEnemyTroops(const config::TroopTemplate* troop);
bool IsHealer(const config::TroopTemplate* troop);

// Whether a defending troop may begin its technique with that ability.
bool CanUseTechniqueOnDefense(const config::AbilityTemplate* ability);

// Whether the class has the extension, with a value other than "", "0" and "false".
bool HasExtension(const config::TroopClass* troopClass, std::string_view key);

bool Matches(const config::TroopSelector* selector, const config::TroopTemplate* troop);

// ---- Lines ----

// An identity is hidden when all its lines are.
bool IsTroopHidden(const GameData& data, const config::TroopIdentityTemplate& identity);

// The line of the identity with the fewest stars, but at least so many.
const config::TroopUpgradePath* GetMinimumUpgradePath(const GameData& data,
                                                      const config::TroopIdentityTemplate& identity,
                                                      int32_t minStars);

}  // namespace vorn
