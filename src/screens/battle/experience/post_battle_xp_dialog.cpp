/*
 * Presents the troops that reached a new level in a battle, one after another, and then sends the
 * player home. ShowTask closes the curtain, takes down the battle's view, and loads the dialog and
 * its stage. Setup then stores the gains and starts ShowAll, which works through them as a queue
 * and finally calls Leave. Taps shorten the current troop's turn through PostBattleTroopXPGain.
 * Routines end when another dialog covers this one, so gains_ and isLeaving_ hold what OnEnabled
 * needs to resume.
 */
#include "screens/battle/experience/post_battle_xp_dialog.h"

#include <utility>

#include "config/game_data.h"
#include "content/sound/sound.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/component_class.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/logging/logger.h"
#include "foundation/text/lang.h"
#include "foundation/text/number_text.h"
#include "records/config/entity.h"
#include "records/config/ui.h"
#include "screens/battle/experience/post_battle_troop_xp_gain.h"
#include "screens/battle/results/post_battle_manager.h"
#include "screens/battle/take_down_view.h"
#include "screens/shared/showcase/troop_3d_container.h"
#include "screens/shared/showcase/troop_select_view.h"
#include "screens/shared/showcase/troop_selector_vfx_switcher.h"
#include "screens/shared/toasts/alert_toast.h"
#include "session/client.h"
#include "session/session.h"
#include "sim/world/tile_world.h"
#include "ui/curtain/transition.h"
#include "ui/labels/populate_util.h"
#include "view/travel/scene_transitions.h"

namespace vorn {
namespace {

constexpr float kSecondsAfterSkip = 0.25f;

}  // namespace

// ---- Opening ----

void PostBattleXPDialog::Show(TileWorld& world) {
  Scenes().Start(ShowTask(world));
}

// A travel to another world ends it, so the battle's lives as long.
FrameRoutine PostBattleXPDialog::ShowTask(TileWorld& world) {
  const Transition::Lock curtain = Transition::Show(TransitionType::Black);
  co_await Transition::WaitUntilFadedIn();
  // This waits for the curtain to be closed, so that the player doesn't see the battle's view
  // vanish.
  co_await TakeDownWorldView();
  AlertToast::RemoveFromRootUI();  // "Shared!" would lie over the first troop's level

  const Handle dialog =
      RootUI::LoadShowDialog<PostBattleXPDialog>(&config::UIConfig::postBattleXPDialog);
  if (dialog) {
    FrameRoutine showing =
        TroopSelectView::Show(&config::UIConfig::postBattleTroopView, dialog, [&] {
          // The lambda holds world and dialog by reference. It may do so because this routine
          // awaits the showing, which keeps its own locals alive until then.
          if (TroopSelectView::Instance()) dialog->Setup(FindNewLevels(world));
        });
    co_await std::move(showing);
  }
  // With a stage, the dialog has taken over and will go home by itself. Without one, the code
  // below goes home at once, so the player isn't left behind the curtain.
  if (TroopSelectView::Instance()) co_return;
  Logger::ErrorCh(LogChannels::UI, 0, "There is no", dialog ? "stage" : "dialog",
                  "to show the troops' experience.");
  if (dialog) dialog->Close();
  PostBattleManager::GoHome();
}

void PostBattleXPDialog::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Require("troopXP", troopXP_);
  settings.Add("xpRecieved", xpRecieved_);
  settings.Add("earned", earned_);
  settings.Add("footer", footer_);
  settings.Add("skipType", skipType_);
  settings.Action("Tapped", this, &PostBattleXPDialog::Tapped);
}

void PostBattleXPDialog::Setup(const std::vector<TroopGain>& gains) {
  gains_.assign(gains.begin(), gains.end());
  if (TroopSelectView* stage = TroopSelectView::Instance()) {
    // One place is enough, since the troops take turns on it. If the stage offers none, the bar is
    // still shown, as the container is tested before each use.
    stage->SetUp(1);
    const std::vector<Troop3DContainer*> places = stage->GetActiveTroopContainers();
    if (!places.empty()) trackedTroopContainer_ = places.front();
  }
  Service<Sound>().SwitchMusic(Music::TroopSelect);

  // The dialog may have been enabled before there were any gains. OnEnabled starts nothing until
  // this is set, so the first ShowAll is started here.
  isReady_ = true;
  Start(ShowAll());
}

// ---- Showing. Another dialog that covers this one ends its routines ----

void PostBattleXPDialog::OnEnabled() {
  BaseDialog::OnEnabled();
  // After an interruption, ShowAll begins again with the troop at the front of gains_, from the
  // start of its bar. Once the dialog is leaving, just the closing remains to be done.
  if (isReady_) Start(isLeaving_ ? Leave() : ShowAll());
}

FrameRoutine PostBattleXPDialog::ShowAll() {
  float delay = Tunables().PostBattle_DelayBeforeFirstTroop;
  while (!gains_.empty()) {
    ShowTroop(gains_.front());  // the first one before the curtain lifts
    // The exchange gives the delay before the first troop once, and the one between troops from
    // then on.
    co_await RealSeconds(std::exchange(delay, Tunables().PostBattle_DelayBetweenTroops));
    // Until this call the panel counts as finished, so the loop below would end at once without
    // it.
    troopXP_->StartUpdate();
    while (!troopXP_->HasFinished()) co_await NextFrame();
    // A troop leaves the queue after its turn is over, so one that was interrupted is shown again.
    gains_.pop_front();
  }
  SceneObjectUtils::SetActiveIfExists(footer_, false);
  co_await RealSeconds(Tunables().PostBattle_DelayAfterLastTroop);
  // This is set before going home, because the screen that may open there ends this routine. When
  // the dialog is enabled again it must go on with Leave and not travel a second time.
  isLeaving_ = true;
  PostBattleManager::GoHome();
  co_await NextFrame();  // a last screen covers this one, and ends the routine
  co_await Leave();
}

void PostBattleXPDialog::ShowTroop(const TroopGain& gain) {
  const int32_t earned = gain.earned.xpEarned;
  SceneObjectUtils::SetActiveIfExists(earned_, earned > 0);
  PopulateUtil::Populate(xpRecieved_, Lang::Tran("xp-recieved", {{"xp", AddCommasToNumber(earned)}},
                                                 "+[xp] Experience Received"));
  const config::TroopTemplate* troop = Data().GetTroopById(gain.earned.troopId);
  if (trackedTroopContainer_) {
    trackedTroopContainer_->numIdleAnims = 1;
    trackedTroopContainer_->SetupTroop(troop, {.trigger = "battleselect"});
    auto* lights = trackedTroopContainer_->Object().Get<TroopSelectorVfxSwitcher>();
    if (lights) lights->Setup(troop, /*locked=*/false);
  }
  troopXP_->Setup(gain.before ? &*gain.before : nullptr, gain.earned.xpEarned,
                  trackedTroopContainer_);
  // Taps are counted per troop, so a skip holds for one turn and the next troop can be skipped
  // anew.
  tapCount_ = 0;
  skippedThisTroop_ = false;
  UpdateFooter();
}

// The curtain of the travel hides how this closes.
FrameRoutine PostBattleXPDialog::Leave() {
  // During a travel this waits until the curtain is fully closed. If no travel is under way, or it
  // ends first, the dialog closes without waiting further.
  while (Scenes().TravellingOrTransitioning() && Transition::State() != TransitionState::FadedIn) {
    co_await NextFrame();
  }
  Close();
}

// ---- Skipping ----

void PostBattleXPDialog::Tapped() {
  // A troop that is set up but not yet started also counts as finished, so taps during the delay
  // before its bar have no effect.
  if (gains_.empty() || skippedThisTroop_ || troopXP_->HasFinished()) return;
  ++tapCount_;
  switch (skipType_) {
    case SkipType::kSkipImmediateWithCooldown:
      troopXP_->SkipBar(kSecondsAfterSkip);
      skippedThisTroop_ = true;
      break;
    case SkipType::kSpeedUpUntilNext:
      troopXP_->SpeedUpBar();
      skippedThisTroop_ = true;
      break;
    case SkipType::kOneTapSkipBarTwoTapSkipTroop:
      if (tapCount_ == 1) {
        // The first tap leaves skippedThisTroop_ false, so that the second can get through. If the
        // bar has already stopped, this one tap ends the wait as well.
        troopXP_->SkipBar();
      } else {
        // This cuts short the bar and the look at its end, but a celebration that has begun still
        // plays out before the next troop.
        troopXP_->DoFinish();
        skippedThisTroop_ = true;
      }
  }
  UpdateFooter();
}

void PostBattleXPDialog::UpdateFooter() {
  // If the feature isn't configured at all, the footer shows. If it is, its being enabled decides.
  // This concerns the hint alone, for Tapped doesn't ask for the feature.
  const bool isAnnounced = !Data().GetClientFeatureById("CanSkipOnTroopXPScreen") ||
                           Config::IsFeatureEnabled(ClientFeatureType::CanSkipOnTroopXPScreen);
  SceneObjectUtils::SetActiveIfExists(footer_,
                                      isAnnounced && !skippedThisTroop_ && !gains_.empty());
}

REGISTER_COMPONENT(PostBattleXPDialog);

}  // namespace vorn
