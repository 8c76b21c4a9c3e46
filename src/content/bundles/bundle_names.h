// The names of bundles that the code knows, and how names are made.
#pragma once

#include <string_view>

namespace vorn {

// The client is the Android one wherever it runs. Part of every bundle's address.
inline constexpr std::string_view kBundlePlatformName = "Android";

// "war.assetbundle" has no variants; "shared-lod.assetbundle.low" and ".high" are a pair.
inline constexpr std::string_view kBundleExtension = ".assetbundle";
inline constexpr std::string_view kLodAssetBundleSuffix = "-lod.assetbundle";
inline constexpr std::string_view kAssetBundleVariantLow = "low";
inline constexpr std::string_view kAssetBundleVariantHigh = "high";
inline constexpr std::string_view kSceneBundlePrefix = "scene_";

inline constexpr std::string_view kLumarchCanvasAssetBundle = "home_lumarch-lod.assetbundle";
inline constexpr std::string_view kVorthaneCanvasAssetBundle = "home_vorthane-lod.assetbundle";
inline constexpr std::string_view kRaidCanvasAssetBundle = "home_raid-lod.assetbundle";
inline constexpr std::string_view kTroopPortraitsAssetBundle = "troop-portraits.assetbundle";
inline constexpr std::string_view kTroopAttachmentsBundle = "troop-attachments.assetbundle";
inline constexpr std::string_view kPowerCoreAssetBundle = "powercores.assetbundle";
inline constexpr std::string_view kAbilityIconsBundle = "ability-icons.assetbundle";
inline constexpr std::string_view kKingdomsBundle = "kingdoms.assetbundle";
inline constexpr std::string_view kBattleZonesBundle = "battle-zones.assetbundle";
inline constexpr std::string_view kDashBundle = "dash.assetbundle";
inline constexpr std::string_view kEventsBundle = "events.assetbundle";
inline constexpr std::string_view kTriptychsBundle = "triptychs.assetbundle";
inline constexpr std::string_view kStoreBundle = "store.assetbundle";

}  // namespace vorn
