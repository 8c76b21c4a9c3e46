// The rewards that the user has put aside to use later: crystals, battle boosters and the like.
#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "foundation/collections/event.h"
#include "model/profile/player_component.h"
#include "model/rewards/reward_results.h"
#include "records/box.h"
#include "records/config/reward.h"
#include "records/net/model.h"

namespace vorn {

class UserInventory : public PlayerComponent {
 public:
  using PlayerComponent::PlayerComponent;

  void PopulateFromTO(const model::PlayerTO& to) override;
  void PopulateToTO(model::PlayerTO& to) const override;

  const std::vector<model::InventoryItemTO>& Items() const { return inventory_.items; }

  // A reward of several chests or boosters counts as many.
  void Add(const veskel::Box<config::BaseReward>& reward);
  // Uses one: applies it to the player, who has agreed to lose what his stores have no room for.
  // Nothing happens when the inventory has none. What the config lacks just now stays there.
  std::optional<RewardResults> Consume(const veskel::Box<config::BaseReward>& reward);

  Event<> inventoryChanged;
  Event<const config::BaseReward&> rewardAdded;

  // How many items have come since the player last looked, without crystals: those wait at the
  // space bridge.
  int32_t GetRoosterCount() const;

  // Null when there is none.
  const model::InventoryItemTO* FindOwnedChest(const config::ClientChestTemplate& chest) const;
  std::vector<const model::InventoryItemTO*> GetSupplyDrops() const;

 private:
  model::InventoryCollectionTO inventory_;
};

}  // namespace vorn
