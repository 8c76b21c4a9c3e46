/*
 * Gathers the texts and pictures for showing a bundle. The bundle's own fields form the plain
 * view, and an offer, or the alternative that applies, is laid over it field by field. An empty
 * override lets the plain text through, so a caller gets an empty text only when every source for
 * it is empty.
 */
#include "model/offers/bundle_view_data.h"

#include <initializer_list>
#include <string_view>

#include "config/game_data.h"
#include "model/offers/time_limited_bundles.h"
#include "records/config/live.h"

namespace vorn {
namespace {

// The first key that isn't empty: "", "a", "b" gives "a". It returns a copy, since a key may view
// a temporary that ends with the caller's statement.
std::string FirstText(std::initializer_list<std::string_view> keys) {
  for (const std::string_view key : keys) {
    if (!key.empty()) return std::string(key);
  }
  return {};
}

// What a bundle is called where nothing else names it.
std::string GetPlainName(const config::InAppPurchaseBundle* bundle) {
  if (!bundle) return {};
  return FirstText({bundle->bundleName, bundle->sku() ? bundle->sku()->name : ""});
}

// An offer and its alternatives name these fields alike.
template <class Overrides>
BundleViewData GetOverriddenView(const Overrides& own, const config::InAppPurchaseBundle* bundle) {
  // A null bundle gives an empty plain view, so the overrides still show but `bundleId` stays
  // empty. The faction and both pictures come from the overrides alone, with nothing to fall back
  // on.
  const BundleViewData plain = GetViewData(bundle);
  return {.bundleId = plain.bundleId,
          .uiFactionOverride = own.uiFactionOverride,
          .name = FirstText({own.nameOverride, plain.name}),
          .dialogTitle = FirstText({own.nameOverride, plain.dialogTitle, GetPlainName(bundle)}),
          .description = FirstText({own.descriptionOverride, plain.description}),
          .infoDescription = FirstText({own.infoDescriptionOverride, plain.infoDescription}),
          .hudText = FirstText({own.hudTextOverride, plain.hudText}),
          .bundleDialogImage = own.bundleDialogImage.get(),
          .shopImage = own.shopImage.get()};
}

}  // namespace

BundleViewData GetViewData(const config::InAppPurchaseBundle* bundle) {
  if (!bundle) return {};
  return {.bundleId = bundle->id,
          .name = bundle->bundleName,
          .dialogTitle = bundle->dialogTitle,
          .description = bundle->description,
          .infoDescription = bundle->infoDescription,
          .hudText = bundle->calloutText};
}

BundleViewData GetViewData(const GameData& data, BundleVariant variant,
                           const config::InAppPurchaseBundle* bundle) {
  const auto* ofOffer = data.GetInAppPurchaseBundleById(variant.offer->bundle);
  const auto* alternative = variant.GetRequirementOverride();
  if (!alternative) return GetOverriddenView(*variant.offer, bundle ? bundle : ofOffer);

  const auto* sold = data.GetInAppPurchaseBundleById(alternative->bundle);
  // An alternative whose bundle the config lacks falls back on the offer's; that may be null as
  // well.
  if (!sold) sold = ofOffer;
  BundleViewData view = GetOverriddenView(*alternative, sold);
  // Only an alternative gets this last resort. An offer shown as it is keeps an empty `hudText`.
  if (view.hudText.empty()) view.hudText = GetPlainName(sold);
  return view;
}

}  // namespace vorn
