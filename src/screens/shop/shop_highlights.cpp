/*
 * Gathers the featured entries in a fixed order: first one for each offer from CollectOffers, then
 * those of the config's chest highlights that fit the user's faction. MakeHighlight turns an offer
 * into an entry, and AddCrystalHighlight appends one for a chest or silently skips it. Both read
 * the user, so without a profile the list stays empty.
 */
#include "screens/shop/shop_highlights.h"

#include <algorithm>
#include <utility>

#include "config/game_data.h"
#include "config/language/text_fields.h"
#include "config/operations/live_records.h"
#include "model/offers/bundle_contents.h"
#include "model/offers/bundle_view_data.h"
#include "model/profile/player_faction.h"
#include "model/profile/user_profile.h"
#include "model/shop/shop_config_utils.h"
#include "session/session.h"

namespace vorn {
namespace {

using Highlights = std::vector<ShopHighlightObject>;

ShopHighlightObject MakeHighlight(const Offer& offer) {
  const config::InAppPurchaseBundle& bundle = *offer.bundle;
  ShopHighlightObject highlight{.source = offer,
                                .picture = PortraitOf(bundle.uiImage()),
                                .faction = offer.Faction(),
                                .endTime = offer.end};
  // An offer with no live part is described from its bundle alone, and purchasesRemaining stays
  // empty.
  if (!offer.live) {
    highlight.name = TranUnlessEmpty(bundle.calloutText);
    highlight.description = DescribeBundle(User(), bundle, bundle.description);
    return highlight;
  }
  const BundleViewData view = GetViewData(Data(), *offer.live);
  highlight.name = TranUnlessEmpty(view.name);
  highlight.description = DescribeBundle(User(), bundle, view.description);
  highlight.purchasesRemaining = DescribePurchasesRemaining(*offer.live);
  // The bundle's own picture, set above, remains unless the live offer brings a valid one.
  if (IsValid(view.shopImage)) highlight.picture = PortraitOf(view.shopImage);
  return highlight;
}

void AddCrystalHighlight(Highlights& highlights, const config::ShopHighlightedItem& item) {
  const config::FactionConfig* faction = User().Faction().Faction();
  if (!item.chestId() || !ShopConfigUtils::IsKnown(Data(), *item.chestId()) || !faction) return;
  // The search runs from the back, so if the user's faction is listed twice the later entry wins.
  const auto details =
      std::find_if(item.factionDetails.rbegin(), item.factionDetails.rend(),
                   [&](const auto& each) { return each.faction_id == faction->id; });
  if (details == item.factionDetails.rend()) return;
  const config::TroopUpgradePath* line = details->upgradePath();
  const config::TroopIdentityTemplate* troop = line ? line->troopIdentity() : nullptr;
  // The troop's name stands in only where the body text is empty and the upgrade path leads to a
  // troop.
  const bool namesTroop = details->bodyText.empty() && troop;
  // The source points at the config's own item, so the entry must not outlive that config. The
  // faction stays null, which means the user's.
  highlights.push_back(
      {.source = &item,
       .name = TranUnlessEmpty(details->headline),
       .description = TranUnlessEmpty(namesTroop ? troop->name : details->bodyText),
       .picture = PortraitOf(details->uiImage()),
       .stars = line ? line->troopStars : 0,
       .secondsInterval = item.secondsInterval});
}

}  // namespace

Highlights CollectShopHighlights() {
  Highlights highlights;
  if (!Session::HasProfile()) return highlights;
  for (const Offer& offer : CollectOffers(/*timelinesMakeRoom=*/false)) {
    highlights.push_back(MakeHighlight(offer));
  }
  for (const auto& item : Data().shopChestHighlights) AddCrystalHighlight(highlights, item);
  return highlights;
}

}  // namespace vorn
