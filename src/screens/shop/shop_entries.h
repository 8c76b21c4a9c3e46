// What the shop lists: the categories of its front page, and the entries of one of them in their
// order, with the offers of the live config among those of the game's.
#pragma once

#include <optional>
#include <vector>

#include "model/offers/time_limited_bundles.h"
#include "records/config/meta.h"

namespace vorn {

class UserTimeline;

// Where purchases for money are switched off, without those that hold any.
std::vector<const config::ShopCategory*> GetOfferedShopCategories();

// Each has at least one item. Buildings that no money would buy now come last.
std::vector<config::ShopCategoryGroupItem> GetShopEntries(const config::ShopCategory& category);

// ---- What an item names outside the game config; none if it names none, or that is gone ----

const liveconfig::TimeLimitedChest* FindLiveChest(const config::ShopCategoryItem& item);
std::optional<BundleVariant> FindLiveBundle(const config::ShopCategoryItem& item);
const UserTimeline* FindUserTimeline(const config::ShopCategoryItem& item);

}  // namespace vorn
