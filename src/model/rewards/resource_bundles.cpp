/*
 * Works out what a resource bundle gives and costs for a given player, by looking up his storage
 * cap and passing it to the overloads that know only the bundle and the cap.
 */
#include "model/rewards/resource_bundles.h"

#include "config/operations/resource_cost.h"
#include "model/context/model_context.h"
#include "model/profile/player_profile.h"

namespace vorn {
namespace {

// Both functions take the cap from here, so what is given and what is charged rest on the same
// number.
int32_t StorageCap(const PlayerProfile& profile, const config::ResourceBundle& bundle) {
  return profile.resources.GetCap(bundle.type, true);
}

}  // namespace

config::Resource GetPurchaseResource(const PlayerProfile& profile,
                                     const config::ResourceBundle& bundle) {
  return GetPurchaseResource(bundle, StorageCap(profile, bundle));
}

config::Resource GetSpendResource(const PlayerProfile& profile,
                                  const config::ResourceBundle& bundle) {
  return GetSpendResource(profile.Context().Data(), bundle, StorageCap(profile, bundle));
}

}  // namespace vorn
