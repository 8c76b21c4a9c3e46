/*
 * Shows the screens that belong to a change of place or a battle: the HUDs, the versus screen, the
 * battle's results and the notice of an interrupted battle. Most calls pass straight on to a
 * screen. Those that look for one with Find do nothing, or report that it is missing, when it is
 * not there. Resuming is the one process that takes time: a routine of the session waits for the
 * notice, then for a valid context, and then runs the config's script.
 */
#include "app/client_presenter.h"

#include "config/game_data.h"
#include "foundation/text/lang.h"
#include "records/config/ui.h"
#include "screens/battle/replay/replay_hud.h"
#include "screens/battle/results/post_battle_manager.h"
#include "screens/battle/selection/battle_select_dialog.h"
#include "screens/battle/selection/pre_battle_screen.h"
#include "screens/home/canvas_hud.h"
#include "screens/home/visit_hud.h"
#include "screens/player/settings/settings_dialog.h"
#include "screens/together/chat/side_bar.h"
#include "screens/together/wars/raid_screen.h"
#include "session/session.h"
#include "sim/battle/battle_director.h"
#include "sim/world/tile_world.h"
#include "ui/dialogs/basic_dialog.h"

namespace vorn {

void ClientPresenter::RemoveChatSideBar() {
  SideBar::Remove();
}

void ClientPresenter::ShowVersusScreen(TileWorld& world) {
  PreBattleScreen::Show(&world);
}

// A snapshot: the values do not change with the screen, so ask again to follow its progress. Empty
// while no such screen exists.
std::optional<VersusScreen> ClientPresenter::GetVersusScreen() const {
  const PreBattleScreen* screen = PreBattleScreen::Find();
  if (!screen) return {};
  return VersusScreen{.finished = screen->Finished(),
                      .skipped = screen->Skipped(),
                      .secondsShown = screen->SecondsShown(),
                      .minimumDisplayTime = screen->MinimumDisplayTime()};
}

void ClientPresenter::FadeOutVersusScreen() {
  if (PreBattleScreen* screen = PreBattleScreen::Find()) screen->FadeOut();
}

void ClientPresenter::LoadHomeHud() {
  CanvasHud::Load();
}

// Tells whether there was a HUD to set, not whether it is visible now: hiding one returns true as
// well.
bool ClientPresenter::SetHomeHudVisible(bool visible) {
  CanvasHud* hud = CanvasHud::Find();
  if (hud) hud->SetVisible(visible, /*animated=*/true);
  return hud != nullptr;
}

void ClientPresenter::ShowLanguageTabIfChanged() {
  SettingsDialog::ShowLanguageTabIfChanged();
}

void ClientPresenter::ShowReplayHud(TileWorld&) {
  ReplayHud::Show();
}

void ClientPresenter::ShowVisitHud(TileWorld&) {
  VisitHud::Show();
}

void ClientPresenter::ShowResumeDialog(TileWorld& world) {
  // Without an order of the player's to go on from, as always in a campaign, it starts over.
  const bool goesOn = world.BattleDirector()->Stage() != BattleDirectorStage::NotStarted;
  // The notice can be closed in the same way in either case. Just the title depends on whether the
  // battle goes on or starts anew.
  BasicDialog* notice = BasicDialog::Show(
      {.body = Lang::Tran("resumebattle-desc",
                          "Your battle was interrupted, but do not fear, it shall resume!"),
       .title = goesOn ? Lang::Tran("resumebattle-title", "Resume Battle")
                       : Lang::Tran("resumebattle-title-anew"),
       .headline = Lang::Tran("resumebattle-headline", "Battle interrupted!"),
       .type = BasicDialog::DialogType::OneButton});
  // Set before the routine starts and cleared at its end, so it covers the reading of the notice
  // and the waits as well as the script.
  isResuming_ = true;
  Session::Instance().Start(ResumeOnceRead(notice));
}

// The config's script follows the notice. What began while the place still changes would end with
// that change.
FrameRoutine ClientPresenter::ResumeOnceRead(Handle<BasicDialog> notice) {
  // Two waits in turn. A notice that is destroyed without being closed empties the handle, which
  // ends the first wait too.
  Session& session = Session::Instance();
  while (notice && !notice->IsClosed()) co_await NextFrame();
  while (!session.Context().IsContextValid()) co_await NextFrame();
  // This routine holds one reference and whoever runs the script another, so the count is at least
  // 2 while it runs. When it falls to 1, nobody is left to bring the script to its end, and
  // waiting for Ended alone would last forever.
  const SequencePtr script = session.Actions().Run(Data().UIConfig().resumeBattleActions);
  // One that is broken off never ends: by then nobody else has it any more.
  while (!script->Ended() && script.use_count() > 1) co_await NextFrame();
  // Reached both after a script that ended and after one broken off.
  isResuming_ = false;
}

void ClientPresenter::GoToBattleSelectScreen(bool ofCampaign) {
  // The flag tells the dialog whether the player comes from a campaign battle.
  BattleSelectDialog::ShowFromBattle(ofCampaign);
}

void ClientPresenter::GoToRaidScreen() {
  ShowWarAfterBattle();
}

void ClientPresenter::ShowPostBattleScreen(TileWorld& world) {
  PostBattleManager::Show(world);
}

}  // namespace vorn
