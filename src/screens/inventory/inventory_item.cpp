#include "screens/inventory/inventory_item.h"

#include <algorithm>

#include "config/game_data.h"
#include "config/language/resource_texts.h"
#include "foundation/text/lang.h"
#include "foundation/text/number_text.h"
#include "model/rewards/user_boosts.h"
#include "model/rewards/user_inventory.h"
#include "net/commands/rewards/reward_commands.h"
#include "records/record.h"
#include "session/session.h"
#include "ui/dialogs/basic_dialog.h"

namespace vorn {
namespace {

std::string DescribeLoss(const config::Resource& currency, int32_t cap) {
  const int64_t room = int64_t{cap} - User().resources.Get(currency.type);  // may be below 0
  return Lang::Tran("consume-inventory-confirm",
                    {{"resource", GetResourceName(currency.type)},
                     {"rewardAmount", AddCommasToNumber(currency.amount)},
                     {"cap", AddCommasToNumber(cap)},
                     {"loss", AddCommasToNumber(currency.amount - room)},
                     {"effectiveClaim", AddCommasToNumber(std::max<int64_t>(room, 0))}},
                    "Are you sure you wish to claim [rewardAmount] [resource] now? You can only "
                    "store [cap], so you would only get [effectiveClaim] and lose [loss].");
}

}  // namespace

const config::Resource* InventoryItem::Currency() const {
  const auto* currency = veskel::As<config::CurrencyReward>(reward.get());
  return currency ? currency->resource.get() : nullptr;
}

void InventoryItem::Use() const {
  const config::Resource* currency = Currency();
  if (!currency) return;
  const auto consume = [used = reward] {
    ConsumeInventoryCommand::CreateAndEnqueue(Online(), used);
  };
  const int32_t cap = User().resources.GetCap(currency->type);
  if (cap == StoredResources::kNoCap || User().resources.CanAdd(*currency)) return consume();

  BasicDialog::Show(DescribeLoss(*currency, cap),
                    {{Lang::Tran("button-useanyway", "USE ANYWAY"), consume},
                     {Lang::Tran("button-cancel", "CANCEL")}});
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
    config::BattleBoosterReward reward;
    reward.boost_id = owned.boost->id;
    veskel::Link(reward, Data().Root());
    items.push_back({reward, owned.count});
  }
  return items;
}

}  // namespace vorn
