#include "screens/battle/results/post_battle_manager.h"

#include <utility>

#include "model/chat/replay_sharing.h"
#include "screens/battle/experience/earned_levels.h"
#include "screens/battle/experience/post_battle_xp_dialog.h"
#include "screens/battle/results/post_battle_screen.h"
#include "screens/replay/share_replay.h"
#include "session/session.h"
#include "sim/battle/battle_director.h"
#include "sim/battle/inputs/input_recorder.h"
#include "sim/battle/setups/replays/replay_world_setup.h"
#include "sim/battle/setups/world_session.h"
#include "sim/host/world_host.h"
#include "sim/world/tile_world.h"
#include "view/travel/scene_transitions.h"
#include "view/world/world_view.h"

namespace vorn::PostBattleManager {
namespace {

bool HasRaisedTroops(TileWorld& world) {
  const BattleDirector* director = world.BattleDirector();
  return director && director->UserOnAttack() && !FindNewLevels(world).empty();
}

void ReturnFromReplay(TileWorld& battle) {
  battle.Host().primary = &battle;
  if (WorldView* view = WorldView::Current(); view && view->hud) view->hud->Close();
  if (HasRaisedTroops(battle)) {
    PostBattleXPDialog::Show(battle);
  } else {
    Show(battle);
  }
}

}  // namespace

void Show(TileWorld& world) {
  if (world.BattleDirector()) PostBattleScreen::Show(world);
}

void ShowPostBattleXpSequenceOrGoHome(TileWorld& world) {
  const WorldSetup& setup = world.Setup();
  if (setup.IsOriginalBattleOrReplay() && setup.CanGiveXP() && HasRaisedTroops(world)) {
    PostBattleXPDialog::Show(world);
  } else if (TileWorld* primary = PrimaryWorld()) {
    primary->WorldSession().OnEndOfSession();
  }
}

// ---- Replays ----

// The replay of a replay plays the battle's own recording, which knows more than the replay does.
std::unique_ptr<ReplayWorldSetup> GetReplaySetup(TileWorld& world, bool recordScreen) {
  if (!world.FindComponent<InputRecorder>()) return nullptr;
  const WorldSetup& source = world.Setup();
  const auto* replay = dynamic_cast<const ReplayWorldSetup*>(&source);
  auto setup = std::make_unique<ReplayWorldSetup>(
      world.Host(), source.layout, replay ? replay->Result() : source.PopulateToBattleResult(world),
      source.GetTroopLevelsTO(), source.GetPowerCoreLevelsTO());
  if (replay) {
    replay->CopyTo(*setup);
  } else {
    setup->rewards.winningRewards = source.rewards.winningRewards;
    setup->immediateReplay = true;
    setup->justFought = &world;
    setup->cancelledReplayOverride = [&world] { ReturnFromReplay(world); };
  }
  setup->preBattleTroopLevels = source.preBattleTroopLevels;
  setup->buildingHealth = source.buildingHealth;
  setup->outpostPops = source.outpostPops;
  setup->overrideCanvasFaction = source.overrideCanvasFaction;
  setup->canShare = source.CanShareReplay();
  setup->recordScreen = recordScreen;
  return setup;
}

void Replay(TileWorld& world, bool recordScreen) {
  if (auto setup = GetReplaySetup(world, recordScreen)) Scenes().GoToWorldSetup(std::move(setup));
}

// ---- Showing it to the alliance ----

bool CanShareReplay(TileWorld& world) {
  return world.FindComponent<InputRecorder>() && world.Setup().CanShareReplay() &&
         vorn::CanShareReplay(User(), world.Setup().PopulateToBattleResult(world));
}

void ShareReplay(TileWorld& world, std::function<void(bool)> onEnded) {
  if (!CanShareReplay(world)) return;
  const model::BattleResultTO battle = world.Setup().PopulateToBattleResult(world);
  const bool isRaid = world.Setup().IsRaid() || !world.Setup().outpostPops.empty();
  StartShareReplay(battle, isRaid ? ChatScope::AllianceEvent : GetReplayScope(battle),
                   std::move(onEnded));
}

}  // namespace vorn::PostBattleManager
