// One of the things that an offer holds: its picture, its name and how many there are. See
// ui/shop/offers/item.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/scene/component.h"
#include "records/config/enums.h"
#include "records/forward.h"

namespace vorn {

class Label;
class RewardPanelSymbol;
struct ItemCounts;

class BundleItem : public Component {
 public:
  void Setup(const ItemCounts& entry);
  void Setup(const config::BaseReward& reward);  // a single one, with its amount in the name

  void Declare(Settings& settings) override;

 private:
  void Show(std::string name, int64_t quantity, bool highlighted);
  void SetReward(const config::BaseReward* reward);
  void ShowCrystalContents();

  Handle<RewardPanelSymbol> rewardImage_;
  Handle<Label> name_, xQuantity_;
  Handle<SceneObject> itemVfx_;  // for a single reward of one of these resources
  std::vector<config::ResourceType> vfxList_;
  Handle<SceneObject> infoButton_;  // only for a crystal

  const config::ClientChestTemplate* chest_ = nullptr;
};

}  // namespace vorn
