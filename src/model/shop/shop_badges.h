// What in the shop is worth the user's look: the numbers on its badges ("roosters"), and when the
// free crystals are back.
#pragma once

#include <cstdint>
#include <vector>

#include "foundation/time/date_time.h"
#include "records/forward.h"

namespace vorn {

class UserProfile;

namespace ShopConfigUtils {

// 1 for a building that could be built but for its price, a free crystal that is ready, and a chest
// that the user can afford. What costs premium currency never counts.
int32_t GetRoosterCountForItem(UserProfile& user, const config::ShopCategoryItem& item);
// The sum over its entries; 0 for null and for a tab that can't be opened.
int32_t GetRoosterCountForShopCategory(UserProfile& user, const config::ShopCategory* category);
int32_t GetRoosterCountForChestShopCategory(UserProfile& user);
// Those that can be claimed now, for the bridge's sign and panel. Their dialog's badge has the
// count above, with what the user could pay for.
int32_t GetFreeCrystalCount(UserProfile& user);
// Of the whole shop. Of the tabs that sell chests only the first counts: the others repeat it.
int32_t GetShopRoosterCount(UserProfile& user);

struct FreeCrystalTime {
  const config::ShopCategoryItem* item;
  DateTime availableAt;
};
// Of those that aren't ready now, in the order of the shop.
std::vector<FreeCrystalTime> GetTimesWhenFreeCrystalsBecomeAvailable(const UserProfile& user);

}  // namespace ShopConfigUtils
}  // namespace vorn
