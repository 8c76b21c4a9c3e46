// What raises a player's troops: levels, techniques, and the workshop.

#include <algorithm>
#include <string>

#include "config/entities/levels.h"
#include "config/entities/techniques.h"
#include "config/entities/troop_progress.h"
#include "config/game_data.h"
#include "foundation/collections/lists.h"
#include "foundation/logging/logger.h"
#include "model/army/squads/player_squads.h"
#include "model/army/troops/player_troops.h"
#include "model/context/analytics.h"
#include "model/context/model_context.h"
#include "model/context/player_actions.h"
#include "model/profile/user_profile.h"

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

// ---- Levels and techniques ----

bool PlayerTroops::ApplyUpgradeTroop(OwnedTroop troop) {
  // A caller may hold on to a record that the roster has replaced since. Spending for it would
  // change nothing that the player still owns.
  if (!Contains(roster_.All(), troop)) return false;
  const config::TroopTemplate* current = GetTemplate(Context().Data(), troop.get());
  if (!current) return false;
  const config::TroopTemplate* next = GetNextLevel(Context().Data(), current);
  if (!next) {
    Logger::ErrorCh(LogChannels::Config, 63, "Missing troop template level", current->level + 1,
                    "for upgrade path", current->troopUpgradePath_id);
    return false;
  }
  // A level that begins a new stage isn't bought with experience here. It goes through a workshop
  // slot, by ApplyStartUpgradeTroopStage and ApplyFinishUpgradeTroopStage.
  if (next->troopStage) return false;
  // Two offers of the same level-up can be open at once, and the first one used up the experience.
  if (troop->xp < next->xpRequired) {
    Logger::Error(64, "Not enough XP (" + std::to_string(troop->xp) + ")  to level up from",
                  current->id, "to", next->id);
    return false;
  }
  Profile().resources.Spend(next->costs);
  // The new id makes the roster drop its lists, so the next look-up finds the troop under it.
  // Experience beyond the requirement is carried over: 120 with 100 required leaves 20.
  roster_.Update(troop, [&](model::TroopLevelTO& to) {
    to.troopId = next->id;
    to.xp -= next->xpRequired;
  });
  // This has to follow the update, as the squads are given the record with its new id.
  Profile().Squads().ApplyUpgradeTroop(*troop);
  // The -1 says that no workshop slot was freed.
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
    // Costs of one type are added up over the steps, in the order in which the types first appear:
    // 5 of A, 3 of B and 2 of A become 7 of A and 3 of B.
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
  // The costs are taken before the record changes. Afterwards the same call would give the price
  // of the level after this one.
  const std::vector<config::Resource> costs = GetCostApplyUpgradeTechnique(*troop);
  Profile().resources.Spend(costs);

  // The update changes the record that this pointer shares, so the old level has to be copied
  // first for the event.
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
  // This event carries the first cost alone and the item without a level, so it has to come before
  // the level is appended. The later one gets the whole list and an item that ends in "-3" for a
  // technique now at level 3.
  if (!costs.empty()) TrackSpend(Context(), "ig.buy", costs.front(), parameters);
  parameters["ig_item"] += "-" + std::to_string(troop->techniqueLevel);
  TrackPerCost(Context(), "troop.ability.level.up", costs, parameters);
}

// ---- The workshop ----

std::string_view PlayerTroops::GetUpgradingTroopId() const {
  // A slot without a value is still locked, and one with an empty id is unlocked but free. The
  // first occupied slot wins, and the view points into its text, so it holds only until that slot
  // changes.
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
    // An occupied slot whose troop the look-up doesn't find is left out, so the result can be
    // shorter than the number of occupied slots.
    if (OwnedTroop troop = GetTroopLevelByTroopId(slot->troopId, true, true)) {
      troops.push_back(std::move(troop));
    }
  }
  return troops;
}

std::vector<OwnedTroop> PlayerTroops::PendingUpgradeStages() const {
  std::vector<OwnedTroop> troops = UpgradingStages();
  // What remains has run its time but still occupies its slot, until ApplyFinishUpgradeTroopStage
  // is called for it.
  std::erase_if(troops, [this](const OwnedTroop& troop) {
    return !IsUpgradeStageFinished(Context().Data(), troop.get(), Context().Now());
  });
  return troops;
}

void PlayerTroops::ApplyUnlockSlot(int32_t slot) {
  if (slot < 0) return;
  const auto index = static_cast<size_t>(slot);
  // Unlocking a slot twice does nothing. Without this check, the second time would empty a slot in
  // which a troop is being upgraded, and raise the event again.
  if (index >= slots_.size() || slots_[index]) return;
  slots_[index].emplace();
  workshopSlotUnlocked.Raise(slot);
}

void PlayerTroops::AutoUnlockSlots() {
  if (!Profile().IsSessionUser()) return;
  const std::vector<config::Resource>& prices = Context().Data().Globals().workshopSlots;
  // The price list and the slots may differ in length, so the loop ends with the shorter one. Only
  // locked slots with a price of 0 are asked for.
  for (size_t i = 0; i < std::min(prices.size(), slots_.size()); ++i) {
    if (!slots_[i] && prices[i].amount == 0) {
      // The unlocking goes out as a player action and isn't applied to the slot here.
      Context().Actions().UnlockWorkshopSlot(*User(), static_cast<int32_t>(i));
    }
  }
}

bool PlayerTroops::ApplyStartUpgradeTroopStage(int32_t slot, const config::TroopTemplate& source,
                                               DateTime startTime) {
  const OwnedTroop troop = GetTroopLevelByTroopId(source.id, true, true);
  const auto index = static_cast<size_t>(slot);
  // The order of the checks matters: the range comes before the slot is read, and the slot must be
  // unlocked before its id is looked at.
  const bool isFree =
      slot >= 0 && index < slots_.size() && slots_[index] && slots_[index]->troopId.empty();
  if (!troop || !isFree) return false;
  // The id stays the same, so the roster keeps its lists and only its version goes up. A start
  // time other than 0 is what GetTroopState shows as an upgrade under way.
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
  // This stays -1 if no slot holds the troop. The new stage is applied even then, and the event
  // passes the -1 on.
  int32_t freed = -1;
  for (size_t i = 0; i < slots_.size() && freed < 0; ++i) {
    // Slots know the troop by the id it had at the start, so the slot must be freed before the
    // update below replaces that id.
    if (!slots_[i] || slots_[i]->troopId != troop->troopId) continue;
    slots_[i]->troopId.clear();
    freed = static_cast<int32_t>(i);
  }
  roster_.Update(troop, [&](model::TroopLevelTO& to) {
    to.troopId = target->id;
    to.xp = 0;  // also what it has beyond the level's
    to.upgradeStageStartTime = 0;
  });
  Profile().Squads().TakeBack();
  upgradeFinished.Raise(freed, troop);
  troopsChanged.Raise();
}

bool PlayerTroops::TryFinishUpgrades() {
  if (!Profile().IsSessionUser()) return false;
  // The list is a copy that shares the records, so the loop isn't disturbed if an action frees
  // slots or changes the roster.
  const std::vector<OwnedTroop> pending = PendingUpgradeStages();
  for (const OwnedTroop& troop : pending) {
    Context().Actions().FinishUpgradeTroopStage(*User(), troop->troopId,
                                                DateTimeToUnixMs(Context().Now()));
  }
  // True means that finishing was asked for at least one troop. It doesn't tell whether the
  // actions succeeded.
  return !pending.empty();
}

}  // namespace vorn
