/*
 * Extends the base panel with the core's name and the text for an empty slot, letting the base
 * SetUpCore fill the item first and then choosing which objects to show.
 */
#include "screens/army/power_cores/panels/power_core_research_lab_panel.h"

#include "engine/scene/scene_object.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"

namespace vorn {

void PowerCoreResearchLabPanel::Declare(Settings& settings) {
  PowerCoreInfoPanel::Declare(settings);
  settings.Require("coreName", coreName_);
  settings.Require("emptyPowerCoreDescription", emptyPowerCoreDescription_);
  settings.Require("equipped", equipped_);
  settings.Require("empty", empty_);
}

void PowerCoreResearchLabPanel::SetUpCore() {
  PowerCoreInfoPanel::SetUpCore();
  const bool hasCore = Slot().CurrentPowerCore() != nullptr;
  equipped_->SetActive(hasCore);
  // A troop without a core that is still below the unlocking level shows neither object, as its
  // slot is locked, not empty.
  empty_->SetActive(!hasCore && Slot().UnlocksAt() < 0);
  coreName_->SetText(Slot().PowerCoreName());
  emptyPowerCoreDescription_->SetText(Slot().EmptyPowerCoreDescription());
}

REGISTER_COMPONENT(PowerCoreResearchLabPanel);

}  // namespace vorn
