/*
 * Shows the stashed currencies and the owned boosts as two sections of a table, with the selected
 * entry beside them. Populate builds everything anew from the user's data, in the first frame and
 * after changes. The listeners merely set dirty_, and OnFrame does the rebuilding. The selection
 * is kept as a place and a copy of the item, so that a rebuild can tell whether the same thing
 * still stands there.
 */
#include "screens/shop/inventory/inventory_dialog.h"

#include <algorithm>
#include <string_view>

#include "config/game_data.h"
#include "config/operations/rewards.h"
#include "engine/templates/component_class.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "engine/widgets/touch/touch_router.h"
#include "model/profile/user_rooster_data.h"
#include "model/rewards/user_boosts.h"
#include "model/rewards/user_inventory.h"
#include "records/config/ui.h"
#include "screens/battle/selection/battle_select_dialog.h"
#include "screens/shared/portraits/portrait_panel_symbol.h"
#include "screens/shop/inventory/inventory_cell.h"
#include "session/session.h"
#include "ui/labels/populate_util.h"
#include "ui/tables/qv_pooled_ui_table.h"

namespace vorn {
namespace {

// Indexed by section, so the order must be that of the sections in Populate.
constexpr std::string_view kSectionHeadings[] = {"Inventory-heading-currency",
                                                 "Inventory-heading-boosts"};

}  // namespace

InventoryDialog* InventoryDialog::Show() {
  return RootUI::LoadShowDialog<InventoryDialog>(&config::UIConfig::inventoryDialog);
}

void InventoryDialog::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Require("table", table_);
  settings.Require("portrait", portrait_);
  settings.Require("useButton", useButton_);
  settings.Require("boostNote", boostNote_);
  settings.Require("emptyPanel", emptyPanel_);
  settings.Require("inventoryPanel", inventoryPanel_);
  settings.Action("UseItem", this, &InventoryDialog::UseItem);
  settings.Action("Battle", this, &InventoryDialog::Battle);
}

void InventoryDialog::OnFirstFrame() {
  BaseDialog::OnFirstFrame();
  Populate();
  Listen(User().Inventory().inventoryChanged, [this] { dirty_ = true; });
  Listen(User().Boosts().changed, [this] { dirty_ = true; });
}

void InventoryDialog::OnFrame() {
  // Several changes between two frames cost one rebuild. The flag is cleared first, so a change
  // signalled during Populate is not lost but handled in the next frame.
  if (std::exchange(dirty_, false)) Populate();
  BaseDialog::OnFrame();
}

void InventoryDialog::Populate() {
  User().RoosterData().SetRoosterToCurrentTime(RoosterType::InventoryViewTime);
  std::vector<std::vector<InventoryItem>> sections = {GetStashedCurrencies(), GetOwnedBoostItems()};
  const auto first = std::ranges::find_if(sections, [](const auto& all) { return !all.empty(); });
  emptyPanel_->SetActive(first == sections.end());
  inventoryPanel_->SetActive(first != sections.end());
  table_->RemoveAll();
  if (first == sections.end()) return;

  // While there are more of what he uses, another tap must not take something else; nor must the
  // rest of a double click that took the last.
  if (!HoldsSelected(sections[selectedPlace_.first])) {
    Service<TouchRouter>().EndClicksOn(*useButton_);
    // Falls back to the top row of the first section that has any: with no currencies and two
    // boosts that is {1, 0}.
    selectedPlace_ = {static_cast<int32_t>(first - sections.begin()), 0};
  }
  SelectItem(sections[selectedPlace_.first][selectedPlace_.second], selectedPlace_);

  for (auto& section : sections) {
    if (section.empty()) section.emplace_back();
  }
  const auto boostsHeading = static_cast<int32_t>(sections.front().size()) + 1;
  table_->PopulateSections(
      std::move(sections),
      [](Label& header, int32_t section) {
        PopulateUtil::Tran(&header, kSectionHeadings[section]);
      },
      [this](InventoryCell& cell, const InventoryItem& item, int32_t section, int32_t row) {
        const Place place = {section, row};
        // The selection is compared whenever a cell is filled, so Refresh is enough to move the
        // highlight.
        cell.Show(item, place == selectedPlace_, [this, item, place] {
          SelectItem(item, place);
          table_->Refresh();
        });
      });
  const int32_t heading = selectedPlace_.first > 0 ? boostsHeading : 0;
  table_->ScrollToIndex(heading + 1 + selectedPlace_.second, /*strength=*/0);
}

// The row may have fallen off the end after something was used up, so its bound is checked before
// it is read.
bool InventoryDialog::HoldsSelected(const std::vector<InventoryItem>& section) const {
  const int32_t row = selectedPlace_.second;
  return row < std::ssize(section) &&
         CanAggregate(section[row].reward.get(), selectedItem_.reward.get());
}

// The item needs a reward. It is copied, so it remains after the sections it came from have gone.
void InventoryDialog::SelectItem(const InventoryItem& item, Place place) {
  selectedItem_ = item;
  selectedPlace_ = place;
  portrait_->SetTemplate(*item.reward, item.count);
  useButton_->SetActive(item.Currency() != nullptr);
  boostNote_->SetActive(veskel::As<config::BattleBoosterReward>(item.reward.get()) != nullptr);
}

void InventoryDialog::UseItem() {
  // The table isn't changed here; that follows once the inventory signals its change.
  selectedItem_.Use();
}

void InventoryDialog::Battle() {
  Close();
  BattleSelectDialog::Show();
}

REGISTER_COMPONENT(InventoryDialog);

}  // namespace vorn
