/*
 * Decides entry by entry whether an item deserves a badge, then adds them up over a tab or over
 * the whole shop. Buildings and chests go by different rules, and a scheduled chest by its
 * readiness instead of its price. The counts are worked out from the user's present state and not
 * stored here, so a number holds only until that state changes.
 */
#include "model/shop/shop_badges.h"

#include <algorithm>
#include <utility>

#include "config/game_data.h"
#include "model/context/model_context.h"
#include "model/offers/user_scheduled_items.h"
#include "model/profile/user_profile.h"
#include "model/requirements/requirements.h"
#include "model/shop/shop_config_utils.h"

namespace vorn::ShopConfigUtils {
namespace {

bool IsPremium(const config::Resource& cost) {
  return cost.type == config::ResourceType::Premium;
}

bool IsBuildingWorthALook(UserProfile& user, const config::BuildingTemplate& building) {
  // One premium cost among several is enough to rule the building out.
  if (std::ranges::any_of(building.costs, IsPremium)) return false;
  const auto result = Requirements::EvalBuilding({.profile = user, .target = &building});
  // A lack of resources doesn't matter here, but another unmet requirement does.
  return result.passed || result.IsCostRelatedRequirementOnly();
}

bool IsChestWorthALook(UserProfile& user, const config::ShopCategoryItem& item) {
  const config::ShopChestItem* offer = item.chest();
  if (!offer || !IsKnown(user.Context().Data(), *offer)) return false;
  if (!Requirements::Eval(item.requirement(), {user})) return false;
  // Readiness alone decides; the price and the purchase requirements below are for chests without
  // a schedule.
  if (IsScheduled(item)) return user.ScheduledItems().IsItemReady(item);
  if (offer->cost && IsPremium(*offer->cost)) return false;
  // Unlike a building, a chest must be affordable, so its cost is part of the test.
  const PredicatePtr canBuy = Requirements::GetCombinedPredicate(
      offer->purchaseRequirements(), offer->cost.get(), /*ignorePremiumConfirmation=*/true, user);
  return Requirements::Eval(canBuy, {.profile = user, .chestItem = offer}).passed;
}

}  // namespace

int32_t GetRoosterCountForItem(UserProfile& user, const config::ShopCategoryItem& item) {
  // An entry with neither a building nor a chest ends up here as well and gives 0.
  if (!item.building()) return IsChestWorthALook(user, item);
  const config::BuildingTemplate* building = GetBuildingOnSale(item, user.Context());
  return building && IsBuildingWorthALook(user, *building);
}

int32_t GetRoosterCountForShopCategory(UserProfile& user, const config::ShopCategory* category) {
  if (!category || !Requirements::Eval(category->requirement(), {user})) return 0;
  int32_t count = 0;
  for (const auto* item : GetItems(*category)) count += GetRoosterCountForItem(user, *item);
  return count;
}

int32_t GetRoosterCountForChestShopCategory(UserProfile& user) {
  return GetRoosterCountForShopCategory(user, GetChestShopCategory(user.Context()));
}

int32_t GetFreeCrystalCount(UserProfile& user) {
  const config::ShopCategory* category = GetChestShopCategory(user.Context());
  if (!category || !Requirements::Eval(category->requirement(), {user})) return 0;
  const auto isFree = [&user](const config::ShopCategoryItem* item) {
    return IsScheduled(*item) && IsChestWorthALook(user, *item);
  };
  return static_cast<int32_t>(std::ranges::count_if(GetItems(*category), isFree));
}

int32_t GetShopRoosterCount(UserProfile& user) {
  int32_t count = 0;
  bool chestsCounted = false;
  for (const config::ShopCategory* category : GetShopCategories(user.Context())) {
    // The first tab that sells chests sets the flag even if it adds 0 itself. Tabs with 3 for
    // chests, 2 for buildings and 3 for chests again give 5.
    if (SellsChests(*category) && std::exchange(chestsCounted, true)) continue;
    count += GetRoosterCountForShopCategory(user, category);
  }
  return count;
}

std::vector<FreeCrystalTime> GetTimesWhenFreeCrystalsBecomeAvailable(const UserProfile& user) {
  const config::ShopCategory* category = GetChestShopCategory(user.Context());
  if (!category) return {};
  const UserScheduledItems& schedule = user.ScheduledItems();
  std::vector<FreeCrystalTime> times;
  for (const config::ShopCategoryItem* item : GetItems(*category)) {
    if (item->chest() && IsScheduled(*item) && !schedule.IsItemReady(*item)) {
      // The pointer refers to the config's own entry, which has to outlive the list.
      times.push_back({item, schedule.GetNextAvailableTime(*item)});
    }
  }
  return times;
}

}  // namespace vorn::ShopConfigUtils
