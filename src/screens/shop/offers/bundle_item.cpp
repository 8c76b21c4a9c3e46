/*
 * Fills one item of a bundle with picture, name and quantity, either from a counted entry or from
 * a single reward. Both Setups first let SetReward note the chest, if there is one, for the info
 * button, and end in Show, which writes the labels.
 */
#include "screens/shop/offers/bundle_item.h"

#include <utility>

#include "config/entities/chests.h"
#include "config/language/resource_texts.h"
#include "config/operations/rewards.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/collections/lists.h"
#include "model/offers/bundle_contents.h"
#include "records/config/meta.h"
#include "records/config/reward.h"
#include "screens/army/crystals/crystal_contents_dialog.h"
#include "screens/shop/rewards/reward_panel_symbol.h"
#include "session/session.h"
#include "ui/labels/populate_util.h"
#include "ui/symbols/resource_looks.h"

namespace vorn {
namespace {

// Null for a reward that is no resource.
const config::Resource* ResourceOf(const config::BaseReward* reward) {
  const auto* currency = veskel::As<config::CurrencyReward>(reward);
  return currency ? currency->resource.get() : nullptr;
}

}  // namespace

void BundleItem::Setup(const ItemCounts& entry) {
  const config::BaseReward* reward = entry.item->reward.get();
  SetReward(reward);
  // The entry counts units, the picture takes rewards: 6 units at 2 a reward make 3. The lower
  // bound of 1 prevents a division by zero.
  const int64_t rewards = entry.quantity / std::max<int64_t>(GetQuantity(reward), 1);
  const auto details = rewardImage_->Setup(reward, static_cast<int32_t>(rewards));
  if (const config::Resource* resource = ResourceOf(reward)) {
    // 3 rewards of 500 show as 1500, whereas other rewards show the entry's own quantity.
    Show(GetResourceName(resource->type), rewards * resource->amount, false);
  } else {
    Show(details.name, entry.quantity, false);
  }
}

void BundleItem::Setup(const config::BaseReward& reward) {
  SetReward(&reward);
  const config::Resource* resource = ResourceOf(&reward);
  // Only a resource whose type is in vfxList_ is highlighted.
  Show(rewardImage_->Setup(&reward, 1).name, 1, resource && Contains(vfxList_, resource->type));
}

void BundleItem::SetReward(const config::BaseReward* reward) {
  const auto* chests = veskel::As<config::ChestReward>(reward);
  // Set to null for anything but a chest, so that no earlier one lingers.
  chest_ = chests ? chests->chestId() : nullptr;
  SceneObjectUtils::SetActiveIfExists(infoButton_, chest_ != nullptr);
}

void BundleItem::ShowCrystalContents() {
  // Without the qualifier the name would find this method, not the free function.
  vorn::ShowCrystalContents(chest_);
}

void BundleItem::Show(std::string name, int64_t quantity, bool highlighted) {
  PopulateUtil::Populate(name_, std::move(name));
  PopulateUtil::Activate(xQuantity_, QuantityText(quantity));
  SceneObjectUtils::SetActiveIfExists(itemVfx_, highlighted);
}

void BundleItem::Declare(Settings& settings) {
  Component::Declare(settings);
  // Both Setups dereference the image, so it is required; the other widgets are handed to helpers.
  settings.Require("rewardImage", rewardImage_);
  settings.Add("name", name_);
  settings.Add("xQuantity", xQuantity_);
  settings.Add("itemVfx", itemVfx_);
  settings.Add("vfxList", vfxList_);
  settings.Add("infoButton", infoButton_);
  settings.Action("ShowCrystalContents", this, &BundleItem::ShowCrystalContents);
}

REGISTER_COMPONENT(BundleItem);

}  // namespace vorn
