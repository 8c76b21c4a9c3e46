/*
 * Tells which faction a record belongs to and finds what takes its place for another faction. Ids
 * link config factions to the enum in both directions, while records are matched through
 * SameRecord. For a troop the way leads over its upgrade line: the line may be swapped for its
 * rival, and the level of the same number is then looked up there. The overloads that resolve
 * lists share one search and differ in what they take from the entry found.
 */
#include "config/entities/factions.h"

#include "config/entities/faction_ids.h"
#include "config/entities/levels.h"
#include "config/entities/query_env.h"
#include "config/entities/same_record.h"
#include "config/entities/troops.h"
#include "config/game_data.h"
#include "foundation/collections/lists.h"
#include "records/config/entity.h"
#include "records/config/meta.h"
#include "records/config/values.h"

namespace vorn {
namespace {

template <class Entry>
const Entry* FindEntry(const std::vector<Entry>& entries, const config::FactionConfig* faction) {
  // SameRecord counts two null pointers as the same record, so without this check a missing
  // faction would match an entry that has none.
  if (!faction) return nullptr;
  return Find(entries, [&](const Entry& entry) { return SameRecord(entry.faction(), faction); });
}

}  // namespace

Factions ResolveFaction(const config::FactionConfig* faction) {
  if (faction && faction->id == Constants::FACTION_LUMARCH_ID) return Factions::Lumarch;
  if (faction && faction->id == Constants::FACTION_VORTHANE_ID) return Factions::Vorthane;
  // Null, the raid faction and any other id end here.
  return Factions::Neutral;
}

Factions ResolveFaction(const config::TroopTemplate* troop) {
  return ResolveFaction(GetTroopFaction(troop));
}

const config::FactionConfig* GetFactionConfig(const GameData& data, Factions faction) {
  switch (faction) {
    case Factions::Lumarch:
      return data.GetFactionConfigById(Constants::FACTION_LUMARCH_ID);
    case Factions::Vorthane:
      return data.GetFactionConfigById(Constants::FACTION_VORTHANE_ID);
    case Factions::Neutral:
      break;
  }
  return nullptr;
}

bool IsRaidFaction(const config::FactionConfig* faction) {
  return faction && faction->id == Constants::FACTION_RAIDS_ID;
}

const config::TroopUpgradePath* GetEquivalentUpgradePathForFaction(
    const config::TroopUpgradePath* upgradePath, const config::FactionConfig* faction) {
  if (!upgradePath || !faction || !upgradePath->rivalUpgradePath()) return upgradePath;
  const config::TroopIdentityTemplate* identity = upgradePath->troopIdentity();
  // Only the line's own faction is compared, not that of the rival. Asked for the raid faction, a
  // Lumarch line with a rival therefore gives that rival.
  const bool isOwn = !identity || SameRecord(identity->faction(), faction);
  return isOwn ? upgradePath : upgradePath->rivalUpgradePath();
}

const config::TroopTemplate* GetEquivalentTroopForFaction(const GameData& data,
                                                          const config::TroopTemplate* troop,
                                                          const config::FactionConfig* faction) {
  // This has to stop a null troop too, since the next line reads from it.
  if (!GetTroopFaction(troop)) return troop;
  const config::TroopUpgradePath* own = troop->troopUpgradePath();
  const config::TroopUpgradePath* line = GetEquivalentUpgradePathForFaction(own, faction);
  // The line comes back as the same pointer when nothing was swapped, also when it is null, and
  // the troop is then kept without a lookup. Otherwise a troop of level 5 becomes level 5 of the
  // rival line.
  return line == own ? troop : GetTroopLevel(data, line, troop->level);
}

const config::TroopTemplate* TroopForFaction(const GameData& data,
                                             const config::TroopTemplate* troop,
                                             const config::FactionConfig* faction) {
  const auto* equivalent = GetEquivalentTroopForFaction(data, troop, faction);
  return equivalent ? equivalent : troop;
}

std::string_view ResolveId(const std::vector<config::FactionPrefab>& entries,
                           const config::FactionConfig* faction) {
  const config::FactionPrefab* entry = FindEntry(entries, faction);
  // The view points into the entry, so it lasts only as long as the list does.
  return entry ? std::string_view(entry->prefab_id) : std::string_view();
}

const config::MavelAsset* Resolve(const QueryEnv& env,
                                  const std::vector<config::FactionPrefab>& entries,
                                  const config::FactionConfig* faction) {
  const std::string_view id = ResolveId(entries, faction);
  // Looking up by id instead of following the entry's own link lets the packaged copy be searched
  // when the game config lacks the asset.
  return env.GetSharedOrBaked([id](const GameData& data) { return data.GetMavelAssetById(id); });
}

const config::ScalingSprite* Resolve(const std::vector<config::FactionScalingSprite>& sprites,
                                     const config::FactionConfig* faction) {
  const config::FactionScalingSprite* entry = FindEntry(sprites, faction);
  return entry ? entry->scalingSprite() : nullptr;
}

const config::FactionSceneBundle* Resolve(const std::vector<config::FactionSceneBundle>& entries,
                                          const config::FactionConfig* faction) {
  return FindEntry(entries, faction);
}

const config::MavelAsset* ResolveForUser(const QueryEnv& env,
                                         const std::vector<config::FactionPrefab>& entries,
                                         const config::MavelAsset* backup) {
  // With a player the answer for his faction stands even if it is null; the backup isn't tried
  // then.
  if (env.hasProfile) return Resolve(env, entries, env.userFaction);
  // The condition reads as (backup or no entries). It keeps front() away from an empty list, where
  // the null backup is returned.
  return backup || entries.empty() ? backup : entries.front().prefab();
}

}  // namespace vorn
