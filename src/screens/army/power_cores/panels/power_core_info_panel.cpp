/*
 * Shows one troop's core and keeps its return time current. SetUp binds the slot and fills the
 * item; from then on OnFrame checks the rest state, and a press either offers to end the rest or
 * opens the selector. When the selector closes, SetUpCore runs again, so a subclass's override is
 * refreshed too. Until SetUp is called hasRoom_ is false, which keeps OnFrame and CycleCore from
 * doing anything.
 */
#include "screens/army/power_cores/panels/power_core_info_panel.h"

#include <utility>

#include "config/features/client_feature_flags.h"
#include "engine/scene/scene_object.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "model/army/power_cores/power_core.h"
#include "screens/army/power_cores/power_core_menu_item.h"
#include "session/session.h"

namespace vorn {

void PowerCoreInfoPanel::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("coreItem", coreItem_);
  settings.Require("returnTime", returnTime_);
  settings.Require("returnTimeLabel", returnTimeLabel_);
  settings.Action("CycleCore", this, &PowerCoreInfoPanel::CycleCore);
}

void PowerCoreInfoPanel::SetUp(const config::TroopTemplate& troop) {
  slot_ = PowerCoreSlot(troop);
  // UnlocksAt is negative once no level is still to come. If slots start at level 5, a troop of
  // level 3 gets 5 and has no room.
  hasRoom_ = slot_.UnlocksAt() < 0;
  SetUpCore();
}

bool PowerCoreInfoPanel::CanChangeCores() const {
  return Online().Context().IsFeatureEnabled(ClientFeatureType::ChangeCoresFromInfoScreen);
}

void PowerCoreInfoPanel::SetUpCore() {
  coreItem_->Populate(slot_.CurrentPowerCore().get(), CanChangeCores(), slot_.UnlocksAt());
  // Forgetting the last state makes a resting troop count as a change, so its buttons are hidden
  // again after Populate.
  isResting_ = false;
  SetUpTroopReturnTime();
}

void PowerCoreInfoPanel::OnFrame() {
  if (hasRoom_) SetUpTroopReturnTime();
}

void PowerCoreInfoPanel::SetUpTroopReturnTime() {
  const bool isResting = hasRoom_ && CanChangeCores() && slot_.IsResting();
  returnTime_->SetActive(isResting);
  if (isResting) returnTimeLabel_->SetText(slot_.ReturnTime());
  // The exchange stores the new state and yields the old one, so HideButtons is called on a change
  // and not on every frame.
  if (std::exchange(isResting_, isResting) != isResting) coreItem_->HideButtons(isResting);
}

void PowerCoreInfoPanel::CycleCore() {
  if (!hasRoom_ || !CanChangeCores() || !AllowPress()) return;
  if (slot_.IsResting()) return slot_.SkipTroopReturnTime();
  slot_.CycleCores(*this, [this] { SetUpCore(); });
}

REGISTER_COMPONENT(PowerCoreInfoPanel);

}  // namespace vorn
