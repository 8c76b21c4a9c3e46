/*
 * Holds the player's troop records in a roster, with the workshop slots beside it, and answers
 * questions about both. Loading first merges records of the same line, then fills the roster and
 * pads the slots to the number in the config; saving writes both back. Lookups go from a troop id
 * or a line to the record, and from there to the config's template, with a fallback for troops
 * that aren't owned. Attach ties the roster to power cores and config, since changes there matter
 * to it although no troop record changes.
 */
#include "model/army/troops/player_troops.h"

#include <algorithm>
#include <map>

#include "config/entities/levels.h"
#include "config/entities/troop_progress.h"
#include "config/game_data.h"
#include "foundation/logging/logger.h"
#include "foundation/math/rounding.h"
#include "model/army/power_cores/player_power_cores.h"
#include "model/army/troops/troop_state.h"
#include "model/context/model_context.h"
#include "model/profile/player_faction.h"
#include "model/profile/user_profile.h"

namespace vorn {
namespace {

// Two records of one line become one, at the higher level and with the experience of both: he has
// come by the line anew while the config lacked the level that he had of it.
std::vector<model::TroopLevelTO> MergeLines(const GameData& data,
                                            const std::vector<model::TroopLevelTO>& troops) {
  std::vector<model::TroopLevelTO> merged;
  std::map<std::string_view, size_t> places;  // by line
  // Example: level 3 with 50 xp, then level 5 with 20 xp of the same line, become one record at
  // level 5 with 70 xp. The merged record keeps the place in the list of the first one.
  for (const model::TroopLevelTO& troop : troops) {
    const config::TroopTemplate* known = GetTemplate(data, &troop);
    // A record whose template the config doesn't know has no line to compare, so it's passed on as
    // it is, even if there are several.
    const auto line = known ? places.find(known->troopUpgradePath_id) : places.end();
    if (line == places.end()) {
      if (known) places.emplace(known->troopUpgradePath_id, merged.size());
      merged.push_back(troop);
      continue;
    }
    model::TroopLevelTO& other = merged[line->second];
    // Added up in 64 bits before Saturate, and before the assignment below, which would overwrite
    // the experience of the other record.
    const int32_t xp = Saturate(int64_t{troop.xp} + other.xp);
    // On equal levels the earlier record stays. Apart from the experience, all fields come from
    // one record; those of the other are dropped. The template of `other` is known, as `places`
    // lists known ones only.
    if (known->level > GetTemplate(data, &other)->level) other = troop;
    other.xp = xp;
  }
  return merged;
}

}  // namespace

// Each slot of the config starts as an empty optional, which means locked.
PlayerTroops::PlayerTroops(PlayerProfile& profile)
    : PlayerComponent(profile),
      roster_(Context().Data()),
      slots_(Context().Data().Globals().workshopSlots.size()) {}

// The handlers capture `this`, so the subscriptions must not outlive this object. A core that is
// assigned or raised leaves the troop records alone; Touch makes the roster count it as a change
// all the same.
void PlayerTroops::Attach() {
  PlayerPowerCores& cores = Profile().PowerCores();
  coreAssigned_ =
      cores.assignedToTroop.Subscribe([this](const config::TroopUpgradePath*) { roster_.Touch(); });
  coreLevelChanged_ =
      cores.coreLevelChanged.Subscribe([this](const std::string&) { roster_.Touch(); });
  configChanged_ =
      Context().events.configChanged.Subscribe([this] { roster_.SetData(Context().Data()); });
}

// ---- To and from records ----

void PlayerTroops::PopulateFromTO(const model::PlayerTO& to) {
  // Works on a copy, since merging replaces the list. A profile without troop records is loaded as
  // an empty one, which also clears what was there before.
  model::TroopLevelsTO owned = to.troopLevels ? *to.troopLevels : model::TroopLevelsTO();
  owned.levels = MergeLines(Context().Data(), owned.levels);
  PopulateFromTroopsTO(owned);
}

void PlayerTroops::PopulateToTO(model::PlayerTO& to) const {
  to.troopLevels = PopulateToTroopTO();
}

// Replaces roster and slots without merging; a caller other than PopulateFromTO must bring each
// line once. Slots are never cut: 2 stored with 4 in the config give 4, the last two locked, while
// 5 stored stay 5.
void PlayerTroops::PopulateFromTroopsTO(const model::TroopLevelsTO& to) {
  roster_.Clear();
  for (const model::TroopLevelTO& troop : to.levels) roster_.Add(troop);
  slots_.assign(to.slots.begin(), to.slots.end());
  slots_.resize(std::max(slots_.size(), Context().Data().Globals().workshopSlots.size()));
}

model::TroopLevelsTO PlayerTroops::PopulateToTroopTO() const {
  model::TroopLevelsTO to;
  for (const OwnedTroop& troop : roster_.All()) to.levels.push_back(*troop);
  // Locked slots aren't stored. Loading numbers the stored ones from 0 and pads behind them, so a
  // slot keeps its number as long as no locked one comes before it.
  for (const auto& slot : slots_) {
    if (slot) to.slots.push_back(*slot);
  }
  return to;
}

// ---- The records ----

std::string_view PlayerTroops::FactionId() const {
  const config::FactionConfig* faction = Profile().Faction().Faction();
  return faction ? std::string_view(faction->id) : std::string_view();
}

const std::vector<OwnedTroop>& PlayerTroops::GetTroopLevels() const {
  return roster_.OfFaction(FactionId()).records;
}

OwnedTroop PlayerTroops::GetTroopLevelByTroopId(std::string_view troopId, bool orUpgradePathMatches,
                                                bool withWarning) const {
  // The exact id wins. Otherwise the id is traced to its line: asked for level 2 of a line owned
  // at level 4, this returns the record at level 4, or null without `orUpgradePathMatches`. An id
  // that the config lacks stays null.
  OwnedTroop found = roster_.FindByTroopId(troopId);
  if (found || !orUpgradePathMatches) return found;
  const config::TroopTemplate* troop = Context().Data().GetTroopById(troopId);
  if (troop) found = roster_.FindByUpgradePath(troop->troopUpgradePath_id);
  if (found && withWarning) {
    Logger::WarnCh(LogChannels::Troops, "Tried to get troop by id", troopId,
                   "but found alternative troop level", found->troopId,
                   "with matching upgrade path");
  }
  return found;
}

OwnedTroop PlayerTroops::GetTroopLevelByUpgradePathId(std::string_view upgradePathId) const {
  return roster_.FindByUpgradePath(upgradePathId);
}

const config::TroopTemplate* PlayerTroops::GetTemplateByUpgradePath(
    const config::TroopUpgradePath* upgradePath) const {
  if (!upgradePath) return nullptr;
  const OwnedTroop troop = GetTroopLevelByUpgradePathId(upgradePath->id);
  return troop ? GetTemplate(Context().Data(), troop.get())
               : GetTroopLevel(Context().Data(), upgradePath, 0);
}

const config::TroopTemplate* PlayerTroops::GetShownLevel(
    const config::TroopUpgradePath& line) const {
  const GameData& data = Context().Data();
  const OwnedTroop troop = GetTroopLevelByUpgradePathId(line.id);
  return IsLocked(data, troop.get()) ? GetTroopLevel(data, &line, 1)
                                     : GetTemplate(data, troop.get());
}

// The technique level belongs to the record of the line, so a template of another level gets it
// too, with a warning in the log.
int32_t PlayerTroops::GetTechniqueLevelForTemplate(const config::TroopTemplate* troop) const {
  const OwnedTroop owned = troop ? GetTroopLevelByTroopId(troop->id, true, true) : nullptr;
  return owned ? owned->techniqueLevel : 1;
}

int64_t PlayerTroops::GetTroopUnlockTime(std::string_view troopId) const {
  // 0 also stands for a troop that the player has no record of.
  const OwnedTroop troop = GetTroopLevelByTroopId(troopId, true);
  return troop ? troop->unlockedTime : 0;
}

// ---- Lists ----

const TroopList& PlayerTroops::GetTroopsAvailable(std::string_view factionId) const {
  return roster_.OfFaction(factionId).available;
}

const TroopList& PlayerTroops::GetTroopsUnlocked(std::string_view factionId) const {
  return roster_.OfFaction(factionId).unlocked;
}

const TroopList& PlayerTroops::GetTroopsAvailableAcrossAllFactions() const {
  return roster_.Available();
}

const TroopList& PlayerTroops::GetTroopsUnlockedAcrossAllFactions() const {
  return roster_.Unlocked();
}

const TroopList& PlayerTroops::GetTroopsUnavailable() const {
  return roster_.Unavailable();
}

std::vector<const config::TroopUpgradePath*> PlayerTroops::GetTroopsUnlockedUpgradePath(
    std::string_view factionId) const {
  std::vector<const config::TroopUpgradePath*> lines;
  for (const config::TroopTemplate* troop : GetTroopsUnlocked(factionId)) {
    lines.push_back(troop->troopUpgradePath());
  }
  return lines;
}

bool PlayerTroops::HasTroopsOfFaction(std::string_view factionId) const {
  return !roster_.OfFaction(factionId).records.empty();
}

int32_t PlayerTroops::GetTeamRoosterCount() const {
  if (!Context().user) return 0;
  const GameData& data = Context().Data();
  // Goes over the troops of all factions and counts each once, even if both reasons hold. Of three
  // unlocked troops, one new and ready, one viewed but ready and one viewed and not ready, two
  // count.
  return static_cast<int32_t>(std::ranges::count_if(roster_.All(), [&](const OwnedTroop& owned) {
    return !IsLocked(data, owned.get()) &&
           (!HasBeenViewed(Context(), owned.get()) || IsReadyForWorkshop(data, owned.get()));
  }));
}

}  // namespace vorn
