// One search of a world for the best target of an ability. It knows who qualifies and who is
// favoured; how far away a candidate counts is up to whoever searches.
#pragma once

#include <limits>

#include "foundation/collections/lists.h"
#include "sim/combat/abilities/target_filter.h"
#include "sim/movement/entity_navigation.h"
#include "sim/world/world_entities.h"

namespace vorn {

class TargetRanking {
 public:
  static constexpr float kOutOfTheQuestion = std::numeric_limits<float>::max();

  TargetRanking(const EntityNavigation& seeker, const config::AbilityTemplate& ability,
                const TargetSearch& search);

  // Where distances are measured from.
  Vector3 Origin() const { return origin_; }
  bool IsBeyondRange(float squaredDistance) const {
    return search_.overrideRangeSq > 0 && squaredDistance > search_.overrideRangeSq;
  }
  // The score of a preferred candidate is far better, that of an unwanted self far worse.
  float WithFavour(const TileEntity& candidate, float score) const {
    if (preferences_ && candidate.HasAnyTag(*preferences_)) score -= kFavour;
    if (search_.deprioritiseSelf && &candidate == &self_) score += kFavour;
    return score;
  }
  bool FavoursDamaged() const { return damagedTargetBias_ > 0; }
  float DamageBonus(const TileEntity& candidate) const;  // [tiles] nearer

  // score(candidate, threat) -> float, the lower the better. Of equals the newest wins.
  template <class Score>
  TileEntity* Best(Score score) const;

 private:
  static constexpr float kFavour = 100000;

  const TileEntity& self_;
  const TargetSearch& search_;
  const TargetFilter filter_;
  const float damagedTargetBias_;
  const TagSet* preferences_ = nullptr;  // null when none apply
  Vector3 origin_;
};

template <class Score>
TileEntity* TargetRanking::Best(Score score) const {
  TileEntity* best = nullptr;
  float bestScore = kOutOfTheQuestion;
  const auto& entities = self_.World().Entities().All();
  for (size_t i = entities.size(); i-- > 0;) {
    TileEntity& candidate = *entities[i];
    const float threat = GetThreatFromTileEntity(candidate, search_.wallsAreAThreat);
    if (!(threat > 0) || !filter_.Accepts(candidate) || Contains(search_.toExclude, &candidate)) {
      continue;
    }
    if (const float value = score(candidate, threat); value < bestScore) {
      bestScore = value;
      best = &candidate;
    }
  }
  return best;
}

}  // namespace vorn
