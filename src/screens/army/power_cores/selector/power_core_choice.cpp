/*
 * Holds the state behind the power core selector: the core that is shown, and those picked to be
 * fused into it. It is built either for a carrier or for a category, and that decides which cores
 * are offered and what the button does. Taps change the state, while lists, looks and offers are
 * worked out afresh from it and the player's cores at each call. After those cores have changed,
 * Update has to drop what is no longer there.
 */
#include "screens/army/power_cores/selector/power_core_choice.h"

#include <algorithm>

#include "config/features/client_feature_flags.h"
#include "foundation/collections/lists.h"
#include "model/army/power_cores/power_core_rules.h"
#include "model/army/troops/player_troops.h"
#include "model/context/model_context.h"
#include "model/profile/user_profile.h"
#include "records/config/entity.h"

namespace vorn {

PowerCoreChoice::PowerCoreChoice(UserProfile& user, const config::EntityTemplate& carrier,
                                 int32_t buildingId)
    : user_(user), carrierTemplate_(&carrier) {
  // A troop is known by its upgrade line and anything else by its building id, so the id is
  // ignored for troops. This must come before the first choice, which looks up the carrier's core.
  if (const auto* troop = veskel::As<config::TroopTemplate>(&carrier)) {
    carrier_.line = troop->troopUpgradePath();
  } else {
    carrier_.building = buildingId;
  }
  shown_ = FirstChoice();
}

PowerCoreChoice::PowerCoreChoice(UserProfile& user, const PowerCoreCategory& category)
    : user_(user), category_(&category) {
  shown_ = FirstChoice();
}

bool PowerCoreChoice::IsForTroops() const {
  return category_ ? category_->isTroop : carrier_.line != nullptr;
}

// ---- The cores ----

PowerCoreList PowerCoreChoice::Offered() const {
  const PlayerPowerCores& all = user_.PowerCores();
  const bool isCollection =
      !isFusing_ && category_ && category_->Type() && category_->Type()->collection;
  // A collection is returned whole, with neither the filter for expired cores nor the sorting
  // below.
  if (isCollection) return all.GetAllSortedCoresForCategory(*category_);

  PowerCoreList cores = category_ ? category_->cores : all.GetCoresThatMatch(carrierTemplate_);
  if (isFusing_) {
    // While fusing, the category or carrier no longer limits the list: all cores for troops, or
    // all for buildings, are offered if they may go into others.
    cores = IsForTroops() ? all.TroopCores() : all.BuildingCores();
    std::erase_if(cores, [](const auto& core) { return !core->Template()->canFuseIntoOthers; });
  }
  std::erase_if(cores,
                [&](const auto& core) { return core->HasLimitedTimeExpired(user_.Context()); });
  SortCoresByLevel(user_.Context(), cores);
  return cores;
}

bool PowerCoreChoice::IsResting(const PowerCore* core) const {
  return core && user_.Context().IsFeatureEnabled(ClientFeatureType::PowerCoreCooldown) &&
         core->IsAssignedToTroopOnCooldown(user_.Troops());
}

// The one that is in use, or else the best that is free; if none is, the best that can be had.
std::shared_ptr<PowerCore> PowerCoreChoice::FirstChoice() const {
  // The carrier's own core wins even if it is not among those offered.
  if (auto current = carrier_.FindCore(user_.PowerCores())) return current;
  const PowerCoreList offered = Offered();
  const auto isHis = [&](const auto& core) { return IsPowerCoreAvailable(user_.Context(), *core); };
  // Say the list is A, in use by a resting troop, then B, in use elsewhere, then C, free. C is
  // taken although it comes last. Without C it is B, and with A alone it is none, as even the last
  // search passes over resting cores.
  const auto* first =
      Find(offered, [&](const auto& core) { return isHis(core) && !core->IsEquipped(); });
  if (!first) {
    first = Find(offered, [&](const auto& core) { return isHis(core) && !IsResting(core.get()); });
  }
  if (!first) first = Find(offered, [&](const auto& core) { return !IsResting(core.get()); });
  return first ? *first : nullptr;
}

PowerCoreGridItem::Choice PowerCoreChoice::LookOf(const PowerCore& core) const {
  const bool isShown = shown_ && shown_->Id() == core.Id();
  const bool isPicked = Find(picks_, [&](const auto& pick) { return pick->Id() == core.Id(); });
  // While fusing, the picks are marked as selected and the shown core as their target; otherwise
  // the shown core is the selected one.
  return {.isSelected = isFusing_ ? isPicked : isShown,
          .isFusing = isFusing_,
          .isFusionTarget = isFusing_ && isShown};
}

bool PowerCoreChoice::Tap(const std::shared_ptr<PowerCore>& core) {
  if (!isFusing_) {
    // Outside fusion a tap only changes which core is shown.
    shown_ = core;
  } else if (Contains(picks_, core)) {
    // Tested before the limit, so that a pick can be taken back even when the maximum is reached.
    RemoveFirst(picks_, core);
  } else if (GetFusion().reachesMaximum) {
    return false;
  } else {
    picks_.push_back(core);
  }
  return true;
}

void PowerCoreChoice::Update() {
  // This goes first, because leaving fusion changes what Offered returns and clears the picks.
  if (isFusing_ && !CanFuse()) ToggleFusion();
  const PowerCoreList offered = Offered();
  const auto isGone = [&](const std::shared_ptr<PowerCore>& core) {
    return !Find(offered, [&](const auto& other) { return other->Id() == core->Id(); });
  };
  std::erase_if(picks_, [&](const auto& core) { return core->IsEquipped() || isGone(core); });
  // While fusing, the list holds only cores that may go into others. The shown one can be missing
  // from it without being gone, so it is kept.
  if (!isFusing_ && (!shown_ || isGone(shown_))) shown_ = FirstChoice();
}

// ---- Fusing ----

bool PowerCoreChoice::CanFuse() const {
  return shown_ && !shown_->IsMaxed() && IsPowerCoreAvailable(user_.Context(), *shown_) &&
         !shown_->HasLimitedTimeExpired(user_.Context());
}

void PowerCoreChoice::ToggleFusion() {
  // Leaving always works, but entering needs a shown core that can still gain levels.
  isFusing_ = !isFusing_ && CanFuse();
  picks_.clear();
}

PowerCoreChoice::Fusion PowerCoreChoice::GetFusion() const {
  Fusion fusion;
  int32_t xp = 0;
  for (const std::shared_ptr<PowerCore>& pick : picks_) {
    const config::PowerCoreLevel* level = pick->CurrentLevel();
    // Picks that release nothing are left out. Picks worth 100, 0 and 250 give two cores and 350
    // experience.
    if (!level || level->xpReleasedForFusion < 1) continue;
    fusion.cores.push_back(pick);
    xp += level->xpReleasedForFusion;
  }
  if (shown_) fusion.gain = shown_->GetCostsToAddXP(xp);
  // This is what makes Tap refuse further picks.
  fusion.reachesMaximum = shown_ && fusion.gain.newLevel == shown_->MaxLevel();
  return fusion;
}

// ---- The button ----

PowerCoreChoice::Offer PowerCoreChoice::GetOffer() const {
  if (isFusing_) {
    const Fusion fusion = GetFusion();
    // Until some pick gives experience and there is a price, the button has no action.
    const bool isOffered = !fusion.cores.empty() && !fusion.gain.costs.empty();
    return isOffered ? Offer{Action::kFuse, fusion.gain.costs} : Offer{};
  }
  if (shown_ && shown_->HasLimitedTimeExpired(user_.Context())) return {};
  const bool fromBuildings = category_ && !category_->isTroop;
  if (fromBuildings && !(shown_ && shown_->IsEquipped())) return {};  // a tower's own panel does it
  // With no core to show, a category sends the player to look for one, but a carrier has no
  // action.
  if (!shown_) return {category_ ? Action::kFindInCrystals : Action::kNone, {}};
  // Tested before availability, or a locked core would be offered as one to be found in crystals.
  if (shown_->Template()->locked) return {Action::kComingSoon, {}};
  if (!IsPowerCoreAvailable(user_.Context(), *shown_)) return {Action::kFindInCrystals, {}};
  return GetUsualOffer();
}

bool PowerCoreChoice::IsGivenAtBuilding() const {
  // This is a case in which GetOffer gives no action: a building category showing an available
  // core that is not in use.
  return category_ && !category_->isTroop && !isFusing_ && shown_ && !shown_->IsEquipped() &&
         IsPowerCoreAvailable(user_.Context(), *shown_);
}

PowerCoreChoice::Offer PowerCoreChoice::GetUsualOffer() const {
  const std::shared_ptr<PowerCore> current = carrier_.FindCore(user_.PowerCores());
  // A resting troop comes before everything else, so its core can be neither swapped nor removed.
  // GetOffer has made sure by now that a core is shown.
  if (IsResting(current.get())) return {Action::kWait, {}};
  // If the carrier has A and B is shown, this is a swap whose price depends on both. If A itself
  // is shown, it falls through and can be removed.
  if (current && current != shown_) {
    return {Action::kSwap, PowerCoreSteps::GetSwapCosts(*current, *shown_)};
  }
  return shown_->IsEquipped() ? Offer{Action::kUnequip, shown_->Template()->unequipCosts}
                              : Offer{Action::kEquip, shown_->Template()->equipCosts};
}

}  // namespace vorn
