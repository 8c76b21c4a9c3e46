/*
 * Celebrates a finished weapon or ability upgrade in front of a 3D stage. Show() fills the texts
 * through Setup() and then starts the stage, which calls OnStage() to put the troop in place. The
 * effect and the counting of the stats wait until the transition releases the screen, so that they
 * aren't played unseen. Close() takes the stage down together with the dialog.
 */
#include "screens/army/workshop/upgrade_troop_complete_dialog.h"

#include "config/entities/levels.h"
#include "config/entities/techniques.h"
#include "config/entities/troop_progress.h"
#include "config/game_data.h"
#include "content/sound/sound.h"
#include "engine/scene/scene.h"
#include "engine/templates/settings.h"
#include "engine/tweens/tween.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "model/army/troops/player_troops.h"
#include "records/config/entity.h"
#include "records/config/ui.h"
#include "screens/army/troops/page/troop_detail_panel.h"
#include "screens/army/workshop/upgrade_preview.h"
#include "screens/army/workshop/upgraded_troop_dialog.h"
#include "screens/shared/showcase/troop_3d_container.h"
#include "screens/shared/showcase/troop_select_view.h"
#include "screens/shared/showcase/troop_selector_vfx_switcher.h"
#include "session/session.h"
#include "ui/curtain/transition.h"
#include "view/travel/scene_transitions.h"

namespace vorn {
namespace {

// Shared by the effect and the tween of the stats, so that the numbers begin to rise as the effect
// goes off.
constexpr float kSecondsToEffect = 1;

}  // namespace

void UpgradeTroopCompleteDialog::Show(const config::TroopTemplate& troop, bool weaponUpgrade) {
  // Only weapon upgrades fall back to the simpler dialog when the research lab is disabled;
  // ability upgrades come here either way.
  if (weaponUpgrade && !Online().Context().IsFeatureEnabled(ClientFeatureType::ResearchLab)) {
    UpgradedTroopDialog::ShowForTroop(troop);
    return;
  }
  auto* dialog = RootUI::LoadShowDialog<UpgradeTroopCompleteDialog>(
      &config::UIConfig::upgradeTroopCompleteDialog);
  if (!dialog) return;
  dialog->Setup(troop, weaponUpgrade);
  // The callback holds troop by reference and runs after this function may have returned, so
  // callers must pass a template that lives on, not a local copy.
  Scenes().Start(
      TroopSelectView::Show(dialog->stage_, dialog, [dialog, &troop] { dialog->OnStage(troop); }));
}

void UpgradeTroopCompleteDialog::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Require("troop", troop_);
  settings.Require("preview", preview_);
  settings.Require("headline", headline_);
  settings.Require("stage", stage_);
}

void UpgradeTroopCompleteDialog::Setup(const config::TroopTemplate& troop, bool weaponUpgrade) {
  const bool hasSeveral = GetTechniques(&troop).size() > 1;
  headline_->SetText(Lang::Tran(weaponUpgrade ? "weapon-upgraded"
                                : hasSeveral  ? "researchlab-abilitiesupgraded"
                                              : "researchlab-abilityupgraded"));
  // His experience may have brought him further levels at once.
  const OwnedTroop owned = User().Troops().GetTroopLevelByUpgradePathId(troop.troopUpgradePath_id);
  const config::TroopTemplate* present = GetTemplate(Data(), owned.get());
  // The panel shows the level the troop has now, which may be above the one reached by the
  // upgrade. The given template serves only if the owned troop can't be found.
  troop_->SetTemplate(present ? *present : troop);
  if (weaponUpgrade) {
    // The preview goes from a given level to the next weapon, so it needs the level just below:
    // for a weapon reached at level 21 it gets level 20, and 21 becomes the after side.
    const auto* before = GetTroopLevel(Data(), troop.troopUpgradePath(), troop.level - 1);
    if (before) preview_->ShowWeapon(*before);
  } else {
    // The user's technique level has already risen, so one is taken off: at level 5 now, the card
    // shows 4 to 5.
    preview_->ShowTechniques(troop, User().Troops().GetTechniqueLevelForTemplate(&troop) - 1);
  }
}

void UpgradeTroopCompleteDialog::OnStage(const config::TroopTemplate& troop) {
  TroopSelectView* stage = TroopSelectView::Instance();
  if (!stage) return;
  // Sets up the stage for one troop; this has to come before the active containers are asked for.
  stage->SetUp(1);
  for (Troop3DContainer* place : stage->GetActiveTroopContainers()) {
    place->SetupTroop(&troop);
    if (auto* lights = place->Object().Get<TroopSelectorVfxSwitcher>()) {
      lights->Setup(&troop, /*locked=*/false);
    }
  }
  // Puts the after values back to the old level before the screen is released, so the final
  // numbers aren't seen ahead of the count.
  preview_->SetProgress(0);
  Transition::WhenReleased([dialog = Handle(this)] {
    // The dialog may be gone by the time the transition ends, and the handle then tests false.
    if (!dialog) return;
    dialog->Start(dialog->TriggerLevelUpEffect());
    constexpr float kCountSeconds = 1;
    // Starts after one second and runs for one, so the full values stand two seconds after the
    // release. With a weapon nothing visible changes, because SetProgress() redraws only
    // techniques.
    TweenTo(*dialog->preview_, &UpgradePreview::Progress, &UpgradePreview::SetProgress, 1,
            kCountSeconds)
        .Delayed(kSecondsToEffect);
  });
}

FrameRoutine UpgradeTroopCompleteDialog::TriggerLevelUpEffect() {
  co_await Seconds(kSecondsToEffect);
  // Fetched again after the wait, since closing the dialog meanwhile destroys the stage. In that
  // case the sound is dropped too.
  TroopSelectView* stage = TroopSelectView::Instance();
  if (!stage) co_return;
  for (Troop3DContainer* place : stage->GetActiveTroopContainers()) {
    if (auto* lights = place->Object().Get<TroopSelectorVfxSwitcher>()) {
      lights->TriggerLevelUpEffect();
    }
    place->PlayLevelledUp();
  }
  Service<Sound>().PostEvent("upgrade_ability");
}

// The stage goes first: while the dialog fades, what was below it is there again.
void UpgradeTroopCompleteDialog::Close() {
  // Only the first call removes the stage; a repeated one must not take down an instance that has
  // been opened since.
  if (!IsClosed()) TroopSelectView::DestroyInstance();
  BaseDialog::Close();
}

REGISTER_COMPONENT(UpgradeTroopCompleteDialog);

}  // namespace vorn
