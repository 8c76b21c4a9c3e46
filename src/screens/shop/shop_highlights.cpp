#include "screens/shop/shop_highlights.h"

#include <algorithm>
#include <utility>

#include "config/access/live_config_handle.h"
#include "config/game_data.h"
#include "config/operations/live_records.h"
#include "foundation/math/constants.h"
#include "foundation/text/lang.h"
#include "model/offers/bundle_contents.h"
#include "model/offers/bundle_view_data.h"
#include "model/offers/user_timelines.h"
#include "model/profile/player_faction.h"
#include "model/profile/user_profile.h"
#include "session/session.h"

namespace vorn {
namespace {

using Highlights = std::vector<ShopHighlightObject>;

std::string TranUnlessEmpty(const std::string& key) {
  return key.empty() ? key : Lang::Tran(key);
}

std::string DescribeBundle(const config::InAppPurchaseBundle& bundle, const std::string& key) {
  return key.find(Constants::AUTOGENERATE_TEXT_PREFIX) == key.npos
             ? TranUnlessEmpty(key)
             : AutoGenerateBundleDescription(User(), bundle, key);
}

void AddBundleHighlight(Highlights& highlights, const config::InAppPurchaseBundle* bundle,
                        ShopHighlightObject highlight) {
  if (!bundle) return;
  highlight.name = TranUnlessEmpty(bundle->calloutText);
  highlight.description = DescribeBundle(*bundle, bundle->description);
  highlight.picture = PortraitOf(bundle->uiImage());
  highlights.push_back(std::move(highlight));
}

void AddLiveHighlight(Highlights& highlights, BundleVariant offer) {
  const BundleViewData view = GetViewData(Data(), offer);
  const config::InAppPurchaseBundle* bundle = Data().GetInAppPurchaseBundleById(view.bundleId);
  if (!bundle) return;
  highlights.push_back({.source = offer,
                        .name = TranUnlessEmpty(view.name),
                        .description = DescribeBundle(*bundle, view.description),
                        .purchasesRemaining = DescribePurchasesRemaining(offer),
                        .picture = IsValid(view.shopImage) ? PortraitOf(view.shopImage)
                                                           : PortraitOf(bundle->uiImage()),
                        .faction = Data().GetFactionConfigById(view.uiFactionOverride),
                        .endTime = UnixMsToDateTime(static_cast<int64_t>(offer.offer->endTime))});
}

void AddPersonalHighlight(Highlights& highlights) {
  UserRecommendedBundles& recommendations = User().RecommendedBundles();
  if (const auto* offer = recommendations.ValidForUse() ? recommendations.GetBundle() : nullptr) {
    AddBundleHighlight(highlights, offer->step.bundle(),
                       {.source = *offer, .endTime = offer->visibleEnd});
  } else if (const auto* timeline = User().Timelines().GetTimelineWithBundleEndingSoonest()) {
    AddBundleHighlight(highlights, timeline->Bundle(),
                       {.source = &timeline->Template(), .endTime = timeline->NextEvent()});
  }
}

void AddCrystalHighlight(Highlights& highlights, const config::ShopHighlightedItem& item) {
  const config::FactionConfig* faction = User().Faction().Faction();
  if (!item.chestId() || !faction) return;
  const auto details =
      std::find_if(item.factionDetails.rbegin(), item.factionDetails.rend(),
                   [&](const auto& each) { return each.faction_id == faction->id; });
  if (details == item.factionDetails.rend()) return;
  const config::TroopUpgradePath* line = details->upgradePath();
  const config::TroopIdentityTemplate* troop = line ? line->troopIdentity() : nullptr;
  const bool namesTroop = details->bodyText.empty() && troop;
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
  if (Online().Live().TimeLimitedBundlesEnabled()) {
    for (const BundleVariant offer : GetBundlesToShow(Online().Context())) {
      AddLiveHighlight(highlights, offer);
    }
  }
  AddPersonalHighlight(highlights);
  for (const auto& item : Data().shopChestHighlights) AddCrystalHighlight(highlights, item);

  // A timeline takes some seconds to notice that its offer is over.
  std::erase_if(highlights, [now = Online().Context().Now()](const ShopHighlightObject& each) {
    return each.endTime && *each.endTime <= now;
  });
  return highlights;
}

std::string DescribePurchasesRemaining(BundleVariant offer) {
  const int64_t remaining = GetNumTimeLimitedBundlePurchasesRemaining(Online().Context(), offer);
  if (remaining <= 0) return {};
  return Lang::Tran("bundle-purchases-remaining", {{"remaining", std::to_string(remaining)}},
                    "[remaining] Purchases Remaining");
}

}  // namespace vorn
