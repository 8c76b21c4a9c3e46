// The resources that the player has saved for later, which he uses from here, and his boosts.
#pragma once

#include <cstdint>
#include <utility>
#include <vector>

#include "screens/shop/inventory/inventory_item.h"
#include "ui/dialogs/base_dialog.h"

namespace vorn {

class PortraitPanelSymbol;
class QVPooledUITable;

class InventoryDialog : public BaseDialog {
 public:
  static InventoryDialog* Show();

  bool IsBlocking() const override { return false; }  // further rewards appear over it

  void Declare(Settings& settings) override;

 private:
  using Place = std::pair<int32_t, int32_t>;  // a section, and a row of it

  void OnFirstFrame() override;
  void OnFrame() override;
  void Populate();
  bool HoldsSelected(const std::vector<InventoryItem>& section) const;  // at its place
  void SelectItem(const InventoryItem& item, Place place);
  void UseItem();
  void Battle();  // where boosts are used

  Handle<QVPooledUITable> table_;
  Handle<PortraitPanelSymbol> portrait_;
  Handle<SceneObject> useButton_, boostNote_;
  Handle<SceneObject> emptyPanel_, inventoryPanel_;

  InventoryItem selectedItem_;
  Place selectedPlace_;
  bool dirty_ = false;
};

}  // namespace vorn
