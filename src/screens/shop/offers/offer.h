// One of the offers for money that pass: a bundle of the live config, the one that the server
// recommends to the player, or that of one of his timelines. It can be kept.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "foundation/time/date_time.h"
#include "model/context/analytics.h"
#include "model/offers/time_limited_bundles.h"

namespace vorn {

class UserTimeline;
struct RecommendedBundle;

struct Offer {
  // None if it has no bundle, or for a timeline whose offer doesn't stand now.
  static std::optional<Offer> Of(BundleVariant live);
  static std::optional<Offer> Of(const RecommendedBundle& recommended);
  static std::optional<Offer> Of(const UserTimeline& timeline);

  bool Stands() const;                               // it may have ended or been sold out since
  void Buy(const std::string& trafficSource) const;  // if it still stands

  // ---- In the player's language; each may be empty ----
  std::string Title() const;
  std::string Headline() const;  // for a small place
  std::string Callout() const;
  std::string Description() const;

  const config::FactionConfig* Faction() const;  // of its look; null: the user's
  void AddParameters(AnalyticsParameters& parameters) const;

  const config::InAppPurchaseBundle* bundle;  // never null
  std::optional<DateTime> end;

  // What it comes from; neither of them: it is recommended.
  std::optional<BundleVariant> live;
  std::string timelineId;
};

// What the player is offered now, in the order in which he is shown it. The timelines may make room
// for a recommendation that is still to come.
std::vector<Offer> CollectOffers(bool timelinesMakeRoom = true);

// "2 Purchases Remaining"; empty for an offer without a limit.
std::string DescribePurchasesRemaining(BundleVariant offer);

}  // namespace vorn
