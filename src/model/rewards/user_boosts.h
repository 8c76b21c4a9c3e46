// The boosts that the user can take into a battle.
#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/collections/event.h"
#include "model/profile/player_component.h"

namespace vorn {

struct OwnedBoost {
  const config::BattleBoost* boost;
  int32_t count = 0;
};

class UserBoosts : public PlayerComponent {
 public:
  using PlayerComponent::PlayerComponent;

  // Boosters that wait in the inventory count as well. They aren't stored with these, or the next
  // profile to be filled would count them twice.
  void FinishedPopulatingFromTO() override;
  void PopulateToTO(model::PlayerTO& to) const override;
  void TakenFromInventory(std::string_view boostId);

  void AddBoost(std::string_view boostId, int32_t quantity);
  // Nothing happens when the user has none of it.
  void SpendBoost(std::string_view boostId);
  Event<> changed;

  // Each boost once, in the order in which the user first got them.
  std::vector<OwnedBoost> GetOwnedBoosts(
      const std::function<bool(const config::BattleBoost&)>& filter = {}) const;

  // The one chosen for the last battle; null for none.
  const config::BattleBoost* GetLastUsedBoost() const;

 private:
  std::map<std::string, int32_t, std::less<>> inInventory_;  // of those that count here
};

}  // namespace vorn
