// The offers of the live config: which of them the user gets now, and how often he can still buy
// them.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "records/forward.h"

namespace vorn {

class ModelContext;

// An offer with one of its alternative contents, or with its own. It can be kept: a live config
// stays alive when it is replaced. For the same reason it is told from another by the offer's id.
struct BundleVariant {
  const liveconfig::TimeLimitedBundle* offer;  // never null
  int32_t overrideIndex = -1;                  // into its requirementOverrides; -1: none

  // Null without one, or for an index that the offer lacks.
  const liveconfig::TimeLimitedBundleRequirementOverride* GetRequirementOverride() const;
  const std::string& BundleId() const;  // of the in-app purchase bundle that it sells
};

// One for each alternative, or the one of an offer without any.
std::vector<BundleVariant> CreateAllVariants(const liveconfig::TimeLimitedBundle& offer);

// ---- What is on offer now, in the order of the live config ----

std::vector<BundleVariant> GetBundlesToShow(ModelContext& context);
std::optional<BundleVariant> GetBundleToShowOnHud(ModelContext& context);
bool ShouldBundleBeDisplayed(ModelContext& context, BundleVariant variant);

// ---- Purchases; each alternative has a count of its own ----

// Of the player's statistic that counts them.
std::string GetTimeLimitedBundleStatName(std::string_view offerId,
                                         std::string_view inAppPurchaseBundleId);
int64_t GetNumTimeLimitedBundlePurchases(const ModelContext& context, BundleVariant variant);
// Also 0 for an offer without a limit.
int64_t GetNumTimeLimitedBundlePurchasesRemaining(const ModelContext& context,
                                                  BundleVariant variant);
bool AllowedToPurchaseTimeLimitedBundleFromCount(const ModelContext& context,
                                                 BundleVariant variant);

}  // namespace vorn
