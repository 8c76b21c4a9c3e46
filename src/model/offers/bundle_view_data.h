// The texts and pictures with which a bundle is shown: its own, or those that an offer of the live
// config puts in their place.
#pragma once

#include <string>

#include "records/forward.h"

namespace vorn {

class GameData;
struct BundleVariant;

struct BundleViewData {
  std::string bundleId;  // empty when the config lacks the bundle
  std::string uiFactionOverride;

  // Text keys.
  std::string name;
  std::string dialogTitle;
  std::string description;
  std::string infoDescription;
  std::string hudText;

  const liveconfig::LiveImage* bundleDialogImage = nullptr;
  const liveconfig::LiveImage* shopImage = nullptr;
};

BundleViewData GetViewData(const config::InAppPurchaseBundle* bundle);
// `bundle` takes the place of the one that the offer names, but not of an alternative's.
BundleViewData GetViewData(const GameData& data, BundleVariant variant,
                           const config::InAppPurchaseBundle* bundle = nullptr);

}  // namespace vorn
