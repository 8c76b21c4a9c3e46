// A row of the inventory: an entry that can be chosen, or the note that its section has none.
#pragma once

#include <functional>

#include "engine/scene/component.h"

namespace vorn {

class ButtonSymbol;
struct InventoryItem;
class PortraitPanelSymbol;

class InventoryCell : public Component {
 public:
  void Show(const InventoryItem& item, bool selected, std::function<void()> onClick);

  void Declare(Settings& settings) override;

 private:
  Handle<ButtonSymbol> itemContainer_;
  Handle<PortraitPanelSymbol> portrait_;
  Handle<SceneObject> noItemContainer_, selectedBG_;
};

}  // namespace vorn
