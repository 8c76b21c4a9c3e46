/*
 * Stores rewards as items with a count, merging a new one into an item that it can be aggregated
 * with. Consume takes one off, applies it through UserRecords and puts the old list back if that
 * fails; UserRecords in turn sends surplus currency here through Add. Boosters are also counted by
 * UserBoosts, which is told when one is used.
 */
#include "model/rewards/user_inventory.h"

#include <algorithm>

#include "config/game_data.h"
#include "config/operations/rewards.h"
#include "foundation/collections/lists.h"
#include "model/context/model_context.h"
#include "model/profile/user_profile.h"
#include "model/profile/user_rooster_data.h"
#include "model/rewards/user_boosts.h"
#include "model/rewards/user_records.h"
#include "records/config/meta.h"

namespace vorn {

using veskel::As;

namespace {

// Null for a reward that is one thing.
int32_t* QuantityOf(config::BaseReward* reward) {
  if (auto* chest = As<config::ChestReward>(reward)) return &chest->quantity;
  if (auto* booster = As<config::BattleBoosterReward>(reward)) return &booster->quantity;
  return nullptr;
}

}  // namespace

void UserInventory::PopulateFromTO(const model::PlayerTO& to) {
  inventory_ = to.inventory ? *to.inventory : model::InventoryCollectionTO();
}

void UserInventory::PopulateToTO(model::PlayerTO& to) const {
  to.inventory = inventory_;
}

void UserInventory::Add(const veskel::Box<config::BaseReward>& reward) {
  if (!reward) return;
  model::InventoryItemTO added;
  added.reward = reward;
  // A booster reward of 3 becomes a count of 3 with a quantity of 1, so that using one later gives
  // a single booster.
  if (int32_t* quantity = QuantityOf(added.reward.get())) {
    added.count = *quantity;
    *quantity = 1;  // the item counts them
  }

  model::InventoryItemTO* item = Find(inventory_.items, [&reward](const auto& owned) {
    return CanAggregate(owned.reward.get(), reward.get());
  });
  if (item) {
    item->count += added.count;
  } else {
    item = &inventory_.items.emplace_back(std::move(added));
  }
  item->updatedTime = DateTimeToUnixMs(Context().Now());
  inventoryChanged.Raise();
  rewardAdded.Raise(*reward);
}

std::optional<RewardResults> UserInventory::Consume(const veskel::Box<config::BaseReward>& reward) {
  auto& items = inventory_.items;
  const auto item = std::find_if(items.begin(), items.end(), [&reward](const auto& owned) {
    return CanAggregate(owned.reward.get(), reward.get());
  });
  if (item == items.end()) return std::nullopt;

  // A full copy, because the erase below can remove the item altogether.
  const std::vector<model::InventoryItemTO> before = items;
  const veskel::Box<config::BaseReward> consumed = reward;  // the caller may have it from the item
  // The iterator is invalid after the erase, so what follows works with the copy in consumed.
  if (--item->count <= 0) items.erase(item);
  if (const auto* booster = As<config::BattleBoosterReward>(consumed.get())) {
    // Applying adds the booster to the boosts again: of 3 counted, 2 remain after this call and 3
    // after the next.
    User()->Boosts().TakenFromInventory(booster->boost_id);
  }
  // IsLost also keeps a surplus from being added to the very list that is being changed here.
  const RewardResults results =
      User()->Records().ApplyReward(*consumed, UserRecords::Surplus::IsLost);
  // A chest never comes back as applied, yet it is used up. A booster always applies, so its
  // withdrawal above needs no undoing.
  if (!results.applied && !As<config::ChestReward>(consumed.get())) items = before;
  inventoryChanged.Raise();
  return results;
}

int32_t UserInventory::GetRoosterCount() const {
  const int32_t lastViewed =
      User()->RoosterData().GetRoosterValue(RoosterType::InventoryViewTime);  // [s]
  return static_cast<int32_t>(
      std::count_if(Items().begin(), Items().end(), [lastViewed](const auto& item) {
        // The item's time is in ms: 5999 gives 5, which isn't later than a look at second 5.
        return item.updatedTime / 1000 > lastViewed && !As<config::ChestReward>(item.reward.get());
      }));
}

const model::InventoryItemTO* UserInventory::FindOwnedChest(
    const config::ClientChestTemplate& chest) const {
  return Find(Items(), [&chest](const auto& item) {
    const auto* owned = As<config::ChestReward>(item.reward.get());
    return owned && owned->chestId_id == chest.id;
  });
}

std::vector<const model::InventoryItemTO*> UserInventory::GetSupplyDrops() const {
  std::vector<const model::InventoryItemTO*> drops;
  for (const model::InventoryItemTO& item : Items()) {
    const auto* owned = As<config::ChestReward>(item.reward.get());
    const config::ClientChestTemplate* chest =
        owned ? Context().Data().GetClientChestById(owned->chestId_id) : nullptr;
    if (chest && chest->supplyDrop) drops.push_back(&item);
  }
  return drops;
}

}  // namespace vorn
