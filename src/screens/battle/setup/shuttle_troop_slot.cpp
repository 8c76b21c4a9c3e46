/*
 * Holds the troop of one place and whether the place is locked, and passes both on to the card
 * and, if there is one, to the pad. Changes of either go through UpdateTroopStatus, which draws
 * the whole state anew. Taps on the card and on the pad both end in Tapped.
 */
#include "screens/battle/setup/shuttle_troop_slot.h"

#include <utility>

#include "config/entities/same_record.h"
#include "content/sound/sound.h"
#include "engine/templates/settings.h"
#include "model/army/troops/player_troops.h"
#include "model/army/troops/return_times.h"
#include "records/config/entity.h"
#include "screens/battle/setup/battle_selected_troop_overlay.h"
#include "screens/shared/showcase/clamps_controller.h"
#include "screens/shared/showcase/troop_3d_container.h"
#include "screens/shared/showcase/troop_selector_vfx_switcher.h"
#include "session/session.h"

namespace vorn {

void ShuttleTroopSlot::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("empty", empty_);
  settings.Require("infoOverlay", infoOverlay_);
  settings.Action("Tapped", this, &ShuttleTroopSlot::Tapped);
}

void ShuttleTroopSlot::Setup(const config::TroopTemplate* troop, Troop3DContainer* pad) {
  troop_ = troop;
  troop3DContainer_ = pad;
  if (pad) {
    // The pad keeps a handle, so a tap that comes after the slot has gone does nothing.
    pad->tapIntercept = [slot = Handle(this)] {
      if (slot) slot->Tapped();
    };
  }
  UpdateTroopStatus(/*arrives=*/false);
}

void ShuttleTroopSlot::Tapped() {
  if (locked_) return;
  // The handler is copied first, so it may replace the member while it runs.
  if (const auto handler = tapped) handler();
}

bool ShuttleTroopSlot::IsTroopAvailable() const {
  return !troop_ || CanTroopBeUsed(User().Troops(), troop_->troopUpgradePath());
}

void ShuttleTroopSlot::SetTroop(const config::TroopTemplate* troop) {
  // Lock leaves no troop, so SetTroop(nullptr) after it would look like no change. The old flag
  // lets that call through, and the pad loses its locked look.
  const bool wasLocked = std::exchange(locked_, false);
  if (SameRecord(troop_, troop) && !wasLocked) return;
  troop_ = troop;
  Service<Sound>().PostEvent("warp");
  UpdateTroopStatus(/*arrives=*/true);
}

void ShuttleTroopSlot::ShowAbsent(const config::TroopTemplate* troop) {
  // Only the card changes: HasTroop stays false, and the next UpdateTroopStatus overwrites the
  // card.
  if (!troop_ && !locked_) infoOverlay_->Setup(troop);
}

void ShuttleTroopSlot::Lock() {
  troop_ = nullptr;
  locked_ = true;
  UpdateTroopStatus(/*arrives=*/true);
}

void ShuttleTroopSlot::UpdateTroopStatus(bool arrives) {
  isAvailable_ = IsTroopAvailable();
  empty_->SetActive(!troop_ && !locked_ && !troop3DContainer_);
  infoOverlay_->Setup(troop_);
  if (!troop3DContainer_) return;
  const SceneObject& pad = troop3DContainer_->Object();
  if (auto* clamps = pad.GetInChildren<ClampsController>(Inactive::kInclude)) {
    clamps->SetClamps(troop_ != nullptr, arrives);
  }
  if (auto* effects = pad.Get<TroopSelectorVfxSwitcher>()) effects->Setup(troop_, locked_);
  // Here locked means that the troop can't be used now, not that the place is locked.
  troop3DContainer_->SetupTroop(
      troop_,
      {.locked = !isAvailable_, .lowDetail = true, .trigger = arrives ? "battleselect" : ""});
}

void ShuttleTroopSlot::SetFaction(const config::FactionConfig* faction) {
  if (!troop3DContainer_) return;
  auto* effects = troop3DContainer_->Object().Get<TroopSelectorVfxSwitcher>();
  if (effects) effects->SetFaction(faction);
}

void ShuttleTroopSlot::OnFrame() {
  // The update sets isAvailable_ again, so this runs once for each return.
  if (!isAvailable_ && IsTroopAvailable()) UpdateTroopStatus(/*arrives=*/true);  // it has rested
}

REGISTER_COMPONENT(ShuttleTroopSlot);

}  // namespace vorn
