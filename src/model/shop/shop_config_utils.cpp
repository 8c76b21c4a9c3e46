/*
 * Finds tabs and entries of the shop in the config for the present user. GetVisibleCategories
 * filters and sorts the tabs, and the searches for a chest, a building or a purchase bundle walk
 * such a list from the front, so its order decides which match is found first. The results point
 * into the config data and hold only as long as that does.
 */
#include "model/shop/shop_config_utils.h"

#include <algorithm>

#include "config/entities/entity_common.h"
#include "config/entities/same_record.h"
#include "config/game_data.h"
#include "foundation/collections/lists.h"
#include "model/context/model_context.h"
#include "model/profile/player_faction.h"
#include "model/requirements/requirements.h"

namespace vorn::ShopConfigUtils {
namespace {

using config::ShopCategory;
using config::ShopCategoryItem;
using config::ShopCategoryType;

int64_t GetSortValue(const ModelContext& context, const ShopCategory& category) {
  // Without a user no tab counts as the other side's.
  const bool otherSidesCrystals =
      category.categoryType == ShopCategoryType::ShopCategoryTypeCrystal && context.user &&
      !SameRecord(category.faction(), GetUserFaction(context));
  // Steps of ten leave room between the types: for a type of value 3, his own side's crystals get
  // 30 and the other side's 35, while value 4 starts at 40.
  return 10 * static_cast<int64_t>(category.categoryType) + (otherSidesCrystals ? 5 : 0);
}

template <class IsWanted>
std::vector<const ShopCategory*> GetVisibleCategories(ModelContext& context, IsWanted isWanted) {
  std::vector<const ShopCategory*> categories;
  for (const ShopCategory& category : context.Data().shopCategories) {
    if (isWanted(category.categoryType) &&
        Requirements::Eval(category.visibilityrequirement(), context)) {
      categories.push_back(&category);
    }
  }
  // The sort is stable, so tabs with equal values keep the order of the config.
  std::ranges::stable_sort(categories, {},
                           [&](const ShopCategory* each) { return GetSortValue(context, *each); });
  return categories;
}

}  // namespace

std::vector<const ShopCategory*> GetShopCategories(ModelContext& context) {
  // The flag hides the raid tabs here, and so from the searches that go through this list.
  const bool raidShopIsOpen = context.IsFeatureEnabled(ClientFeatureType::DorvatStore);
  return GetVisibleCategories(context, [raidShopIsOpen](ShopCategoryType type) {
    return raidShopIsOpen || type != ShopCategoryType::ShopCategoryRaid;
  });
}

std::vector<const ShopCategory*> GetShopCategoriesByType(ModelContext& context,
                                                         ShopCategoryType type) {
  // The raid flag isn't consulted: asking for the raid type gives its visible tabs whether the
  // flag is on or off.
  return GetVisibleCategories(context, [type](ShopCategoryType each) { return each == type; });
}

const ShopCategory* GetChestShopCategory(ModelContext& context, std::string_view chestId) {
  // Without a chestId the first tab with a chest wins; the sorting puts his own side's crystals
  // before the other side's.
  for (const ShopCategory* category : GetShopCategories(context)) {
    if (SellsChests(*category, chestId)) return category;
  }
  return nullptr;
}

const ShopCategory* GetIAPShopCategory(ModelContext& context) {
  for (const ShopCategory* category : GetShopCategories(context)) {
    for (const ShopCategoryItem* item : GetItems(*category)) {
      if (item->inAppPurchaseBundle()) return category;
    }
  }
  return nullptr;
}

std::vector<const ShopCategoryItem*> GetItems(const ShopCategory& category) {
  std::vector<const ShopCategoryItem*> items;
  // Grouped entries come before the loose ones, which also settles which of two fitting offers
  // GetShopChestItem gives.
  for (const config::ShopCategoryGroupItem& group : category.groupItems) {
    for (const ShopCategoryItem& item : group.items) items.push_back(&item);
  }
  for (const ShopCategoryItem& item : category.items) items.push_back(&item);
  return items;
}

const config::BuildingTemplate* GetBuildingOnSale(const ShopCategoryItem& item,
                                                  ModelContext& context) {
  const config::BuildingTemplate* building = item.building();
  // This tests the requirement of the entry; whether the building itself can be built is left to
  // the caller.
  const bool isShown =
      building && !HasTag(building, "hidden") && Requirements::Eval(item.requirement(), context);
  return isShown ? building : nullptr;
}

std::vector<const config::BuildingTemplate*> GetBuildingsOnSale(ModelContext& context) {
  std::vector<const config::BuildingTemplate*> buildings;
  for (const ShopCategory* category : GetShopCategories(context)) {
    for (const ShopCategoryItem* item : GetItems(*category)) {
      // A building that two entries offer appears twice.
      if (const auto* building = GetBuildingOnSale(*item, context)) buildings.push_back(building);
    }
  }
  return buildings;
}

bool SellsChests(const ShopCategory& category, std::string_view chestId) {
  return std::ranges::any_of(GetItems(category), [chestId](const ShopCategoryItem* item) {
    // The id compared is the offer's own, not one from its chestIds.
    return item->chest() && (chestId.empty() || item->chest()->id == chestId);
  });
}

bool IsScheduled(const ShopCategoryItem& item) {
  // A cooldown alone isn't enough, as a purchase is entered in the schedule under the itemId.
  return item.scheduledCoolDownInHours != 0 && !item.itemId.empty();
}

bool GivesChest(const config::ShopChestItem& offer, const config::ClientChestTemplate& chest) {
  // If a chest A has an override B for one faction, an offer that lists just B still gives A.
  return Contains(offer.chestIds, chest.chest) ||
         std::ranges::any_of(chest.factionOverrides, [&](const auto& ofFaction) {
           return Contains(offer.chestIds, ofFaction.chest);
         });
}

const config::ShopChestItem* GetShopChestItem(ModelContext& context,
                                              const config::ClientChestTemplate* chest) {
  if (!chest) return nullptr;
  for (const ShopCategory* category : GetShopCategories(context)) {
    for (const ShopCategoryItem* item : GetItems(*category)) {
      if (item->chest() && GivesChest(*item->chest(), *chest)) return item->chest();
    }
  }
  return nullptr;
}

bool IsKnown(const GameData& data, const config::ShopChestItem& offer) {
  // An offer without a clientChest of its own is matched against the whole list, faction overrides
  // included.
  return offer.clientChest() || std::ranges::any_of(data.clientChests, [&](const auto& chest) {
           return GivesChest(offer, chest);
         });
}

}  // namespace vorn::ShopConfigUtils
