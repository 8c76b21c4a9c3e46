/*
 * Shows the section of a result screen that suits the battle just seen, and leads on from there to
 * a replay, the battle log or the end of the session. SetUpFor derives one kind of battle from the
 * director and compares the sections with it. ReplayClicked takes a replay setup from
 * PostBattleManager and changes where cancelling it leads, so that the player comes back to this
 * screen.
 */
#include "screens/battle/results/battle_result_screen.h"

#include <optional>
#include <utility>

#include "content/sound/sound.h"
#include "engine/templates/settings.h"
#include "screens/battle/log/battle_log_dialog.h"
#include "screens/battle/results/post_battle_manager.h"
#include "sim/battle/battle_director.h"
#include "sim/battle/setups/replays/replay_world_setup.h"
#include "sim/battle/setups/world_session.h"
#include "sim/world/tile_world.h"
#include "ui/buttons/button_symbol.h"
#include "view/travel/scene_transitions.h"

namespace vorn {

// ---- BattleResultSection ----

BattleResultSection::EBattleType BattleResultSection::GetBattleType(
    const BattleDirector& director) {
  // Checked before the type of the setup, so a war battle in which the user defended counts as
  // DefenceReplay, not as War.
  if (director.UserOnDefense()) return EBattleType::DefenceReplay;
  switch (director.World().Setup().GetBattleType()) {
    case config::BattleType::BTPvP:
    case config::BattleType::BTPointEvent:
      return EBattleType::PVP;
    case config::BattleType::BTCampaign:
      return EBattleType::PVE;
    case config::BattleType::BTWar:
      return EBattleType::War;
    default:
      return EBattleType::Unknown;
  }
}

void BattleResultSection::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("battleType", battleType);
}

REGISTER_COMPONENT(BattleResultSection);

// ---- BattleResultScreen ----

void BattleResultScreen::Declare(Settings& settings) {
  PostBattleScreen::Declare(settings);
  settings.Add("battleTypeSections", battleTypeSections_);
  settings.Add("replayButton", replayButton_);
  settings.Action("ReplayClicked", this, &BattleResultScreen::ReplayClicked);
}

void BattleResultScreen::SetUpFor(BattleDirector& director) {
  Service<Sound>().StopMusic();
  PostBattleScreen::SetUpFor(director);
  // Emptied at the first section that fits, and an empty optional equals no value. With sections
  // PVP, War, War and a war battle, the first War section is shown and the second stays hidden.
  auto wanted = std::optional(BattleResultSection::GetBattleType(director));
  for (BattleResultSection* section : battleTypeSections_) {
    const bool fits = section->battleType == wanted;
    section->Object().SetActive(fits);
    if (fits) wanted.reset();
  }
  if (replayButton_) {
    replayButton_->Object().SetActive(PostBattleManager::CanReplay(director.World()));
  }
}

// Ends the session of the given world at once, without the experience dialog or the end of a war
// that PostBattleManager may put in between.
void BattleResultScreen::GoOn(TileWorld& world) {
  world.WorldSession().OnEndOfSession();
}

// The attacks on the player are listed in his log, each with its replay.
void BattleResultScreen::ReplayClicked() {
  TileWorld* world = World();
  if (!world) return;
  if (world->BattleDirector()->UserOnDefense()) {
    BattleLogDialog::Show(/*startWithDefence=*/true);
    return;
  }
  auto replay = PostBattleManager::GetReplaySetup(*world, /*recordScreen=*/false);
  if (!replay) return;
  // Replaces the way back that GetReplaySetup has set, which would choose the screen by
  // PostBattleManager's own rules. ReturnTo comes first, so that the battle is primary again when
  // its result is shown. The lambda holds a bare pointer: the battle's world must outlive the
  // replay.
  if (!world->Setup().IsReplay()) {
    replay->cancelledReplayOverride = [world] {
      PostBattleManager::ReturnTo(*world);
      Show(*world);
    };
  }
  Scenes().GoToWorldSetup(std::move(replay));
}

REGISTER_COMPONENT(BattleResultScreen);

}  // namespace vorn
