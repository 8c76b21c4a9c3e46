/*
 * Checks what the player wants to do with his power cores, enqueues the commands, and opens the
 * dialog that shows the result. The checks run at the moment of the call, since a core may have
 * changed hands or expired while a question was open. Swap is made of two Unequips and the same
 * last step as Equip, while GetSwapCosts only adds up and sends nothing.
 */
#include "screens/army/power_cores/power_core_steps.h"

#include <algorithm>

#include "model/army/power_cores/player_power_cores.h"
#include "model/army/power_cores/power_core_changes.h"
#include "model/profile/stored_resources.h"
#include "net/commands/army/power_core_commands.h"
#include "records/config/entity.h"
#include "screens/army/power_cores/scenes/power_core_equipped_dialog.h"
#include "screens/army/power_cores/scenes/power_core_fused_dialog.h"
#include "session/session.h"
#include "sim/home/home_base.h"

namespace vorn {
namespace {

// Compares the object and not just the id, so a core that has since been replaced by another
// object of the same id fails too.
bool IsUsable(const PowerCore& core) {
  return User().PowerCores().FindPowerCoreFromId(core.Id()).get() == &core &&
         !core.HasLimitedTimeExpired(Online().Context());
}

// `previous` is what the carrier had.
void EquipAndShow(const std::shared_ptr<PowerCore>& core, const PowerCoreCarrier& carrier,
                  const config::PowerCoreTemplate* previous) {
  if (carrier.line) {
    AssignPowerCoreToTroopCommand::Enqueue(Online(), *core, carrier.line->id);
    return PowerCoreEquippedDialog::ShowOnTroop(core, *carrier.line, previous);
  }
  AssignPowerCoreToBuildingCommand::Enqueue(Online(), *core, carrier.building);
  // CanEquip has found this building before, which is why the result is used without a test.
  PowerCoreEquippedDialog::ShowOnBuilding(core, *FindHomeBuilding(User(), carrier.building));
}

// A troop line is taken as given, but a building must still be found at home.
bool CanEquip(const PowerCore& core, const PowerCoreCarrier& carrier) {
  return IsUsable(core) && (carrier.line || FindHomeBuilding(User(), carrier.building));
}

}  // namespace

std::shared_ptr<PowerCore> PowerCoreCarrier::FindCore(const PlayerPowerCores& cores) const {
  return line ? cores.FindPowerCoreAssignedTroop(line->id)
              : cores.FindPowerCoreAssignedBuilding(building);
}

void PowerCoreSteps::Equip(const std::shared_ptr<PowerCore>& core,
                           const PowerCoreCarrier& carrier) {
  // A core that somebody carries is refused here; only Swap takes it from its carrier.
  if (CanEquip(*core, carrier) && !core->IsEquipped()) EquipAndShow(core, carrier, nullptr);
}

void PowerCoreSteps::Unequip(const std::shared_ptr<PowerCore>& core) {
  if (!IsUsable(*core)) return;
  if (core->IsEquippedToTroop()) {
    AssignPowerCoreToTroopCommand::Enqueue(Online(), *core, "");
  } else if (core->IsEquippedToBuilding()) {
    AssignPowerCoreToBuildingCommand::Enqueue(Online(), *core, 0);
  }
}

std::vector<config::Resource> PowerCoreSteps::GetSwapCosts(const PowerCore& present,
                                                           const PowerCore& incoming) {
  // The present core pays to come off and the incoming one to go on, and also to come off if it is
  // carried. With unequip costs of 50 and 30 and an equip cost of 20 that makes 100, or 70 for a
  // free one.
  StoredResources costs;
  costs.Add(present.Template()->unequipCosts);
  if (incoming.IsEquipped()) costs.Add(incoming.Template()->unequipCosts);
  costs.Add(incoming.Template()->equipCosts);
  return costs.List();
}

void PowerCoreSteps::Swap(const std::shared_ptr<PowerCore>& present,
                          const std::shared_ptr<PowerCore>& incoming,
                          const PowerCoreCarrier& carrier) {
  // If the carrier's core has changed since the swap was offered, nothing is sent.
  if (!CanEquip(*incoming, carrier) || carrier.FindCore(User().PowerCores()) != present) return;
  // Both come off before the new one goes on; for an incoming core that nobody carries the second
  // call does nothing.
  Unequip(present);
  Unequip(incoming);
  EquipAndShow(incoming, carrier, present->Template());
}

void PowerCoreSteps::Fuse(const std::shared_ptr<PowerCore>& target,
                          const std::vector<std::shared_ptr<PowerCore>>& coresToFuse) {
  const auto isFree = [](const auto& core) { return IsUsable(*core) && !core->IsEquipped(); };
  if (!IsUsable(*target) || coresToFuse.empty() || !std::ranges::all_of(coresToFuse, isFree)) {
    return;
  }
  PowerCoreFusion fusion;
  std::vector<const config::PowerCoreTemplate*> kinds;
  for (const std::shared_ptr<PowerCore>& core : coresToFuse) {
    fusion.coresToFuse.push_back(core->Id());
    fusion.xpGained += core->CurrentLevel()->xpReleasedForFusion;
    kinds.push_back(core->Template());
  }
  // The XP goes in as one sum: three cores that release 100 each are priced as a gain of 300.
  const PowerCore::XPGain gain = target->GetCostsToAddXP(fusion.xpGained);
  if (gain.newLevel < 1) return;
  fusion.costs = gain.costs;
  fusion.newLevel = gain.newLevel;
  // Read before the command is enqueued, so that the dialog surely gets the level from before the
  // fusion.
  const int32_t levelBefore = target->LevelTO().powerCoreLevel;
  FusePowerCoresCommand::Enqueue(Online(), *target, fusion);
  PowerCoreFusedDialog::Show(*target->Template(), kinds, levelBefore, fusion);
}

}  // namespace vorn
