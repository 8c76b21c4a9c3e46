/*
 * Shows a core that has just been equipped, before one of three backgrounds: a troop stage, a
 * building stage, or the base itself for building lines that hide the equip view. All three go
 * through Open, which fills the texts and may return null. The stages get their data in a callback
 * from PlayOn, while the base path moves the camera, selects the building and spawns the effects
 * itself. It also sets isOverBase_, by which OnEnabled and OnDisabled know how to treat the
 * background.
 */
#include "screens/army/power_cores/scenes/power_core_equipped_dialog.h"

#include "config/entities/levels.h"
#include "config/entities/names.h"
#include "config/game_data.h"
#include "engine/scene/scene.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "model/army/power_cores/power_core.h"
#include "model/profile/player_env.h"
#include "records/config/entity.h"
#include "records/config/ui.h"
#include "screens/army/power_cores/power_core_grid_item.h"
#include "screens/army/power_cores/scenes/core_effects.h"
#include "screens/army/power_cores/scenes/power_core_building_view.h"
#include "screens/army/power_cores/scenes/power_core_troop_view.h"
#include "session/client.h"
#include "session/session.h"
#include "sim/home/editor/world_editor.h"
#include "sim/world/entity/tile_entity.h"
#include "sim/world/tile_world.h"
#include "ui/stats/stat_descriptions.h"
#include "view/cameras/iso_camera.h"

namespace vorn {

void PowerCoreEquippedDialog::Declare(Settings& settings) {
  PowerCoreSceneDialog::Declare(settings);
  settings.Require("coreDetails", coreDetails_);
  settings.Require("coreDescription", coreDescription_);
  settings.Require("carrierName", carrierName_);
}

PowerCoreEquippedDialog* PowerCoreEquippedDialog::Open(const std::shared_ptr<PowerCore>& core,
                                                       const config::EntityTemplate* carrier) {
  auto* dialog =
      RootUI::LoadShowDialog<PowerCoreEquippedDialog>(&config::UIConfig::powerCoreEquippedDialog);
  if (!dialog) return nullptr;
  // The default choice shows the cell as neither selected nor part of a fusion.
  dialog->coreDetails_->Populate(core, {});
  dialog->coreDescription_->SetText(TranslateDescription(core->Template(), core->CurrentLevel()));
  dialog->carrierName_->SetText(GetName(GetQueryEnv(User()), carrier));
  return dialog;
}

void PowerCoreEquippedDialog::ShowOnTroop(const std::shared_ptr<PowerCore>& core,
                                          const config::TroopUpgradePath& line,
                                          const config::PowerCoreTemplate* previous) {
  // The line's first level gives the name and the figure; the level that the player has reached is
  // not looked up.
  const config::TroopTemplate* troop = GetTroopLevel(Data(), &line, 1);
  PowerCoreEquippedDialog* dialog = Open(core, troop);
  // Without a template there is nothing to put on the stage, but the dialog still comes up.
  if (dialog && !troop) return dialog->ShowUi();
  if (!dialog) return;
  // The callback holds the shared pointer, so the core lives on until the stage has been given its
  // template.
  dialog->PlayOn<PowerCoreTroopView>(&config::UIConfig::powerCoreTroopView,
                                     [core, troop, previous](PowerCoreTroopView& stage) {
                                       stage.Equip(*troop, *core->Template(), previous);
                                     });
}

void PowerCoreEquippedDialog::ShowOnBuilding(const std::shared_ptr<PowerCore>& core,
                                             TileEntity& building) {
  const config::BuildingTemplate& level = *building.TemplateAsBuilding();
  const config::BuildingUpgradePath* line = level.buildingUpgradePath();
  // Decided before Open, because ShowOnBase closes all dialogs and then opens its own.
  if (line && line->hidePowerCoreEquipView) return ShowOnBase(core, building);
  PowerCoreEquippedDialog* dialog = Open(core, &level);
  if (!dialog) return;
  dialog->PlayOn<PowerCoreBuildingView>(
      &config::UIConfig::powerCoreBuildingView,
      [core, &level](PowerCoreBuildingView& stage) { stage.Equip(level, *core->Template()); });
}

// ---- On the base, where it is ----

void PowerCoreEquippedDialog::ShowOnBase(const std::shared_ptr<PowerCore>& core,
                                         TileEntity& building) {
  const Vector3 place = building.ViewPosition();
  // Has to come before Open, or it would close the new dialog as well.
  RootUI::Instance().CloseAllDialogs();
  PowerCoreEquippedDialog* dialog = Open(core, &building.Template());
  if (!dialog) return;
  if (IsoCamera* camera = IsoCamera::Current()) {
    const GameFeatures& tunables = Tunables();
    const float seconds = tunables.PowerCores_SecondsToPan;
    // Everything is copied, since these locals are gone when the dialog closes. The position is
    // taken before the pan below, so the camera returns to where the player had it.
    const auto comeBack = [=, before = camera->GetCurrentPan(), height = camera->HeightAhead()] {
      camera->SoftPanToPosition(before, seconds, height);
    };
    dialog->closed.Add(*camera, comeBack);
    // The offset moves the aim along z only: for a building at x 5 and z 9, an offset of -2 would
    // aim at 5 and 7.
    camera->HardPanToPosition({place.x, place.z + tunables.PowerCores_EquippedCameraOffset},
                              seconds, tunables.PowerCores_EquippedCameraHeight);
  }
  // An OnEnabled that ran within Open still saw false here, so the next line sets the lock by
  // hand; the flag serves later calls.
  dialog->isOverBase_ = true;
  RootUI::Instance().SetBackgroundLock(true, true);
  // Its ring tells which one it is, where others stand before it.
  if (auto* editor = building.World().FindComponent<WorldEditor>()) {
    editor->Selection().Select(&building);
  }
  dialog->ShowUi();
  const config::PowerCoreColourTemplate* colours = core->Template()->colourTemplate();
  if (!colours) return;
  // These copies have no parent that would take them along, so each is destroyed when the dialog
  // closes.
  for (const config::MavelAsset* effect : {colours->applyTroopFX(), colours->applyCoreFX()}) {
    SceneObject* spawned = SpawnCoreEffect(effect, *core->Template(), nullptr);
    if (!spawned) continue;
    spawned->SetPosition(place);
    dialog->closed.Add(*spawned, [spawned] { spawned->Destroy(); });
  }
}

// No veil lies over what is to be seen there.
void PowerCoreEquippedDialog::OnEnabled() {
  // The base class goes first, so that the lock set here is the last word.
  PowerCoreSceneDialog::OnEnabled();
  if (isOverBase_) RootUI::Instance().SetBackgroundLock(true, true);
}

// Takes back the selection and the lock of ShowOnBase; over a stage only the base class acts.
void PowerCoreEquippedDialog::OnDisabled() {
  PowerCoreSceneDialog::OnDisabled();
  if (isOverBase_) ClearSelection();
  // Find and the test below allow for a root that has gone before its dialog.
  RootUI* root = isOverBase_ ? RootUI::Find() : nullptr;
  if (root) root->SetBackgroundLock(false, root->HasDialog());
}

REGISTER_COMPONENT(PowerCoreEquippedDialog);

}  // namespace vorn
