/*
 * Shows a price on one of up to five buttons and passes a click on any of them to the same
 * handlers. SetupCosts is the way in for prices: it records the use and the costs, ends clicks
 * under way if the offer changed, fills the price symbols and then picks the button. Where the
 * template has a button for what is too dear, that choice is made again each frame against the
 * player's resources. The use stays unset until the first price, and ShowButton, IsTooDear and
 * ShowPrices may run only after it is set.
 */
#include "ui/costs/multi_cost_button.h"

#include <algorithm>

#include "engine/scene/scene.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "engine/widgets/touch/touch_router.h"
#include "foundation/text/number_text.h"
#include "model/profile/user_profile.h"
#include "session/session.h"
#include "ui/buttons/button_symbol.h"
#include "ui/labels/populate_util.h"
#include "ui/symbols/resource_amount_symbol.h"

namespace vorn {
namespace {

using SceneObjectUtils::SetActiveIfExists;

// The first is how long a Skip that replaced another use stays deaf, the second how much quiet it
// wants after a click that it refused.
constexpr double kSecondsBeforeSkip = 1, kSecondsOfRest = 0.5;

// Costs are compared pair by pair, so the same costs in another order count as another price.
bool IsSamePrice(const config::Resource& a, const config::Resource& b) {
  return a.type == b.type && a.amount == b.amount;
}

bool IsPrice(MultiCostButton::ButtonUse use) {
  return use == MultiCostButton::ButtonUse::Regular || use == MultiCostButton::ButtonUse::Skip;
}

}  // namespace

void MultiCostButton::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("normalButton", normalButton_);
  settings.Add("skipButton", skipButton_);
  settings.Add("freeButton", freeButton_);
  settings.Add("claimButton", claimButton_);
  settings.Add("tooDearButton", tooDearButton_);
  settings.Require("price", price_);
  settings.Add("secondPrice", secondPrice_);
  settings.Add("tooDearPrice", tooDearPrice_);
  settings.Add("secondTooDearPrice", secondTooDearPrice_);
  settings.Add("skipAmountLabel", skipAmountLabel_);
  settings.Add("originalPrices", originalPrices_);
  settings.Add("onClick", onClick_);
}

void MultiCostButton::OnCreated() {
  for (ButtonSymbol* button : Buttons()) {
    if (!button) continue;
    button->ResetOnClick(*this, [this] {
      const double now = SceneClock().UnscaledTime();
      // A refused click can push the moment back but never forward. If the use changed at 10.0 s,
      // skips count from 11.0; a click at 10.2 leaves that as it is, one at 10.8 moves it to 11.3.
      if (use_ == ButtonUse::Skip && now < skipsFrom_) {
        skipsFrom_ = std::max(skipsFrom_, now + kSecondsOfRest);  // he may be hammering at it
        return;
      }
      // Handlers added in code run before the action named in the template.
      clicked_.Raise();
      onClick_();
    });
  }
}

// What he can pay changes while he looks at it.
void MultiCostButton::OnFrame() {
  if (use_ && tooDearButton_) ShowButton();
}

// ---- The price ----

void MultiCostButton::SetupCosts(std::span<const config::Resource> costs, ButtonUse use) {
  // The first price of all replaces nothing, so a button that starts out as Skip takes clicks at
  // once.
  const bool tookAnothersPlace = use_ && use_ != use;
  if (tookAnothersPlace) skipsFrom_ = SceneClock().UnscaledTime() + kSecondsBeforeSkip;
  use_ = use;
  // The price of a wait falls by itself.
  const bool isAnother = use != ButtonUse::Skip && !std::ranges::equal(costs, costs_, IsSamePrice);
  // A press begun under the old offer must not end as a click on the new one. A Skip whose price
  // has merely changed keeps its press, or a falling price would swallow clicks.
  if (tookAnothersPlace || isAnother) Service<TouchRouter>().EndClicksOn(Object());
  costs_.assign(costs.begin(), costs.end());
  // With room for one price only the first is shown, yet costs_ keeps them all, and IsTooDear
  // judges by the whole list.
  ShowPrices(secondPrice_ || costs.empty() ? costs : costs.first(1));
  SceneObjectUtils::SetAllActive(false, originalPrices_);
  ShowButton();
}

void MultiCostButton::SetupCost(const config::Resource& cost, ButtonUse use) {
  SetupCosts({&cost, 1}, use);
}

void MultiCostButton::SetupCost(const config::Resource* cost) {
  SetupCosts({cost, cost ? size_t{1} : 0});
}

void MultiCostButton::SetupSale(const config::Resource& cost,
                                const config::Resource& beforeTheSale) {
  // This has to come first, for SetupCosts hides the original prices that the loop then fills and
  // shows.
  SetupCost(cost);
  for (Label* label : originalPrices_) {
    PopulateUtil::Activate(label, "[s]" + AddCommasToNumber(beforeTheSale.amount) + "[/s]");
  }
}

// Chooses between three layouts. A single Skip cost goes to the bare label if the template has a
// skip button; two costs of a Cap share one symbol; any other two take a symbol each. With no
// costs the symbols are hidden and keep their last content.
void MultiCostButton::ShowPrices(std::span<const config::Resource> costs) {
  const bool isBareNumber = use_ == ButtonUse::Skip && skipButton_ && costs.size() == 1;
  const bool isShare = use_ == ButtonUse::Cap && costs.size() > 1;
  const bool isPair = costs.size() > 1 && !isShare;

  PopulateUtil::Activate(skipAmountLabel_, isBareNumber ? AddCommasToNumber(costs[0].amount) : "");
  SetActiveIfExists(price_, !costs.empty() && !isBareNumber);
  SetActiveIfExists(secondPrice_, isPair);
  // For a Cap the symbol is given the needed cost, then its label is replaced: costs of 7 and 10
  // read "7/10".
  if (!costs.empty()) price_->SetCost(costs[isShare ? 1 : 0]);
  if (isShare) {
    price_->SetLabel(AddCommasToNumber(costs[0].amount) + "/" + AddCommasToNumber(costs[1].amount));
  }
  if (isPair) secondPrice_->SetCost(costs[1]);
  if (tooDearButton_) ShowCosts(std::array{tooDearPrice_, secondTooDearPrice_}, costs);
}

// ---- The buttons ----

std::array<ButtonSymbol*, 5> MultiCostButton::Buttons() const {
  return {normalButton_, skipButton_, freeButton_, claimButton_, tooDearButton_};
}

// A use without a button in the template, such as Free, gives null here, and then all the buttons
// are hidden.
void MultiCostButton::ShowButton() {
  ButtonSymbol* shown = GetButtonToUse(*use_);
  if (IsTooDear()) {
    tooDearButton_->SetText(shown->Text());
    shown = tooDearButton_;
  }
  for (ButtonSymbol* button : Buttons()) SetActiveIfExists(button, button == shown);
}

bool MultiCostButton::IsTooDear() const {
  // A button that was disabled stays in view as it is, even when the price can't be paid. The
  // pointer needs no check, since the uses that IsPrice lets through fall back on the required
  // normal button.
  return tooDearButton_ && IsPrice(*use_) && GetButtonToUse(*use_)->IsClickable() &&
         Session::HasProfile() && !User().resources.CanAfford(costs_);
}

ButtonSymbol* MultiCostButton::GetButtonToUse(ButtonUse use) const {
  if (use == ButtonUse::Free) return freeButton_;
  if (use == ButtonUse::Skip && skipButton_) return skipButton_;
  return use == ButtonUse::Claim ? claimButton_ : normalButton_;
}

// Uses can share a button: Regular and Cap do, and so does Skip where the template has no skip
// button. Disabling one of them then disables the others too.
void MultiCostButton::SetButtonEnabled(ButtonUse use, bool enabled) {
  if (ButtonSymbol* button = GetButtonToUse(use)) button->SetClickable(enabled);
}

void MultiCostButton::SetText(const std::string& text) {
  for (ButtonSymbol* button : Buttons()) {
    if (button) button->SetText(text);
  }
}

void MultiCostButton::AddOnClick(const Tracked& owner, std::function<void()> handler) {
  clicked_.Add(owner, std::move(handler));
}

void MultiCostButton::ResetOnClick(const Tracked& owner, std::function<void()> handler) {
  clicked_.Reset(owner, std::move(handler));
}

REGISTER_COMPONENT(MultiCostButton);

}  // namespace vorn
