/*
 * Switches a row between an entry with its portrait and click and the note for an empty section,
 * depending on whether the item has a reward.
 */
#include "screens/shop/inventory/inventory_cell.h"

#include <utility>

#include "engine/templates/component_class.h"
#include "engine/templates/settings.h"
#include "screens/shared/portraits/portrait_panel_symbol.h"
#include "screens/shop/inventory/inventory_item.h"
#include "ui/buttons/button_symbol.h"

namespace vorn {

void InventoryCell::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("itemContainer", itemContainer_);
  settings.Require("portrait", portrait_);
  settings.Require("noItemContainer", noItemContainer_);
  settings.Require("selectedBG", selectedBG_);
}

void InventoryCell::Show(const InventoryItem& item, bool selected, std::function<void()> onClick) {
  // Both containers are set each time, so a cell that is used again keeps nothing of its former
  // look. Without a reward the click handler is not touched.
  noItemContainer_->SetActive(!item.reward);
  itemContainer_->Object().SetActive(static_cast<bool>(item.reward));
  if (!item.reward) return;
  portrait_->SetTemplate(*item.reward, item.count);
  selectedBG_->SetActive(selected);
  itemContainer_->ResetOnClick(*this, std::move(onClick));
}

REGISTER_COMPONENT(InventoryCell);

}  // namespace vorn
