// The shop as the user sees it: its tabs in their order, what they sell, and where a chest is sold.
#pragma once

#include <string_view>
#include <vector>

#include "records/config/enums.h"
#include "records/forward.h"

namespace vorn {

class GameData;
class ModelContext;

namespace ShopConfigUtils {

// ---- The tabs ----

// Sorted by type, the crystals of the user's faction before the others; else as in the config.
std::vector<const config::ShopCategory*> GetShopCategories(ModelContext& context);
// These include the raid shop even while its feature is off.
std::vector<const config::ShopCategory*> GetShopCategoriesByType(ModelContext& context,
                                                                 config::ShopCategoryType type);

// The first tab with such an entry, or null. An empty `chestId` stands for any chest.
const config::ShopCategory* GetChestShopCategory(ModelContext& context,
                                                 std::string_view chestId = {});
const config::ShopCategory* GetIAPShopCategory(ModelContext& context);

// ---- Their entries ----

// Those of its groups first, then the single ones.
std::vector<const config::ShopCategoryItem*> GetItems(const config::ShopCategory& category);

// The building that the entry sells to the user, or null; also null while his shop doesn't show it.
const config::BuildingTemplate* GetBuildingOnSale(const config::ShopCategoryItem& item,
                                                  ModelContext& context);
// All that his shop shows, in its order.
std::vector<const config::BuildingTemplate*> GetBuildingsOnSale(ModelContext& context);

bool SellsChests(const config::ShopCategory& category, std::string_view chestId = {});
// Whether it can be had again only after a while.
bool IsScheduled(const config::ShopCategoryItem& item);

// In the kind of any faction.
bool GivesChest(const config::ShopChestItem& offer, const config::ClientChestTemplate& chest);
// The first offer that does; null when there is none.
const config::ShopChestItem* GetShopChestItem(ModelContext& context,
                                              const config::ClientChestTemplate* chest);
// Whether the config has what is on offer. Else nothing could be said of it, and it isn't shown.
bool IsKnown(const GameData& data, const config::ShopChestItem& offer);

}  // namespace ShopConfigUtils
}  // namespace vorn
