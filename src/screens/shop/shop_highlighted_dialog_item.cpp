// The carousel on the shop's front page, ui/shop/highlight: it shows the highlighted offers one
// after the other, to a player who has its switch. It fills whichever of its widgets the template
// has. Without an offer it switches its own object off, and so what `enableIfNotPermitted` shows in
// its place must lie outside of that.
#include <string>
#include <vector>

#include "engine/scene/scene.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "model/profile/player_faction.h"
#include "model/profile/player_info.h"
#include "model/profile/user_profile.h"
#include "model/shop/shop_config_utils.h"
#include "screens/shared/portraits/load_portrait.h"
#include "screens/shared/portraits/troop_star_component.h"
#include "screens/shop/offers/time_limited_bundle_dialog.h"
#include "screens/shop/shop_dialog.h"
#include "screens/shop/shop_highlights.h"
#include "session/session.h"
#include "ui/counters/countdown.h"
#include "ui/labels/populate_util.h"
#include "ui/symbols/faction_specific_component.h"

namespace vorn {

// Holds a list of offers taken at one moment and steps through it by time. SetUpValidHighlights
// takes the list anew when the object is enabled, when the shown offer ends and when a click finds
// its offer gone, and starts again at the first. OnFrame moves on, and ShowHighlight fills the
// widgets.
class ShopHighlightedDialogItem : public Component {
 public:
  void Declare(Settings& settings) override;

 private:
  void OnEnabled() override;
  void OnFrame() override;
  void SetUpValidHighlights();
  void ShowHighlight(size_t index);
  void OnButtonClick();
  void OpenCrystalShop(const config::ShopHighlightedItem& item);

  std::string enabledSwitchId_;
  // For offers that set no interval of their own.
  float switchTimeInSeconds_ = 8;
  std::vector<Handle<SceneObject>> enableIfPermitted_, enableIfNotPermitted_;
  Handle<SceneObject> highlightDetails_, headlineContainer_;  // for a crystal
  Handle<Label> headline_, bodyText_;
  Handle<TroopStarComponent> stars_;
  Handle<SceneObject> bundleDetails_, countdownContainer_, numberContainer_;  // for a bundle
  Handle<Label> bundleName_, bundleDescription_, numberRemaining_;
  Handle<Countdown> countdownClock_;
  Handle<UIScalingSprite> scalingSprite_;
  ActionCall onNext_;  // when another one takes the place of the first

  std::vector<ShopHighlightObject> validHighlights_;
  // Valid only while `validHighlights_` is not empty. It is not reset when the list empties, so
  // check that before using it.
  size_t currentIndex_ = 0;
  float secondsLeft_ = 0;  // until the next is shown
};

void ShopHighlightedDialogItem::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("enabledSwitchId", enabledSwitchId_);
  settings.Add("switchTimeInSeconds", switchTimeInSeconds_);
  settings.Add("enableIfPermitted", enableIfPermitted_);
  settings.Add("enableIfNotPermitted", enableIfNotPermitted_);
  settings.Add("highlightDetails", highlightDetails_);
  settings.Add("headlineContainer", headlineContainer_);
  settings.Add("headline", headline_);
  settings.Add("bodyText", bodyText_);
  settings.Add("stars", stars_);
  settings.Add("bundleDetails", bundleDetails_);
  settings.Add("countdownContainer", countdownContainer_);
  settings.Add("numberContainer", numberContainer_);
  settings.Add("bundleName", bundleName_);
  settings.Add("bundleDescription", bundleDescription_);
  settings.Add("numberRemaining", numberRemaining_);
  settings.Add("countdownClock", countdownClock_);
  settings.Add("scalingSprite", scalingSprite_);
  settings.Add("onNext", onNext_);
  settings.Action("OnButtonClick", this, &ShopHighlightedDialogItem::OnButtonClick);
}

// The player may be back from having bought one.
void ShopHighlightedDialogItem::OnEnabled() {
  SetUpValidHighlights();
}

void ShopHighlightedDialogItem::OnFrame() {
  if (validHighlights_.empty() || !Session::HasProfile()) return;
  const std::optional<DateTime> end = validHighlights_[currentIndex_].endTime;
  // Only the shown offer is checked. One that ended while waiting its turn is caught here on the
  // frame after it is shown.
  if (end && *end <= Online().Context().Now()) return SetUpValidHighlights();
  secondsLeft_ -= SceneClock().DeltaTime();
  // A lone offer stays up, while its time simply runs on below zero.
  if (secondsLeft_ <= 0 && validHighlights_.size() > 1) {
    // Wraps round: with 3 offers, index 2 is followed by 0. `onNext_` runs after this, when the
    // widgets have been filled for the new offer.
    ShowHighlight((currentIndex_ + 1) % validHighlights_.size());
    onNext_();
  }
}

void ShopHighlightedDialogItem::SetUpValidHighlights() {
  // The profile is checked first, so that User() is asked for the switch only if there is one.
  const bool permitted = Session::HasProfile() && User().Info().HasSwitch(enabledSwitchId_);
  SceneObjectUtils::SetAllActive(permitted, enableIfPermitted_);
  SceneObjectUtils::SetAllActive(!permitted, enableIfNotPermitted_);
  validHighlights_ = permitted ? CollectShopHighlights() : std::vector<ShopHighlightObject>();
  if (!validHighlights_.empty()) return ShowHighlight(0);
  // Nothing here switches the object on again; once something else does, OnEnabled takes a new
  // list.
  Object().SetActive(false);
}

void ShopHighlightedDialogItem::ShowHighlight(size_t index) {
  using SceneObjectUtils::SetActiveIfExists;
  currentIndex_ = index;
  // Refers into `validHighlights_`, so the list must not be replaced before this method ends.
  const ShopHighlightObject& shown = validHighlights_[index];
  // An interval of 5 gives 5 seconds; 0 or less falls back to `switchTimeInSeconds_`, which is 8
  // unless the template sets another.
  secondsLeft_ =
      shown.secondsInterval > 0 ? static_cast<float>(shown.secondsInterval) : switchTimeInSeconds_;

  const bool isCrystal = shown.IsCrystal();
  SetActiveIfExists(highlightDetails_, isCrystal);
  SetActiveIfExists(bundleDetails_, !isCrystal);
  SetActiveIfExists(headlineContainer_, isCrystal && !shown.name.empty());
  // Both kinds use the same fields of the record but have labels of their own; those of the other
  // kind are left as they were.
  PopulateUtil::Populate(isCrystal ? headline_ : bundleName_, shown.name);
  PopulateUtil::Populate(isCrystal ? bodyText_ : bundleDescription_, shown.description);
  LoadPortraitInto(scalingSprite_, shown.picture);
  // An offer without a faction takes the look of the player's own.
  SetUpFactionVisuals(Object(), shown.faction ? shown.faction : User().Faction().Faction());

  SetActiveIfExists(countdownContainer_, shown.endTime.has_value());
  if (countdownClock_ && shown.endTime) countdownClock_->SetTargetTime(*shown.endTime);
  SetActiveIfExists(stars_, shown.stars > 0);
  if (stars_) stars_->SetStars(shown.stars);
  SetActiveIfExists(numberContainer_, !shown.purchasesRemaining.empty());
  PopulateUtil::Populate(numberRemaining_, shown.purchasesRemaining);
}

void ShopHighlightedDialogItem::OnButtonClick() {
  constexpr char kTrafficSource[] = "shop_highlight";
  if (validHighlights_.empty()) return;
  const auto& source = validHighlights_[currentIndex_].source;
  if (const auto* offer = std::get_if<Offer>(&source)) {
    // False means that the offer no longer stands, and a new list is taken. `source` and `offer`
    // point into the old one, so they must not be used after that.
    const bool stands = TimeLimitedBundleDialog::ShowInProgress(*offer, kTrafficSource);
    if (!stands) SetUpValidHighlights();
  } else {
    OpenCrystalShop(*std::get<const config::ShopHighlightedItem*>(source));
  }
}

void ShopHighlightedDialogItem::OpenCrystalShop(const config::ShopHighlightedItem& item) {
  // The carousel must lie below a ShopDialog in the scene. Without one, or when no category is
  // found for the chest, the click does nothing.
  auto* shop = Object().GetInParents<ShopDialog>();
  const config::ShopCategory* category =
      ShopConfigUtils::GetChestShopCategory(Online().Context(), item.chestId_id);
  if (shop && category) shop->OpenCategory(*category);
}

REGISTER_COMPONENT(ShopHighlightedDialogItem);

}  // namespace vorn
