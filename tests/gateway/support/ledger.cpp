/*
 * Keeps two running balances against a player's stores: gains that were announced but haven't
 * arrived, and payments that nobody announced. Announcements come from the caller and from applied
 * rewards, while the subscriptions book what really happens. Settle turns whatever doesn't cancel
 * out into text and starts both balances afresh.
 */
#include "gateway/support/ledger.h"

#include <fmt/format.h>

#include <cstdlib>
#include <utility>

#include "model/profile/user_profile.h"
#include "model/rewards/user_inventory.h"
#include "model/rewards/user_records.h"

namespace vorn {
namespace {

using config::ResourceType;

config::Resource GainOf(const config::BaseReward& reward) {
  if (const auto* xp = veskel::As<config::PlayerXPReward>(&reward)) {
    return {ResourceType::PlayerXp, xp->xp};
  }
  const auto* currency = veskel::As<config::CurrencyReward>(&reward);
  return currency && currency->resource ? *currency->resource : config::Resource();
}

// Without being told: they grow back, belong to an event, or depend on what others do.
bool ChangesByItself(ResourceType type) {
  return type == ResourceType::Stones || type == ResourceType::AllianceRaidToken ||
         type == ResourceType::Honour;
}

}  // namespace

Ledger::Ledger(UserProfile& user) : user_(user), defences_(user.Records().recentDefences.size()) {
  // Both may fall below zero, since a gain can arrive, or a price be told, before its counterpart
  // is booked.
  missing_.negativeAllowed = overpaid_.negativeAllowed = true;
  subscriptions_.push_back(user.Records().rewardApplied.Subscribe(
      [this](const config::BaseReward& reward) { missing_.Add(GainOf(reward)); }));
  // A reward put into the inventory counts as arrived; when it is applied later, it is announced
  // again and the stores must then change.
  subscriptions_.push_back(user.Inventory().rewardAdded.Subscribe(
      [this](const config::BaseReward& reward) { missing_.Spend(GainOf(reward)); }));
  // A loss has a negative change, so spending it raises overpaid_: a told price of 100 and a
  // change of -120 leave 20.
  subscriptions_.push_back(
      user.resources.changed.Subscribe([this](ResourceType type, int32_t, int32_t change) {
        (change > 0 ? missing_ : overpaid_).Spend(type, change);
      }));
}

std::string Ledger::Settle() {
  // What others have robbed him of is no price.
  const size_t defences = user_.Records().recentDefences.size();
  // Only the number of defences is compared, and a new number drops the whole balance of payments,
  // not that of gains.
  if (std::exchange(defences_, defences) != defences) overpaid_.SetFrom({});

  std::string faults;
  for (const auto& [type, amount] : missing_.List()) {
    if (amount == 0 || ChangesByItself(type)) continue;
    faults += fmt::format("{} {} {}\n", std::abs(amount), Name(type),
                          amount > 0 ? "never arrived" : "came unannounced");
  }
  for (const auto& [type, amount] : overpaid_.List()) {
    if (amount <= 0 || ChangesByItself(type) || type == ResourceType::PlayerXp) continue;
    faults += fmt::format("{} {} too much were paid\n", amount, Name(type));
  }
  Forget();
  return faults;
}

void Ledger::Forget() {
  missing_.SetFrom({});
  overpaid_.SetFrom({});
}

}  // namespace vorn
