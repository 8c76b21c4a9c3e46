// The side that a player fights for.
#pragma once

#include <string>

#include "foundation/collections/event.h"
#include "model/profile/player_component.h"

namespace vorn {

class PlayerFaction : public PlayerComponent {
 public:
  using PlayerComponent::PlayerComponent;

  const config::FactionConfig* Faction() const { return faction_; }  // null before the choice
  bool HasFaction() const { return faction_ != nullptr; }

  // The sounds of the last faction; null if there never was one.
  const config::FactionSFXConfig* SFXConfig() const { return sfxConfig_; }

  // Also changes what must fit the faction: the avatar, the troops, the collections.
  void SetFaction(const config::FactionConfig* faction);
  Event<> chosen;  // by the player, who has its troops by then
  // One of those that players can be of, by chance.
  void AssignRandom();

  void PopulateFromTO(const model::PlayerTO& to) override;
  void PopulateToTO(model::PlayerTO& to) const override;

 private:
  void Store(const config::FactionConfig* faction);
  void CheckAvatarFaction();

  const config::FactionConfig* faction_ = nullptr;
  std::string factionId_;  // also of one that the config lacks
  const config::FactionSFXConfig* sfxConfig_ = nullptr;
};

// That of the player at this device, and its rival. Null before the login and before the choice.
const config::FactionConfig* GetUserFaction(const ModelContext& context);
const config::FactionConfig* GetOppositeFaction(const ModelContext& context);

}  // namespace vorn
