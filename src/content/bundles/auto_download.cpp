/*
 * Builds the list of bundle names to fetch in the background: a fixed list first, then the
 * building bundles of two factions, from level 1 to two above the castle's. A name gets in only if
 * the loader has a status for it, so the loader's states must have been made before, or the list
 * comes out empty.
 */
#include "content/bundles/auto_download.h"

#include <fmt/format.h>

#include <string_view>

#include "config/access/config.h"
#include "content/bundles/bundle_loader.h"
#include "content/bundles/bundle_names.h"
#include "model/profile/player_faction.h"
#include "model/profile/user_profile.h"

namespace vorn {
namespace {

constexpr std::string_view kAutoDownloadBundleNames[] = {kLumarchCanvasAssetBundle,
                                                         kVorthaneCanvasAssetBundle,
                                                         kAbilityIconsBundle,
                                                         kPowerCoreAssetBundle,
                                                         kBattleZonesBundle,
                                                         kKingdomsBundle,
                                                         kDashBundle,
                                                         kEventsBundle,
                                                         kTriptychsBundle,
                                                         kStoreBundle,
                                                         kTroopPortraitsAssetBundle,
                                                         kTroopAttachmentsBundle,
                                                         "spacebridge.assetbundle",
                                                         "interiors.assetbundle",
                                                         "alliance.assetbundle",
                                                         "war.assetbundle"};

// The player's and its rival; before he has chosen, the first two.
std::vector<const config::FactionConfig*> FactionsToPreload(const UserProfile& profile) {
  // The rival may be null here, and the caller's loop skips it.
  if (const auto* own = profile.Faction().Faction()) return {own, own->rivalFaction()};
  std::vector<const config::FactionConfig*> factions;
  for (const config::FactionConfig& faction : Config::Shared().factionConfigs) {
    // With fewer than two factions in the config the list is just shorter, and building names are
    // made for those there are.
    if (factions.size() < 2) factions.push_back(&faction);
  }
  return factions;
}

}  // namespace

std::vector<std::string> AutoDownloadBundleNames(const BundleLoader& bundles,
                                                 const UserProfile* profile) {
  std::vector<std::string> names(std::begin(kAutoDownloadBundleNames),
                                 std::end(kAutoDownloadBundleNames));
  // A name without a variant passes if the loader finds the variant for this device.
  std::erase_if(names, [&](const std::string& name) { return !bundles.HaveBundleNamed(name); });
  if (!profile) return names;
  const auto factions = FactionsToPreload(*profile);
  // At castle level 3 this runs from 1 to 5. The level is the outer loop, so both factions' low
  // levels come before either one's higher ones.
  for (int32_t level = 1; level <= profile->CastleLevel() + 2; ++level) {
    for (const config::FactionConfig* faction : factions) {
      if (!faction) continue;
      std::string name = fmt::format("building-{}-{}{}", faction->id, level, kBundleExtension);
      // Not every faction need have a bundle for each level: a name that the loader doesn't know
      // is dropped without a warning.
      if (bundles.HaveBundleNamed(name)) names.push_back(std::move(name));
    }
  }
  return names;
}

}  // namespace vorn
