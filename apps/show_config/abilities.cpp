/*
 * Puts an ability's numbers and references into one line of text. Describe gathers phrases in a
 * fixed order, and each helper adds to the same list or adds nothing when its value is missing or
 * zero, so the joined line has no empty pieces. Projectiles lead back to Describe through the
 * abilities they cast when destroyed.
 */
#include "abilities.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <numeric>
#include <vector>

#include "records/config/combat.h"
#include "records/config/entity.h"

namespace vorn {
namespace {

using Parts = std::vector<std::string>;

// Takes the larger end, whichever field holds it, and 0 for no range. A result above 0 therefore
// also proves that the range exists.
float UpperBound(const veskel::Box<config::FloatRange>& range) {
  return range ? std::max(range->min, range->max) : 0;
}

void AddDamage(const veskel::Box<config::DamageInfo>& damage, Parts& parts) {
  if (!damage || (damage->min == 0 && damage->max == 0)) return;
  // Healing is stored as negative damage, so its ends swap: -50 to -30 reads "30-50 healing".
  // Percentages are fractions: 0.05 reads "5 %".
  const bool heals = damage->min < 0;
  const float scale = damage->percentage ? 100.0f : 1.0f;
  const float low = std::abs(heals ? damage->max : damage->min) * scale;
  const float high = std::abs(heals ? damage->min : damage->max) * scale;
  // If the upper end is below the lower, as with 10 and 0, only "10" is told.
  parts.push_back(fmt::format("{}{} {}", DescribeRange(low, std::max(low, high)),
                              damage->percentage ? " %" : "",
                              heals ? "healing" : damage->type + " damage"));
}

// Joins equal neighbours: a, a, b with "shoots" gives "shoots 2 a" and "shoots b". Equal records
// further apart stay separate, and null ones are skipped.
template <class Record>
void AddIds(std::string_view verb, const std::vector<const Record*>& records, Parts& parts) {
  for (size_t i = 0; i < records.size();) {
    size_t same = i;
    while (same < records.size() && records[same] == records[i]) ++same;
    if (records[i]) {
      const std::string count = same - i > 1 ? fmt::format("{} ", same - i) : "";
      parts.push_back(fmt::format("{} {}{}", verb, count, records[i]->id));
    }
    i = same;
  }
}

void AddProjectile(const config::ProjectileTemplate& projectile, Parts& parts) {
  AddDamage(projectile.payloadDamage, parts);
  if (const auto* abilities = projectile.combatAbilities()) {
    for (const config::AbilityTemplate* ability : abilities->abilitiesOnDestroy()) {
      if (ability) parts.push_back(Describe(*ability));
    }
  }
}

// From one cast to the next [s]; of a sequence, on average.
float CycleOf(const config::AbilityTemplate& ability) {
  // A single cast takes the longer of cooldown and casting: 0.8 against 0.3 + 0.4 gives 0.8. A
  // sequence ignores the cooldown: casts of 0.2 and 0.4 with 0.3 after each give 1.2 / 2 = 0.6.
  if (ability.castTimes.empty()) {
    return std::max(ability.cooldown, ability.castTime + ability.postCastTime);
  }
  const float casting = std::accumulate(ability.castTimes.begin(), ability.castTimes.end(), 0.0f);
  const float recovering =
      std::accumulate(ability.postCastTimes.begin(), ability.postCastTimes.end(), 0.0f);
  return (casting + recovering) / static_cast<float>(ability.castTimes.size());
}

}  // namespace

std::string DescribeRange(float min, float max) {
  return min == max ? fmt::format("{:g}", min) : fmt::format("{:g}-{:g}", min, max);
}

std::string Describe(const config::AbilityTemplate& ability) {
  Parts parts;
  AddDamage(ability.damage, parts);
  AddIds("shoots", ability.spawnProjectiles(), parts);
  // Details are given for the first projectile only; the phrase before has named them all.
  if (!ability.spawnProjectiles().empty() && ability.spawnProjectiles().front()) {
    AddProjectile(*ability.spawnProjectiles().front(), parts);
  }
  AddIds("makes", ability.spawnTroops(), parts);
  if (ability.spawnBuilding()) parts.push_back("builds " + ability.spawnBuilding_id);
  if (ability.spawnSpecial) parts.push_back("sends out the stationed troop");
  AddIds("leaves the target", ability.effects(), parts);
  if (const float range = UpperBound(ability.range); range > 0) {
    // The near end is told only above 0: 0 to 5 reads "range 5", 2 to 5 reads "range 2-5".
    const float nearest = std::min(ability.range->min, ability.range->max);
    parts.push_back("range " +
                    (nearest > 0 ? DescribeRange(nearest, range) : fmt::format("{:g}", range)));
  }
  if (const float radius = UpperBound(ability.areaRange); radius > 0) {
    parts.push_back(fmt::format("all within {:g}", radius));
  }
  if (const float cycle = CycleOf(ability); cycle > 0) {
    parts.push_back(fmt::format("every {:.2g} s", cycle));
  }
  return fmt::format("{}", fmt::join(parts, ", "));
}

}  // namespace vorn
