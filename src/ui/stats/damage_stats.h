// The stats of an entity's attack or healing: per second, per hit, speed, range and type.
#pragma once

#include "ui/stats/entity_stats.h"

namespace vorn {

struct StatSource;

// Adds none for what deals no damage.
void AddDamageStats(EntityStats& stats, const StatSource& source);

}  // namespace vorn
