// The perks of a player: the player's own and those of the alliance, as far as the player meets
// their requirements.
#pragma once

#include <optional>
#include <vector>

#include "model/profile/perks_collection.h"
#include "model/profile/player_component.h"

namespace vorn {

class AllianceMember;

class PlayerPerks : public PlayerComponent, public PerksCollection {
 public:
  using PlayerComponent::PlayerComponent;

  void Attach() override;

  const std::vector<const config::PerkTemplate*>& Perks() const override;
  void Invalidate() override;

 protected:
  bool IsEligible(const config::PerkTemplate& perk) const override;

 private:
  void FollowMembership();

  const AllianceMember* membership_ = nullptr;
  mutable std::optional<std::vector<const config::PerkTemplate*>> combined_;
  Subscription membershipChanged_;
  Subscription memberChanged_;
  Subscription alliancePerksChanged_;
};

}  // namespace vorn
