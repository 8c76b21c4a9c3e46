// The cell of one entry of a shop category, ui/shop/offer: a single offer of any kind, or a group
// of them. It fills whichever of its widgets the template has, and is used again for other entries.
// Scripts point at it by the id of what it sells.
#pragma once

#include <string>
#include <vector>

#include "engine/scene/handlers.h"
#include "engine/scene/scene_object.h"
#include "foundation/time/date_time.h"
#include "records/config/meta.h"

namespace vorn {

class BaseDialog;
struct BundleVariant;
class ButtonSymbol;
class Countdown;
class Label;
class PortraitPanelSymbol;
class ResourceAmountSymbol;
class RoosterSymbol;
class ShopCategoryDialogGroupButton;
class UIScalingSprite;
class UserTimeline;

class ShopCategoryDialogItem : public Component {
 public:
  // `faction` is the one for which the category shows its offers.
  void Setup(BaseDialog* topDialog, const config::ShopCategoryGroupItem& entry,
             const config::FactionConfig* faction);
  Handlers<> onRefresh;  // what it shows has ended

  void Declare(Settings& settings) override;

 private:
  void OnCreated() override;
  void OnFrame() override;

  void Reset();
  void SetupButtons(const config::ShopCategoryGroupItem& entry);
  bool TryPopulateGroupOverrides(const config::ShopCategoryGroupItem& entry);
  void PopulatePortrait();

  void SetupBuilding(const config::BuildingTemplate& building);
  enum class Availability { Available, TooDear, Locked };
  void SetAvailable(Availability availability, std::string reason);
  void SetupResourceBundle(const config::ResourceBundle& bundle);
  void SetupTimeLimitedChest(const liveconfig::TimeLimitedChest& chest);
  void SetupRecommendedBundle();
  void SetupTimeline(const UserTimeline& timeline);
  void SetupTimeLimitedBundle(const BundleVariant& offer);
  void SetupPurchaseBundle(const config::InAppPurchaseBundle* bundle,
                           const BundleVariant* offer = nullptr);
  void ShowAward(const config::Resource& award);
  void CountDownTo(DateTime end);
  void RefreshRooster();

  const config::ClientChestTemplate* FindChest() const;  // null for other offers
  void ShowInfo();
  void OnButtonClick() { DoClick(containedItem_); }
  void DoClick(const config::ShopCategoryItem& item);

  // ---- For any offer ----
  Handle<PortraitPanelSymbol> portrait_;
  Handle<UIScalingSprite> picture_;  // the portrait's
  Handle<ButtonSymbol> portraitButton_;
  std::vector<Handle<ShopCategoryDialogGroupButton>> itemButtons_;  // one for each offer
  Handle<RoosterSymbol> rooster_;
  Handle<ResourceAmountSymbol> firstResourceAward_;
  Handle<SceneObject> infoButton_;  // tells what is in a crystal

  // ---- For buildings. One that is unavailable is too dear, or else locked ----
  Handle<SceneObject> availableContainer_, unavailableContainer_;
  std::vector<Handle<SceneObject>> whenTooDear_, whenLocked_;
  Handle<Label> unavailableReasonLabel_;
  Handle<SceneObject> buildingDetails_, buildTime_;
  Handle<Label> numberBuiltLabel_, buildTimeLabel_;
  Handle<Label> factsLabel_;  // its main figures

  // ---- For offers that pass ----
  Handle<SceneObject> countdownContainer_, countdownOverlay_, cooldownOverlay_, saleBanner_;
  Handle<Countdown> countdownClock_;
  Handle<SceneObject> calloutContainer_, numberContainer_;
  Handle<Label> calloutLabel_, numberRemaining_;
  Handle<ButtonSymbol> bundleButton_;

  // ---- For a group with a look of its own, in the place of its first offer's ----
  Handle<Label> titleGroupOverride_, descriptionGroupOverride_;
  Handle<UIScalingSprite> imageGroupOverride_;

  Handle<BaseDialog> parentDialog_;
  config::ShopCategoryItem containedItem_;  // the entry's first
  const config::FactionConfig* factionOfContainingCategory_ = nullptr;
};

}  // namespace vorn
