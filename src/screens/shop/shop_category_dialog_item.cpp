/*
 * Fills one cell of the shop from an entry, which is a single offer or a group led by its first
 * item. Setup resets what only some offers show, fills the picture from the group's faction texts
 * or by the kind of offer, and then sets the buttons, the badge and the highlight key. The order
 * counts, because filling the picture can switch on bundleButton_, and SetupButtons reads that to
 * hide the other buttons. Taps go through DoClick to HandlePurchase, and onRefresh asks the owner
 * to list the offers again.
 */
#include "screens/shop/shop_category_dialog_item.h"

#include <algorithm>
#include <array>
#include <utility>

#include "config/entities/buildings.h"
#include "config/entities/chests.h"
#include "config/entities/same_record.h"
#include "config/game_data.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/logging/logger.h"
#include "foundation/text/lang.h"
#include "foundation/time/time_span_text.h"
#include "model/context/home_world.h"
#include "model/offers/bundle_view_data.h"
#include "model/offers/user_recommended_bundles.h"
#include "model/offers/user_timeline.h"
#include "model/profile/player_env.h"
#include "model/profile/player_faction.h"
#include "model/profile/user_profile.h"
#include "model/requirements/requirements.h"
#include "model/rewards/resource_bundles.h"
#include "model/shop/shop_badges.h"
#include "model/shop/shop_config_utils.h"
#include "records/config/live.h"
#include "screens/army/crystals/crystal_contents_dialog.h"
#include "screens/army/troops/selector/missing_troops.h"
#include "screens/shared/portraits/load_portrait.h"
#include "screens/shared/portraits/portrait_panel_symbol.h"
#include "screens/shop/offers/offer.h"
#include "screens/shop/shop_category_dialog_group_button.h"
#include "screens/shop/shop_entries.h"
#include "screens/shop/shop_purchases.h"
#include "screens/shop/store/vorn_iap.h"
#include "session/session.h"
#include "ui/buttons/button_symbol.h"
#include "ui/counters/countdown.h"
#include "ui/dialogs/base_dialog.h"
#include "ui/highlights/highlights_manager.h"
#include "ui/labels/populate_util.h"
#include "ui/stats/entity_stat_names.h"
#include "ui/stats/stat_texts.h"
#include "ui/symbols/resource_amount_symbol.h"
#include "ui/symbols/rooster_symbol.h"

namespace vorn {

using SceneObjectUtils::SetActiveIfExists;

namespace {

std::string GetHighlightKey(const config::ShopCategoryItem& item) {
  // The first kind that matches gives the key, so the order matters for an item with several ids.
  if (item.building()) return item.building_id;
  if (item.resourceBundle()) return item.resourceBundle_id;
  if (item.chest()) return item.chest_id;
  if (item.inAppPurchaseBundle()) return item.inAppPurchaseBundle_id;
  if (const UserTimeline* timeline = FindUserTimeline(item)) {
    // A timeline without a bundle at this step still gets a key, from its template.
    return timeline->Bundle() ? timeline->Bundle()->id : timeline->Template().id;
  }
  if (!item.timeLimitedBundleId.empty()) return item.timeLimitedBundleId;
  // Without a chest id either, the item is of no known kind, which is a mistake in the config; it
  // is logged, and the key is empty.
  if (item.timeLimitedChestId.empty()) {
    Logger::ErrorCh(LogChannels::Config, 13, "Unknown shop item highlight");
  }
  return item.timeLimitedChestId;
}

std::string DescribeNumberBuilt(const config::BuildingUpgradePath* line) {
  // No upgrade path or no home world gives an empty text, as there is nothing to count.
  if (!line || !User().World()) return {};
  const int32_t built = User().World()->CountByUpgradePath(*line);
  // The limit depends on the castle's level. With two built and four allowed, the numerator is 2
  // and the denominator 4.
  const int32_t allowed = GetMaxBuildingCountAtCastle(*line, User().CastleLevel());
  return Lang::Tran("number-of-number", {{"Numerator", std::to_string(built)},
                                         {"Denominator", std::to_string(allowed)}});
}

// Where he can't have another, he reads about the best that he has.
const config::BuildingTemplate& ChooseDescribed(const config::BuildingTemplate& onSale) {
  const config::BuildingUpgradePath* line = onSale.buildingUpgradePath();
  const HomeWorld* base = User().World();
  // The offer itself is described when it has no upgrade path, when there is no home world, or
  // when one more may still be built.
  if (!line || !base ||
      base->CountByUpgradePath(*line) < GetMaxBuildingCountAtCastle(*line, User().CastleLevel())) {
    return onSale;
  }
  // Starting from the one on sale means that only a higher level takes its place. With level 1 on
  // sale and levels 3, 5 and 4 built, the search ends at 5.
  const config::BuildingTemplate* best = &onSale;
  for (const HomeBuilding& each : base->Buildings()) {
    // An entry of the base may have no building record, so that is tested before its path is read.
    const bool isSameKind = each.building && SameRecord(each.building->buildingUpgradePath(), line);
    if (isSameKind && each.building->level > best->level) best = each.building;
  }
  return *best;
}

// Those of its stats for which the shop has a text, a line for each; its health if it has none of
// them.
std::string DescribeInBrief(const config::BuildingTemplate& building) {
  std::string facts, health;
  for (const config::EntityStat& stat : GenerateStats(Online().Context(), &building)) {
    // The language table chooses the facts: a stat is left out unless there is a text under this
    // prefix and its name.
    const std::string key = "shop-fact-" + stat.name;
    if (!Lang::HasTran(key)) continue;
    const std::string fact = Lang::Tran(key, {{"Value", GetLocalisedValue(stat, {.decimals = 0})}});
    // Health is set aside, not added, so it shows up only if no other stat has a text.
    if (stat.name == EntityStatNames::HealthOf(building)) {
      health = fact;
    } else {
      // The line break goes before each fact but the first, so the text neither starts nor ends
      // with one.
      facts += (facts.empty() ? "" : "\n") + fact;
    }
  }
  return facts.empty() ? health : facts;
}

// Of the side whose troops are in it. For each that he has already he gets something else.
bool HasAllTroopsOf(const config::ClientChestTemplate& chest) {
  const config::FactionConfig* side = GetChestFaction(GetChestDetails(GetQueryEnv(User()), chest));
  // A chest without a faction answers no, since there is no side whose troops could be counted.
  return side && FindMissingTroops(User(), *side).empty();
}

const config::Resource* FindFirstResource(const config::InAppPurchaseBundle& bundle) {
  for (const config::InAppPurchaseBundleItem* item : bundle.items()) {
    // Empty places in the bundle and rewards that aren't currency are passed over; the first
    // currency in the bundle's order wins.
    const auto* reward = item ? veskel::As<config::CurrencyReward>(item->reward.get()) : nullptr;
    if (reward) return reward->resource.get();
  }
  return nullptr;
}

}  // namespace

void ShopCategoryDialogItem::Declare(Settings& settings) {
  Component::Declare(settings);
  // Only the portrait must be in the template. The other parts may be missing, so the code below
  // tests them or uses helpers that allow for it.
  settings.Require("portrait", portrait_);
  settings.Add("picture", picture_);
  settings.Add("portraitButton", portraitButton_);
  settings.Add("itemButtons", itemButtons_);
  settings.Add("rooster", rooster_);
  settings.Add("firstResourceAward", firstResourceAward_);

  settings.Add("availableContainer", availableContainer_);
  settings.Add("unavailableContainer", unavailableContainer_);
  settings.Add("whenTooDear", whenTooDear_);
  settings.Add("whenLocked", whenLocked_);
  settings.Add("unavailableReasonLabel", unavailableReasonLabel_);
  settings.Add("buildingDetails", buildingDetails_);
  settings.Add("numberBuiltLabel", numberBuiltLabel_);
  settings.Add("factsLabel", factsLabel_);
  settings.Add("buildTime", buildTime_);
  settings.Add("buildTimeLabel", buildTimeLabel_);

  settings.Add("countdownContainer", countdownContainer_);
  settings.Add("countdownOverlay", countdownOverlay_);
  settings.Add("cooldownOverlay", cooldownOverlay_);
  settings.Add("saleBanner", saleBanner_);
  settings.Add("countdownClock", countdownClock_);
  settings.Add("calloutContainer", calloutContainer_);
  settings.Add("numberContainer", numberContainer_);
  settings.Add("calloutLabel", calloutLabel_);
  settings.Add("numberRemaining", numberRemaining_);
  settings.Add("bundleButton", bundleButton_);

  settings.Add("titleGroupOverride", titleGroupOverride_);
  settings.Add("descriptionGroupOverride", descriptionGroupOverride_);
  settings.Add("imageGroupOverride", imageGroupOverride_);

  settings.Add("infoButton", infoButton_);
  settings.Action("OnButtonClick", this, &ShopCategoryDialogItem::OnButtonClick);
  settings.Action("ShowInfo", this, &ShopCategoryDialogItem::ShowInfo);
}

void ShopCategoryDialogItem::OnCreated() {
  // When the clock runs out, what the cell shows may have changed, so the owner is asked to list
  // the offers anew.
  if (countdownClock_) Listen(countdownClock_->finished, [this] { onRefresh.Raise(); });
}

void ShopCategoryDialogItem::OnFrame() {
  // The badge of a scheduled offer can change merely because time passes. Other offers have theirs
  // counted in Setup and after a tap.
  if (ShopConfigUtils::IsScheduled(containedItem_)) RefreshRooster();
}

// ---- Any entry ----

void ShopCategoryDialogItem::Setup(BaseDialog* topDialog,
                                   const config::ShopCategoryGroupItem& entry,
                                   const config::FactionConfig* faction) {
  parentDialog_ = topDialog;
  containedItem_ = entry.items.front();
  factionOfContainingCategory_ = faction;

  // The steps below mostly switch things on, so leftovers from the offer shown before have to go
  // first.
  Reset();
  // If the group's texts apply, the setup by kind of offer is skipped altogether, and with it any
  // countdown, callout or price for money.
  if (!TryPopulateGroupOverrides(entry)) PopulatePortrait();
  SetupButtons(entry);
  const config::ClientChestTemplate* chest = FindChest();
  SetActiveIfExists(infoButton_, chest != nullptr);
  // Has to follow the filling of the portrait, so that this text replaces the description and
  // isn't replaced itself.
  if (chest && HasAllTroopsOf(*chest)) {
    portrait_->SetDescription(Lang::Tran("crystal-without-new-troops"));
  }
  RefreshRooster();
  HighlightsManager::SetHighlightKeyForObject(Object(), GetHighlightKey(containedItem_));
}

// Takes back whatever only some kinds of offer show.
void ShopCategoryDialogItem::Reset() {
  // SetupPurchaseBundle hides the whole cell when there is no bundle, so a cell that is used again
  // must be shown again.
  Object().SetActive(true);
  SetAvailable(Availability::Available, {});
  SceneObjectUtils::SetAllActive(
      false, std::array{buildingDetails_, countdownContainer_, countdownOverlay_, cooldownOverlay_,
                        saleBanner_, calloutContainer_, numberContainer_});
  SetActiveIfExists(factsLabel_, false);
  SetActiveIfExists(firstResourceAward_, false);
  // SetupButtons takes an active button here as the sign of an offer for money, so it must not
  // stay on from an earlier one.
  SetActiveIfExists(bundleButton_, false);
}

void ShopCategoryDialogItem::SetupButtons(const config::ShopCategoryGroupItem& entry) {
  const bool isForMoney = bundleButton_ && bundleButton_->Object().IsActive();
  // An offer for money is bought with bundleButton_; a count of zero then hides every item button.
  const size_t count = isForMoney ? 0 : entry.items.size();
  // With four offers and three buttons, the first three offers get one each and the fourth is only
  // reported.
  if (count > itemButtons_.size()) {
    Logger::WarnCh(LogChannels::Config, "The shop has no buttons for all", count, "offers of",
                   GetHighlightKey(containedItem_));
  }
  for (size_t i = 0; i < itemButtons_.size(); ++i) {
    ShopCategoryDialogGroupButton& button = *itemButtons_[i];
    button.Object().SetActive(i < count);
    if (i >= count) continue;
    // Grouping goes by the number of offers in the entry, not by the number of buttons.
    button.Setup(entry.items[i], /*isGrouped=*/entry.items.size() > 1);
    button.onButtonClick.Reset(*this, [this](const auto& item) { DoClick(item); });
  }
}

bool ShopCategoryDialogItem::TryPopulateGroupOverrides(const config::ShopCategoryGroupItem& entry) {
  const config::FactionConfig* faction = factionOfContainingCategory_;
  if (entry.items.size() < 2 || !faction) return false;
  const config::FactionConfig* own = User().Faction().Faction();
  // A player without a faction of his own doesn't count as being of the other side.
  const bool isOtherSide = own && own->id != faction->id;
  // The first details for this faction that can be shown are taken. They need an image with a
  // headline, or, for a player of another faction, an image meant for that case.
  const auto details = std::ranges::find_if(entry.factionDetails, [&](const auto& each) {
    return each.faction_id == faction->id && ((isOtherSide && each.uiImageIfAltFaction()) ||
                                              (each.uiImage() && !each.headline.empty()));
  });
  // The caller then fills the portrait from the first item, as for a single offer.
  if (details == entry.factionDetails.end()) return false;

  PopulateUtil::Populate(titleGroupOverride_, Lang::TranForFaction(details->headline, faction->id));
  PopulateUtil::Populate(descriptionGroupOverride_,
                         Lang::TranForFaction(details->bodyText, faction->id));
  LoadPortraitInto(imageGroupOverride_,
                   PortraitOf(GetUIImage(GetQueryEnv(User()), *details, faction)));
  return true;
}

void ShopCategoryDialogItem::PopulatePortrait() {
  const config::ShopCategoryItem& item = containedItem_;
  if (picture_) {
    picture_->SetMode(item.scaleToFit ? ScalingMode::kScaleToFit : ScalingMode::kScaleToFillAuto);
  }
  // Each kind has its own setup and ends the method, so the first match decides. A recommended
  // bundle is tested before a fixed one.
  if (item.building()) return SetupBuilding(*item.building());
  if (item.resourceBundle()) return SetupResourceBundle(*item.resourceBundle());
  if (item.chest()) {
    return portrait_->SetTemplate(*item.chest(), nullptr, factionOfContainingCategory_);
  }
  if (item.machineLearned) return SetupRecommendedBundle();
  if (item.inAppPurchaseBundle()) return SetupPurchaseBundle(item.inAppPurchaseBundle());
  if (const UserTimeline* timeline = FindUserTimeline(item)) return SetupTimeline(*timeline);
  if (const auto offer = FindLiveBundle(item)) return SetupTimeLimitedBundle(*offer);
  if (const auto* chest = FindLiveChest(item)) return SetupTimeLimitedChest(*chest);

  portrait_->SetTemplateData({});
  // A timed offer that isn't live now ends up here as well, with an emptied portrait. Only an item
  // without either id is logged as an error.
  if (item.timeLimitedBundleId.empty() && item.timeLimitedChestId.empty()) {
    Logger::ErrorCh(LogChannels::Config, 13, "Unknown shop item");
  }
}

// ---- Buildings and resources ----

void ShopCategoryDialogItem::SetupBuilding(const config::BuildingTemplate& building) {
  const auto result = Requirements::EvalBuilding({.profile = User(), .target = &building});
  // The context can waive the requirements, and then the building is treated as available whatever
  // the result says.
  const bool passed = result.passed || Online().Context().skipBuildingRequirements;
  // If cost is all that is lacking, the offer is too dear but not locked: the picture isn't greyed
  // out and can still be tapped.
  const bool locked = !passed && !result.IsCostRelatedRequirementOnly();
  if (passed) {
    SetAvailable(Availability::Available, {});
  } else {
    SetAvailable(locked ? Availability::Locked : Availability::TooDear, result.GetShortMessage());
  }
  // The picture and the facts may be those of a better building that he owns, while the number
  // built and the build time stay with the one on sale.
  const config::BuildingTemplate& described = ChooseDescribed(building);
  portrait_->SetTemplate(
      described, {.quantity = 1, .greyedOut = locked, .faction = factionOfContainingCategory_});

  PopulateUtil::Activate(factsLabel_, DescribeInBrief(described));
  SetActiveIfExists(buildingDetails_, true);
  PopulateUtil::Populate(numberBuiltLabel_, DescribeNumberBuilt(building.buildingUpgradePath()));
  // A building that takes no time hides this part, so no zero duration is shown.
  SetActiveIfExists(buildTime_, building.upgradeSecs > 0);
  PopulateUtil::Populate(buildTimeLabel_,
                         CreateDurationString(std::chrono::seconds(building.upgradeSecs)));
}

void ShopCategoryDialogItem::SetAvailable(Availability availability, std::string reason) {
  const bool locked = availability == Availability::Locked;
  SetActiveIfExists(availableContainer_, availability == Availability::Available);
  // The unavailable container serves both other states; whenTooDear_ and whenLocked_ tell them
  // apart.
  SetActiveIfExists(unavailableContainer_, availability != Availability::Available);
  SceneObjectUtils::SetAllActive(availability == Availability::TooDear, whenTooDear_);
  SceneObjectUtils::SetAllActive(locked, whenLocked_);
  PopulateUtil::Populate(unavailableReasonLabel_, std::move(reason));
  if (portraitButton_) portraitButton_->SetClickable(!locked);  // what is missing can be bought
}

void ShopCategoryDialogItem::SetupResourceBundle(const config::ResourceBundle& bundle) {
  portrait_->SetTemplate(bundle);
  ShowAward(GetPurchaseResource(User(), bundle));
}

void ShopCategoryDialogItem::ShowAward(const config::Resource& award) {
  // An amount of zero leaves the symbol hidden, as Reset has left it.
  if (!firstResourceAward_ || award.amount == 0) return;
  firstResourceAward_->Object().SetActive(true);
  firstResourceAward_->Set(award.type, award.amount);
}

// ---- Offers that pass, and those for money ----

void ShopCategoryDialogItem::SetupTimeLimitedChest(const liveconfig::TimeLimitedChest& chest) {
  portrait_->SetTemplate(*chest.shopChest, &chest, factionOfContainingCategory_);
  // The end time comes as Unix time in milliseconds.
  CountDownTo(UnixMsToDateTime(static_cast<int64_t>(chest.endTime)));
  SetActiveIfExists(saleBanner_, static_cast<bool>(chest.saleCost));
}

void ShopCategoryDialogItem::SetupRecommendedBundle() {
  const RecommendedBundle* recommended = User().RecommendedBundles().GetBundle();
  // With nothing recommended at the moment, the cell asks for a new list and leaves the portrait
  // as it is. ShopCategoryDialog only notes the request, so raising it during Setup doesn't start
  // the filling again.
  if (!recommended) return onRefresh.Raise();
  if (recommended->HasTimeSet()) CountDownTo(recommended->visibleEnd);
  SetupPurchaseBundle(recommended->step.bundle());
}

void ShopCategoryDialogItem::SetupTimeline(const UserTimeline& timeline) {
  using Status = UserTimeline::Status;
  const Status status = timeline.StepStatus();
  // A clock runs only while the step counts down or is in progress, and only if a next event is
  // known. In a cooldown the overlay appears without a clock started here.
  if (timeline.NextEvent() && (status == Status::Countdown || status == Status::InProgress)) {
    CountDownTo(*timeline.NextEvent());
  }
  SetActiveIfExists(cooldownOverlay_, status == Status::Cooldown);
  SetActiveIfExists(countdownOverlay_, status == Status::Countdown);
  // The bundle may be null at this step; the cell is then hidden.
  SetupPurchaseBundle(timeline.Bundle());
}

void ShopCategoryDialogItem::SetupTimeLimitedBundle(const BundleVariant& offer) {
  CountDownTo(UnixMsToDateTime(static_cast<int64_t>(offer.offer->endTime)));
  // The bundle gives the goods and the price, and the variant is passed along for its own texts.
  SetupPurchaseBundle(Data().GetInAppPurchaseBundleById(offer.BundleId()), &offer);
  const std::string remaining = DescribePurchasesRemaining(offer);
  // An empty text means there is no number to show, so its container goes too.
  SetActiveIfExists(numberContainer_, !remaining.empty());
  PopulateUtil::Populate(numberRemaining_, remaining);
}

void ShopCategoryDialogItem::SetupPurchaseBundle(const config::InAppPurchaseBundle* bundle,
                                                 const BundleVariant* offer) {
  // Without a bundle there is nothing to sell, so the cell disappears until a later Reset shows it
  // again.
  Object().SetActive(bundle != nullptr);
  if (!bundle) return;
  portrait_->SetTemplateForShop(bundle, offer);

  // A variant brings its own callout; the bundle's text is used only without one.
  const std::string callout = offer ? GetViewData(Data(), *offer).hudText : bundle->calloutText;
  SetActiveIfExists(calloutContainer_, !callout.empty());
  if (!callout.empty()) PopulateUtil::Tran(calloutLabel_, callout);
  // The first currency is shown only for a bundle without a variant.
  if (const auto* award = FindFirstResource(*bundle); award && !offer) ShowAward(*award);
  // Without a store product the button stays off, and SetupButtons then shows the item buttons.
  // With one, the price text comes from the store service.
  if (bundleButton_ && bundle->sku()) {
    bundleButton_->Object().SetActive(true);
    bundleButton_->SetText(Service<VornIAP>().GetPriceStr(*bundle->sku()));
  }
}

void ShopCategoryDialogItem::CountDownTo(DateTime end) {
  SetActiveIfExists(countdownContainer_, true);
  if (countdownClock_) countdownClock_->SetTargetTime(end);
}

// ---- The badge, and taps ----

const config::ClientChestTemplate* ShopCategoryDialogItem::FindChest() const {
  const auto purchase = GetChestPurchase(containedItem_);
  // Null if the item isn't bought as a chest, or if the chest has no record for the client; Setup
  // hides the info button then.
  return purchase ? purchase->chest.clientChest() : nullptr;
}

void ShopCategoryDialogItem::ShowInfo() {
  ShowCrystalContents(FindChest(), factionOfContainingCategory_);
}

void ShopCategoryDialogItem::RefreshRooster() {
  // The badge is optional, and its count needs the player's profile.
  if (!rooster_ || !Session::HasProfile()) return;
  rooster_->Refresh(ShopConfigUtils::GetRoosterCountForItem(User(), containedItem_));
}

void ShopCategoryDialogItem::DoClick(const config::ShopCategoryItem& item) {
  // Without a parent dialog the tap is dropped, since HandlePurchase needs one.
  if (!parentDialog_) return;
  HandlePurchase(*parentDialog_, item, factionOfContainingCategory_);
  // The purchase may have used up what the badge counts, so it is counted again at once.
  RefreshRooster();
}

REGISTER_COMPONENT(ShopCategoryDialogItem);

}  // namespace vorn
