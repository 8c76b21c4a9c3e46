// A button with its price, which gives way to another where there is nothing to pay:
//
//   <use id="buy" template="ui/parts/cost_button" text="button-upgrade" onClick="BuyClicked"/>
//   buy_->SetupCosts(next.costs);
//
// It shows as much as its template has room for: up to two prices, and the price before a sale.
// While the player can't pay, another button takes its place, which does the same.
// The second half of a double click agrees to no other price than the first.
#pragma once

#include <array>
#include <functional>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "engine/scene/handlers.h"
#include "engine/templates/action_call.h"
#include "records/config/values.h"

namespace vorn {

class ButtonSymbol;
class Label;
class ResourceAmountSymbol;

class MultiCostButton : public Component {
 public:
  enum class ButtonUse {
    Regular,
    // Of a wait; a single price is a bare number. In its first second in the place of another
    // button it takes no click, for that may be the second of two.
    Skip,
    Free,
    Claim,
    Cap,  // "7 / 10": the first cost is what the player has, the second what is needed
  };

  void SetupCosts(std::span<const config::Resource> costs, ButtonUse use = ButtonUse::Regular);
  void SetupCost(const config::Resource& cost, ButtonUse use = ButtonUse::Regular);
  void SetupCost(const config::Resource* cost);  // null: there is nothing to pay
  void SetupSale(const config::Resource& cost, const config::Resource& beforeTheSale);

  // ---- Of all its buttons. A handler ends with its owner ----
  void SetText(const std::string& text);
  void AddOnClick(const Tracked& owner, std::function<void()> handler);
  void ResetOnClick(const Tracked& owner, std::function<void()> handler);  // instead of all others

  ButtonUse Use() const { return use_.value_or(ButtonUse::Regular); }
  ButtonSymbol* GetButtonToUse(ButtonUse use) const;  // null where the template has none
  void SetButtonEnabled(ButtonUse use, bool enabled);

  void Declare(Settings& settings) override;

 private:
  void OnCreated() override;
  void OnFrame() override;
  void ShowButton();
  bool IsTooDear() const;
  void ShowPrices(std::span<const config::Resource> costs);
  std::array<ButtonSymbol*, 5> Buttons() const;

  Handle<ButtonSymbol> normalButton_, skipButton_, freeButton_, claimButton_, tooDearButton_;
  Handle<ResourceAmountSymbol> price_, secondPrice_, tooDearPrice_, secondTooDearPrice_;
  Handle<Label> skipAmountLabel_;
  std::vector<Handle<Label>> originalPrices_;
  ActionCall onClick_;

  std::optional<ButtonUse> use_;  // none before the first price
  std::vector<config::Resource> costs_;
  double skipsFrom_ = 0;  // [s] of real time
  Handlers<> clicked_;
};

}  // namespace vorn
