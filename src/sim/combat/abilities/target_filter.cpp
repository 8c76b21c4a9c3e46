/*
 * Turns an ability's config, or separate lists of sides and tags, into the flags and tag sets that
 * `Accepts` reads. Both constructors fix the side as the caster's assumed owner of that moment,
 * then pass through `Allow` and `SetTags`. Tag lists are looked up once here, not for each
 * candidate.
 */
#include "sim/combat/abilities/target_filter.h"

#include "foundation/collections/lists.h"
#include "records/config/combat.h"

namespace vorn {

TargetFilter::TargetFilter(const TileEntity& caster, const config::AbilityTemplate* ability)
    : caster_(&caster), side_(&caster.AssumedOwner()) {
  // Must return before `Allow`: there an empty list means enemies, while here all side flags have
  // to stay false.
  if (!ability) return;
  Allow(ability->targets);
  SetTags(ability->targetableFlags, ability->nonTargetableFlags);
  ignoresTargetable_ = Contains(ability->tags, config::AbilityTag::IgnoresTargetable);
}

TargetFilter::TargetFilter(const TileEntity& caster, std::span<const config::AbilityTargets> sides,
                           std::span<const std::string> requiredTags,
                           std::span<const std::string> excludedTags)
    : caster_(&caster), side_(&caster.AssumedOwner()) {
  Allow(sides);
  SetTags(requiredTags, excludedTags);
}

void TargetFilter::Allow(std::span<const config::AbilityTargets> sides) {
  enemies_ = sides.empty();
  for (const config::AbilityTargets side : sides) {
    enemies_ |= side == config::AbilityTargets::Enemy;
    friends_ |= side == config::AbilityTargets::Friendly;
    self_ |= side == config::AbilityTargets::Self;
  }
}

void TargetFilter::SetTags(std::span<const std::string> required,
                           std::span<const std::string> excluded) {
  TagTable& tags = caster_->World().Tags();
  if (!required.empty()) required_ = &tags.OfList(required);
  if (!excluded.empty()) excluded_ = &tags.OfList(excluded);
}

}  // namespace vorn
