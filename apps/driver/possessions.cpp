/*
 * Flattens a player's record into one map from a label to a number, so that two states of him can
 * be compared entry by entry. Parts of the record that are absent are passed over, and equal
 * labels add up. Prefixes such as "building " keep kinds of things apart. Resources go through
 * Lasts first, whether they lie in the profile or the inventory.
 */
#include "driver/possessions.h"

#include <fmt/format.h>

#include "records/record.h"

namespace vorn {
namespace {

// Experience becomes levels, honour and points are lost again, and the others come back with time.
bool Lasts(config::ResourceType type) {
  using enum config::ResourceType;
  return type != Stones && type != AllianceRaidToken && type != Honour && type != PlayerXp &&
         type != ContestPoints && type != Morale && type != EventPoints;
}

void Add(Possessions& all, const config::Resource& resource, int64_t count = 1) {
  if (Lasts(resource.type)) {
    all[fmt::format("{}", Name(resource.type))] += resource.amount * count;
  }
}

}  // namespace

Possessions FindPossessions(const model::PlayerTO& player) {
  Possessions all;
  if (player.profile) {
    for (const config::Resource& resource : player.profile->resources) Add(all, resource);
  }
  if (player.inventory) {
    for (const model::InventoryItemTO& item : player.inventory->items) {
      const auto* currency = veskel::As<config::CurrencyReward>(item.reward.get());
      if (currency && currency->resource) {
        // Three items of 500 gold add 1500 to the same entry as the gold of the profile.
        Add(all, *currency->resource, item.count);
      } else if (item.reward) {
        // The JSON serves as the label, so that rewards which differ in it stay apart.
        all["inventory: " + veskel::ToJson(*item.reward)] += item.count;
      }
    }
  }
  if (player.profileExtra) {
    for (const model::OwnedBoostTO& boost : player.profileExtra->boosts) {
      all["boost " + boost.id] += boost.count;
    }
  }
  if (player.villageLayout) {
    for (const config::LayoutEntity& entity : player.villageLayout->entities) {
      ++all["building " + entity.entityId];
    }
  }
  if (player.troopLevels) {
    for (const model::TroopLevelTO& troop : player.troopLevels->levels) {
      ++all["troop " + troop.troopId];
    }
  }
  if (player.combinerLevels) {
    for (const model::CombinerLevelTO& combiner : player.combinerLevels->levels) {
      all["rank of " + combiner.combinerId] += combiner.starRank;
    }
  }
  if (player.powerCores) {
    for (const model::PowerCoreLevelTO& core : player.powerCores->levels) {
      // Cores with an expiration time would vanish by themselves and look like a loss.
      if (core.expirationTime == 0) ++all["core " + core.powerCoreTemplateId];
    }
  }
  return all;
}

}  // namespace vorn
