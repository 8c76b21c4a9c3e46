#include "model/army/troops/player_troops.h"

#include <algorithm>
#include <map>
#include <string>

#include "config/entities/entity_common.h"
#include "config/entities/factions.h"
#include "config/entities/levels.h"
#include "config/entities/same_record.h"
#include "config/entities/techniques.h"
#include "config/entities/troop_progress.h"
#include "config/entities/troops.h"
#include "config/game_data.h"
#include "config/operations/rewards.h"
#include "foundation/collections/lists.h"
#include "foundation/logging/logger.h"
#include "model/army/power_cores/player_power_cores.h"
#include "model/army/squads/player_squads.h"
#include "model/army/troops/power_level.h"
#include "model/army/troops/return_times.h"
#include "model/army/troops/troop_state.h"
#include "model/context/analytics.h"
#include "model/context/home_world.h"
#include "model/context/model_context.h"
#include "model/context/player_actions.h"
#include "model/profile/player_faction.h"
#include "model/profile/user_profile.h"
#include "model/requirements/requirements.h"
#include "model/rewards/user_records.h"

namespace vorn {
namespace {

// Null when the troop has no technique or has it at the highest level.
const config::TechniqueLevelTemplate* NextTechniqueLevel(const GameData& data,
                                                         const model::TroopLevelTO& troop) {
  const config::TechniqueTemplate* technique = GetTechniqueForUpgrading(GetTemplate(data, &troop));
  return GetNextTechniqueLevel(GetTechniqueLevelTemplate(technique, troop.techniqueLevel),
                               technique);
}

}  // namespace

PlayerTroops::PlayerTroops(PlayerProfile& profile)
    : PlayerComponent(profile),
      roster_(Context().Data()),
      slots_(Context().Data().Globals().workshopSlots.size()) {}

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
  PopulateFromTroopsTO(to.troopLevels ? *to.troopLevels : model::TroopLevelsTO());
}

void PlayerTroops::PopulateToTO(model::PlayerTO& to) const {
  to.troopLevels = PopulateToTroopTO();
}

void PlayerTroops::PopulateFromTroopsTO(const model::TroopLevelsTO& to) {
  roster_.Clear();
  for (const model::TroopLevelTO& troop : to.levels) roster_.Add(troop);
  slots_.assign(to.slots.begin(), to.slots.end());
  slots_.resize(std::max(slots_.size(), Context().Data().Globals().workshopSlots.size()));
}

model::TroopLevelsTO PlayerTroops::PopulateToTroopTO() const {
  model::TroopLevelsTO to;
  for (const OwnedTroop& troop : roster_.All()) to.levels.push_back(*troop);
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

int32_t PlayerTroops::GetTechniqueLevelForTemplate(const config::TroopTemplate* troop) const {
  const OwnedTroop owned = troop ? GetTroopLevelByTroopId(troop->id, true, true) : nullptr;
  return owned ? owned->techniqueLevel : 1;
}

int64_t PlayerTroops::GetTroopUnlockTime(std::string_view troopId) const {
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
  return static_cast<int32_t>(std::ranges::count_if(roster_.All(), [&](const OwnedTroop& owned) {
    return !IsLocked(data, owned.get()) &&
           (!HasBeenViewed(Context(), owned.get()) || IsReadyForWorkshop(data, owned.get()));
  }));
}

// ---- Battles ----

bool PlayerTroops::IsAvailableForBattle(const config::TroopTemplate* troop) const {
  if (!troop || troop->level <= 0) return false;
  const OwnedTroop owned = roster_.FindByTroopId(troop->id);
  return owned && owned->upgradeStageStartTime == 0;
}

TroopList PlayerTroops::GetTroopsAvailableForBattle() const {
  TroopList troops = GetTroopsAvailableForBattleIgnoringReturnTime();
  std::erase_if(troops, [this](const config::TroopTemplate* troop) {
    return !CanTroopBeUsed(*this, troop->troopUpgradePath());
  });
  return troops;
}

TroopList PlayerTroops::GetTroopsAvailableForBattleIgnoringReturnTime() const {
  TroopList troops = GetTroopsUnlocked(FactionId());
  std::erase_if(
      troops, [this](const config::TroopTemplate* troop) { return !IsAvailableForBattle(troop); });
  return troops;
}

void PlayerTroops::AddExperience(const model::BattleResultTO& result) {
  for (const model::TroopExperienceEarnedTO& earned : result.troopsExperienceEarned) {
    const OwnedTroop troop = GetTroopLevelByTroopId(earned.troopId, true, true);
    if (!troop) {
      Logger::Warn("Earned xp on troop we don't have", earned.troopId);
      continue;
    }
    roster_.Update(troop, [&](model::TroopLevelTO& to) { to.xp += earned.xpEarned; });
    TrackEvent(Context(), "troop.xp.gain",
               {{"transaction_id", result.battleId},
                {"ig_item", troop->troopId},
                {"ig_item_quantity", std::to_string(earned.xpEarned)},
                {"ig_item_currency_type", "troop_xp"},
                {"pv_battlezone", result.battleZoneId},
                {"pv_hq_destroy", AnalyticsFlag(result.castleDestruction >= 1)},
                {"ig_item_group", "xp"}});
  }
}

void PlayerTroops::AddReturnTimes(const model::BattleResultTO& result) {
  if (!IsReturnTimeEnabled(Context().Data())) return;
  for (const model::TroopUseTimeTO& use : result.troopLastUsedTimes) {
    if (const OwnedTroop troop = GetTroopLevelByTroopId(use.troopId, true, true)) {
      roster_.Update(troop, [&](model::TroopLevelTO& to) { to.lastUsedTime = use.lastUsedTime; });
    } else {
      Logger::Warn("Tried to set return time on troop we don't have", use.troopId);
    }
  }
  Context().events.remindersChanged.Raise();
}

void PlayerTroops::ClearTroopReturnTime(std::string_view troopId) {
  if (const OwnedTroop troop = GetTroopLevelByTroopId(troopId, true, true)) {
    roster_.Update(troop, [](model::TroopLevelTO& to) { to.lastUsedTime = 0; });
  }
}

int64_t PlayerTroops::GetTroopNextUsableTime(const config::TroopUpgradePath* upgradePath) const {
  const OwnedTroop owned = upgradePath ? GetTroopLevelByUpgradePathId(upgradePath->id) : nullptr;
  const config::TroopTemplate* troop = GetTemplate(Context().Data(), owned.get());
  return troop ? owned->lastUsedTime + troop->returnTimeSeconds * int64_t{1000} : 0;
}

// ---- Outposts ----

bool PlayerTroops::IsAvailableForOutpost(const config::TroopTemplate* troop) const {
  if (!troop || troop->level <= 0) return false;
  const OwnedTroop owned = GetTroopLevelByTroopId(troop->id, true, true);
  return !owned || owned->upgradeStageStartTime == 0;
}

bool PlayerTroops::IsAssignedToOutpost(const config::TroopTemplate* troop) const {
  if (!troop || troop->level <= 0) return false;
  const OwnedTroop owned = GetTroopLevelByTroopId(troop->id, true, true);
  return owned && owned->upgradeStageStartTime == 0 && owned->assignedBuildingId != 0;
}

TroopList PlayerTroops::GetTroopsAvailableForOutpost(int32_t building) const {
  std::vector<const config::TroopIdentityTemplate*> busy;
  for (const OwnedTroop& owned : GetTroopLevels()) {
    if (owned->assignedBuildingId > 0 && owned->assignedBuildingId != building) {
      busy.push_back(GetTroopIdentity(GetTemplate(Context().Data(), owned.get())));
    }
  }
  TroopList troops = GetTroopsUnlocked(FactionId());
  std::erase_if(troops, [&](const config::TroopTemplate* troop) {
    return Contains(busy, GetTroopIdentity(troop));
  });
  return troops;
}

const config::TroopTemplate* PlayerTroops::GetTroopAssignedToBuilding(int32_t building) const {
  if (building == 0) return nullptr;
  for (const OwnedTroop& owned : roster_.All()) {
    if (owned->assignedBuildingId == building) return GetTemplate(Context().Data(), owned.get());
  }
  return nullptr;
}

void PlayerTroops::AssignTroopToBuilding(const config::TroopTemplate& troop, int32_t building) {
  const config::FactionConfig* faction = GetTroopFaction(&troop);
  if (!faction || building == 0) return;
  const std::vector<OwnedTroop> troops = roster_.OfFaction(faction->id).records;
  for (const OwnedTroop& owned : troops) {
    const bool isChosen = owned->troopId == troop.id;
    if (!isChosen && owned->assignedBuildingId != building) continue;
    roster_.Update(
        owned, [&](model::TroopLevelTO& to) { to.assignedBuildingId = isChosen ? building : 0; });
    if (!isChosen && Profile().World()) Profile().World()->SetAssignedTroop(building, nullptr);
  }
}

// ---- Power ----

PlayerTroops::Power& PlayerTroops::CurrentPower() const {
  if (power_.version != Version()) power_ = {Version(), {}, {}, 0};
  return power_;
}

PlayerTroops::PowerLevels PlayerTroops::RefreshPowerLevels() const {
  if (powerLevels_) return *powerLevels_;
  if (!Profile().World()) {
    Logger::WarnCh(LogChannels::Analytics, "can't determine power levels");
    return {};
  }
  powerLevels_ = PowerLevels{.defensive = GetDefensivePower(*Profile().World())};
  Logger::InfoCh(LogChannels::Analytics, "defensive: ", powerLevels_->defensive,
                 "offensive: ", powerLevels_->offensive, Profile().clide);
  return *powerLevels_;
}

int32_t PlayerTroops::GetCombinedPower() const {
  std::optional<int32_t>& combined = CurrentPower().combined;
  if (!combined) {
    combined = 0;
    for (const config::TroopTemplate* troop : GetTroopsUnlockedAcrossAllFactions()) {
      *combined += GetTroopPower(Profile(), troop);
    }
  }
  return *combined;
}

int32_t PlayerTroops::GetMaxSquadPower() const {
  const int32_t slots = Profile().Squads().GetSlotsAvailable();
  Power& power = CurrentPower();
  if (!power.maxSquad || power.slots != slots) {
    power.slots = slots;
    power.maxSquad = GetStrongestSquad().power;
  }
  return *power.maxSquad;
}

PlayerTroops::Squad PlayerTroops::GetStrongestSquad() const {
  Squad strongest;
  for (const config::FactionConfig& faction : Context().Data().factionConfigs) {
    Squad squad = GetStrongestSquad(faction.id);
    if (squad.power > strongest.power) strongest = std::move(squad);
  }
  return strongest;
}

PlayerTroops::Squad PlayerTroops::GetStrongestSquad(std::string_view factionId) const {
  std::vector<std::pair<int32_t, const config::TroopTemplate*>> troops;
  for (const config::TroopTemplate* troop : GetTroopsUnlocked(factionId)) {
    troops.emplace_back(GetTroopPower(Profile(), troop), troop);
  }
  std::stable_sort(troops.begin(), troops.end(),
                   [](const auto& a, const auto& b) { return a.first > b.first; });

  const int32_t slots = Profile().Squads().GetSlotsAvailable();
  Squad squad;
  std::vector<const config::TroopIdentityTemplate*> identities;
  for (const auto& [power, troop] : troops) {
    if (static_cast<int32_t>(squad.troops.size()) >= slots) break;
    if (Contains(identities, GetTroopIdentity(troop))) continue;
    identities.push_back(GetTroopIdentity(troop));
    squad.troops.push_back(troop);
    squad.power += power;
  }
  return squad;
}

// ---- Levels and techniques ----

bool PlayerTroops::ApplyUpgradeTroop(OwnedTroop troop) {
  if (!Contains(roster_.All(), troop)) return false;
  const config::TroopTemplate* current = GetTemplate(Context().Data(), troop.get());
  if (!current) return false;
  const config::TroopTemplate* next = GetNextLevel(Context().Data(), current);
  if (!next) {
    Logger::ErrorCh(LogChannels::Config, 63, "Missing troop template level", current->level + 1,
                    "for upgrade path", current->troopUpgradePath_id);
    return false;
  }
  if (next->troopStage) return false;
  // Two offers of the same level-up can be open at once, and the first one used up the experience.
  if (troop->xp < next->xpRequired) {
    Logger::Error(64, "Not enough XP (" + std::to_string(troop->xp) + ")  to level up from",
                  current->id, "to", next->id);
    return false;
  }
  Profile().resources.Spend(next->costs);
  roster_.Update(troop, [&](model::TroopLevelTO& to) {
    to.troopId = next->id;
    to.xp -= next->xpRequired;
  });
  Profile().Squads().ApplyUpgradeTroop(*troop);
  upgradeFinished.Raise(-1, troop);
  troopsChanged.Raise();
  return true;
}

std::vector<config::Resource> PlayerTroops::GetCostApplyUpgradeTechnique(
    const model::TroopLevelTO& troop) const {
  std::vector<config::Resource> costs;
  const auto* next = NextTechniqueLevel(Context().Data(), troop);
  if (!next) return costs;
  for (const config::Resource& cost : next->costsPerStep) {
    if (auto* same = Find(costs, [&](const auto& each) { return each.type == cost.type; })) {
      same->amount += cost.amount;
    } else {
      costs.push_back(cost);
    }
  }
  return costs;
}

void PlayerTroops::ApplyUpgradeTechnique(OwnedTroop troop) {
  if (!Contains(roster_.All(), troop)) return;
  const auto* next = NextTechniqueLevel(Context().Data(), *troop);
  if (!next) return;
  const std::vector<config::Resource> costs = GetCostApplyUpgradeTechnique(*troop);
  Profile().resources.Spend(costs);

  const int32_t previousLevel = troop->techniqueLevel;
  roster_.Update(troop, [&](model::TroopLevelTO& to) {
    to.techniqueStep = 0;  // every step completes a level
    to.techniqueLevel = static_cast<int32_t>(next->level);
  });
  Profile().Squads().ApplyUpgradeTroop(*troop);
  techniqueLevelUpgraded.Raise(previousLevel, troop);

  const std::string item = troop->troopId + "|" +
                           GetTechniqueForUpgrading(GetTemplate(Context().Data(), troop.get()))->id;
  AnalyticsParameters parameters = {{"ig_item", item}, {"ig_item_group", "ability-upgrade"}};
  if (!costs.empty()) TrackSpend(Context(), "ig.buy", costs.front(), parameters);
  parameters["ig_item"] += "-" + std::to_string(troop->techniqueLevel);
  TrackPerCost(Context(), "troop.ability.level.up", costs, parameters);
}

// ---- The workshop ----

std::string_view PlayerTroops::GetUpgradingTroopId() const {
  for (const auto& slot : slots_) {
    if (slot && !slot->troopId.empty()) return slot->troopId;
  }
  return {};
}

TroopList PlayerTroops::FindStageUpgradeableTroops() const {
  TroopList troops = GetTroopsAvailableAcrossAllFactions();
  std::erase_if(troops, [this](const config::TroopTemplate* troop) {
    return !IsStageUpgradeAvailable(Context().Data(), troop);
  });
  return troops;
}

std::vector<OwnedTroop> PlayerTroops::UpgradingStages() const {
  std::vector<OwnedTroop> troops;
  for (const auto& slot : slots_) {
    if (!slot || slot->troopId.empty()) continue;
    if (OwnedTroop troop = GetTroopLevelByTroopId(slot->troopId, true, true)) {
      troops.push_back(std::move(troop));
    }
  }
  return troops;
}

std::vector<OwnedTroop> PlayerTroops::PendingUpgradeStages() const {
  std::vector<OwnedTroop> troops = UpgradingStages();
  std::erase_if(troops, [this](const OwnedTroop& troop) {
    return !IsUpgradeStageFinished(Context().Data(), troop.get(), Context().Now());
  });
  return troops;
}

void PlayerTroops::ApplyUnlockSlot(int32_t slot) {
  if (slot < 0) return;
  const auto index = static_cast<size_t>(slot);
  if (index >= slots_.size() || slots_[index]) return;
  slots_[index].emplace();
  workshopSlotUnlocked.Raise(slot);
}

void PlayerTroops::AutoUnlockSlots() {
  if (!Profile().IsSessionUser()) return;
  const std::vector<config::Resource>& prices = Context().Data().Globals().workshopSlots;
  for (size_t i = 0; i < std::min(prices.size(), slots_.size()); ++i) {
    if (!slots_[i] && prices[i].amount == 0) {
      Context().Actions().UnlockWorkshopSlot(*User(), static_cast<int32_t>(i));
    }
  }
}

bool PlayerTroops::ApplyStartUpgradeTroopStage(int32_t slot, const config::TroopTemplate& source,
                                               DateTime startTime) {
  const OwnedTroop troop = GetTroopLevelByTroopId(source.id, true, true);
  const auto index = static_cast<size_t>(slot);
  const bool isFree =
      slot >= 0 && index < slots_.size() && slots_[index] && slots_[index]->troopId.empty();
  if (!troop || !isFree) return false;
  roster_.Update(troop, [&](model::TroopLevelTO& to) {
    to.upgradeStageStartTime = DateTimeToUnixMs(startTime);
  });
  slots_[index]->troopId = troop->troopId;
  upgradeStarted.Raise(slot, troop);
  troopsChanged.Raise();
  return true;
}

void PlayerTroops::ApplyFinishUpgradeTroopStage(OwnedTroop troop) {
  const config::TroopTemplate* target = GetTargetTemplate(Context().Data(), troop.get());
  if (!target) return;
  int32_t freed = -1;
  for (size_t i = 0; i < slots_.size() && freed < 0; ++i) {
    if (!slots_[i] || slots_[i]->troopId != troop->troopId) continue;
    slots_[i]->troopId.clear();
    freed = static_cast<int32_t>(i);
  }
  roster_.Update(troop, [&](model::TroopLevelTO& to) {
    to.troopId = target->id;
    to.xp = 0;
    to.upgradeStageStartTime = 0;
  });
  upgradeFinished.Raise(freed, troop);
  troopsChanged.Raise();
}

bool PlayerTroops::TryFinishUpgrades() {
  if (!Profile().IsSessionUser()) return false;
  const std::vector<OwnedTroop> pending = PendingUpgradeStages();
  for (const OwnedTroop& troop : pending) {
    Context().Actions().FinishUpgradeTroopStage(*User(), troop->troopId,
                                                DateTimeToUnixMs(Context().Now()));
  }
  return !pending.empty();
}

// ---- New troops ----

// The player's record of the line, made at level 0 if there is none. Null for an unknown line.
OwnedTroop PlayerTroops::EnsureTroopLevelByUpgradePathId(std::string_view upgradePathId) {
  if (OwnedTroop troop = GetTroopLevelByUpgradePathId(upgradePathId)) return troop;
  const GameData& data = Context().Data();
  const auto* locked = GetTroopLevel(data, data.GetTroopUpgradePathById(upgradePathId), 0);
  return locked ? Add(*locked) : nullptr;
}

OwnedTroop PlayerTroops::Add(const config::TroopTemplate& troop) {
  model::TroopLevelTO to;
  to.troopId = troop.id;
  return roster_.Add(std::move(to));
}

bool PlayerTroops::UnlockTroop(const config::TroopUnlockReward& reward) {
  justUnlockedTroop_.clear();
  const auto* line = GetTroopUpgradePath(reward, Profile().Faction().Faction());
  const OwnedTroop troop = line ? EnsureTroopLevelByUpgradePathId(line->id) : nullptr;
  if (!troop) {
    Logger::ErrorCh(LogChannels::Config, 63, "Can't add spark for",
                    reward.troopUpgradePath_id + ", troopLevel object not found and not creatable");
    return false;
  }
  sparkAdded.Raise(troop);
  return !IsLocked(Context().Data(), troop.get()) || ApplyUnlockTroop(troop, *line);
}

bool PlayerTroops::ApplyUnlockTroop(const OwnedTroop& troop, const config::TroopUpgradePath& line) {
  const config::TroopTemplate* unlocked = GetTroopLevel(Context().Data(), &line, 1);
  if (!unlocked) {
    Logger::ErrorCh(LogChannels::Config, 63, "Missing troop", line.id, "level 1");
    return false;
  }
  roster_.Update(troop, [&](model::TroopLevelTO& to) {
    to.troopId = unlocked->id;
    to.unlockedTime = DateTimeToUnixMs(Context().Now());
  });
  upgradeFinished.Raise(-1, troop);
  troopUnlocked.Raise(troop);
  troopsChanged.Raise();

  if (User() && !unlocked->upgradeRewards.empty()) {
    UserRecords& records = User()->Records();
    records.rewardQueue.EnqueueNoClaim(records.ApplyRewards(unlocked->upgradeRewards));
  }
  justUnlockedTroop_ = line.id;  // whatever the rewards have unlocked
  return true;
}

bool PlayerTroops::HasJustUnlockedTroop(std::string_view upgradePathId) const {
  return !justUnlockedTroop_.empty() && justUnlockedTroop_ == upgradePathId;
}

bool PlayerTroops::AddXpTroopXpReward(const config::AdminTroopXpReward& reward) {
  const OwnedTroop troop = EnsureTroopLevelByUpgradePathId(reward.troopUpgradePath_id);
  if (!troop) return false;
  roster_.Update(troop, [&](model::TroopLevelTO& to) { to.xp += reward.xp; });
  // Only a reward of its own unlocks a troop. Until then the experience waits.
  if (!Profile().IsSessionUser() || IsLocked(Context().Data(), troop.get())) return true;

  // Each level that the experience suffices for is offered; the player may have to pay for it.
  ModelContext& context = Context();
  const GameData& data = context.Data();
  const config::TroopTemplate* next = GetNextLevel(data, GetTemplate(data, troop.get()));
  while (next && !next->troopStage && troop->xp >= next->xpRequired) {
    const auto price = Requirements::GetTroopPredicate(*next, *User(), true, false);
    Requirements::Eval(price, {*User()}).Act([&context, troop](RequirementActionResult result) {
      if (result.success && context.user) {
        context.Actions().UpgradeTroopInstant(*context.user, troop->troopId);
      }
    });
    next = GetNextLevel(data, next);
  }
  return true;
}

void PlayerTroops::SetNewTroops(std::span<const config::TroopTemplate* const> troops,
                                bool ensureFaction, int32_t techniqueLevel) {
  const config::FactionConfig* faction = ensureFaction ? Profile().Faction().Faction() : nullptr;
  roster_.RemoveKnown();
  for (auto& slot : slots_) {
    if (slot) slot->troopId.clear();  // whoever was in the workshop is gone
  }
  for (const config::TroopTemplate* given : troops) {
    const auto* troop =
        faction ? GetEquivalentTroopForFaction(Context().Data(), given, faction) : given;
    if (!troop || (faction && !SameRecord(GetTroopFaction(troop), faction))) continue;
    model::TroopLevelTO to;
    to.troopId = troop->id;
    to.techniqueLevel = techniqueLevel;
    to.unlockedTime = DateTimeToUnixMs(Context().Now());
    roster_.Add(std::move(to));
  }
}

void PlayerTroops::PopulateFromPrototype(const config::PrototypeConfig& prototype) {
  SetNewTroops(prototype.troops(), false, prototype.techniqueLevel);
}

void PlayerTroops::EnsureDefaultTroops() {
  const config::FactionConfig* faction = Profile().Faction().Faction();
  if (!faction) return;
  for (const config::TroopTemplate* troop : faction->seededTroops()) {
    if (!troop) {
      Logger::WarnCh(LogChannels::Config, "Null troop in seededTroops");
    } else if (!GetTroopLevelByUpgradePathId(troop->troopUpgradePath_id)) {
      Logger::Info("Adding troop to profile", troop->id);
      Add(*troop);
    }
  }
}

void PlayerTroops::PruneInvalidTroops() {
  const config::FactionConfig* faction = Profile().Faction().Faction();
  if (faction && !Context().IsFeatureEnabled(ClientFeatureType::FactionSelect)) {
    roster_.RemoveKnown(/*allBut=*/faction);
  }
}

void PlayerTroops::SetOwnedTroopLevel(std::string_view upgradePathId, int32_t level,
                                      int32_t techniqueLevel) {
  const GameData& data = Context().Data();
  const OwnedTroop owned = GetTroopLevelByUpgradePathId(upgradePathId);
  const config::TroopTemplate* present = GetTemplate(data, owned.get());
  if (!present) return;
  const config::TroopTemplate* wanted = GetTroopLevel(data, present->troopUpgradePath(), level);
  roster_.Update(owned, [&](model::TroopLevelTO& to) {
    if (wanted && !HasTag(wanted, "hidden")) to.troopId = wanted->id;
    if (techniqueLevel >= 0) to.techniqueLevel = techniqueLevel;
  });
}

}  // namespace vorn
