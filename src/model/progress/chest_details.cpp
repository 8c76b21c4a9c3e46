/*
 * Works out what a chest shows to a given player, after the changes for the player's faction, and
 * the name under which the shop offers it. GetChestDetails copies the chest's template, adapts it
 * to the faction and links the result. GetChestName takes its text from the offer and needs those
 * details only when the text is to be filled with the names of promoted troops.
 */
#include "model/progress/chest_details.h"

#include <vector>

#include "config/entities/factions.h"
#include "config/game_data.h"
#include "foundation/collections/lists.h"
#include "foundation/text/lang.h"
#include "model/context/model_context.h"
#include "model/profile/player_faction.h"
#include "model/profile/player_profile.h"
#include "records/record.h"

namespace vorn {

using config::ChestFactionOverrides;

namespace {

// Null when nothing differs for the player's faction.
template <class Overrides>
const Overrides* FindOverrides(const PlayerProfile& player, const std::vector<Overrides>& list) {
  // A player without a faction gets no overrides, so the plain values stand.
  const config::FactionConfig* faction = player.Faction().Faction();
  if (!faction) return nullptr;
  return Find(list, [faction](const Overrides& entry) { return entry.faction_id == faction->id; });
}

}  // namespace

ChestFactionOverrides GetChestDetails(const PlayerProfile& player,
                                      const config::ClientChestTemplate& chest) {
  ChestFactionOverrides details;
  details.name = chest.name;
  details.descr = chest.descr;
  details.icon_id = chest.icon_id;
  details.iconIfAltFaction_id = chest.iconIfAltFaction_id;
  details.uiImage_id = chest.uiImage_id;
  details.uiImageIfAltFaction_id = chest.uiImageIfAltFaction_id;
  details.chest = chest.chest;
  details.promotedPowerCoreTemplates_id = chest.promotedPowerCoreTemplates_id;
  // With this flag the promoted paths are taken as they are. Otherwise each is exchanged for the
  // faction's equivalent, and one that has none is dropped, so the list can get shorter.
  if (chest.ignoreAllFactionOverrides) {
    details.promotedTroopUpgradePaths_id = chest.promotedTroopUpgradePaths_id;
  } else {
    for (const config::TroopUpgradePath* line : chest.promotedTroopUpgradePaths()) {
      const auto* ofPlayer = GetEquivalentUpgradePathForFaction(line, player.Faction().Faction());
      if (ofPlayer) details.promotedTroopUpgradePaths_id.push_back(ofPlayer->id);
    }
    if (const auto* overrides = FindOverrides(player, chest.factionOverrides)) {
      // Takes a pointer to a member, so that one rule serves texts and lists alike: an empty
      // override keeps the value already there, and a filled one replaces it whole.
      const auto replace = [&](auto field) {
        if (!(overrides->*field).empty()) details.*field = overrides->*field;
      };
      replace(&ChestFactionOverrides::name);
      replace(&ChestFactionOverrides::descr);
      replace(&ChestFactionOverrides::icon_id);
      replace(&ChestFactionOverrides::iconIfAltFaction_id);
      replace(&ChestFactionOverrides::uiImage_id);
      replace(&ChestFactionOverrides::uiImageIfAltFaction_id);
      replace(&ChestFactionOverrides::chest);
      // Comes after the exchange above, so the override's own paths replace the exchanged ones and
      // are not converted themselves.
      replace(&ChestFactionOverrides::promotedTroopUpgradePaths_id);
      replace(&ChestFactionOverrides::promotedPowerCoreTemplates_id);
    }
  }
  // Done last, when the ids are final; GetChestName then reads the promoted paths as objects from
  // the result.
  veskel::Link(details, player.Context().Data().Root());
  return details;
}

std::string GetChestName(const PlayerProfile& player, const config::ShopChestItem& offer) {
  const config::ClientChestTemplate* chest = offer.clientChest();
  // The offer's own chest goes first, and of chestIds only the front one is tried. Without a chest
  // the name is empty, even if the offer has a text.
  if (!chest && !offer.chestIds.empty()) {
    chest = player.Context().Data().GetClientChestById(offer.chestIds.front());
  }
  if (!chest) return {};

  const auto* overrides = FindOverrides(player, offer.factionOverrides);
  // These overrides are the offer's, not those of the chest that GetChestDetails applies.
  const std::string& key = overrides && !overrides->name.empty() ? overrides->name : offer.name;
  if (key.find("autogenerate") == std::string::npos) return Lang::Tran(key);

  // Such a text names the promoted troops: "[name0] and [name1]".
  const ChestFactionOverrides details = GetChestDetails(player, *chest);
  std::vector<std::string> marks, names;
  for (const config::TroopUpgradePath* line : details.promotedTroopUpgradePaths()) {
    const config::TroopIdentityTemplate* identity = line ? line->troopIdentity() : nullptr;
    // The size before the push numbers the marks from name0. A troop without an identity still
    // takes its number, with an empty name, so the later marks keep their troops.
    marks.push_back("name" + std::to_string(marks.size()));
    names.push_back(identity ? Lang::Tran(identity->name) : std::string());
  }
  // Filled in a second pass, when marks and names no longer grow and their strings stay where they
  // are.
  std::vector<Replacement> replacements;
  for (size_t i = 0; i < marks.size(); ++i) replacements.push_back({marks[i], names[i]});
  return Lang::Tran(key, replacements);
}

}  // namespace vorn
