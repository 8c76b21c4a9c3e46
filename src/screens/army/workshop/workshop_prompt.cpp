#include "screens/army/workshop/workshop_prompt.h"

#include <algorithm>
#include <set>
#include <string>

#include "config/entities/troops.h"
#include "config/settings/device_settings.h"
#include "engine/drawing/screen.h"
#include "engine/input/input.h"
#include "engine/scene/scene.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "model/army/troops/player_troops.h"
#include "records/config/entity.h"
#include "records/config/ui.h"
#include "screens/army/workshop/workshop_errand.h"
#include "screens/army/workshop/workshop_state.h"
#include "screens/home/buildings/overlays/canvas_building_overlay_ui.h"
#include "screens/home/edit/building_picker.h"
#include "screens/shared/portraits/portrait_panel_symbol.h"
#include "screens/shared/portraits/qv_ui_camera_widget.h"
#include "session/callback_queues.h"
#include "session/session.h"
#include "sim/home/editor/world_editor.h"
#include "sim/world/entity/entity_owner.h"
#include "sim/world/entity/tile_entity.h"
#include "sim/world/tile_world.h"
#include "ui/highlights/action_highlight_overlay.h"
#include "ui/symbols/faction_specific_component.h"
#include "view/cameras/iso_camera.h"
#include "view/highlights/world_highlights.h"
#include "view/troops/troop_view_component.h"

namespace vorn {
namespace {

constexpr float kSecondsAfterPrompt = 3;

TileEntity* FindWorkshop() {
  TileWorld* home = PrimaryWorld();
  return home ? home->DefensiveOwner()->Workshop() : nullptr;
}

TileEntity* FindTappedWorkshop() {
  TileEntity* workshop = FindWorkshop();
  auto* editor = workshop ? workshop->World().FindComponent<WorldEditor>() : nullptr;
  const Vector2 pixel = Service<Input>().PointerPosition();
  return editor && GetBuildingAtPixel(*editor, pixel) == workshop ? workshop : nullptr;
}

// The levels that a prompt was queued for, also in earlier sessions since the program's start.
struct PromptedLevels {
  std::set<std::string> ids;  // each after its player's
};

// Whether the player has been told of a troop that is still without its better weapon.
bool HasHintToFollow() {
  return std::ranges::any_of(
      User().Troops().GetTroopsUnlockedAcrossAllFactions(), [](const config::TroopTemplate* each) {
        return Service<PromptedLevels>().ids.contains(User().clide + each->id);
      });
}

}  // namespace

bool WorkshopPrompt::ConsiderShowing(const config::TroopTemplate& troop) {
  // A workshop that is upgraded has a sign of its own for what it can forge.
  if (!Session::HasProfile() || IsWorkshopTooLowFor(troop)) return false;
  // Who hasn't followed the last hint isn't stopped again after each battle: the workshop's sign
  // stands there for all of them.
  if (HasHintToFollow()) return false;
  if (!Service<PromptedLevels>().ids.insert(User().clide + troop.id).second) return false;
  // One is enough at home, also after several battles.
  Session::Instance().Queues().QueueCanvas([&troop] { Create(troop); }, "WorkshopPrompt");
  return true;
}

// A workshop that is busy has its own sign for when it is free. Who has none hears once where to
// get it. Neither is a hint that he could follow, so of this level he may hear again.
void WorkshopPrompt::Create(const config::TroopTemplate& troop) {
  const bool isFree = IsWorkshopFree();
  const bool hasWorkshop = FindWorkshop() != nullptr;
  if (!isFree || !hasWorkshop) Service<PromptedLevels>().ids.erase(User().clide + troop.id);
  if (!isFree) return;
  if (!hasWorkshop) {
    StoredSetting<bool> hasHeard = Online().Settings().HasHeardOfWorkshop(User().clide);
    if (hasHeard.Get()) return;
    hasHeard.Set(true);
  }
  auto* prompt = RootUI::LoadShowDialog<WorkshopPrompt>(&config::UIConfig::WorkshopPromptPrefab);
  if (prompt) prompt->Set(troop);
}

void WorkshopPrompt::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Require("troop", troop_);
  settings.Require("descText", descText_);
  settings.Require("model", model_);
  settings.Action("Tapped", this, &WorkshopPrompt::Tapped);
}

void WorkshopPrompt::Set(const config::TroopTemplate& troop) {
  Listen(model_->modelShown, [](SceneObject& model) {
    if (auto* robot = model.Get<TroopViewComponent>()) {
      robot->SetAnimationParameter("numIdleAnims", 1);
      robot->SetAnimationTrigger("fistpump");
    }
  });
  troop_->SetTemplate(troop);
  TileEntity* workshop = FindWorkshop();
  descText_->SetText(Lang::Tran(workshop ? "workshop-prompt" : "workshop-prompt-without",
                                {{"troop", Lang::Tran(GetTroopIdentity(&troop)->name)}},
                                "[troop] is ready to get a new weapon at the Weapons Lab!"));
  SetUpFactionVisuals(Object(), GetTroopFaction(&troop));

  if (!workshop) return;
  WorkshopErrand::Send(*troop.troopUpgradePath());
  highlight_ = WorldHighlights::CreateForWorld(*workshop);
  if (IsoCamera* camera = IsoCamera::Current()) {
    camera->RemoveSpecialCamerasImmediately();  // the flight over the base may still go on
    WorldHighlights::KeepViewBefore(workshop->Id(), *camera);
    const float aboveText = static_cast<float>(Service<Screen>().Height()) / 10;
    camera->SoftPanToPositionWithScreenOffset(
        {workshop->CenterPosition().x, workshop->CenterPosition().y}, {0, aboveText});
  }
}

// Who taps the workshop goes in.
void WorkshopPrompt::Tapped() {
  if (!hasArrived_) return;
  TileEntity* workshop = FindTappedWorkshop();
  if (!workshop) return CloseFromEscKey();
  Close();
  SelectBuilding(*workshop);
}

// The base stands between the parts of the HUD again.
void WorkshopPrompt::CloseFromEscKey() {
  if (const TileEntity* workshop = FindWorkshop()) WorldHighlights::PanBackFrom(workshop->Id());
  Close();
}

// The world stays bright behind it.
void WorkshopPrompt::OnEnabled() {
  BaseDialog::OnEnabled();
  RootUI::Instance().SetBackgroundLock(true, true);
}

void WorkshopPrompt::OnDisabled() {
  BaseDialog::OnDisabled();
  RootUI::Instance().SetBackgroundLock(false, false);
}

void WorkshopPrompt::OnDestroyed() {
  BaseDialog::OnDestroyed();
  if (highlight_) highlight_->lifeLeft = kSecondsAfterPrompt;
}

REGISTER_COMPONENT(WorkshopPrompt);

}  // namespace vorn
