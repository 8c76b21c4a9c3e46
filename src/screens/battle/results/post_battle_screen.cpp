/*
 * Puts a result dialog over a finished battle, stops that battle and fills the dialog from its
 * director. Show hands over the world, and OnFirstFrame then pauses it and calls SetUpFor, which
 * derived screens may replace, as they may GoOn. The world pointer is shared by these steps and is
 * cleared when the world ends, so what runs on a later frame, such as a click, has to test it
 * again.
 */
#include "screens/battle/results/post_battle_screen.h"

#include "config/game_data.h"
#include "content/sound/sound.h"
#include "engine/templates/settings.h"
#include "model/rewards/user_records.h"
#include "screens/battle/experience/earned_levels.h"
#include "screens/battle/results/battle_result_rewards.h"
#include "screens/battle/results/post_battle_manager.h"
#include "screens/battle/results/share_replay_handler.h"
#include "screens/player/support/rate_game_dialog.h"
#include "session/session.h"
#include "sim/battle/battle_director.h"
#include "sim/battle/setups/setup_queries.h"
#include "sim/battle/setups/world_setup.h"
#include "sim/world/tile_world.h"
#include "ui/symbols/faction_specific_component.h"
#include "view/world/world_view.h"

namespace vorn {
namespace {

constexpr float kSecondsOfVictorySting = 5;

}  // namespace

PostBattleScreen* PostBattleScreen::Show(TileWorld& world, Look look) {
  auto* screen = RootUI::LoadShowDialog<PostBattleScreen>(look);
  if (!screen) return nullptr;
  screen->world_ = &world;
  // Its parts have taken in what the troops have learnt.
  const BattleDirector* director = world.BattleDirector();
  if (Session::HasProfile() && director && director->UserOnAttack()) RaiseToEarnedLevels(world);
  // The dialog can outlive the world that it lies over. This listener is what keeps world_ from
  // pointing at one that is gone.
  screen->Listen(world.ending, [screen] { screen->world_ = nullptr; });
  return screen;
}

void PostBattleScreen::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Add("replayHandler", replayHandler_);
  settings.Add("rewardAreas", rewardAreas_);
  settings.Action("HomeClicked", this, &PostBattleScreen::HomeClicked);
}

void PostBattleScreen::OnFirstFrame() {
  BaseDialog::OnFirstFrame();
  if (!world_) return;
  world_->SetPaused(true);
  if (WorldView* view = WorldView::Current()) view->RevertTickRate();
  if (BattleDirector* director = world_->BattleDirector()) SetUpFor(*director);
  if (replayHandler_) replayHandler_->SetUpShareReplayButtons(*world_);
}

void PostBattleScreen::SetUpFor(BattleDirector& director) {
  TellOutcome(director);
  for (BattleResultRewards* area : rewardAreas_) area->SetUpWon(director);
  if (director.UserOnAttack()) SetUpFactionVisuals(Object(), world_->Setup().GetShuttleFaction());
  if (Session::HasProfile()) RateGameDialog::ConsiderShowing(director.UserWon());
}

void PostBattleScreen::TellOutcome(const BattleDirector& director) {
  // A raid gets the winning sting whatever its outcome, while SpeakOfResult asks only who has won.
  // After a lost raid the sting is the happy one, and the speech follows without a wait.
  const bool celebrates = world_->Setup().IsRaid() || director.DidUserOrAllyWin();
  Service<Sound>().PostEvent(celebrates ? "battle_won_sting" : "battle_lost_sting");
  if (!Session::HasProfile()) return;
  Start(SpeakOfResult());
  // Watching a replay must not overwrite what the last real battle has left in the records.
  if (!world_->Setup().IsReplay()) {
    User().Records().lastBattleWonInCurrentSession = director.UserWon();
  }
}

FrameRoutine PostBattleScreen::SpeakOfResult() {
  // After a victory the speech waits for five seconds, so as not to talk over the sting; after a
  // defeat it begins at once. The world may end during the wait, hence the test that follows.
  if (world_->BattleDirector()->DidUserOrAllyWin()) co_await Seconds(kSecondsOfVictorySting);
  if (world_) PlayBattleResultSoundEvent(*world_);
}

void PostBattleScreen::HomeClicked() {
  // Once the world has ended there is nothing to go on from, and the click just closes the dialog.
  if (world_) GoOn(*world_);
  Close();
}

void PostBattleScreen::GoOn(TileWorld& world) {
  PostBattleManager::ShowPostBattleXpSequenceOrGoHome(world);
}

REGISTER_COMPONENT(PostBattleScreen);

}  // namespace vorn
