/*
 * Finds the upgrade paths of one faction that the user has locked but could still obtain, and
 * answers with one troop for each. The shop category is looked up once; then canStillGet tests
 * each path, and the survivors are sorted by stars.
 */
#include "screens/army/troops/selector/missing_troops.h"

#include <algorithm>

#include "config/entities/chests.h"
#include "config/entities/troop_progress.h"
#include "config/entities/troops.h"
#include "config/game_data.h"
#include "model/army/troops/player_troops.h"
#include "model/context/model_context.h"
#include "model/profile/player_env.h"
#include "model/profile/player_faction.h"
#include "model/profile/user_profile.h"
#include "model/requirements/requirements.h"
#include "model/shop/shop_config_utils.h"

namespace vorn {
namespace {

// The first tab that sells any crystal may be the other side's.
const config::ShopCategory* FindCrystalShop(ModelContext& context,
                                            const config::FactionConfig& faction) {
  for (const config::ShopCategory* category : ShopConfigUtils::GetShopCategories(context)) {
    const bool isOtherSides = category->faction() && category->faction_id != faction.id;
    if (!isOtherSides && ShopConfigUtils::SellsChests(*category)) return category;
  }
  return nullptr;
}

// A crystal that isn't sold has other ways to him.
bool IsWithheld(ModelContext& context, const config::ShopCategory& shop,
                const config::ClientChestTemplate& chest) {
  // One item that gives the chest and whose requirement fails now is enough, even if another item
  // for it is open.
  return std::ranges::any_of(ShopConfigUtils::GetItems(shop), [&](const auto* item) {
    return item->chest() && ShopConfigUtils::GivesChest(*item->chest(), chest) &&
           !Requirements::Eval(item->requirement(), context);
  });
}

}  // namespace

TroopList FindMissingTroops(UserProfile& user, const config::FactionConfig& faction) {
  const GameData& data = user.Context().Data();
  // A user without a faction has no own side, so the minimum of two stars then applies to
  // whichever faction is asked for.
  const bool isOwnSide = user.Faction().Faction() && user.Faction().Faction()->id == faction.id;
  const config::ShopCategory* shop = FindCrystalShop(user.Context(), faction);

  const auto canStillGet = [&](const config::TroopUpgradePath& line) {
    if (line.hidden || (!isOwnSide && line.troopStars < 2)) return false;
    if (!IsLocked(data, user.Troops().GetTroopLevelByUpgradePathId(line.id).get())) return false;
    const auto chests = GetSourceChests(GetQueryEnv(user), line, &faction);
    // Only the first source chest decides; a later one doesn't save a line whose first is
    // withheld. Without a shop nothing counts as withheld.
    return !chests.empty() && chests.front() &&
           (!shop || !IsWithheld(user.Context(), *shop, *chests.front()));
  };

  TroopList missing;
  for (const config::TroopUpgradePath& line : data.troopUpgradePaths) {
    if (!line.troopIdentity() || line.troopIdentity()->faction_id != faction.id) continue;
    // The first template with the path's id stands for the whole line. A path without templates is
    // passed over.
    const auto troop =
        std::ranges::find(data.troops, line.id, &config::TroopTemplate::troopUpgradePath_id);
    // The result points into the game data, so it must not outlive it.
    if (troop != data.troops.end() && canStillGet(line)) missing.push_back(&*troop);
  }
  // Stable, so equal stars keep the order of the game data: lines A, B and C with 3, 5 and 3 stars
  // come out as B, A, C.
  std::ranges::stable_sort(missing, std::greater(), GetStarRating);
  return missing;
}

}  // namespace vorn
