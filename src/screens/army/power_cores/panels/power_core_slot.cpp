/*
 * Answers what the panels ask about a carrier's core and opens the dialogs that change it. A slot
 * is made from a troop's template or from a building, and keeps the template beside a carrier that
 * holds the upgrade path or the building's id. The core is looked up at each call, so a stored
 * slot follows a change of core. The template stays the one given at construction, so after an
 * upgrade the slot has to be made anew for UnlocksAt to see the new level.
 */
#include "screens/army/power_cores/panels/power_core_slot.h"

#include <utility>

#include "config/entities/troops.h"
#include "config/features/client_feature_flags.h"
#include "foundation/text/lang.h"
#include "foundation/time/time_span_text.h"
#include "model/army/power_cores/player_power_cores.h"
#include "model/army/power_cores/power_core_rules.h"
#include "model/army/troops/player_troops.h"
#include "model/army/troops/return_times.h"
#include "records/config/entity.h"
#include "screens/army/power_cores/selector/power_core_selector_dialog.h"
#include "screens/army/troops/waiting/skip_troop_return_time_dialog.h"
#include "session/session.h"
#include "sim/world/entity/tile_entity.h"

namespace vorn {

// Only the template's address is kept, so the template must outlive the slot.
PowerCoreSlot::PowerCoreSlot(const config::TroopTemplate& troop)
    : carrierTemplate_(&troop), carrier_{.line = troop.troopUpgradePath()} {}

PowerCoreSlot::PowerCoreSlot(const TileEntity& building)
    : carrierTemplate_(&building.Template()), carrier_{.building = building.Id()} {}

std::shared_ptr<PowerCore> PowerCoreSlot::CurrentPowerCore() const {
  return carrier_.FindCore(User().PowerCores());
}

std::string PowerCoreSlot::PowerCoreName() const {
  const std::shared_ptr<PowerCore> core = CurrentPowerCore();
  return core ? Lang::Tran(core->Template()->name) : "";
}

std::string PowerCoreSlot::EmptyPowerCoreDescription() const {
  // The cast gives null for a building's template, so buildings get an empty description.
  const auto* troop = veskel::As<config::TroopTemplate>(carrierTemplate_);
  if (!troop) return {};
  const config::FactionConfig* faction = GetTroopFaction(troop);
  return Lang::TranForFaction("powercore-researchavailable-desc", faction ? faction->id : "");
}

bool PowerCoreSlot::CanAssignPowerCore() const {
  return HasPowerCoreSlotsUnlocked(Online().Context(), carrierTemplate_);
}

int32_t PowerCoreSlot::UnlocksAt() const {
  const int32_t level = PowerCoreSlotsUnlockAt(carrierTemplate_);
  // With slots from level 5, a carrier of level 3 gives 5, while one of level 5 or above gives -1.
  return carrierTemplate_ && carrierTemplate_->level < level ? level : -1;
}

void PowerCoreSlot::CycleCores(const Tracked& owner, std::function<void()> closed) const {
  if (!carrierTemplate_) return;
  // Two buildings can share a template, so the building's id goes along to tell them apart.
  auto* dialog = PowerCoreSelectorDialog::Show(*carrierTemplate_, carrier_.building);
  // If no selector opens, `closed` is never called, so callers can't rely on it for cleaning up.
  if (dialog) dialog->closed.Add(owner, std::move(closed));
}

bool PowerCoreSlot::IsResting() const {
  // A building has no line and therefore never rests, and neither does a troop while the cooldown
  // feature is off.
  return carrier_.line &&
         Online().Context().IsFeatureEnabled(ClientFeatureType::PowerCoreCooldown) &&
         !CanTroopBeUsed(User().Troops(), carrier_.line);
}

std::string PowerCoreSlot::ReturnTime() const {
  return IsResting()
             ? CreateFriendlyTimeSpanString(TimeRemainingForTroop(User().Troops(), carrier_.line))
             : "";
}

void PowerCoreSlot::SkipTroopReturnTime() const {
  const auto* troop = veskel::As<config::TroopTemplate>(carrierTemplate_);
  if (troop) SkipTroopReturnTimeDialog::Show(*troop);
}

}  // namespace vorn
