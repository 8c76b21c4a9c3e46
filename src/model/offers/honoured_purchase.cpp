/*
 * Books a purchase that has been honoured into the player's statistics. Money is counted first,
 * for any known sku; then the purchase goes either to the timelines and recommended bundles or, if
 * it names an offer, to that offer's own counter.
 */
#include "model/offers/honoured_purchase.h"

#include "config/game_data.h"
#include "foundation/collections/lists.h"
#include "model/context/model_context.h"
#include "model/offers/time_limited_bundles.h"
#include "model/offers/user_recommended_bundles.h"
#include "model/offers/user_timelines.h"
#include "model/profile/player_stats.h"
#include "model/profile/user_profile.h"
#include "records/config/live.h"
#include "records/net/base_ops.h"

namespace vorn {
namespace {

void CountMoneySpent(PlayerStats& stats, int64_t cents) {
  stats.AddStat("iap-spend", cents);
  stats.AddStat("iap-count", 1);
  // Both totals must be raised before this: a first purchase then divides by 1, not 0. After 500
  // and 300 cents the mean is 800 / 2 = 400.
  stats.SetStat("mean-iap-spend", stats.GetStat("iap-spend") / stats.GetStat("iap-count"));
  if (stats.GetStat("best-iap-spend") < cents) stats.SetStat("best-iap-spend", cents);
}

// Which of the offer's alternatives he has bought; empty if nothing tells.
std::string FindBundleId(ModelContext& context, const commands::ConsumePurchaseResult& purchase) {
  if (!purchase.bundleId.empty()) return purchase.bundleId;
  // Without a bundle id, the first variant on show that belongs to this offer and has the
  // purchased sku is taken.
  for (const BundleVariant shown : GetBundlesToShow(context)) {
    const auto* bundle = context.Data().GetInAppPurchaseBundleById(shown.BundleId());
    if (shown.offer->id == purchase.timeLimitedBundleId && PaysFor(purchase, *bundle)) {
      return bundle->id;
    }
  }
  return {};
}

}  // namespace

bool PaysFor(const commands::ConsumePurchaseResult& purchase,
             const config::InAppPurchaseBundle& bundle) {
  // A bundle id decides alone when there is one, which tells apart two bundles sold under the same
  // sku.
  return purchase.bundleId.empty() ? bundle.sku_id == purchase.sku : bundle.id == purchase.bundleId;
}

void CountHonouredPurchase(UserProfile& user, const commands::ConsumePurchaseResult& purchase) {
  ModelContext& context = user.Context();
  const config::InAppPurchaseSku* sku = context.Data().GetInAppPurchaseSkuById(purchase.sku);
  // An unknown sku has no price to count, and the purchase then reaches neither the timelines nor
  // an offer's counter.
  if (!sku) return;
  CountMoneySpent(user.Stats(), sku->nominalUsdCentsValue);

  const std::string& offerId = purchase.timeLimitedBundleId;
  if (offerId.empty()) {
    user.Timelines().OnBundlePurchased(purchase);
    // Both are told of each purchase outside an offer.
    user.RecommendedBundles().OnBundlePurchased(purchase);
  } else if (Find(context.Live().timeLimitedBundles,
                  [&](const auto& offer) { return offer.id == offerId; })) {
    user.Stats().AddStat(GetTimeLimitedBundleStatName(offerId, FindBundleId(context, purchase)), 1);
  }
}

}  // namespace vorn
