/*
 * Runs a building's charge: its level, start and expiry, and the effects that some charges bring.
 * Loading a layout and running out both go through SetCharges, which ends the old effects, checks
 * the time and starts new ones. Ticking is tied to the effects: StartEffects turns it on once
 * effects_ is set and DropEffects turns it off, so Tick can rely on effects_ and on a current
 * charge.
 */
#include "sim/world/buildings/entity_building_charges.h"

#include <algorithm>
#include <chrono>
#include <utility>

#include "foundation/text/lang.h"
#include "model/context/model_context.h"
#include "records/config/entity.h"
#include "sim/battle/setups/world_setup.h"
#include "sim/host/world_host.h"
#include "sim/world/buildings/building_adjacent_effect_charge.h"

namespace vorn {
namespace {

std::chrono::seconds Duration(const config::BuildingCharge& charge) {
  return std::chrono::seconds(charge.durationSeconds);
}

// The names are the sound bank's, crossed as they look.
const char* SoundOfChange(int32_t charges) {
  if (charges >= 2) return "cnd_begin_charge_start";
  return charges == 1 ? "cnd_begin_overcharge_start" : "cnd_power_down_start";
}

}  // namespace

// ---- Levels ----

int32_t EntityBuildingCharges::LevelCount() const {
  return static_cast<int32_t>(Entity().TemplateAsBuilding()->charges.size());
}

// From 1 on; the top one stands for all above it.
const config::BuildingCharge* EntityBuildingCharges::Level(int32_t level) const {
  // With two levels, 5 becomes 2 and reads index 1; without levels the result is 0 or less, hence
  // null.
  level = std::min(level, LevelCount());
  if (level < 1) return nullptr;
  return Entity().TemplateAsBuilding()->charges[static_cast<size_t>(level - 1)].get();
}

const config::BuildingCharge* EntityBuildingCharges::GetNextChargable() const {
  if (charges_ < LevelCount()) return Level(charges_ + 1);
  const config::BuildingCharge* top = GetCurrentCharge();
  return top && GetChargeTimeRemaining() < Duration(*top) ? top : nullptr;
}

// ---- Charging and running out ----

void EntityBuildingCharges::SetCharges(int32_t charges, DateTime startTime, bool playSounds,
                                       bool inBattle) {
  // Goes before the early return and before the level changes, so that effects of the old charge
  // can't outlive it. StartEffects turns ticking on again if the new charge needs it.
  DropEffects();
  if (charges == 0 && charges_ == 0) return;
  if (playSounds && charges != charges_) {
    World().Host().Context().events.sound.Raise(SoundOfChange(charges));
  }
  const config::BuildingCharge* charge = Level(charges);
  // The count is kept as given, even above the top level, where Level clamps it; OffersCharge then
  // says no.
  charges_ = charge ? charges : 0;
  if (charge) {
    chargedTime_ = startTime;
    chargeExpireTime_ = startTime + Duration(*charge);
    if (ChargeTimeExpired(inBattle, *charge)) {
      charges_ = 0;
      return World().Trace(*this, "SetCharges", charges, "was cancelled because it is expired.");
    }
    StartEffects(*charge);
  }
  changed.Raise();
}

bool EntityBuildingCharges::ChargeTimeExpired(bool inBattle,
                                              const config::BuildingCharge& charge) const {
  if (inBattle) {
    return DateTimeToUnixMs(chargeExpireTime_) < World().Rules().snapshotTimestamp.value_or(0);
  }
  // An expiry equal to now still passes here, whereas Tick ends a charge at that very moment. At
  // home a duration of 0 means that it doesn't expire.
  return charge.durationSeconds > 0 && chargeExpireTime_ < World().Now();
}

TimeSpan EntityBuildingCharges::GetChargeTimeRemaining() const {
  return charges_ > 0 ? chargeExpireTime_ - World().Now() : TimeSpan(0);
}

void EntityBuildingCharges::StartEffects(const config::BuildingCharge& charge) {
  const auto* withEffects = veskel::As<config::BuildingChargeAdjacentEffect>(&charge);
  if (!withEffects) return;
  effects_ = &World().New<BuildingAdjacentEffectCharge>(Entity(), *withEffects,
                                                        [this] { SetTicking(true); });
  SetTicking(true);
}

void EntityBuildingCharges::DropEffects() {
  // Cleared before End runs, so that a call coming back here would find nothing to end twice.
  // Ticking goes off last, in case End used the callback that turns it on.
  if (effects_) std::exchange(effects_, nullptr)->End();
  SetTicking(false);
}

// Only a charge with effects ticks, so only such a one runs out by itself.
void EntityBuildingCharges::Tick(float) {
  const bool runsOut = World().Setup().isUserHomeworld && GetCurrentCharge()->durationSeconds > 0;
  // Set before Update, which may ask for another tick through the callback given in StartEffects;
  // set afterwards, it would wipe that request.
  SetTicking(runsOut);
  effects_->Update();
  const DateTime now = World().ServerTimeAtTick();
  if (runsOut && chargeExpireTime_ <= now) SetCharges(0, now, true, false);
}

// ---- In a layout ----

void EntityBuildingCharges::PopulateFromLayoutTO(const config::LayoutEntity& to) {
  if (!to.building) return Logger::Warn("No building object!");
  SetCharges(to.building->charges, UnixMsToDateTime(to.building->chargedTime), false,
             World().Rules().snapshotTimestamp.has_value());
}

void EntityBuildingCharges::PopulateToLayoutTO(config::LayoutEntity& to) const {
  config::BuildingState& state = to.building.Ensure();
  state.charges = charges_;
  // chargedTime_ keeps the last start even after the charge has run out, so 0 is written in its
  // place.
  state.chargedTime = charges_ > 0 ? DateTimeToUnixMs(chargedTime_) : 0;
}

// ---- Texts ----

std::string EntityBuildingCharges::GetChargeButtonText() const {
  if (!OffersCharge()) return {};
  if (charges_ == 0) return Lang::Tran("building-charge", "Charge");
  return charges_ < LevelCount() ? Lang::Tran("building-charge2", "Over Charge")
                                 : Lang::Tran("building-refreshcharge", "Refresh Charge");
}

std::string EntityBuildingCharges::GetTitleText() const {
  if (!OffersCharge()) return {};
  return charges_ == 0 ? Lang::Tran("building-not-charged", "NOT CHARGED")
                       : Lang::Tran("building-charged", "CHARGED");
}

}  // namespace vorn
