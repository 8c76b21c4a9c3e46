/*
 * Puts a price on the buy button of one offer and keeps its cooldown current. Setup stores the
 * item, and the click handler, ShowPrice and the check on each frame read it from there. A click
 * only raises onButtonClick with that item; the owner does the buying.
 */
#include "screens/shop/shop_category_dialog_group_button.h"

#include <algorithm>
#include <string>

#include "engine/templates/settings.h"
#include "foundation/text/lang.h"
#include "foundation/time/time_span_text.h"
#include "model/offers/user_scheduled_items.h"
#include "model/profile/user_profile.h"
#include "model/requirements/requirements.h"
#include "model/rewards/resource_bundles.h"
#include "model/shop/shop_config_utils.h"
#include "records/config/entity.h"
#include "screens/shop/shop_purchases.h"
#include "session/session.h"
#include "ui/costs/multi_cost_button.h"
#include "ui/requirements/requirement_symbol.h"

namespace vorn {

void ShopCategoryDialogGroupButton::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("costButton", costButton_);
}

void ShopCategoryDialogGroupButton::Setup(const config::ShopCategoryItem& item, bool isGrouped) {
  // Stored first, because ShowPrice and ProcessScheduledItem read the member.
  containedItem_ = item;
  costButton_->ResetOnClick(*this, [this] { onButtonClick.Raise(containedItem_); });
  ShowPrice(isGrouped);
  if (RequirementSymbol* symbol = Symbol()) {
    symbol->SetRequirements(item.building()
                                ? Requirements::GetBuildingPredicate(*item.building(), User(),
                                                                     /*includeResourceCosts=*/true)
                                : nullptr,
                            {.resources = true, .builders = true});
  }
  // Comes after SetRequirements so that the cooldown has the last word on whether a scheduled
  // offer counts as met.
  ProcessScheduledItem();
}

void ShopCategoryDialogGroupButton::ShowPrice(bool isGrouped) {
  const std::optional<ChestPurchase> purchase = GetChestPurchase(containedItem_);
  const config::Resource* regular = purchase ? purchase->chest.cost.get() : nullptr;
  // Only a chest with a regular cost of zero premium currency is claimed. Returning here keeps the
  // buy text below from replacing "Claim Now".
  if (regular && regular->type == config::ResourceType::Premium && regular->amount == 0) {
    costButton_->SetupCosts({}, MultiCostButton::ButtonUse::Claim);
    return costButton_->SetText(Lang::Tran("shop-button-claim", "Claim Now"));
  }

  if (const config::BuildingTemplate* building = containedItem_.building()) {
    costButton_->SetupCosts(building->costs);
  } else if (const config::ResourceBundle* bundle = containedItem_.resourceBundle()) {
    costButton_->SetupCost(GetSpendResource(User(), *bundle));
  } else if (!regular) {
    // Neither a building, a resource bundle nor a chest with a cost: the button gets no price.
    costButton_->SetupCosts({});
  } else if (purchase->cost.amount != regular->amount) {
    costButton_->SetupSale(purchase->cost, *regular);
  } else {
    costButton_->SetupCost(*regular);
  }
  // Anything that isn't a chest counts as one. In a group, a purchase of three chests reads "Buy
  // 3"; an offer that stands alone gets no text of its own.
  const size_t count = std::max<size_t>(purchase ? purchase->chest.chestIds.size() : 1, 1);
  costButton_->SetText(isGrouped ? Lang::Tran("shop-button-buy-value",
                                              {{"number", std::to_string(count)}}, "Buy [number]")
                                 : std::string());
}

void ShopCategoryDialogGroupButton::ProcessScheduledItem() {
  if (!ShopConfigUtils::IsScheduled(containedItem_) || !Symbol() || !Session::HasProfile()) return;
  Symbol()->SetMet(!IsInCooldown(containedItem_));
  if (Symbol()->IsMet()) return;
  // Worked out anew on each frame during the cooldown, so the time in the label runs down.
  const TimeSpan left =
      User().ScheduledItems().GetNextAvailableTime(containedItem_) - Online().Context().Now();
  Symbol()->SetLabelOverride(Lang::Tran("scheduled-chest-in-cooldown",
                                        {{"time", CreateFriendlyTimeSpanString(left)}},
                                        "Next Available in [time]"));
}

RequirementSymbol* ShopCategoryDialogGroupButton::Symbol() const {
  return costButton_->Object().Get<RequirementSymbol>();
}

REGISTER_COMPONENT(ShopCategoryDialogGroupButton);

}  // namespace vorn
