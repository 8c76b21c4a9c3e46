/*
 * Shows one troop at a time in a dialog, with its 3D model on a separate stage behind it. The
 * pager holds which line is on show; paging, a change in the player's troops and the arrival of
 * the stage all run UpdateTroopStatus, which fills the portraits, the details and the model from
 * that line. The stage is a shared instance that may be missing at any moment, so it is looked up
 * anew at each use. Close takes it down together with the dialog.
 */
#include "screens/army/troops/page/character_detail_dialog.h"

#include "config/entities/troop_progress.h"
#include "config/game_data.h"
#include "content/sound/sound.h"
#include "engine/scene/scene.h"
#include "engine/templates/settings.h"
#include "model/army/troops/player_troops.h"
#include "records/config/entity.h"
#include "records/config/ui.h"
#include "screens/army/troops/page/troop_detail_panel.h"
#include "screens/army/troops/page/troop_pager.h"
#include "screens/army/troops/troop_status_enabler.h"
#include "screens/shared/portraits/portrait_panel_symbol.h"
#include "screens/shared/showcase/entity_3d_view.h"
#include "screens/shared/showcase/troop_3d_container.h"
#include "screens/shared/showcase/troop_left_and_central_background_view.h"
#include "screens/shared/showcase/view_rotater.h"
#include "session/session.h"
#include "view/travel/scene_transitions.h"

namespace vorn {

using TroopStage = TroopLeftAndCentralBackgroundView;

void CharacterDetailDialog::Show(const config::TroopTemplate& troop, const TroopList& allTroops) {
  auto* dialog =
      RootUI::LoadShowDialog<CharacterDetailDialog>(&config::UIConfig::troopDetailDialogPrefab);
  if (!dialog) return;
  // The pager comes first, since UpdateTroopStatus takes the line from it and does nothing without
  // one.
  dialog->pager_->Setup(TroopPager::LinesOf(allTroops), troop.troopUpgradePath(),
                        [dialog] { dialog->UpdateTroopStatus(); });
  // Fills the dialog without waiting for the transition; OnStage runs the same update again once
  // the model has somewhere to stand.
  dialog->UpdateTroopStatus();
  Service<Sound>().SwitchMusic(Music::Spaceship);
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
  settings.Action("TroopViewTapped", this, &CharacterDetailDialog::TroopViewTapped);
}

void CharacterDetailDialog::OnCreated() {
  BaseDialog::OnCreated();
  Listen(User().Troops().troopsChanged, [this] { UpdateTroopStatus(); });
}

void CharacterDetailDialog::OnStage() {
  TroopStage* stage = TroopStage::Instance();
  if (!stage) return;
  stage->AnimateToTroopLeftPosition();
  UpdateTroopStatus();
  if (!viewRotater_) return;
  viewRotater_->Setup(stage->MainCamera(), stage->TroopContainer().Object(),
                      OrbitDistances::ForTroops(), /*captureDistance=*/true);
  // Once the player drags, the camera must no longer be moved by its own animation, or the two
  // would work against each other.
  Listen(viewRotater_->dragStarted, [] {
    if (TroopStage* shown = TroopStage::Instance()) shown->DisableCameraAnimation();
  });
}

void CharacterDetailDialog::UpdateTroopStatus() {
  const config::TroopUpgradePath* line = pager_->Shown();
  if (!line) return;
  // The record belongs to the whole line, not to one level, hence the lookup by the line's id.
  const OwnedTroop owned = User().Troops().GetTroopLevelByUpgradePathId(line->id);
  const config::TroopTemplate* troop = User().Troops().GetShownLevel(*line);
  if (!troop) return;
  const TroopState state = GetTroopState(Online().Context(), owned.get());
  for (PortraitPanelSymbol* portrait : portraits_) portrait->SetTemplate(*troop);
  for (TroopStatusEnabler* enabler : enablers_) enabler->Setup(state, /*isSelected=*/true);
  details_->SetTemplate(*troop);
  // Without a stage only the model is left out; the portraits, enablers and details above are
  // already up to date.
  if (TroopStage* stage = TroopStage::Instance()) {
    stage->SetTroop(std::make_shared<TroopEntity3DView>(*troop), IsLocked(Data(), owned.get()));
  }
}

void CharacterDetailDialog::TroopViewTapped() {
  if (TroopStage* stage = TroopStage::Instance()) stage->HandleTap();
}

// The stage goes first: while the dialog fades, the world is there again, and an arrow may point to
// it.
void CharacterDetailDialog::Close() {
  // A second Close must not take down the stage again: the instance is shared, and by then it may
  // belong to a dialog opened since.
  if (!IsClosed()) TroopStage::DestroyInstance();
  BaseDialog::Close();
}

REGISTER_COMPONENT(CharacterDetailDialog);

}  // namespace vorn
