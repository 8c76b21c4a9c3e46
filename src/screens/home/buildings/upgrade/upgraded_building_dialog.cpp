/*
 * Announces a finished building job in a dialog and reports it to the home world once the dialog
 * closes. ShowForBuilding loads the prefab that belongs to the building's type, then fills in
 * headings and portraits from the reached level and the one before it. A missing previous level
 * makes it a first build, which changes the titles and hides the old portrait. A number may also
 * count up, prepared by PrepareCount and started by a marker in the opening animation. Close hands
 * the completion event to the session, which outlives the dialog.
 */
#include "screens/home/buildings/upgrade/upgraded_building_dialog.h"

#include "config/entities/buildings.h"
#include "config/entities/names.h"
#include "config/operations/entity_levels.h"
#include "content/sound/sound.h"
#include "engine/motion/clip_player.h"
#include "engine/templates/settings.h"
#include "engine/tweens/tween.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "foundation/text/letter_case.h"
#include "foundation/text/number_text.h"
#include "model/profile/faction_sounds.h"
#include "model/profile/player_env.h"
#include "records/config/entity.h"
#include "screens/shared/portraits/portrait_panel_symbol.h"
#include "session/session.h"
#include "sim/battle/triggers/world_triggers.h"
#include "sim/home/home_base.h"
#include "sim/world/buildings/entity_building.h"
#include "sim/world/tile_world.h"
#include "ui/dialogs/dialog_symbol.h"
#include "ui/labels/populate_util.h"
#include "ui/motion/skip_animation_on_touch.h"

namespace vorn {
namespace {

// A line of buildings may have titles of its own.
std::string UpgradeTitle(const std::string& line, const std::string& name) {
  // For a line "tower" the key "upgraded-tower" is tried first, and the shared title is used if it
  // has no translation.
  const std::string own = "upgraded-" + line;
  return ToUpper(Lang::Tran(Lang::HasTran(own) ? own : "upgraded-building", {{"name", name}},
                            "[name] Upgraded!"));
}

std::string FirstBuildTitle(const std::string& line, const std::string& name) {
  // No dash stands before the line here: "tower" gives "upgraded-firsttower". A title of its own
  // keeps its letter case, while the shared one is put in capitals.
  const std::string own = "upgraded-first" + line;
  if (Lang::HasTran(own)) return Lang::Tran(own, {{"name", name}});
  return ToUpper(Lang::Tran("upgraded-firstbuilding", {{"name", name}}, "[name] Build!"));
}

// A frame later, when the dialog's context is gone.
FrameRoutine TellTriggersOfCompletion() {
  co_await NextFrame();
  // The profile or the home may have gone during the frame that was waited, so both are looked up
  // only now.
  if (TileWorld* home = Session::HasProfile() ? FindHomeTileWorld(User()) : nullptr) {
    home->Triggers().TriggerBuildingCompleteEvent();
  }
}

}  // namespace

// Returns null when no dialog could be made, in which case no sound is played either; callers must
// allow for that.
UpgradedBuildingDialog* UpgradedBuildingDialog::ShowForBuilding(const EntityBuilding& building) {
  const config::BuildingTemplate& reached = building.Template();
  const auto* info = FindInfoTemplate(GetQueryEnv(User()), GetBuildingType(reached));
  auto* dialog = RootUI::AddDialogPrefab<UpgradedBuildingDialog>(
      info ? Service<ResourceLoader>().Load<ObjectTemplate>(info->upgradedPrefab()) : nullptr);
  if (!dialog) {
    Session::Instance().Context().InvalidateContext();
    return nullptr;
  }

  const config::BuildingUpgradePath* line = reached.buildingUpgradePath();
  // The previous level is one below the reached one: level 3 is compared with level 2. A building
  // without an upgrade line has no previous level and is presented as a first build.
  const Upgrade upgrade{building.Entity(), reached,
                        line ? GetBuildingLevel(Data(), *line, reached.level - 1) : nullptr};
  dialog->ShowHeadings(upgrade);
  dialog->ShowPortraits(upgrade);
  dialog->Populate(upgrade);
  if (line) PostSoundEvent(Online().Context(), line->onUpgradeSound, /*voice=*/true);
  Service<Sound>().PostEvent("construction_display");
  return dialog;
}

void UpgradedBuildingDialog::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Require("subTitleLabel", subTitleLabel_);
  settings.Require("before", before_);
  settings.Require("oldBuildingPortrait", oldBuildingPortrait_);
  settings.Require("newBuildingPortrait", newBuildingPortrait_);
  settings.Add("updatedValueLabel", updatedValueLabel_);
  settings.Action("OnAnimationMarker", this, &UpgradedBuildingDialog::OnAnimationMarker);
}

void UpgradedBuildingDialog::ShowHeadings(const Upgrade& upgrade) {
  const std::string name = GetName(GetQueryEnv(User()), &upgrade.reached);
  const std::string level = AddCommasToNumber(upgrade.reached.level);
  const std::string& line = upgrade.reached.buildingUpgradePath_id;
  const bool first = !upgrade.previous;
  // The dialog may have no frame, and then only the subtitle names the building.
  if (Frame()) Frame()->SetTitle(first ? FirstBuildTitle(line, name) : UpgradeTitle(line, name));
  subTitleLabel_->SetText(ToUpper(Lang::Tran(
      first ? "upgraded-firstbuildinglevel" : "upgraded-buildinglevel",
      {{"name", name}, {"level", level}},
      first ? "[name] Level [level] completed" : "[name] Level [level] upgrade completed")));
}

void UpgradedBuildingDialog::ShowPortraits(const Upgrade& upgrade) {
  before_->SetActive(upgrade.previous != nullptr);
  if (upgrade.previous) oldBuildingPortrait_->SetTemplate(*upgrade.previous);
  newBuildingPortrait_->SetTemplate(upgrade.reached);
}

// ---- The number that counts up ----

void UpgradedBuildingDialog::PrepareCount(float from, float to, int decimalPlaces) {
  updatedValue_ = from;
  finalValue_ = to;
  decimalPlaces_ = decimalPlaces;
  ShowUpdatedValue();
}

void UpgradedBuildingDialog::OnAnimationMarker(int32_t marker) {
  constexpr float kCountSeconds = 1;
  // Other markers are ignored, and a template without the value label has nothing to count.
  if (marker != 1 || !updatedValueLabel_) return;
  // The tween changes only the stored number, so the label has to be written again on each update.
  TweenTo(*this, &UpgradedBuildingDialog::updatedValue_, finalValue_, kCountSeconds)
      .OnUpdate([this] { ShowUpdatedValue(); });
}

void UpgradedBuildingDialog::ShowUpdatedValue() {
  PopulateUtil::Populate(updatedValueLabel_, AddCommasToFloat(updatedValue_, decimalPlaces_));
}

// ---- The way out ----

void UpgradedBuildingDialog::CloseFromEscKey() {
  const auto* opening = Object().Get<ClipPlayer>();
  // While the opening clip plays, the key hurries the animation along and leaves the dialog open;
  // pressed after that, or where there is no clip player, it closes the dialog.
  opening && opening->IsPlaying() ? RushClips(Object()) : Close();
}

void UpgradedBuildingDialog::Close() {
  // A second call must stop here, or the completion event would be triggered twice.
  if (IsClosed()) return;
  BaseDialog::Close();
  // The routine is started on the session because it has to go on after this dialog has closed.
  // Without a session the event is dropped.
  if (Session* session = Session::Find()) session->Start(TellTriggersOfCompletion());
}

REGISTER_COMPONENT(UpgradedBuildingDialog);

}  // namespace vorn
