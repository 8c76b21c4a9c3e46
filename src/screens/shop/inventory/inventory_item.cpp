/*
 * Turns the user's stash and his boosts into entries of one kind, each a reward with a count, so
 * that the inventory can list them alike.
 */
#include "screens/shop/inventory/inventory_item.h"

#include "config/game_data.h"
#include "model/rewards/user_boosts.h"
#include "model/rewards/user_inventory.h"
#include "net/commands/rewards/reward_commands.h"
#include "records/record.h"
#include "screens/shop/rewards/too_much.h"
#include "session/session.h"

namespace vorn {

const config::Resource* InventoryItem::Currency() const {
  const auto* currency = veskel::As<config::CurrencyReward>(reward.get());
  // Null too for a currency reward whose resource is missing.
  return currency ? currency->resource.get() : nullptr;
}

void InventoryItem::Use() const {
  const config::Resource* currency = Currency();
  if (!currency) return;
  // The callback has its own copy of the reward, since the entry may be gone by the time the
  // player has answered.
  ConfirmLoss(*currency,
              [used = reward] { ConsumeInventoryCommand::CreateAndEnqueue(Online(), used); });
}

std::vector<InventoryItem> GetStashedCurrencies() {
  std::vector<InventoryItem> items;
  for (const model::InventoryItemTO& stashed : User().Inventory().Items()) {
    if (veskel::As<config::CurrencyReward>(stashed.reward.get())) {
      items.push_back({stashed.reward, stashed.count});
    }
  }
  return items;
}

std::vector<InventoryItem> GetOwnedBoostItems() {
  std::vector<InventoryItem> items;
  for (const OwnedBoost& owned : User().Boosts().GetOwnedBoosts()) {
    // An owned boost has no reward of its own, so one is made from its id and linked to the game
    // data.
    config::BattleBoosterReward reward;
    reward.boost_id = owned.boost->id;
    veskel::Link(reward, Data().Root());
    items.push_back({reward, owned.count});
  }
  return items;
}

}  // namespace vorn
