// The tile of one category on the shop's front page, ui/shop/category_tile. Scripts point at it by
// the category's id.
#pragma once

#include <vector>

#include "engine/scene/scene_object.h"
#include "records/forward.h"

namespace vorn {

class PortraitPanelSymbol;
class RoosterSymbol;
class ShopDialog;

class ShopDialogCategory : public Component {
 public:
  void Setup(ShopDialog& shop, const config::ShopCategory& category);

  void Declare(Settings& settings) override;

 private:
  void OnEnabled() override { RefreshRooster(); }
  void RefreshRooster();
  void Clicked();

  Handle<PortraitPanelSymbol> portrait_;
  Handle<RoosterSymbol> rooster_;
  std::vector<Handle<SceneObject>> enableIfPermitted_, enableIfNotPermitted_;

  Handle<ShopDialog> shop_;
  const config::ShopCategory* category_ = nullptr;
  bool permitted_ = false;
};

}  // namespace vorn
