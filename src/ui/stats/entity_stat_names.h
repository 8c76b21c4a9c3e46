// The names of the stats that are worked out. Each is also the key of its text.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "records/forward.h"

namespace vorn::EntityStatNames {

inline constexpr std::string_view kWalkSpeed = "stat-speed";
inline constexpr std::string_view kCastSpeed = "stats-att-speed";
inline constexpr std::string_view kDps = "stats-att-dps";
inline constexpr std::string_view kDamage = "stats-cat-damage";  // of what has no ability
inline constexpr std::string_view kDamageSingle = "stats-att-dmg";
inline constexpr std::string_view kDamageSplash = "stats-att-splashdmg";
inline constexpr std::string_view kDamageType = "stats-att-dmgtype";
inline constexpr std::string_view kRange = "stats-att-range";
inline constexpr std::string_view kHealing = "stats-att-heal";
inline constexpr std::string_view kHealPerSec = "stats-att-healpersec";
inline constexpr std::string_view kDuration = "stat-duration";
inline constexpr std::string_view kResourcesPerHour = "stat-gold-generation";
inline constexpr std::string_view kResourceCap = "stat-resource-cap";
inline constexpr std::string_view kStorage = "stat-maximum-storage";
inline constexpr std::string_view kShuttleSlots = "stat-shuttle-slots";

std::string HealthOf(const config::EntityTemplate& level);     // "stat-health-troop"
std::string StorageOf(const config::BuildingTemplate& level);  // "stat-maximum-storage-gold"

// Those that sum up a troop.
std::vector<std::string> GetDefaultStats(const config::EntityTemplate& level);

}  // namespace vorn::EntityStatNames
