/*
 * Lets a reward through at once if it fits into the player's stores, and otherwise first shows him
 * how much of it he would lose.
 */
#include "screens/shop/rewards/confirm_loss.h"

#include <algorithm>
#include <cstdint>
#include <string>
#include <utility>

#include "config/language/resource_texts.h"
#include "foundation/text/lang.h"
#include "foundation/text/number_text.h"
#include "session/session.h"
#include "ui/dialogs/basic_dialog.h"

namespace vorn {
namespace {

std::string DescribeLoss(const config::Resource& currency) {
  const int32_t cap = User().resources.GetCap(currency.type);
  // With a cap of 1,000, 900 in store and a reward of 300, the room is 100: he would get 100 and
  // lose 200.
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

bool IsTooMuch(const config::Resource& currency) {
  const StoredResources& stores = User().resources;
  // A resource without a cap is sorted out first, so it never counts as too much.
  return stores.GetCap(currency.type) != StoredResources::kNoCap && !stores.CanAdd(currency);
}

void ConfirmLoss(const config::Resource& currency, std::function<void()> take) {
  // Without a loss, take runs before this function returns. Otherwise it runs only if he chooses
  // to go on; the button to cancel has an empty callback, so nothing is taken.
  if (!IsTooMuch(currency)) return take();
  BasicDialog::Show({.body = DescribeLoss(currency),
                     .type = BasicDialog::DialogType::Even,
                     .buttons = {{Lang::Tran("button-useanyway", "USE ANYWAY"), std::move(take)},
                                 {Lang::Tran("button-cancel", "CANCEL"), {}}}});
}

}  // namespace vorn
