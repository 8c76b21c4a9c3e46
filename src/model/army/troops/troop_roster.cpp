/*
 * Keeps the owned records in one vector and derives all lists and look-ups from it and the config.
 * A change that affects the lists only marks them as outdated and raises the version; the next
 * question rebuilds them in one go. Records that the config can't place stay in the vector but are
 * skipped in the rebuild, so they can appear once other data is set.
 */
#include "model/army/troops/troop_roster.h"

#include <algorithm>

#include "config/entities/same_record.h"
#include "config/entities/troop_progress.h"
#include "config/entities/troops.h"
#include "config/game_data.h"
#include "foundation/logging/logger.h"

namespace vorn {

void TroopRoster::SetData(const GameData& data) {
  // The lists hold pointers and text views into the config, so they can't outlive a change of it.
  // The roster doesn't own the data, which must live as long as it is in use here.
  data_ = &data;
  DropLists();
}

OwnedTroop TroopRoster::Add(model::TroopLevelTO record) {
  const config::TroopTemplate* troop = GetTemplate(*data_, &record);
  const bool isUsable = GetTroopFaction(troop) != nullptr;
  if (!troop) Logger::Warn("Ignoring troop", record.troopId, "because no config found for it");
  // Only a usable record is corrected. One that is merely kept stays as it came in.
  if (isUsable && record.techniqueLevel == 0) {
    Logger::WarnCh(LogChannels::Troops, "Troop", record.troopId,
                   "had an invalid technique level of 0, updating it to 1");
    record.techniqueLevel = 1;
  }
  troops_.push_back(std::make_shared<model::TroopLevelTO>(std::move(record)));
  DropLists();
  // The record has been stored in either case; null only tells the caller that it can't be used
  // for now.
  return isUsable ? troops_.back() : nullptr;
}

void TroopRoster::Clear() {
  troops_.clear();
  DropLists();
}

void TroopRoster::RemoveKnown(const config::FactionConfig* allBut) {
  // Whoever still shares a removed record can go on reading it, but All() no longer contains it.
  std::erase_if(troops_, [&](const OwnedTroop& troop) {
    const config::FactionConfig* faction = GetTroopFaction(GetTemplate(*data_, troop.get()));
    return faction && !SameRecord(faction, allBut);
  });
  DropLists();
}

void TroopRoster::SetDebugTroops(bool debugTroops) {
  debugTroops_ = debugTroops;
  DropLists();
}

void TroopRoster::DropLists() {
  Touch();
  cached_ = false;
}

OwnedTroop TroopRoster::FindByTroopId(std::string_view troopId) const {
  const auto& troops = Lists().byTroopId;
  const auto found = troops.find(troopId);
  return found == troops.end() ? nullptr : found->second;
}

OwnedTroop TroopRoster::FindByUpgradePath(std::string_view upgradePathId) const {
  const auto& troops = Lists().byUpgradePath;
  const auto found = troops.find(upgradePathId);
  return found == troops.end() ? nullptr : found->second;
}

const TroopRoster::FactionTroops& TroopRoster::OfFaction(std::string_view factionId) const {
  // A faction without troops gets this shared empty value, so that a reference can be returned
  // without adding an entry to the cache.
  static const FactionTroops none;
  const auto& factions = Lists().factions;
  const auto found = factions.find(factionId);
  return found == factions.end() ? none : found->second;
}

const TroopList& TroopRoster::Unavailable() const {
  const Cache& lists = Lists();
  // This list is made only when asked for, since it goes through every troop of the config. It
  // compares ids, not lines: of a line owned at level 3, the other levels are in it.
  if (!cache_.unavailable) {
    cache_.unavailable.emplace();
    for (const config::TroopTemplate& troop : data_->troops) {
      if (!lists.byTroopId.contains(troop.id)) cache_.unavailable->push_back(&troop);
    }
  }
  return *cache_.unavailable;
}

const TroopRoster::Cache& TroopRoster::Lists() const {
  if (cached_) return cache_;
  cache_ = Cache();
  cached_ = true;

  for (const OwnedTroop& owned : troops_) {
    const config::TroopTemplate* troop = GetTemplate(*data_, owned.get());
    if (const config::FactionConfig* faction = GetTroopFaction(troop)) {
      List(owned, *troop, *faction);
    } else {
      Logger::WarnCh(LogChannels::Config, "Could not find owned troop id:", owned->troopId);
    }
  }
  // This has to follow the owned records, because it fills only the lines that those left open.
  if (debugTroops_) ListDebugTroops();

  // The map of factions has no order of its own, so the joint lists are put together by going
  // through the config.
  for (const config::FactionConfig& faction : data_->factionConfigs) {
    const auto found = cache_.factions.find(faction.id);
    if (found == cache_.factions.end()) continue;
    const auto append = [](TroopList& all, const TroopList& more) {
      all.insert(all.end(), more.begin(), more.end());
    };
    append(cache_.available, found->second.available);
    append(cache_.unlocked, found->second.unlocked);
  }
  return cache_;
}

void TroopRoster::List(const OwnedTroop& owned, const config::TroopTemplate& troop,
                       const config::FactionConfig& faction) const {
  // The first record wins: if two share an id or a line, look-ups give the one that came in
  // earlier, while the faction's lists contain both. The keys are views into the config's texts.
  cache_.byTroopId.try_emplace(troop.id, owned);
  cache_.byUpgradePath.try_emplace(troop.troopUpgradePath_id, owned);
  FactionTroops& troops = cache_.factions[faction.id];
  troops.records.push_back(owned);
  troops.available.push_back(&troop);
  if (troop.level != 0) troops.unlocked.push_back(&troop);
}

void TroopRoster::ListDebugTroops() const {
  for (const config::TroopTemplate& troop : data_->troops) {
    const config::FactionConfig* faction = GetTroopFaction(&troop);
    // Each line that is shown and has no record yet gets its level 1 troop. Listing it also enters
    // the line in the look-up, so a line is never filled twice.
    if (!faction || troop.level != 1 || troop.troopUpgradePath()->hidden ||
        cache_.byUpgradePath.contains(troop.troopUpgradePath_id)) {
      continue;
    }
    // Lent records exist only in the cache. All() doesn't have them, so the upgrades that check it
    // turn them down, and the next rebuild makes new ones.
    auto lent = std::make_shared<model::TroopLevelTO>();
    lent->troopId = troop.id;
    List(lent, troop, *faction);
  }
}

}  // namespace vorn
