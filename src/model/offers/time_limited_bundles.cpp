/*
 * Decides which time-limited offers of the live config the user gets to see, and whether he may
 * still buy them. GetBundlesToShow splits an offer into variants, one for each requirement
 * override or a single plain one, and puts each through ShouldBundleBeDisplayed. That checks the
 * time, the override, the client, the bundle's own requirement and the purchase count. Nothing is
 * stored here: the count is a player statistic, found by a name built from the ids of offer and
 * bundle.
 */
#include "model/offers/time_limited_bundles.h"

#include <fmt/core.h>
#include <algorithm>
#include <utility>

#include "config/game_data.h"
#include "config/operations/live_records.h"
#include "model/context/model_context.h"
#include "model/profile/player_stats.h"
#include "model/profile/user_profile.h"
#include "model/requirements/requirements.h"
#include "records/config/live.h"

namespace vorn {
namespace {

using liveconfig::TimeLimitedBundle;
using RequirementOverride = liveconfig::TimeLimitedBundleRequirementOverride;

// All must hold, but one that the config lacks does.
bool PassesShowRequirements(ModelContext& context, const RequirementOverride* alternative) {
  // Null gives false, while an alternative with an empty list passes, as all_of holds for no
  // elements.
  return alternative && std::ranges::all_of(alternative->showRequirements, [&](const auto& id) {
           return Requirements::Eval(context.Data().GetRequirementById(id), context);
         });
}

// One is enough, but not one that the config lacks.
bool IsForThisPlatform(ModelContext& context, const TimeLimitedBundle& offer) {
  return offer.platformRequirements.empty() ||
         std::ranges::any_of(offer.platformRequirements, [&](const auto& id) {
           // Eval would let a missing requirement pass, so it is ruled out first. Otherwise an
           // unknown id would open the offer to all platforms.
           const config::RequirementTemplate* requirement = context.Data().GetRequirementById(id);
           return requirement && Requirements::Eval(requirement, context);
         });
}

bool IsForThisClient(ModelContext& context, const TimeLimitedBundle& offer) {
  return CountryValid(context.device.country, offer.countries) &&
         (offer.abTestGroup.empty() ||
          offer.abTestGroup == context.Data().Globals().abTestTrackerGroup4) &&
         IsForThisPlatform(context, offer);
}

}  // namespace

const RequirementOverride* BundleVariant::GetRequirementOverride() const {
  const auto& alternatives = offer->requirementOverrides;
  // With two alternatives, 0 and 1 exist, while -1 and 2 give null. cmp_less compares signed with
  // unsigned by value.
  const bool exists = overrideIndex >= 0 && std::cmp_less(overrideIndex, alternatives.size());
  return exists ? &alternatives[overrideIndex] : nullptr;
}

// An index that the offer lacks falls back to the offer's own bundle, just as -1 does.
const std::string& BundleVariant::BundleId() const {
  const RequirementOverride* alternative = GetRequirementOverride();
  return alternative ? alternative->bundle : offer->bundle;
}

std::vector<BundleVariant> CreateAllVariants(const TimeLimitedBundle& offer) {
  if (offer.requirementOverrides.empty()) return {BundleVariant{&offer}};
  std::vector<BundleVariant> variants;
  for (int32_t i = 0; std::cmp_less(i, offer.requirementOverrides.size()); ++i) {
    variants.push_back({&offer, i});
  }
  return variants;
}

// ---- What is on offer now ----

std::vector<BundleVariant> GetBundlesToShow(ModelContext& context) {
  std::vector<BundleVariant> shown;
  // By reference, since the variants keep the address of the offer. A copy made for the loop would
  // leave them dangling.
  for (const TimeLimitedBundle& offer : context.Live().timeLimitedBundles) {
    for (const BundleVariant variant : CreateAllVariants(offer)) {
      if (ShouldBundleBeDisplayed(context, variant)) shown.push_back(variant);
    }
  }
  return shown;
}

std::optional<BundleVariant> GetBundleToShowOnHud(ModelContext& context) {
  const std::vector<BundleVariant> shown = GetBundlesToShow(context);
  return shown.empty() ? std::nullopt : std::optional(shown.front());
}

bool ShouldBundleBeDisplayed(ModelContext& context, BundleVariant variant) {
  const TimeLimitedBundle& offer = *variant.offer;
  if (offer.liveStatus != liveconfig::LiveStatus::Live ||
      !IsWithin(context.Now(), offer.startTime, offer.endTime)) {
    return false;
  }
  // The plain variant has no show requirements. An index out of range ends here, because its
  // override is null.
  if (variant.overrideIndex != -1 &&
      !PassesShowRequirements(context, variant.GetRequirementOverride())) {
    return false;
  }
  const config::InAppPurchaseBundle* bundle =
      context.Data().GetInAppPurchaseBundleById(variant.BundleId());
  // The null check must stay in front, as the bundle's requirement is read next.
  return bundle && IsForThisClient(context, offer) &&
         Requirements::Eval(bundle->requirement(), context) &&
         AllowedToPurchaseTimeLimitedBundleFromCount(context, variant);
}

// ---- Purchases ----

std::string GetTimeLimitedBundleStatName(std::string_view offerId,
                                         std::string_view inAppPurchaseBundleId) {
  // Offer "a" with bundle "b" gives "buy-timed-bundle-a-b"; without a bundle id the second dash
  // goes too. Counts are stored under this name, so another format would start them again from 0.
  return fmt::format("buy-timed-bundle-{}{}{}", offerId, inAppPurchaseBundleId.empty() ? "" : "-",
                     inAppPurchaseBundleId);
}

int64_t GetNumTimeLimitedBundlePurchases(const ModelContext& context, BundleVariant variant) {
  if (!context.user) return 0;
  return context.user->Stats().GetStat(
      GetTimeLimitedBundleStatName(variant.offer->id, variant.BundleId()));
}

int64_t GetNumTimeLimitedBundlePurchasesRemaining(const ModelContext& context,
                                                  BundleVariant variant) {
  const int32_t allowed = variant.offer->numberOfPurchasesAllowed;
  if (allowed < 1) return 0;
  // With 3 allowed, a count of 1 leaves 2. A count of 5, as after the limit was lowered, leaves 0
  // and not -2.
  return allowed -
         std::clamp<int64_t>(GetNumTimeLimitedBundlePurchases(context, variant), 0, allowed);
}

bool AllowedToPurchaseTimeLimitedBundleFromCount(const ModelContext& context,
                                                 BundleVariant variant) {
  // The limit has to be looked at first: the remaining number is 0 both for an unlimited offer and
  // for one that is used up.
  return variant.offer->numberOfPurchasesAllowed < 1 ||
         GetNumTimeLimitedBundlePurchasesRemaining(context, variant) > 0;
}

}  // namespace vorn
