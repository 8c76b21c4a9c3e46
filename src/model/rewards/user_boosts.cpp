/*
 * Keeps one list of boosts in the profile that mixes those owned outright with boosters still
 * lying in the inventory. Filling adds the waiting boosters and notes how many in inInventory_;
 * storing subtracts that tally again. When the inventory uses one up, TakenFromInventory withdraws
 * its share before the applied reward adds it back through AddBoost.
 */
#include "model/rewards/user_boosts.h"

#include "config/game_data.h"
#include "foundation/collections/lists.h"
#include "model/army/squads/player_squads.h"
#include "model/context/model_context.h"
#include "model/profile/user_profile.h"
#include "model/rewards/user_inventory.h"
#include "records/config/reward.h"

namespace vorn {
namespace {

// With a count of 0 if there was none.
model::OwnedBoostTO& FindOrAdd(std::vector<model::OwnedBoostTO>& boosts, std::string_view boostId) {
  auto* boost = Find(boosts, [boostId](const auto& owned) { return owned.id == boostId; });
  if (boost) return *boost;
  // The reference given back holds only until the list grows, so callers use it at once.
  boosts.emplace_back().id = boostId;
  return boosts.back();
}

}  // namespace

void UserBoosts::FinishedPopulatingFromTO() {
  inInventory_.clear();
  // The inventory must be filled by now, as its items are read here.
  for (const model::InventoryItemTO& item : User()->Inventory().Items()) {
    const auto* booster = veskel::As<config::BattleBoosterReward>(item.reward.get());
    if (!booster) continue;
    inInventory_[booster->boost_id] += item.count;
    AddBoost(booster->boost_id, item.count);
  }
}

void UserBoosts::PopulateToTO(model::PlayerTO& to) const {
  for (const auto& [boostId, count] : inInventory_) {
    // With 2 owned and 3 waiting the profile holds 5, and 2 are stored. The record must already
    // hold the profile's boosts, or the count would go negative.
    FindOrAdd(to.profileExtra.Ensure().boosts, boostId).count -= count;
  }
}

void UserBoosts::TakenFromInventory(std::string_view boostId) {
  const auto waiting = inInventory_.find(boostId);
  // A booster that came after the last filling isn't in the tally, so there may be nothing to
  // withdraw for it.
  if (waiting == inInventory_.end() || waiting->second == 0) return;
  --waiting->second;
  --FindOrAdd(Profile().profileExtra.boosts, boostId).count;
}

void UserBoosts::AddBoost(std::string_view boostId, int32_t quantity) {
  FindOrAdd(Profile().profileExtra.boosts, boostId).count += quantity;
  changed.Raise();
}

void UserBoosts::SpendBoost(std::string_view boostId) {
  auto* boost = Find(Profile().profileExtra.boosts,
                     [boostId](const auto& owned) { return owned.id == boostId; });
  if (!boost || boost->count < 1) return;
  --boost->count;
  changed.Raise();
}

std::vector<OwnedBoost> UserBoosts::GetOwnedBoosts(
    const std::function<bool(const config::BattleBoost&)>& filter) const {
  std::vector<OwnedBoost> boosts;
  for (const model::OwnedBoostTO& owned : Profile().profileExtra.boosts) {
    const config::BattleBoost* record = Context().Data().GetBoostById(owned.id);
    // Used-up boosts stay in the list with a count of 0, so they are passed over here.
    if (owned.count == 0 || !record || (filter && !filter(*record))) continue;
    auto* known = Find(boosts, [record](const auto& boost) { return boost.boost == record; });
    if (!known) known = &boosts.emplace_back(OwnedBoost{record});
    known->count += owned.count;
  }
  return boosts;
}

const config::BattleBoost* UserBoosts::GetLastUsedBoost() const {
  return Context().Data().GetBoostById(Profile().Squads().SelectedBoostID());
}

}  // namespace vorn
