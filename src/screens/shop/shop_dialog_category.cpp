/*
 * Fills one tile of the front page and passes its clicks on to the shop. Setup decides once
 * whether the player meets the category's requirement, and the widgets, the grey picture and the
 * clicks follow that stored answer. The rooster's count is taken anew whenever the object is
 * enabled.
 */
#include "screens/shop/shop_dialog_category.h"

#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "model/profile/user_profile.h"
#include "model/requirements/requirements.h"
#include "model/shop/shop_badges.h"
#include "model/shop/shop_config_utils.h"
#include "screens/shared/portraits/portrait_panel_symbol.h"
#include "screens/shop/shop_dialog.h"
#include "session/session.h"
#include "ui/highlights/highlights_manager.h"
#include "ui/symbols/rooster_symbol.h"

namespace vorn {

void ShopDialogCategory::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("portrait", portrait_);
  settings.Add("rooster", rooster_);
  settings.Add("enableIfPermitted", enableIfPermitted_);
  settings.Add("enableIfNotPermitted", enableIfNotPermitted_);
  settings.Action("Clicked", this, &ShopDialogCategory::Clicked);
}

void ShopDialogCategory::Setup(ShopDialog& shop, const config::ShopCategory& category) {
  shop_ = &shop;
  // Must be set before RefreshRooster below, which counts for `category_`.
  category_ = &category;
  permitted_ = Requirements::Eval(category.requirement(), {User()});
  SceneObjectUtils::SetAllActive(permitted_, enableIfPermitted_);
  SceneObjectUtils::SetAllActive(!permitted_, enableIfNotPermitted_);
  HighlightsManager::SetHighlightKeyForObject(Object(), category.id);
  RefreshRooster();

  portrait_->SetTemplate(category, /*largeText=*/false, nullptr);
  // One without a picture shows the first building that it sells.
  const auto items = ShopConfigUtils::GetItems(category);
  // Runs after SetTemplate so that the building's portrait takes the place of what that put there.
  // Only the first item counts: with a chest first and a building second, nothing is changed.
  if (!category.uiImage() && !items.empty() && items.front()->building()) {
    portrait_->SetPortrait(PortraitOf(items.front()->building()));
  }
  portrait_->SetGrayScale(!permitted_);
}

void ShopDialogCategory::RefreshRooster() {
  if (!rooster_ || !Session::HasProfile()) return;
  rooster_->Refresh(ShopConfigUtils::GetRoosterCountForShopCategory(User(), category_));
}

void ShopDialogCategory::Clicked() {
  // A click on a tile that is not permitted does nothing.
  if (permitted_ && shop_) shop_->OpenCategory(*category_);
}

REGISTER_COMPONENT(ShopDialogCategory);

}  // namespace vorn
