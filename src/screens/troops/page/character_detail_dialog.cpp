/*
 * Presents one troop on a 3D stage beside its details and lets the user page through a list. The
 * dialog remembers the line rather than the level; UpdateTroopStatus derives the rest from it, and
 * opening, paging and changes to the user's troops all go through there. The stage has a life of
 * its own, so each use asks for its instance and does without it if there is none.
 */
#include "screens/troops/page/character_detail_dialog.h"

#include <algorithm>

#include "config/entities/levels.h"
#include "config/entities/troop_progress.h"
#include "config/game_data.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "model/army/troops/player_troops.h"
#include "records/config/entity.h"
#include "records/config/ui.h"
#include "screens/portraits/portrait_panel_symbol.h"
#include "screens/showcase/entity_3d_view.h"
#include "screens/showcase/troop_3d_container.h"
#include "screens/showcase/troop_left_and_central_background_view.h"
#include "screens/showcase/view_rotater.h"
#include "screens/troops/page/troop_detail_panel.h"
#include "screens/troops/troop_status_enabler.h"
#include "session/session.h"
#include "ui/buttons/button_symbol.h"
#include "view/travel/scene_transitions.h"

namespace vorn {

using TroopStage = TroopLeftAndCentralBackgroundView;

void CharacterDetailDialog::Show(const config::TroopTemplate& troop, const TroopList& allTroops) {
  auto* dialog =
      RootUI::LoadShowDialog<CharacterDetailDialog>(&config::UIConfig::troopDetailDialogPrefab);
  if (!dialog) return;
  dialog->line_ = troop.troopUpgradePath();
  for (const config::TroopTemplate* each : allTroops) {
    dialog->allLines_.push_back(each->troopUpgradePath());
  }
  // With one troop or none there is nothing to page to.
  dialog->pager_->SetActive(allTroops.size() > 1);
  // Fills portraits and details without waiting for the stage. OnStage repeats the update, since
  // the troop can be put on the stage only once that exists.
  dialog->UpdateTroopStatus();
  Scenes().Start(TroopStage::Show(&config::UIConfig::teamScreenBackground, dialog,
                                  [dialog] { dialog->OnStage(); }));
}

void CharacterDetailDialog::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Add("portraits", portraits_);
  settings.Add("enablers", enablers_);
  settings.Require("details", details_);
  settings.Add("viewRotater", viewRotater_);
  settings.Require("pager", pager_);
  settings.Require("leftButton", leftButton_);
  settings.Require("rightButton", rightButton_);
  settings.Add("scrollPositionLabel", scrollPositionLabel_);
  settings.Action("TroopViewTapped", this, &CharacterDetailDialog::TroopViewTapped);
}

void CharacterDetailDialog::OnCreated() {
  BaseDialog::OnCreated();
  leftButton_->ResetOnClick(*this, [this] { SetTroopFromOffset(-1); });
  rightButton_->ResetOnClick(*this, [this] { SetTroopFromOffset(+1); });
  Listen(User().Troops().troopsChanged, [this] { UpdateTroopStatus(); });
}

void CharacterDetailDialog::OnStage() {
  TroopStage* stage = TroopStage::Instance();
  if (!stage) return;
  stage->AnimateToTroopLeftPosition();
  UpdateTroopStatus();
  // The rotater is optional in the template, so whatever doesn't depend on it has to come before
  // this line.
  if (!viewRotater_) return;
  viewRotater_->Setup(stage->MainCamera(), stage->TroopContainer().Object(),
                      OrbitDistances::ForTroops(), /*captureDistance=*/true);
  // Once the user drags, the camera's own animation is stopped, or both would move the view.
  Listen(viewRotater_->dragStarted, [] {
    if (TroopStage* shown = TroopStage::Instance()) shown->DisableCameraAnimation();
  });
}

void CharacterDetailDialog::UpdateTroopStatus() {
  if (!line_) return;
  const OwnedTroop owned = User().Troops().GetTroopLevelByUpgradePathId(line_->id);
  const config::TroopTemplate* troop = GetTemplate(Data(), owned.get());
  const bool isLocked = IsLocked(Data(), owned.get());
  // A locked troop is presented by the first level of its line.
  if (isLocked) troop = GetTroopLevel(Data(), line_, 1);
  if (!troop) return;
  const TroopState state = GetTroopState(Online().Context(), owned.get());
  for (PortraitPanelSymbol* portrait : portraits_) portrait->SetTemplate(*troop);
  for (TroopStatusEnabler* enabler : enablers_) enabler->Setup(state, /*isSelected=*/true);
  details_->SetTemplate(*troop);
  if (scrollPositionLabel_) {
    // Counted from 1 for the label: the third of five lines reads as 3 of 5.
    const auto index = std::ranges::find(allLines_, line_) - allLines_.begin();
    scrollPositionLabel_->SetText(
        Lang::Tran("number-of-number", {{"Numerator", std::to_string(index + 1)},
                                        {"Denominator", std::to_string(allLines_.size())}}));
  }
  if (TroopStage* stage = TroopStage::Instance()) {
    // A new view is made on each update, because paging changes the line and an upgrade changes
    // the level.
    stage->SetTroop(std::make_shared<TroopEntity3DView>(*troop), isLocked);
  }
}

void CharacterDetailDialog::SetTroopFromOffset(int32_t delta) {
  const auto count = static_cast<int32_t>(allLines_.size());
  if (count == 0) return;
  const auto index = static_cast<int32_t>(std::ranges::find(allLines_, line_) - allLines_.begin());
  // Wraps around at both ends. Adding count keeps the left operand from being negative, for which
  // % would give a negative index: with 5 lines, 0 - 1 + 5 gives 4, and 4 + 1 + 5 gives 0. The
  // check for an empty list above prevents a division by zero.
  line_ = allLines_[(index + delta + count) % count];
  UpdateTroopStatus();
}

void CharacterDetailDialog::TroopViewTapped() {
  if (TroopStage* stage = TroopStage::Instance()) stage->HandleTap();
}

void CharacterDetailDialog::Close() {
  BaseDialog::Close();
  // The user may have switched the troop's form on the stage, so closing puts it back to Main.
  if (TroopStage* stage = TroopStage::Instance()) {
    stage->SetChangeFormState(config::TransformedFormType::Main);
  }
}

REGISTER_COMPONENT(CharacterDetailDialog);

}  // namespace vorn
