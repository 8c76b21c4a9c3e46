/*
 * Works out what a chest or shop offer shows to a given faction. GetChestDetails copies the
 * chest's own fields, lays the faction's overrides over them and links the result, so that the
 * texts, pictures and faction lookups can follow its ids to records. Two factions play a part: the
 * one passed in, or else the user's, selects the overrides, while the user's own decides which
 * troops are promoted by default. Pictures depend instead on whether the chest is shown as a
 * faction other than the user's.
 */
#include "config/entities/chests.h"

#include "config/entities/factions.h"
#include "config/entities/query_env.h"
#include "config/entities/same_record.h"
#include "config/game_data.h"
#include "foundation/collections/lists.h"
#include "foundation/math/constants.h"
#include "records/config/requirement.h"
#include "records/record.h"

namespace vorn {

using config::ChestFactionOverrides;
using config::FactionConfig;
using config::ShopChestItemFactionOverrides;

namespace {

// Those of the fields that the faction's entry fills in replace the ones of `details`.
template <class Overrides, class... Fields>
void ApplyOverrides(Overrides& details, const std::vector<Overrides>& entries,
                    const FactionConfig* faction, Fields... fields) {
  if (!faction) return;
  const Overrides* entry =
      Find(entries, [faction](const Overrides& known) { return known.faction_id == faction->id; });
  if (!entry) return;
  // Works for strings and lists alike, as both have empty(). A list is replaced as a whole, not
  // extended, and an entry can't blank out a field, because an empty value means that the chest's
  // own stays.
  const auto replace = [&](auto field) {
    if (!(entry->*field).empty()) details.*field = entry->*field;
  };
  (replace(fields), ...);
}

// Collects ids, not pointers, so the caller has to link `details` afterwards. A troop line without
// an equivalent on the user's side is left out; power cores are taken over as they are.
void PromoteForUser(const QueryEnv& env, const config::ClientChestTemplate& chest,
                    ChestFactionOverrides& details) {
  for (const config::TroopUpgradePath* line : chest.promotedTroopUpgradePaths()) {
    const auto* ofUser = GetEquivalentUpgradePathForFaction(line, env.userFaction);
    if (ofUser) details.promotedTroopUpgradePaths_id.push_back(ofUser->id);
  }
  for (const config::PowerCoreTemplate* core : chest.promotedPowerCoreTemplates()) {
    if (core) details.promotedPowerCoreTemplates_id.push_back(core->id);
  }
}

const config::ClientChestTemplate* FindChest(const QueryEnv& env,
                                             const config::ShopChestItem& offer) {
  // The direct link wins over the list of ids, of which just the first is tried. An offer with
  // neither yields null.
  if (offer.clientChest() || offer.chestIds.empty()) return offer.clientChest();
  return env.GetSharedOrBaked(
      [&](const GameData& data) { return data.GetClientChestById(offer.chestIds.front()); });
}

// For a text such as "[name0] and [name1]".
std::string TranslateWithTroopNames(const QueryEnv& env, const ChestFactionOverrides& details,
                                    std::string_view key) {
  // Both vectors are filled before the replacements are made, so that no string moves any more in
  // case a Replacement merely refers to it.
  std::vector<std::string> marks, names;
  for (const config::TroopUpgradePath* line : details.promotedTroopUpgradePaths()) {
    const config::TroopIdentityTemplate* identity = line ? line->troopIdentity() : nullptr;
    // The size before the insertion is the number, so the first troop is name0. A line without an
    // identity still takes its number, with an empty name, which keeps the later marks in step
    // with the list.
    marks.push_back("name" + std::to_string(marks.size()));
    names.push_back(identity ? env.texts->Tran(identity->name, {}, {}, true) : std::string());
  }
  std::vector<Replacement> replacements;
  for (size_t i = 0; i < marks.size(); ++i) replacements.push_back({marks[i], names[i]});
  return env.texts->Tran(key, replacements, {}, false);
}

std::string Translate(const QueryEnv& env, const ChestFactionOverrides& details,
                      std::string_view key) {
  if (key.empty()) return {};
  // The prefix counts wherever it stands in the key, not just at the start. If the text with names
  // comes out empty, the key is translated again without them.
  if (key.find(Constants::AUTOGENERATE_TEXT_PREFIX) != std::string_view::npos) {
    std::string text = TranslateWithTroopNames(env, details, key);
    if (!text.empty()) return text;
  }
  return env.texts->Tran(key, {}, {}, false);
}

// Unknown factions don't count as different: if either side is null, the usual pictures and chests
// are used.
bool IsOtherFaction(const QueryEnv& env, const FactionConfig* shownAs) {
  return shownAs && env.userFaction && !SameRecord(shownAs, env.userFaction);
}

template <class Picture>
const Picture* ChoosePicture(const QueryEnv& env, const FactionConfig* shownAs,
                             const Picture* usual, const Picture* ifAltFaction) {
  // The alternative needs both a differing faction and a picture of its own; otherwise the usual
  // one is returned, which may be null.
  return ifAltFaction && IsOtherFaction(env, shownAs) ? ifAltFaction : usual;
}

// The first troop that the core is made for; null for a core that names none.
const config::TroopIdentityTemplate* FindCarrier(const config::PowerCoreTemplate& core) {
  // Requirements of other kinds are skipped, as are null identities, so the search goes on until a
  // troop is really there.
  for (const config::RequirementTemplate* requirement : core.requirements()) {
    const auto* isTroop = veskel::As<config::IsTroopRequirement>(requirement);
    if (!isTroop) continue;
    for (const config::TroopIdentityTemplate* identity : isTroop->troopIdentity()) {
      if (identity) return identity;
    }
  }
  return nullptr;
}

}  // namespace

// Lets a faction's entry override single fields: if it has a name but an empty description, the
// result has the entry's name and the chest's description. Without an entry for the faction, the
// chest's own values remain.
ChestFactionOverrides GetChestDetails(const QueryEnv& env, const config::ClientChestTemplate& chest,
                                      const FactionConfig* faction) {
  using Details = ChestFactionOverrides;
  Details details;
  details.name = chest.name;
  details.descr = chest.descr;
  details.icon_id = chest.icon_id;
  details.iconIfAltFaction_id = chest.iconIfAltFaction_id;
  details.uiImage_id = chest.uiImage_id;
  details.uiImageIfAltFaction_id = chest.uiImageIfAltFaction_id;
  details.chest = chest.chest;
  // Such a chest keeps its promoted troops exactly as configured, without even the exchange for
  // those of the user's side.
  if (chest.ignoreAllFactionOverrides) {
    details.promotedTroopUpgradePaths_id = chest.promotedTroopUpgradePaths_id;
    details.promotedPowerCoreTemplates_id = chest.promotedPowerCoreTemplates_id;
  } else {
    // Must come before the overrides, since it appends to the lists. The other way round, the
    // defaults would be added to the faction's own promotions instead of being replaced by them.
    PromoteForUser(env, chest, details);
    ApplyOverrides(details, chest.factionOverrides, faction ? faction : env.userFaction,
                   &Details::name, &Details::descr, &Details::icon_id,
                   &Details::iconIfAltFaction_id, &Details::uiImage_id,
                   &Details::uiImageIfAltFaction_id, &Details::chest,
                   &Details::promotedTroopUpgradePaths_id, &Details::promotedPowerCoreTemplates_id);
  }
  // Comes last because the ids are final only now. The accessors for pictures and promoted records
  // depend on it.
  veskel::Link(details, env.data.Root());
  return details;
}

ShopChestItemFactionOverrides GetChestDetails(const QueryEnv& env,
                                              const config::ShopChestItem& offer,
                                              const FactionConfig* faction) {
  using Details = ShopChestItemFactionOverrides;
  Details details;
  details.name = offer.name;
  details.uiImage_id = offer.uiImage_id;
  details.uiImageIfAltFaction_id = offer.uiImageIfAltFaction_id;
  // Without a profile the offer's own values stand, even if a faction is passed in.
  if (env.hasProfile) {
    ApplyOverrides(details, offer.factionOverrides, faction ? faction : env.userFaction,
                   &Details::name, &Details::uiImage_id, &Details::uiImageIfAltFaction_id);
  }
  veskel::Link(details, env.data.Root());
  return details;
}

ChestTexts GetChestTexts(const QueryEnv& env, const ChestFactionOverrides& details) {
  ChestTexts texts{Translate(env, details, details.name), Translate(env, details, details.descr)};
  // The fallback also applies when a description key is set but translates to nothing. For the
  // name key "gold" it looks up "gold_desc".
  if (texts.description.empty() && !details.name.empty()) {
    texts.description = Translate(env, details, details.name + "_desc");
  }
  return texts;
}

// Combines two sources: the chest gives the description and the promoted troops, whose names can
// fill in the offer's text, while the offer gives the name key.
ChestTexts GetChestTexts(const QueryEnv& env, const config::ShopChestItem& offer,
                         const FactionConfig* faction) {
  const config::ClientChestTemplate* chest = FindChest(env, offer);
  if (!chest) return {};
  ChestFactionOverrides details = GetChestDetails(env, *chest, faction);
  // Replaces the chest's name even if the offer's is empty, in which case the name text is empty
  // too. The "_desc" fallback then builds on the offer's key. No new link is needed, since the
  // name is plain text.
  details.name = GetChestDetails(env, offer, faction).name;
  return GetChestTexts(env, details);
}

const config::MavelAsset* GetIcon(const QueryEnv& env, const ChestFactionOverrides& details,
                                  const FactionConfig* shownAs) {
  return ChoosePicture(env, shownAs, details.icon(), details.iconIfAltFaction());
}

const config::ScalingSprite* GetUIImage(const QueryEnv& env, const ChestFactionOverrides& details,
                                        const FactionConfig* shownAs) {
  return ChoosePicture(env, shownAs, details.uiImage(), details.uiImageIfAltFaction());
}

const config::ScalingSprite* GetUIImage(const QueryEnv& env,
                                        const config::ShopCategoryGroupFactionItem& shopGroup,
                                        const FactionConfig* shownAs) {
  return ChoosePicture(env, shownAs, shopGroup.uiImage(), shopGroup.uiImageIfAltFaction());
}

std::vector<const config::ClientChestTemplate*> GetSourceChests(
    const QueryEnv& env, const config::TroopUpgradePath& line, const FactionConfig* shownAs) {
  auto chests = line.sourceChests();
  if (!IsOtherFaction(env, shownAs)) return chests;
  for (const config::TroopUpgradeSourceChestFaction& entry : line.sourceChestsIfAltFaction) {
    // IsOtherFaction has made sure that `shownAs` isn't null. An entry without chests leaves the
    // usual ones in place, and if several entries fit, the last one wins.
    if (entry.faction_id == shownAs->id && !entry.sourceChests_id.empty()) {
      chests = entry.sourceChests();
    }
  }
  return chests;
}

const FactionConfig* GetChestFaction(const ChestFactionOverrides& details) {
  const auto& lines = details.promotedTroopUpgradePaths();
  // A null in first place ends the search; later troops aren't tried.
  if (lines.empty() || !lines.front()) return nullptr;
  const config::TroopIdentityTemplate* identity = lines.front()->troopIdentity();
  return identity ? identity->faction() : nullptr;
}

const FactionConfig* GetChestFaction(const QueryEnv& env,
                                     const config::ClientChestTemplate& chest) {
  // Asks for the user's details, so unless overrides say otherwise, a chest that promotes troops
  // of the other side is judged by their equivalents on the user's side.
  const ChestFactionOverrides details = GetChestDetails(env, chest);
  if (const FactionConfig* faction = GetChestFaction(details)) return faction;
  for (const config::PowerCoreTemplate* core : details.promotedPowerCoreTemplates()) {
    // The first core with a carrier decides, even if that troop has no faction and the answer is
    // therefore null.
    if (const auto* carrier = core ? FindCarrier(*core) : nullptr) return carrier->faction();
  }
  return nullptr;
}

}  // namespace vorn
