/*
 * Animates one troop's experience bar after a battle. Setup loads an ExperienceCount and picks the
 * panel, StartUpdate sets the bar going, and OnFrame moves it on until nothing is left to count,
 * then waits a moment and finishes. The panels, labels and sounds follow from the state of the
 * count. The same component serves one troop after another, so Setup resets what the last one left
 * behind.
 */
#include "screens/battle/experience/post_battle_troop_xp_gain.h"

#include <utility>

#include "config/entities/assets.h"
#include "config/entities/troop_progress.h"
#include "config/game_data.h"
#include "content/sound/sound.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/component_class.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "foundation/text/number_text.h"
#include "records/config/entity.h"
#include "screens/battle/experience/xp_panel.h"
#include "screens/shared/showcase/troop_3d_container.h"
#include "screens/shared/showcase/troop_selector_vfx_switcher.h"
#include "session/client.h"
#include "session/session.h"
#include "ui/labels/populate_util.h"

namespace vorn {
namespace {

constexpr std::string_view kCounterSound = "counter";

}  // namespace

void PostBattleTroopXPGain::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("progressPanel", progressPanel_);
  settings.Require("levelUpPanel", levelUpPanel_);
  settings.Require("maxReachedPanel", maxReachedPanel_);
  settings.Add("xpToNextLevel", xpToNextLevel_);
  settings.Add("upgradeRequired", upgradeRequired_);
  settings.Add("levelUpNote", levelUpNote_);
}

void PostBattleTroopXPGain::Setup(const model::TroopLevelTO* before, int32_t xpEarned,
                                  Troop3DContainer* troop) {
  troop_ = troop;
  // ShowPanel reads count_, so the count must be replaced before a panel is chosen below. Without
  // a record it has no level, and all panels are hidden.
  count_ = before ? ExperienceCount(Data(), *before, xpEarned) : ExperienceCount();
  updating_ = skipsBar_ = hasCelebrated_ = false;
  speedMultiplier_ = 1;
  levelUpSecondsLeft_ = 0;
  SceneObjectUtils::SetActiveIfExists(levelUpNote_, false);
  ShowPanel(!count_.Level()    ? nullptr
            : count_.IsAtTop() ? maxReachedPanel_.Get()
                               : progressPanel_.Get());
}

void PostBattleTroopXPGain::StartUpdate() {
  updating_ = true;
  // This time starts to run down when the count stands still, so a troop with nothing to count is
  // still shown for that long.
  secondsToShow_ = Tunables().PostBattle_DelayForEachTroop;
  if (count_.IsCounting()) Service<Sound>().PostEvent(kCounterSound);
}

void PostBattleTroopXPGain::OnFrame() {
  const float seconds = SceneClock().DeltaTime();
  // The celebration's time runs on even when updating_ is off, since HasFinished waits for it
  // after DoFinish has ended the bar.
  levelUpSecondsLeft_ -= seconds;
  if (!updating_) return;
  if (!count_.IsCounting()) {
    secondsToShow_ -= seconds;
    if (secondsToShow_ < 0) DoFinish();
    return;
  }

  const config::TroopTemplate* levelBefore = count_.Level();
  const bool levelledUp =
      skipsBar_ ? count_.JumpToEnd() : count_.Advance(seconds, speedMultiplier_);
  // The top is tested first because a step to it gives levelledUp as false. It gets its own panel
  // and no celebration.
  if (count_.IsAtTop()) {
    ShowPanel(maxReachedPanel_);
  } else if (levelledUp) {
    ShowPanel(levelUpPanel_);
  }
  ShowProgress();
  // The level itself is compared here, so the note also appears when the troop has just reached
  // the top.
  if (count_.Level() != levelBefore) SceneObjectUtils::SetActiveIfExists(levelUpNote_, true);
  if (levelledUp) CelebrateLevel();
  if (!count_.IsCounting()) StopCounterSound();
}

// ---- What shows ----

void PostBattleTroopXPGain::ShowPanel(XPPanel* panel) {
  for (XPPanel* each : {progressPanel_.Get(), levelUpPanel_.Get(), maxReachedPanel_.Get()}) {
    SceneObjectUtils::SetActiveIfExists(each, each == panel);
  }
  currentPanel_ = panel;
  // With no panel or no troop there is nothing to fill in. OnCreated relies on this when it hides
  // all the panels before any Setup.
  if (!panel || !count_.Level()) return;
  panel->SetTroopTemplate(*count_.Level());
  if (count_.Next()) panel->SetNextLevel(count_.Next()->level);
  const bool isAtCap = IsTroopAtMaxLevelCap(Data(), *count_.Level());
  PopulateUtil::Populate(upgradeRequired_, isAtCap
                                               ? Lang::Tran("troopxp-atmaxlevel", "At max level")
                                               : Lang::Tran("troopxp-upgraderequired"));
  // The panel that has just been switched on has not been given this troop's numbers yet.
  ShowProgress();
}

void PostBattleTroopXPGain::ShowProgress() {
  if (!currentPanel_ || count_.IsAtTop()) return;
  const int32_t required = count_.Required();
  // The goal is where the bar will end within this level. At 40 of 100 XP with 30 left it is 70,
  // with 90 left it is 100. The sum is taken in 64 bits so that it can't overflow.
  const int32_t goal = std::min<int64_t>(required, int64_t{count_.Current()} + count_.Left());
  currentPanel_->SetNewXP(count_.Current(), required, goal);
  PopulateUtil::Populate(xpToNextLevel_,
                         Lang::Tran("xp-left-to-next-level",
                                    {{"amount", AddCommasToNumber(required - count_.Current())}},
                                    "[amount] XP TO NEXT LEVEL"));
}

void PostBattleTroopXPGain::CelebrateLevel() {
  Service<Sound>().PostEvent("upgrade_ability");
  // Without a troop on the stage, the sound is all there is to the celebration.
  if (!troop_) return;
  if (auto* lights = troop_->Object().Get<TroopSelectorVfxSwitcher>()) {
    lights->TriggerLevelUpEffect();
  }
  // The lights above go off for each call, but the troop's own animation plays for the first one
  // alone. Later levels neither restart it nor lengthen the wait.
  if (std::exchange(hasCelebrated_, true)) return;
  levelUpSecondsLeft_ = Tunables().PostBattle_LevelUpAnimationLength;
  troop_->PlayLevelledUp();
}

void PostBattleTroopXPGain::StopCounterSound() {
  Service<Sound>().PostStopEvent(kCounterSound);
}

// ---- In a hurry ----

void PostBattleTroopXPGain::SpeedUpBar() {
  speedMultiplier_ = Tunables().XPBar_FastForwardSpeedMultiplier;
  // If the bar already stands still there is nothing to speed up, so the tap ends the look at the
  // result instead.
  if (!IsCounting()) DoFinish();
}

void PostBattleTroopXPGain::SkipBar(std::optional<float> secondsToShow) {
  // OnFrame makes the jump in its next run, so panels, note and celebration follow the same path
  // as when the bar fills slowly.
  skipsBar_ = true;
  if (secondsToShow) {
    // A given time replaces what remains of the wait, even if the bar has already stopped. Without
    // one, a bar still counting keeps its usual wait, and one that has stopped finishes now.
    secondsToShow_ = *secondsToShow;
  } else if (!IsCounting()) {
    DoFinish();
  }
}

void PostBattleTroopXPGain::DoFinish() {
  updating_ = false;
  StopCounterSound();
}

REGISTER_COMPONENT(PostBattleTroopXPGain);

}  // namespace vorn
