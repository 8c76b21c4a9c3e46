/*
 * Follows a troop's links from its template to its line, on to the identity, and from there to
 * class, faction and entrance, stopping at the first that is missing. GetTroopIdentity takes the
 * first two steps for most of the others. The functions for lines go the opposite way: they search
 * all upgrade paths in the game data for those that name an identity.
 */
#include "config/entities/troops.h"

#include <algorithm>

#include "config/entities/same_record.h"
#include "config/game_data.h"
#include "foundation/collections/lists.h"
#include "records/config/combat.h"
#include "records/config/entity.h"

namespace vorn {

const config::TroopIdentityTemplate* GetTroopIdentity(const config::TroopTemplate* troop) {
  const config::TroopUpgradePath* line = troop ? troop->troopUpgradePath() : nullptr;
  return line ? line->troopIdentity() : nullptr;
}

const config::TroopClass* GetTroopClass(const config::TroopTemplate* troop) {
  const config::TroopIdentityTemplate* identity = GetTroopIdentity(troop);
  return identity ? identity->troopClass() : nullptr;
}

const config::FactionConfig* GetTroopFaction(const config::TroopTemplate* troop) {
  const config::TroopIdentityTemplate* identity = GetTroopIdentity(troop);
  return identity ? identity->faction() : nullptr;
}

const config::EntranceTemplate* GetEntrance(const config::EntityTemplate* entity) {
  const auto* identity = GetTroopIdentity(veskel::As<config::TroopTemplate>(entity));
  return identity ? identity->entrance() : nullptr;
}

float GetFlightHeight(const config::TroopTemplate* troop) {
  const config::TroopIdentityTemplate* identity = GetTroopIdentity(troop);
  return identity ? identity->flightHeight : 0;
}

int32_t GetStarRating(const config::TroopTemplate* troop) {
  const config::TroopUpgradePath* line = troop ? troop->troopUpgradePath() : nullptr;
  return line ? line->troopStars : 0;
}

AbilityList GetAbilitiesVsEnemyTroops(const config::TroopTemplate* troop) {
  // An identity also proves that the troop and its line exist, so the next line may use both
  // unchecked.
  if (!GetTroopIdentity(troop)) return {};
  return troop->troopUpgradePath()->abilitiesVsEnemyTroops();
}

bool IsHealer(const config::TroopTemplate* troop) {
  const AbilityList abilities = GetAbilities(troop);
  const config::AbilityTemplate* first = abilities.empty() ? nullptr : abilities[0];
  // Healing is written as negative damage, and only the first ability decides. One with a minimum
  // of -40 makes a healer; a healing ability in second place doesn't.
  return first && first->damage && first->damage->min < 0;
}

bool CanUseTechniqueOnDefense(const config::AbilityTemplate* ability) {
  return ability && ability->id != "atk-leader-inspire";
}

bool HasExtension(const config::TroopClass* troopClass, std::string_view key) {
  if (!troopClass) return false;
  const auto* extension =
      Find(troopClass->extensions, [&](const auto& pair) { return pair.key == key; });
  // The comparison is exact, so a value such as "False" or "no" counts as on.
  return extension && !extension->value.empty() && extension->value != "0" &&
         extension->value != "false";
}

// A condition that the selector leaves out fits every troop. Both ends of the level range belong
// to it: 3 to 5 takes levels 3, 4 and 5.
bool Matches(const config::TroopSelector* selector, const config::TroopTemplate* troop) {
  if (!selector || !troop) return false;
  if (selector->troopClass() && !SameRecord(selector->troopClass(), GetTroopClass(troop))) {
    return false;
  }
  const auto& levels = selector->troopLevel;
  return !levels || (levels->min <= troop->level && troop->level <= levels->max);
}

bool IsTroopHidden(const GameData& data, const config::TroopIdentityTemplate& identity) {
  // An identity without any line counts as hidden too.
  return std::none_of(data.troopUpgradePaths.begin(), data.troopUpgradePaths.end(),
                      [&](const config::TroopUpgradePath& line) {
                        return !line.hidden && line.troopIdentity_id == identity.id;
                      });
}

const config::TroopUpgradePath* GetMinimumUpgradePath(const GameData& data,
                                                      const config::TroopIdentityTemplate& identity,
                                                      int32_t minStars) {
  const config::TroopUpgradePath* minimum = nullptr;
  for (const config::TroopUpgradePath& line : data.troopUpgradePaths) {
    // Hidden lines take part as well, and of equal ones the first listed stays. With lines of 1, 3
    // and 5 stars and a `minStars` of 2, the answer is the one with 3; with 6 it's null.
    if (line.troopStars >= minStars && line.troopIdentity_id == identity.id &&
        (!minimum || line.troopStars < minimum->troopStars)) {
      minimum = &line;
    }
  }
  return minimum;
}

}  // namespace vorn
