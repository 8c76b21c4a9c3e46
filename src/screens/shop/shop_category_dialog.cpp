/*
 * Runs the dialog that lists one shop category. Setup stores the category, prepares the frame,
 * listens for changes of timelines and config, and ties a populator to the grid; Refresh then
 * swaps the populator's entries, and FillCell makes a cell of each. Later requests only set a flag
 * through RefreshSoon, and OnFrame acts on it while the dialog is open and active. Several
 * requests between two frames thus cost one refresh, and none of them replaces the list while a
 * cell is being filled.
 */
#include "screens/shop/shop_category_dialog.h"

#include <algorithm>

#include "config/access/live_config_handle.h"
#include "config/game_data.h"
#include "engine/templates/settings.h"
#include "foundation/text/lang.h"
#include "model/offers/bundle_view_data.h"
#include "model/offers/user_timelines.h"
#include "model/profile/player_faction.h"
#include "model/profile/user_profile.h"
#include "model/shop/shop_config_utils.h"
#include "records/record.h"
#include "screens/shop/shop_category_dialog_item.h"
#include "screens/shop/shop_entries.h"
#include "screens/shop/shop_purchases.h"
#include "session/session.h"
#include "ui/dialogs/dialog_symbol.h"
#include "ui/highlights/highlights_manager.h"
#include "ui/symbols/faction_specific_component.h"
#include "ui/tables/qv_pooled_ui_table.h"

namespace vorn {
namespace {

// That of an offer which looks different from the rest; null for the others.
const config::MavelAsset* GetSpecialCell(const config::ShopCategoryItem& item) {
  const config::UIConfig& ui = Data().UIConfig();
  // The first match wins, so an item with a timed bundle id gets that cell whatever else is set on
  // it.
  if (!item.timeLimitedBundleId.empty()) return ui.timeLimitedBundleShopItem();
  if (!item.timeLimitedChestId.empty()) return ui.timeLimitedChestShopItem();
  if (const UserTimeline* timeline = FindUserTimeline(item); timeline && timeline->Bundle()) {
    // A timeline's bundle may bring a cell of its own; without one it looks like any timed bundle.
    const config::MavelAsset* own = timeline->Bundle()->shopPrefab();
    return own ? own : ui.timeLimitedBundleShopItem();
  }
  return item.machineLearned ? ui.timeLimitedBundleShopItem() : nullptr;
}

const config::FactionConfig* GetFactionOverride(const config::ShopCategoryItem& item) {
  const std::optional<BundleVariant> offer = FindLiveBundle(item);
  // Null tells FillCell to keep the faction it has already chosen.
  if (!offer) return nullptr;
  return Data().GetFactionConfigById(GetViewData(Data(), *offer).uiFactionOverride);
}

}  // namespace

void ShopCategoryDialog::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Require("grid", grid_);
  settings.Add("groupItemPrefab", groupItemPrefab_);
  settings.Require("backButton", backButton_);
  settings.Require("closeButton", closeButton_);
}

void ShopCategoryDialog::Setup(BaseDialog& topDialog, const config::ShopCategory& category) {
  topDialog_ = &topDialog;
  category_ = &category;
  // The tracking page takes its name from this id, so it has to be set before Refresh sends the
  // view event.
  context_.inShopCategory_id = category.id;
  veskel::Link(context_, Data().Root());
  SetUpFrame();
  if (category.faction()) SetUpFactionVisuals(Object(), category.faction());

  if (Session::HasProfile()) Listen(User().Timelines().updated, [this] { RefreshSoon(); });
  if (Session::Find()) Listen(Online().Live().configChanged, [this] { RefreshSoon(); });
  grid_->keepInvisible = true;  // a picture is dear to take again
  // The grid starts empty. Refresh works through entries_, so the populator must exist before the
  // first call.
  entries_ = grid_->Populate(std::vector<config::ShopCategoryGroupItem>(),
                             [this](CellSlot& slot, const config::ShopCategoryGroupItem& entry) {
                               FillCell(slot, entry);
                             });
  Refresh();
  // Needs the entries that Refresh has just put in. It is called only from Setup, so later
  // refreshes don't run this scroll again.
  ShowWhatIsFree();
}

void ShopCategoryDialog::SetUpFrame() {
  // A dialog that is its own top dialog has no front page below it; then the close button is the
  // way out, not the back button.
  const bool hasFrontPage = topDialog_ != this;
  // Scripts point at the way out of the category.
  HighlightsManager::SetHighlightKeyForObject(hasFrontPage ? *backButton_ : *closeButton_, "close");

  const std::string& name = category_->name.empty() ? category_->id : category_->name;
  if (DialogSymbol* frame = Frame()) {
    frame->SetBackButtonVisible(hasFrontPage);
    // The long name is used only if it has a translation; the fallback is the name, or the id
    // where the name is empty.
    frame->SetTitle(Lang::Tran(Lang::HasTran(category_->longName) ? category_->longName : name));
  }
}

// ---- The list ----

void ShopCategoryDialog::OnFrame() {
  BaseDialog::OnFrame();
  // While the dialog is inactive the flag stays set, so the refresh is put off and not lost.
  if (refreshDue_ && !IsClosed() && Object().IsActive()) Refresh();
}

void ShopCategoryDialog::MovedDialogToTop() {
  BaseDialog::MovedDialogToTop();
  RefreshSoon();  // he may have bought what he lacked
}

void ShopCategoryDialog::Refresh() {
  refreshDue_ = false;
  TrackEvent("app.view");
  entries_->Replace(GetShopEntries(*category_));
  ApplyContext();
}

void ShopCategoryDialog::FillCell(CellSlot& slot, const config::ShopCategoryGroupItem& entry) {
  // The first item stands for the whole entry when the cell and the colours are chosen, so an
  // entry must not be empty.
  const config::ShopCategoryItem& first = entry.items.front();
  const ObjectTemplate* from = nullptr;
  if (const config::MavelAsset* special = GetSpecialCell(first)) {
    from = Service<ResourceLoader>().Load<ObjectTemplate>(special);
  }
  // A special cell goes before the group cell, and the grid's own cell is the last resort.
  if (!from && entry.items.size() > 1) from = groupItemPrefab_;
  auto& cell = slot.Take<ShopCategoryDialogItem>(from ? *from : *grid_->cell);

  const config::FactionConfig* faction = category_->faction();
  if (!faction) faction = User().Faction().Faction();
  // Must be set before Setup, which can raise it at once when there is no recommended bundle to
  // show.
  cell.onRefresh.Reset(*this, [this] { RefreshSoon(); });
  cell.Setup(topDialog_, entry, faction);
  // An offer's own faction changes only the visuals; the cell's Setup has been given that of the
  // category or the player.
  const config::FactionConfig* offersOwn = GetFactionOverride(first);
  SetUpFactionVisuals(cell.Object(), offersOwn ? offersOwn : faction);
}

// It may have led him here, and passing offers stand before it.
void ShopCategoryDialog::ShowWhatIsFree() {
  const auto& entries = entries_->Items();
  const auto free = std::ranges::find_if(entries, [](const auto& entry) {
    const config::ShopCategoryItem& first = entry.items.front();
    // Free means here that the entry's first item is scheduled and its cooldown is over.
    return ShopConfigUtils::IsScheduled(first) && !IsInCooldown(first);
  });
  if (free == entries.end()) return;
  grid_->ScrollToIndex(static_cast<int32_t>(free - entries.begin()), /*strength=*/0);
}

void ShopCategoryDialog::ScrollTo(const config::BuildingTemplate& building) {
  const auto& entries = entries_->Items();
  const auto found = std::ranges::find_if(entries, [&building](const auto& entry) {
    return entry.items.front().building_id == building.id;
  });
  grid_->ScrollToIndex(static_cast<int32_t>(found - entries.begin()));
}

// ---- As a dialog ----

void ShopCategoryDialog::CloseClicked() {
  if (topDialog_) topDialog_->Close();
  Close();
}

void ShopCategoryDialog::ApplyContext() {
  BaseDialog::ApplyContext();
  // Refresh comes through here each time. Emplacing ends the former scope before it opens the new
  // one, so only one is held.
  if (category_) inShop_.emplace(context_);
}

void ShopCategoryDialog::RemoveContext() {
  // Undone in the reverse order of ApplyContext: the inner scope goes before the dialog's own.
  inShop_.reset();
  BaseDialog::RemoveContext();
}

std::string ShopCategoryDialog::GetTrackingAppFunnelPage() const {
  // A category with the id "chests" gives "shop_category_chests".
  return "shop_category_" + context_.inShopCategory_id;
}

REGISTER_COMPONENT(ShopCategoryDialog);

}  // namespace vorn
