/*
 * Compares an amount that is about to be taken with what the player may still store. ConfirmLoss
 * runs the given action at once if everything fits; otherwise it moves the action into the first
 * button of a dialog that states the loss, and the cancel button has none. The test and the text
 * both take their limit from CapOf, so they agree.
 */
#include "screens/shop/rewards/too_much.h"

#include <algorithm>
#include <cstdint>
#include <string>
#include <utility>

#include "config/language/resource_texts.h"
#include "foundation/text/lang.h"
#include "foundation/text/number_text.h"
#include "model/context/model_context.h"
#include "model/events/points_event_config.h"
#include "session/session.h"
#include "ui/dialogs/basic_dialog.h"

namespace vorn {
namespace {

int32_t CapOf(config::ResourceType type) {
  return type == config::ResourceType::AllianceRaidToken  // only a raid has a use for them
             ? Online().Context().PointsEvents().GetAllianceRaidTokenCap()
             : User().resources.GetCap(type);
}

std::string DescribeLoss(const config::Resource& currency) {
  const int32_t cap = CapOf(currency.type);
  // A store can already be above its cap, so the room stops at zero. With a cap of 1000, 900 held
  // and 250 offered, the room is 100 and the loss 150; with 1200 held, all 250 are lost.
  const int64_t room = std::max<int64_t>(int64_t{cap} - User().resources.Get(currency.type), 0);
  return Lang::Tran("consume-inventory-confirm",
                    {{"resource", GetResourceName(currency.type)},
                     {"rewardAmount", AddCommasToNumber(currency.amount)},
                     {"cap", AddCommasToNumber(cap)},
                     {"loss", AddCommasToNumber(currency.amount - room)},
                     {"effectiveClaim", AddCommasToNumber(room)}},
                    "Are you sure you wish to claim [rewardAmount] [resource] now? You can only "
                    "store [cap], so you would only get [effectiveClaim] and lose [loss].");
}

}  // namespace

bool IsTooMuch(const config::Resource& currency) {
  const int32_t cap = CapOf(currency.type);
  // Filling the store exactly to its cap is still allowed. The sum is made in 64 bits so that two
  // large amounts can't overflow.
  return cap != StoredResources::kNoCap &&
         int64_t{User().resources.Get(currency.type)} + currency.amount > cap;
}

void ConfirmLoss(const config::Resource& currency, std::function<void()> take) {
  if (!IsTooMuch(currency)) return take();
  BasicDialog::Show({.body = DescribeLoss(currency),
                     .type = BasicDialog::DialogType::Even,
                     .buttons = {{Lang::Tran("button-useanyway", "USE ANYWAY"), std::move(take)},
                                 {Lang::Tran("button-cancel", "CANCEL"), {}}}});
}

}  // namespace vorn
