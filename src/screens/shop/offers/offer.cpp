/*
 * Turns three sources of offers into one Offer value, and answers from it what to show, whether it
 * still stands and how to buy it. The methods choose their source in a fixed order: the live
 * variant if there is one, then the timeline id, and otherwise the recommendation. CollectOffers
 * builds the list through the Of overloads, which return nothing where there is no bundle to sell.
 * Since an Offer may be kept for a while, Stands looks its source up again in the current data,
 * and Buy asks it before it starts a purchase.
 */
#include "screens/shop/offers/offer.h"

#include "config/access/live_config_handle.h"
#include "config/game_data.h"
#include "config/language/text_fields.h"
#include "engine/scene/scene.h"
#include "foundation/text/lang.h"
#include "model/offers/bundle_view_data.h"
#include "model/offers/user_recommended_bundles.h"
#include "model/offers/user_timeline.h"
#include "model/offers/user_timelines.h"
#include "platform/analytics/analytics.h"
#include "records/config/live.h"
#include "records/config/meta.h"
#include "screens/shop/store/vorn_iap.h"
#include "session/session.h"

namespace vorn {
namespace {

const std::string& FirstFilled(const std::string& first, const std::string& second) {
  return first.empty() ? second : first;
}

BundleViewData ViewOf(const Offer& offer) {
  return offer.live ? GetViewData(Data(), *offer.live) : GetViewData(offer.bundle);
}

// The live config that it came from may have been replaced, and the offer withdrawn with it.
bool StillSells(BundleVariant variant) {
  // The lookup goes by id, and the variant is then rebuilt with the same override index. If that
  // index now leads to another bundle, the ids differ and the offer no longer stands, so the
  // player can't buy something other than what he was shown.
  const auto* offerNow = Online().Context().Live().GetTimeLimitedBundleById(variant.offer->id);
  if (!offerNow) return false;
  const BundleVariant variantNow{offerNow, variant.overrideIndex};
  return variantNow.BundleId() == variant.BundleId() &&
         ShouldBundleBeDisplayed(Online().Context(), variantNow);
}

}  // namespace

// ---- Where it comes from ----

std::optional<Offer> Offer::Of(BundleVariant live) {
  const auto* bundle = Data().GetInAppPurchaseBundleById(GetViewData(Data(), live).bundleId);
  if (!bundle) return std::nullopt;
  return Offer{.bundle = bundle,
               .end = UnixMsToDateTime(static_cast<int64_t>(live.offer->endTime)),
               .live = live};
}

std::optional<Offer> Offer::Of(const RecommendedBundle& recommended) {
  if (!recommended.HasValidBundle()) return std::nullopt;
  Offer offer{.bundle = recommended.step.bundle()};
  // Without a set time the end stays empty, and whoever shows the offer hides the countdown.
  if (recommended.HasTimeSet()) offer.end = recommended.visibleEnd;
  return offer;
}

std::optional<Offer> Offer::Of(const UserTimeline& timeline) {
  if (!timeline.IsOffering()) return std::nullopt;
  return Offer{.bundle = timeline.Bundle(),
               .end = timeline.NextEvent(),
               .timelineId = timeline.Template().id};
}

// The live bundles come first, in the order of GetBundlesToShow, followed by at most one more: the
// recommendation or, failing that, the timeline that ends soonest.
std::vector<Offer> CollectOffers(bool timelinesMakeRoom) {
  std::vector<Offer> offers;
  const auto add = [&offers](const std::optional<Offer>& offer) {
    if (offer) offers.push_back(*offer);
  };
  if (!Session::HasProfile()) return offers;
  const DeviceFacts& device = Online().Context().device;
  const bool hasLive = Online().Live().TimeLimitedBundlesEnabled();
  if (device.resolve(Data().Features().disableIAPs)) return offers;
  // With the live bundles off, the feature for timelines decides about recommendations too: if
  // both are off, the list is empty.
  if (!hasLive && !device.resolve(Data().Features().bundleTimelines)) return offers;
  if (hasLive) {
    for (const BundleVariant live : GetBundlesToShow(Online().Context())) add(Offer::Of(live));
  }
  UserRecommendedBundles& recommendations = User().RecommendedBundles();
  const bool isExpected = recommendations.ValidForUse();
  const RecommendedBundle* recommended = isExpected ? recommendations.GetBundle() : nullptr;
  const UserTimeline* timeline = User().Timelines().GetTimelineWithBundleEndingSoonest();
  // A valid recommendation wins over the timeline. If one is expected but has no valid bundle yet,
  // the timeline is held back while timelinesMakeRoom is true, and is added when it is false. If
  // none is expected, the timeline is added either way.
  if (recommended && recommended->HasValidBundle()) {
    add(Offer::Of(*recommended));
  } else if (timeline && !(isExpected && timelinesMakeRoom)) {
    add(Offer::Of(*timeline));
  }
  return offers;
}

std::string DescribePurchasesRemaining(BundleVariant offer) {
  const int64_t remaining = GetNumTimeLimitedBundlePurchasesRemaining(Online().Context(), offer);
  if (remaining <= 0) return {};
  return Lang::Tran("bundle-purchases-remaining", {{"remaining", std::to_string(remaining)}},
                    "[remaining] Purchases Remaining");
}

// ---- Buying ----

bool Offer::Stands() const {
  if (live) return StillSells(*live);
  if (!timelineId.empty()) {
    const UserTimeline* timeline = User().Timelines().GetTimelineById(timelineId);
    // A timeline that has moved on to another step may be offering again, but with a different
    // bundle. The comparison keeps the old offer from standing for the new one.
    return timeline && timeline->IsOffering() && timeline->Bundle() == bundle;
  }
  const RecommendedBundle* recommended = User().RecommendedBundles().GetBundle();
  return recommended && recommended->step.bundle() == bundle;
}

void Offer::Buy(const std::string& trafficSource) const {
  if (!Stands()) return;
  // The timeline is looked up anew by its id, because an Offer keeps no pointer to it.
  Service<VornIAP>().StartPurchase(
      *bundle,
      {.title = Title(),
       .trafficSource = trafficSource,
       .timeline = timelineId.empty() ? nullptr : User().Timelines().GetTimelineById(timelineId),
       .offer = live ? live->offer : nullptr});
}

// ---- What it says ----

std::string Offer::Title() const {
  return TranUnlessEmpty(live ? ViewOf(*this).dialogTitle : bundle->bundleName);
}

std::string Offer::Headline() const {
  if (!live) return TranUnlessEmpty(bundle->bundleName);
  const BundleViewData view = ViewOf(*this);
  return TranUnlessEmpty(FirstFilled(view.hudText, view.name));
}

std::string Offer::Callout() const {
  // Only an offer that isn't live falls back to the name of its bundle. A live one without a HUD
  // text has an empty callout.
  return TranUnlessEmpty(live ? ViewOf(*this).hudText
                              : FirstFilled(bundle->calloutText, bundle->bundleName));
}

std::string Offer::Description() const {
  return TranUnlessEmpty(live ? ViewOf(*this).infoDescription : bundle->infoDescription);
}

const config::FactionConfig* Offer::Faction() const {
  return live ? Data().GetFactionConfigById(ViewOf(*this).uiFactionOverride) : nullptr;
}

void Offer::AddParameters(AnalyticsParameters& parameters) const {
  if (live) return AddTimeLimitedBundleParameters(parameters, live->offer);
  parameters["iap_bundle"] = bundle->id;
  const auto* timeline =
      timelineId.empty() ? nullptr : User().Timelines().GetTimelineById(timelineId);
  // If the timeline can't be found any more, the event still carries the id of the bundle.
  if (!timeline) return;
  parameters["iap_timeline"] = timelineId;
  AddBundleParameters(parameters, &timeline->Template(), timeline->StepTemplate());
}

}  // namespace vorn
