// The offers of one category of the shop, ui/shop/category. ShopDialog opens it. It lists them anew
// when an offer ends or comes, and when the player is back from a dialog that covered it.
#pragma once

#include <memory>
#include <optional>
#include <string>

#include "records/config/event.h"
#include "records/config/meta.h"
#include "ui/dialogs/base_dialog.h"
#include "ui/tables/table_populators.h"

namespace vorn {

class ShopCategoryDialog : public BaseDialog {
 public:
  // Once. `topDialog` is the front page, or this dialog if there is none below it.
  void Setup(BaseDialog& topDialog, const config::ShopCategory& category);
  const config::ShopCategory* GetCategory() const { return category_; }

  void ScrollTo(const config::BuildingTemplate& building);  // if it is listed

  bool IsBlocking() const override { return false; }
  bool IsShop() const override { return true; }
  void CloseClicked() override;  // leaves the shop; the other ways out lead to the front page
  void MovedDialogToTop() override;

  void Declare(Settings& settings) override;

 private:
  void OnFrame() override;
  void ApplyContext() override;
  void RemoveContext() override;
  bool TrackEventsAutomatically() const override { return false; }
  std::string GetTrackingAppFunnelPage() const override;

  void SetUpFrame();
  void Refresh();
  void ShowWhatIsFree();
  void RefreshSoon() { refreshDue_ = true; }  // a cell may ask while the table is filling it
  void FillCell(CellSlot& slot, const config::ShopCategoryGroupItem& entry);

  Handle<QVPooledUITable> grid_;                  // its `cell` is for a single offer
  Handle<const ObjectTemplate> groupItemPrefab_;  // for a group; left out, only its first
  Handle<SceneObject> backButton_, closeButton_;

  const config::ShopCategory* category_ = nullptr;
  Handle<BaseDialog> topDialog_;
  config::InShopContext context_;
  std::optional<ScopedContext> inShop_;  // above the context that it has as a dialog
  std::shared_ptr<QVTableScalablePopulator<config::ShopCategoryGroupItem>> entries_;
  bool refreshDue_ = false;
};

}  // namespace vorn
