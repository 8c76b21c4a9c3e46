// What the screens ask about power cores: who can carry one, what it does to the user's troops, and
// how cores are listed and named. Without a user the answer is no, or the troop's own figure.
#pragma once

#include <cstdint>
#include <string>

#include "model/army/power_cores/player_power_cores.h"
#include "records/forward.h"

namespace vorn {

class GameData;
class ModelContext;

// The dialog contexts in which a core is chosen.
inline constexpr std::string_view POWER_CORE_TROOP_CONTEXT = "troop";
inline constexpr std::string_view POWER_CORE_BUILDING_CONTEXT = "building";
inline constexpr std::string_view POWER_CORE_FUSION_CONTEXT = "fusion";

// ---- Who can carry one ----

// The user needs an armoury.
bool PowerCoresEnabled(const ModelContext& context);

// For buildings and troops. A slot is unlocked from some level on.
bool HasPowerCoreSlots(const ModelContext& context, const config::EntityTemplate* entity);
bool HasPowerCoreSlotsUnlocked(const ModelContext& context, const config::EntityTemplate* entity);

// The level of the first one; -1 without slots.
int32_t PowerCoreSlotsUnlockAt(const config::EntityTemplate* entity);

// ---- The figures of a troop with the core that the user has given it ----

// Of its techniques when one is given, else of all other damage.
float DamageMultiplier(const ModelContext& context, const config::TroopTemplate& troop,
                       const config::TechniqueTemplate* technique = nullptr);
float HealthWithCore(const ModelContext& context, const config::TroopTemplate& troop);
float SpeedWithCore(const ModelContext& context, const config::TroopTemplate& troop);  // [tiles/s]

// ---- Lists and names ----

// Those that can become the best first.
void SortCoresByLevel(const ModelContext& context, PowerCoreList& cores);

// Whether the category is for cores that this requirement places.
bool AcceptsRequirement(const config::PowerCoreCategoryTemplate& category,
                        const config::RequirementTemplate* requirement);

// Whether the user has this very core, and may use it.
bool IsPowerCoreAvailable(const ModelContext& context, const PowerCore& core);

// The picture of what may carry the core; null for none.
const config::MavelAsset* GetClassIcon(const GameData& data, const PowerCore& core);

// For analytics: "whetstone|3|1" is one of level 3 and tier 1, the other form begins with the line
// of the troop that carries it.
std::string GetAnalyticsString(const PowerCore& core);
std::string GetAnalyticsStringWithTroopUpgradePath(const PowerCore& core);

}  // namespace vorn
