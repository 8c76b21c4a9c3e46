/*
 * Tells rewards apart by their runtime type, tried one kind after another, to count them, to
 * decide which can be shown as one and to describe them for analytics. A chest is found by any of
 * several ids, and a reward's sourceId leads back to its chest the same way. A troop reward is
 * turned into the path that fits the player's faction. The functions keep no state.
 */
#include "config/operations/rewards.h"

#include "config/entities/same_record.h"
#include "config/game_data.h"
#include "foundation/collections/lists.h"

namespace vorn {

using veskel::As;

namespace {

// What analytics call the reward. Kinds that set the id alone keep the quantity of 1.
struct Item {
  std::string id;
  int64_t quantity = 1;
};

Item DescribeItem(const config::BaseReward* reward) {
  if (const auto* role = As<config::AllianceRoleReward>(reward)) return {role->role_id};
  if (const auto* boost = As<config::BattleBoosterReward>(reward)) {
    return {boost->boost_id, boost->quantity};
  }
  if (const auto* building = As<config::BuildingReward>(reward)) return {building->building_id};
  if (const auto* chest = As<config::ChestReward>(reward)) {
    return {chest->chestId_id, chest->quantity};
  }
  if (const auto* currency = As<config::CurrencyReward>(reward); currency && currency->resource) {
    return {std::string(Name(currency->resource->type)), currency->resource->amount};
  }
  // The level goes into the name and not the quantity: level 3 is one "LeagueLevel3".
  if (const auto* league = As<config::LeagueLevelReward>(reward)) {
    return {"LeagueLevel" + std::to_string(league->level)};
  }
  if (const auto* name = As<config::PlayerNameChangeReward>(reward)) {
    return {"NameChange", name->changes};
  }
  if (const auto* troop = As<config::TroopUnlockReward>(reward)) {
    return {troop->troopUpgradePath_id};
  }
  if (const auto* core = As<config::PowerCoreReward>(reward)) {
    return {core->powerCoreTemplate_id, core->quantity};
  }
  return {};
}

}  // namespace

// Currency counts as 1 whatever its amount, unlike in DescribeItem: 500 gold are 1 here and 500
// there.
int64_t GetQuantity(const config::BaseReward* reward) {
  if (const auto* chest = veskel::As<config::ChestReward>(reward)) return chest->quantity;
  if (const auto* boost = veskel::As<config::BattleBoosterReward>(reward)) return boost->quantity;
  if (const auto* core = veskel::As<config::PowerCoreReward>(reward)) return core->quantity;
  return 1;
}

bool CanAggregate(const config::BaseReward* a, const config::BaseReward* b) {
  // Once the types are known to be the same, a cast of b below succeeds whenever that of a did, so
  // its result goes unchecked.
  if (!a || !b || &a->Type() != &b->Type()) return false;
  if (const auto* currency = As<config::CurrencyReward>(a)) {
    const auto& resource = currency->resource;
    const auto& other = As<config::CurrencyReward>(b)->resource;
    // The amounts must be equal as well, since the count stands for equal piles: 100 gold twice
    // can be merged, 100 and 50 can't.
    return resource && other && resource->type == other->type && resource->amount == other->amount;
  }
  if (const auto* boost = As<config::BattleBoosterReward>(a)) {
    return boost->boost_id == As<config::BattleBoosterReward>(b)->boost_id;
  }
  if (const auto* chest = As<config::ChestReward>(a)) {
    return chest->chestId_id == As<config::ChestReward>(b)->chestId_id;
  }
  // Other kinds stay apart, power cores included, even when both name the same thing.
  return false;
}

bool CanAggregateWithSource(const config::BaseReward* a, const config::BaseReward* b) {
  return CanAggregate(a, b) && a->sourceType == b->sourceType;
}

const config::ClientChestTemplate* GetClientChestTemplateFromChestId(const GameData& data,
                                                                     std::string_view chestId) {
  // Chests and overrides without a kind would all answer to it.
  if (chestId.empty()) return nullptr;
  return Find(data.clientChests, [chestId](const config::ClientChestTemplate& chest) {
    return chest.id == chestId || chest.chest == chestId ||
           Find(chest.factionOverrides, [chestId](const config::ChestFactionOverrides& overrides) {
             return overrides.chest == chestId;
           });
  });
}

bool IsFromSupplyDrop(const GameData& data, const config::BaseReward& reward) {
  const config::ClientChestTemplate* chest =
      GetClientChestTemplateFromChestId(data, reward.sourceId);
  return chest && chest->supplyDrop;
}

bool IsBoxGacha(const config::ClientChestTemplate* chest) {
  return chest && chest->rewardSetType == config::RewardSetType::BoxGacha;
}

const config::TroopUpgradePath* GetTroopUpgradePath(const config::TroopUnlockReward& reward,
                                                    const config::FactionConfig* userFaction) {
  const config::TroopUpgradePath* path = reward.troopUpgradePath();
  // A path without an identity has no faction to compare, so it is kept; this also guards the
  // dereference below.
  if (!path || reward.useTroopFaction || !path->troopIdentity()) return path;
  const bool isOwn = SameRecord(path->troopIdentity()->faction(), userFaction);
  // The rival's id is tested before the rival is looked up, so a troop without a rival stays
  // itself instead of becoming null.
  return isOwn || path->rivalUpgradePath_id.empty() ? path : path->rivalUpgradePath();
}

std::map<std::string, std::string> GetAwardEventParameters(const config::BaseReward* reward,
                                                           std::string_view duplicateTroop) {
  const Item item = DescribeItem(reward);
  std::map<std::string, std::string> parameters{
      {"ig_item_group", reward ? std::string(Name(reward->sourceType)) : std::string()},
      {"ig_item", item.id},
      {"ig_item_quantity", std::to_string(item.quantity)}};
  if (!duplicateTroop.empty()) parameters.emplace("reward_source", duplicateTroop);
  // For a reward from a chest, the chest is recorded as what was spent: its id as the currency and
  // 1 as the amount.
  if (reward && reward->sourceType == config::RewardSourceType::Chest) {
    parameters.emplace("ig_currency_type_spend", reward->sourceId);
    parameters.emplace("ig_currency_quantity_spend", "1");
  }
  return parameters;
}

}  // namespace vorn
