/*
 * Builds the list that a category shows, from the game's config, the live config and the player's
 * own offers. GetShopEntries gathers live chests, then groups, then single items, puts passing
 * offers in front if something there sells for money, and last removes hidden chests and moves
 * locked buildings to the end. Live chests must go in first, since the single items are compared
 * with them. Entries for live chests and bundles carry ids, which the Find functions turn back
 * into records, so an offer may be gone by then.
 */
#include "screens/shop/shop_entries.h"

#include <algorithm>
#include <functional>
#include <utility>

#include "config/access/live_config_handle.h"
#include "config/environment/environment_values.h"
#include "config/game_data.h"
#include "model/offers/user_recommended_bundles.h"
#include "model/offers/user_timelines.h"
#include "model/profile/user_profile.h"
#include "model/requirements/requirements.h"
#include "model/shop/shop_config_utils.h"
#include "records/config/live.h"
#include "records/record.h"
#include "screens/shop/shop_purchases.h"
#include "session/session.h"

namespace vorn {
namespace {

using config::ShopCategory;
using config::ShopCategoryGroupItem;
using config::ShopCategoryItem;
using Entries = std::vector<ShopCategoryGroupItem>;

bool ArePurchasesDisabled() {
  return Online().Context().device.resolve(Data().Features().disableIAPs);
}

// Looks at the two in-app purchase ids only, so live chests and live bundles do not count as sold
// for money here.
bool IsSoldForMoney(const ShopCategoryItem& item) {
  return !item.inAppPurchaseBundle_id.empty() || !item.inAppPurchaseTimeline_id.empty();
}

bool IsInStore(const config::InAppPurchaseBundle* bundle) {
  return bundle && bundle->sku() && !Resolve(bundle->sku()->googlePlaySku, "").empty();
}

bool IsItemOk(const ShopCategoryItem& item) {
  // A building is judged by GetBuildingOnSale alone; the item's own requirement is not evaluated
  // here.
  if (!item.building_id.empty()) {
    return ShopConfigUtils::GetBuildingOnSale(item, Online().Context()) != nullptr;
  }
  if (!Requirements::Eval(item.requirement(), {User()})) return false;
  if (!IsSoldForMoney(item)) return true;
  if (ArePurchasesDisabled()) return false;
  if (!item.inAppPurchaseBundle_id.empty()) return IsInStore(item.inAppPurchaseBundle());
  // An item sold for money that has no bundle id must have a timeline id, so there is one to look
  // up.
  const UserTimeline* timeline = FindUserTimeline(item);
  return timeline && timeline->IsOffering();
}

bool IsHiddenChest(const ShopCategoryItem& item) {
  const auto purchase = GetChestPurchase(item);
  if (purchase && !ShopConfigUtils::IsKnown(Data(), purchase->chest)) return true;
  return item.chest() && !Requirements::Eval(item.chest()->showRequirements(), {User()});
}

bool IsLockedBuilding(const ShopCategoryItem& item) {
  if (!item.building()) return false;
  const auto result = Requirements::EvalBuilding({.profile = User(), .target = item.building()});
  // Failing on cost alone is not locked: a building that is merely too dear keeps its place.
  return !result.passed && !result.IsCostRelatedRequirementOnly();
}

// Lifts a test of one item to a whole entry. One item that holds is enough, so a single hidden
// chest takes its whole group out of the list.
auto HasAnyItem(bool (*holds)(const ShopCategoryItem&)) {
  return [holds](const ShopCategoryGroupItem& entry) {
    return std::ranges::any_of(entry.items, holds);
  };
}

void AppendEntryFor(Entries& entries, ShopCategoryItem item) {
  entries.emplace_back().items.push_back(std::move(item));
  // Done once the item lies in its entry, so that the ids just set are linked against the game
  // data.
  veskel::Link(entries.back(), Data().Root());
}

// Only the shop's own items say how their pictures are to be shown. Passing ones are seen whole.
ShopCategoryItem MakePassingItem() {
  ShopCategoryItem item;
  item.scaleToFit = true;
  return item;
}

void AppendLiveChests(Entries& entries, const ShopCategory& category) {
  LiveConfigHandle& live = Online().Live();
  if (!ShopConfigUtils::SellsChests(category) || category.hideTimeLimitedChests ||
      !live.TimeLimitedChestsEnabled()) {
    return;
  }
  for (const liveconfig::TimeLimitedChest* chest : live.GetChestsToShow(category.faction())) {
    ShopCategoryItem item = MakePassingItem();
    item.timeLimitedChestId = chest->id;
    AppendEntryFor(entries, std::move(item));
  }
}

// The recommendation, and then the bundles of the live config.
Entries GetPassingOffers() {
  Entries offers;
  if (const RecommendedBundle* recommended = User().RecommendedBundles().GetBundle()) {
    ShopCategoryItem item = MakePassingItem();
    item.inAppPurchaseBundle_id = recommended->step.bundle_id;
    item.machineLearned = true;
    AppendEntryFor(offers, std::move(item));
  }
  if (!Online().Live().TimeLimitedBundlesEnabled()) return offers;
  for (const BundleVariant variant : GetBundlesToShow(Online().Context())) {
    ShopCategoryItem item = MakePassingItem();
    item.timeLimitedBundleId = variant.offer->id;
    // Kept beside the id so that FindLiveBundle gives back this same variant of the offer.
    item.timeLimitedBundleOverrideIndex = variant.overrideIndex;
    AppendEntryFor(offers, std::move(item));
  }
  return offers;
}

bool MayBuy(const config::ShopChestItem& chest) {
  return Requirements::Eval(chest.purchaseRequirements(), {.profile = User(), .chestItem = &chest});
}

// Whether nobody would take this one: one of the live config sells the same for the same currency,
// and for no more. What can be had once a day he gets besides.
bool IsOnSaleBeside(const Entries& entries, const ShopCategoryItem& item) {
  const config::ShopChestItem* usual = item.chest();
  if (!usual || !usual->cost || ShopConfigUtils::IsScheduled(item)) return false;
  return std::ranges::any_of(entries, [usual](const ShopCategoryGroupItem& entry) {
    if (entry.items.front().timeLimitedChestId.empty()) return false;
    const auto live = GetChestPurchase(entry.items.front());
    // Against a usual price of 100, a live one of 80 or 100 in the same currency hides the usual
    // chest and one of 120 does not. If the player may buy only the usual one, it stays; if he may
    // buy neither, it goes.
    return live && live->chest.chestIds == usual->chestIds && live->chest.cost &&
           live->cost.type == usual->cost->type && live->cost.amount <= usual->cost->amount &&
           (MayBuy(live->chest) || !MayBuy(*usual));
  });
}

}  // namespace

std::vector<const ShopCategory*> GetOfferedShopCategories() {
  auto categories = ShopConfigUtils::GetShopCategories(Online().Context());
  if (!ArePurchasesDisabled()) return categories;
  std::erase_if(categories, [](const ShopCategory* category) {
    return std::ranges::any_of(ShopConfigUtils::GetItems(*category),
                               [](const ShopCategoryItem* item) { return IsSoldForMoney(*item); });
  });
  return categories;
}

Entries GetShopEntries(const ShopCategory& category) {
  Entries entries;
  if (!Session::HasProfile()) return entries;
  AppendLiveChests(entries, category);
  for (const ShopCategoryGroupItem& group : category.groupItems) {
    // all_of holds for an empty group, so that case is ruled out first: other code reads the front
    // item of an entry unchecked. One unfit item drops its whole group.
    if (!group.items.empty() && std::ranges::all_of(group.items, IsItemOk)) {
      entries.push_back(group);
    }
  }
  for (const ShopCategoryItem& item : category.items) {
    if (IsItemOk(item) && !IsOnSaleBeside(entries, item)) AppendEntryFor(entries, item);
  }
  // With purchases disabled IsItemOk has let no such item through, so no passing offers are added
  // either.
  if (std::ranges::any_of(entries, HasAnyItem(IsSoldForMoney))) {
    const Entries offers = GetPassingOffers();
    entries.insert(entries.begin(), offers.begin(), offers.end());
  }
  std::erase_if(entries, HasAnyItem(IsHiddenChest));
  // Stable, so that the entries before and after the split keep their order among themselves. A
  // group with one locked building moves as a whole.
  std::stable_partition(entries.begin(), entries.end(), std::not_fn(HasAnyItem(IsLockedBuilding)));
  return entries;
}

const liveconfig::TimeLimitedChest* FindLiveChest(const ShopCategoryItem& item) {
  if (item.timeLimitedChestId.empty()) return nullptr;
  const auto* chest = Online().Context().Live().GetTimeLimitedChestById(item.timeLimitedChestId);
  // A live chest without a `shopChest` is treated as gone.
  return chest && chest->shopChest ? chest : nullptr;
}

std::optional<BundleVariant> FindLiveBundle(const ShopCategoryItem& item) {
  if (item.timeLimitedBundleId.empty()) return std::nullopt;
  const auto* offer = Online().Context().Live().GetTimeLimitedBundleById(item.timeLimitedBundleId);
  if (!offer) return std::nullopt;
  return BundleVariant{offer, item.timeLimitedBundleOverrideIndex};
}

const UserTimeline* FindUserTimeline(const ShopCategoryItem& item) {
  return User().Timelines().GetTimelineById(item.inAppPurchaseTimeline_id);
}

}  // namespace vorn
