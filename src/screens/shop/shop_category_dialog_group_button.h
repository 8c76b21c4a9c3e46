// The buy button of one offer in a cell of the shop, with its price. A RequirementSymbol on its
// cost button tells what a building lacks, and how long a scheduled offer is still to wait.
#pragma once

#include "engine/scene/component.h"
#include "engine/scene/handlers.h"
#include "records/config/meta.h"

namespace vorn {

class MultiCostButton;
class RequirementSymbol;

class ShopCategoryDialogGroupButton : public Component {
 public:
  // `isGrouped`: there are others beside it, so it says how many it buys.
  void Setup(const config::ShopCategoryItem& item, bool isGrouped);
  Handlers<const config::ShopCategoryItem&> onButtonClick;

  void Declare(Settings& settings) override;

 private:
  void OnFrame() override { ProcessScheduledItem(); }
  void ShowPrice(bool isGrouped);
  void ProcessScheduledItem();
  RequirementSymbol* Symbol() const;  // null without

  Handle<MultiCostButton> costButton_;

  config::ShopCategoryItem containedItem_;
};

}  // namespace vorn
