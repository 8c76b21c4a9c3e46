/*
 * Opens the shop at its front page or straight at one category. A tile of the front page leads to
 * OpenCategory, which opens the category's dialog with the shop as its top dialog. ShowCategory
 * needs no front page: it takes the dialog's template from the shop's own template and makes the
 * new dialog its own top. A long category is built behind the curtain by a routine of the session,
 * a short one within the call.
 */
#include "screens/shop/shop_dialog.h"

#include "config/entities/same_record.h"
#include "config/game_data.h"
#include "config/language/resource_texts.h"
#include "engine/templates/settings.h"
#include "foundation/collections/lists.h"
#include "foundation/text/lang.h"
#include "model/shop/shop_config_utils.h"
#include "records/config/ui.h"
#include "screens/shop/shop_category_dialog.h"
#include "screens/shop/shop_dialog_category.h"
#include "screens/shop/shop_entries.h"
#include "session/session.h"
#include "ui/curtain/transition.h"
#include "ui/dialogs/basic_dialog.h"
#include "ui/tables/qv_ui_grid.h"

namespace vorn {
namespace {

// Counts the items of the category, not the entries listed: with 6 the dialog comes at once, with
// 7 it is made behind the curtain.
constexpr size_t kMostItemsWithoutCurtain = 6;

const ObjectTemplate* LoadShopTemplate() {
  return Service<ResourceLoader>().LoadWithFallback<ObjectTemplate>(
      [](const GameData& data) { return data.UIConfig().shopDialog(); });
}

// The category is held by reference across the waits, so it must outlive the routine. `lock` lives
// until the routine ends, one frame after the dialog is made.
FrameRoutine DoShowCategory(const config::ShopCategory& category) {
  co_await NextFrame();
  const Transition::Lock lock = Transition::Show(TransitionType::Vorn);
  co_await Transition::WaitUntilFadedIn();
  ShopDialog::ShowShopCategoryImmediate(category);
  co_await NextFrame();
}

}  // namespace

// ---- The ways in ----

ShopDialog* ShopDialog::Show() {
  auto* shop = RootUI::AddDialogPrefab<ShopDialog>(LoadShopTemplate());
  if (shop) shop->Setup();
  return shop;
}

void ShopDialog::ShowCategory(const config::ShopCategory& category) {
  const auto* shown = dynamic_cast<ShopCategoryDialog*>(RootUI::Instance().GetCurrentDialog());
  // Asking again for the category in front would otherwise put a second dialog of it on top.
  if (shown && SameRecord(shown->GetCategory(), &category)) return;
  if (Session::HasProfile() &&
      ShopConfigUtils::GetItems(category).size() > kMostItemsWithoutCurtain) {
    Session::Instance().Start(DoShowCategory(category));
  } else {
    ShowShopCategoryImmediate(category);
  }
}

ShopCategoryDialog* ShopDialog::ShowShopCategoryImmediate(const config::ShopCategory& category) {
  const ObjectTemplate* shopTemplate = LoadShopTemplate();
  // The component is read from the template itself, for its `categoryDialog_`; no front page is
  // made.
  const ShopDialog* shop = shopTemplate ? shopTemplate->Root().Get<ShopDialog>() : nullptr;
  if (!shop) return nullptr;
  auto* dialog = RootUI::AddDialogPrefab<ShopCategoryDialog>(shop->categoryDialog_);
  if (dialog) dialog->Setup(*dialog, category);
  return dialog;
}

void ShopDialog::ShowPremiumCategory() {
  const auto* category = ShopConfigUtils::GetIAPShopCategory(Online().Context());
  // With purchases switched off the category can exist and yet not be offered, as
  // GetOfferedShopCategories drops those that sell for money.
  if (category && Contains(GetOfferedShopCategories(), category)) return ShowCategory(*category);
  BasicDialog::Show(Lang::Tran("shop-sells-no-premium",
                               {{"ResourceName", GetResourceName(config::ResourceType::Premium)}},
                               "The shop sells no [ResourceName] at present."));
}

// ---- The front page ----

void ShopDialog::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Require("categories", categories_);
  settings.Require("categoryDialog", categoryDialog_);
}

void ShopDialog::Setup() {
  categories_->Populate(GetOfferedShopCategories(),
                        [this](ShopDialogCategory& tile, const config::ShopCategory* category) {
                          tile.Setup(*this, *category);
                        });
}

void ShopDialog::OpenCategory(const config::ShopCategory& category) {
  auto* dialog = OpenSubDialog<ShopCategoryDialog>(categoryDialog_);
  if (dialog) dialog->Setup(*this, category);
}

REGISTER_COMPONENT(ShopDialog);

}  // namespace vorn
