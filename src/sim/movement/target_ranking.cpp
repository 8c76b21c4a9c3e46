/*
 * Settles, once per search, where distances are measured from and which tags are favoured; the
 * scoring of candidates then relies on both. The search itself is kept by reference and must
 * outlive the ranking.
 */
#include "sim/movement/target_ranking.h"

#include "records/config/combat.h"
#include "sim/world/entity/entity_status.h"

namespace vorn {
namespace {

// An effect lies on the navigation that drives the entity, which need not be the one that searches.
std::span<const std::string> PreferencesOf(const TileEntity& entity,
                                           const config::AbilityTemplate& ability) {
  // An override replaces the ability's own preferences entirely, but an empty one counts as none.
  const EntityNavigation* driver = entity.Navigation();
  const auto* overridden = driver ? driver->OverridePreferences() : nullptr;
  return overridden && !overridden->empty() ? *overridden : ability.preferences;
}

}  // namespace

TargetRanking::TargetRanking(const EntityNavigation& seeker, const config::AbilityTemplate& ability,
                             const TargetSearch& search)
    : self_(seeker.Entity()),
      search_(search),
      filter_(self_, &ability),
      damagedTargetBias_(ability.damagedTargetBias),
      origin_(self_.CenterPosition()) {
  TileWorld& world = self_.World();
  const auto preferences = PreferencesOf(self_, ability);
  // With that feature on, a search around a chosen position favours no tags.
  const bool aimed = search.focusPosition &&
                     world.IsFeatureEnabled(ClientFeatureType::AbilityPositionIgnoresPreferences);
  if (!preferences.empty() && !aimed) preferences_ = &world.Tags().OfList(preferences);

  // A focus position takes precedence, and the look-ahead is then ignored.
  if (search.focusPosition) {
    origin_ = *search.focusPosition;
  } else if (search.lookAhead != 0) {
    origin_ += Normalized(seeker.velocity) * search.lookAhead;
  }
}

float TargetRanking::DamageBonus(const TileEntity& candidate) const {
  // Squaring keeps light damage from counting much: with a bias of 4, health of 0.9 gives 0.76
  // tiles, 0.5 gives 3 and 0 the full 4.
  const float health = candidate.Status().HealthRatio();
  return (1 - health * health) * damagedTargetBias_;
}

}  // namespace vorn
