/*
 * Finds the prefabs, views, portraits, effects, sounds and bundle names that belong to troops,
 * buildings, projectiles, combiners and resources. Much of it follows links from a level or
 * upgrade path to the identity that holds the asset, and gives null or an empty value where a link
 * is missing. GetPrefab() and the lookups of deploy sounds go through GetSharedOrBaked() and
 * search whichever database it hands them. Where assets differ by faction or language, a list is
 * searched for the fitting entry. Results point into the config's records unless they are built as
 * strings.
 */
#include "config/entities/assets.h"

#include "config/entities/factions.h"
#include "config/entities/query_env.h"
#include "config/entities/troops.h"
#include "config/game_data.h"
#include "config/operations/resources.h"
#include "foundation/collections/lists.h"
#include "foundation/text/letter_case.h"
#include "records/config/combat.h"
#include "records/config/entity.h"
#include "records/config/ui.h"
#include "records/config/view.h"

namespace vorn {

using veskel::As;

namespace {

constexpr std::string_view kFallbackLanguage = "en";

// An entry for the given faction comes first, and the user's own faction decides if there is none.
const config::MavelAsset* PrefabForFaction(const QueryEnv& env,
                                           const std::vector<config::FactionPrefab>& entries,
                                           const config::FactionConfig* faction) {
  const config::MavelAsset* own = Resolve(env, entries, faction);
  return own ? own : ResolveForUser(env, entries);
}

// What lies between the two, if the id has both and more.
std::string_view Strip(std::string_view id, std::string_view prefix, std::string_view suffix) {
  // The length is checked first because prefix and suffix may overlap. "tech-decoy" starts with
  // "tech-" and ends with "-decoy", but has 10 characters against 11 for both, and the subtraction
  // below would wrap around.
  if (id.size() <= prefix.size() + suffix.size()) return id;
  if (!id.starts_with(prefix) || !id.ends_with(suffix)) return id;
  return id.substr(prefix.size(), id.size() - prefix.size() - suffix.size());
}

}  // namespace

// The records are looked up again, by their ids: what an older config shows may have moved since.
const config::MavelAsset* GetPrefab(const QueryEnv& env, const config::EntityTemplate* entity,
                                    const config::FactionConfig* faction) {
  return env.GetSharedOrBaked([&](const GameData& data) -> const config::MavelAsset* {
    if (const auto* troop = As<config::TroopTemplate>(entity)) {
      // A troop has no prefab of its own: it comes from the upgrade path, looked up by id in the
      // database at hand. The faction plays no part here, nor for combiners.
      if (!troop->troopUpgradePath()) return nullptr;
      const auto* line = data.GetTroopUpgradePathById(troop->troopUpgradePath_id);
      return line ? line->troopPrefab() : nullptr;
    }
    if (const auto* building = As<config::BuildingTemplate>(entity)) {
      // From here on the record is the one in this database, or null if it no longer has that id.
      building = data.GetBuildingById(building->id);
      return building ? PrefabForFaction(env, building->factionPrefab, faction) : nullptr;
    }
    if (const auto* projectile = As<config::ProjectileTemplate>(entity)) {
      projectile = data.GetProjectileById(projectile->id);
      return projectile ? PrefabForFaction(env, projectile->factionPrefab, faction) : nullptr;
    }
    // A combiner's level works like a troop's: the prefab is that of the identity it belongs to.
    if (const auto* level = As<config::CombinerLevelTemplate>(entity)) {
      if (!level->combiner()) return nullptr;
      const auto* identity = data.GetCombinerIdentityById(level->combiner_id);
      return identity ? identity->troopPrefab() : nullptr;
    }
    return nullptr;
  });
}

// The detailed prefab is used if the upgrade path has one and low detail isn't forced. Everything
// else, a troop without a path included, is left to GetPrefab().
const config::MavelAsset* GetUiPrefabAsset(const QueryEnv& env, const config::TroopTemplate* troop,
                                           bool forceLowLod) {
  const config::TroopUpgradePath* line = troop ? troop->troopUpgradePath() : nullptr;
  if (line && line->detailPrefab() && !forceLowLod) return line->detailPrefab();
  return GetPrefab(env, troop);
}

const config::CharacterTemplate* GetCharacterTemplate(const QueryEnv& env,
                                                      std::string_view characterId) {
  // The packaged copy stands in only when the whole table is empty. An id missing from a filled
  // table isn't sought there.
  const bool useBaked = env.data.characterTemplates.empty() && env.baked;
  return Find((useBaked ? *env.baked : env.data).characterTemplates,
              [&](const config::CharacterTemplate& character) {
                return EqualsIgnoreCase(character.id, characterId);
              });
}

// Falls back to the other variant when the preferred one is empty: on a slow device a character
// with no low prefab gets the normal one. The result is empty if both are, and it views the
// character's own string, so it mustn't outlive the record.
std::string_view GetPrefabId(const config::CharacterTemplate& character, bool lowPerformance) {
  const std::string& normal = character.portrait3DPrefab_id;
  const std::string& low = character.portrait3DPrefabLow_id;
  const std::string& preferred = lowPerformance ? low : normal;
  return preferred.empty() ? (lowPerformance ? normal : low) : preferred;
}

const config::TroopView* GetView(const config::EntityTemplate* entity) {
  // Combiner levels are handled first, since their view hangs on the combiner and not on a troop
  // identity.
  if (const auto* level = As<config::CombinerLevelTemplate>(entity)) {
    return level->combiner() ? level->combiner()->view() : nullptr;
  }
  const auto* identity = GetTroopIdentity(As<config::TroopTemplate>(entity));
  return identity ? identity->view() : nullptr;
}

const config::ScalingSprite* GetPortrait(const config::TroopTemplate* troop) {
  const config::TroopUpgradePath* line = troop ? troop->troopUpgradePath() : nullptr;
  return line ? line->portrait() : nullptr;
}

const config::VFXSetTemplate* GetMainVFXSet(const config::CombinerLevelTemplate* combiner) {
  return combiner && combiner->combiner() ? combiner->combiner()->mainVFXSet() : nullptr;
}

// The span refers to the identity's own list and is valid as long as that record. Without an
// identity it is empty, which lets GetVFXSet() search it without a check.
std::span<const config::VFXSetForTransfromTypeTemplate> GetVFXSets(
    const config::TroopTemplate* troop) {
  if (const auto* identity = GetTroopIdentity(troop)) return identity->vfxSets;
  return {};
}

const config::VFXSetTemplate* GetVFXSet(const config::TroopTemplate* troop,
                                        config::TransformedFormType form) {
  const auto sets = GetVFXSets(troop);
  const auto* entry = Find(sets, [form](const auto& candidate) { return candidate.form == form; });
  return entry ? entry->vfxSet() : nullptr;
}

ScreenShake GetShakeValue(const GameData& data, const config::EntityTemplate* entity) {
  // Combiners alone shake the screen, all with the same values from the battle config. Anything
  // else gets a default ScreenShake.
  if (!As<config::CombinerLevelTemplate>(entity)) return {};
  const config::BattleConfig& battle = data.WorldConfig();
  return {battle.combinerShakeIntensity, battle.combinerShakeDuration};
}

// The identity's id serves as the event, the kind of id by which GetTroopDepolySFXAsset() finds
// the sound.
std::string_view GetTroopDeploySoundEvent(const config::TroopUpgradePath* upgradePath) {
  const auto* identity = upgradePath ? upgradePath->troopIdentity() : nullptr;
  return identity ? std::string_view(identity->id) : std::string_view();
}

// Uses the id as stored, so it works even if the combiner itself can't be found.
std::string_view GetDeploySoundEvent(const config::CombinerLevelTemplate* combiner) {
  return combiner ? std::string_view(combiner->combiner_id) : std::string_view();
}

const config::MavelAsset* GetTroopDepolySFXAsset(const QueryEnv& env,
                                                 std::string_view troopIdentityId) {
  return env.GetSharedOrBaked([&](const GameData& data) {
    const auto* identity = data.GetTroopIdentityById(troopIdentityId);
    return identity ? GetSFXAsset(env, identity->deploySFX) : nullptr;
  });
}

const config::MavelAsset* GetCombinerDepolySFXAsset(const QueryEnv& env,
                                                    std::string_view combinerIdentityId) {
  return env.GetSharedOrBaked([&](const GameData& data) {
    const auto* identity = data.GetCombinerIdentityById(combinerIdentityId);
    return identity ? GetSFXAsset(env, identity->deploySFX) : nullptr;
  });
}

const config::MavelAsset* GetSFXAsset(
    const QueryEnv& env, const std::vector<config::StringKeyMavelAssetValuePair>& byLanguage) {
  // The current language is tried before English. With entries for "en" and "fr", a player using
  // "de" gets the "en" one; with "fr" alone, null. Keys must match exactly, and the first entry
  // found ends the search even if its value is null.
  for (const std::string_view language : {env.texts->CurrentLanguage(), kFallbackLanguage}) {
    const auto* entry =
        Find(byLanguage, [language](const auto& pair) { return pair.key == language; });
    if (entry) return entry->value();
  }
  return nullptr;
}

std::string GetAssetBundleName(const config::TroopIdentityTemplate& identity) {
  // Decoys share the bundle of the troop they imitate: "tech-scout-decoy" becomes
  // "troop_scout.assetbundle". Both ends must be there, so "tech-scout" keeps its prefix and gives
  // "troop_tech-scout.assetbundle".
  const std::string_view id = Strip(Strip(identity.id, "tech-", "-decoy"), "core-", "-decoy");
  return "troop_" + std::string(id) + ".assetbundle";
}

std::string GetBundleName(const config::CombinerIdentity& identity) {
  return "combiner_" + identity.id + ".assetbundle";
}

const config::MavelAsset* GetResourceIcon(const QueryEnv& env, config::ResourceType type) {
  const config::ResourceTemplate* resource = GetResourceTemplateByType(env.data, type);
  if (!resource) return nullptr;
  // The common icon is for resources without a list by faction. Once there is a list, what
  // Resolve() finds in it is final, even null.
  if (resource->factionResourceIcon.empty()) return resource->icon();
  return Resolve(env, resource->factionResourceIcon, env.userFaction);
}

const config::ScalingSprite* GetResourcePortrait(const QueryEnv& env, config::ResourceType type) {
  const config::ResourceTemplate* resource = GetResourceTemplateByType(env.data, type);
  if (!resource) return nullptr;
  // The same rule as for the icon, but with the Resolve() that takes no environment.
  if (resource->factionPortrait.empty()) return resource->portrait();
  return Resolve(resource->factionPortrait, env.userFaction);
}

}  // namespace vorn
