// The shop's front page, ui/shop/shop: a tile for each category, and the highlighted offers. Its
// static functions are the ways into the shop.
#pragma once

#include <string>

#include "engine/templates/object_template.h"
#include "records/config/event.h"
#include "ui/dialogs/base_dialog.h"

namespace vorn {

class QVUIGrid;
class ShopCategoryDialog;

class ShopDialog : public BaseDialog {
 public:
  static ShopDialog* Show();  // null without a template
  // One category, without the front page below it. A long one is made behind the curtain.
  static void ShowCategory(const config::ShopCategory& category);
  static ShopCategoryDialog* ShowShopCategoryImmediate(const config::ShopCategory& category);
  // Where premium currency is sold; if it is nowhere, the player is told so.
  static void ShowPremiumCategory();

  void OpenCategory(const config::ShopCategory& category);

  bool IsBlocking() const override { return false; }
  bool IsShop() const override { return true; }

  void Declare(Settings& settings) override;

 private:
  void Setup();
  void ApplyContext() override { PushContext(context_); }
  std::string GetTrackingAppFunnelPage() const override { return "shop"; }

  Handle<QVUIGrid> categories_;
  Handle<const ObjectTemplate> categoryDialog_;

  config::InShopContext context_;
};

}  // namespace vorn
