/*
 * Merges the player's own perks with those of the alliance into one cached list. Attach listens
 * for changes of membership, and FollowMembership then listens to the current member and to the
 * alliance's perks, so that a change in either drops the cache. The next call of Perks builds it
 * again.
 */
#include "model/profile/player_perks.h"

#include "model/alliance/alliance.h"
#include "model/context/model_context.h"
#include "model/profile/player_profile.h"
#include "model/requirements/predicate_cache.h"
#include "records/config/meta.h"

namespace vorn {

void PlayerPerks::Attach() {
  membershipChanged_ =
      Profile().allianceMembershipChanged.Subscribe([this] { FollowMembership(); });
  FollowMembership();
}

// The reference may point into combined_, which Invalidate destroys, so callers must not keep it
// across a change.
const std::vector<const config::PerkTemplate*>& PlayerPerks::Perks() const {
  const AllianceMember* membership = Profile().AllianceMembership();
  if (!membership) return OwnPerks();
  if (!combined_) {
    combined_ = OwnPerks();
    const auto& ofAlliance = membership->alliance->Perks().Perks();
    combined_->insert(combined_->end(), ofAlliance.begin(), ofAlliance.end());
  }
  return *combined_;
}

void PlayerPerks::Invalidate() {
  combined_.reset();
  PerksCollection::Invalidate();
}

bool PlayerPerks::IsEligible(const config::PerkTemplate& perk) const {
  const auto predicate = Context().Predicates().Create(perk.requirement());
  // A perk for which no predicate is created counts as eligible.
  return !predicate || predicate->Evaluate({.profile = Profile()});
}

void PlayerPerks::FollowMembership() {
  AllianceMember* membership = Profile().AllianceMembership();
  if (membership != membership_) {
    membership_ = membership;
    memberChanged_.Reset();
    alliancePerksChanged_.Reset();
    if (membership) {
      memberChanged_ = membership->changed.Subscribe([this](AllianceMember&) { Invalidate(); });
      alliancePerksChanged_ =
          membership->alliance->Perks().invalidated.Subscribe([this] { Invalidate(); });
    }
  }
  Invalidate();
}

}  // namespace vorn
