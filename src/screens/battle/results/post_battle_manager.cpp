/*
 * Chooses the screens that follow a battle and builds the replays that lead back to them. Show
 * picks a look from the kind of battle and the user's part in it; ShowPostBattleXpSequenceOrGoHome
 * goes on to the experience dialog or ends the session. GetReplaySetup packs a recorded battle
 * into a new setup that remembers the world it came from, and cancelling that replay makes the
 * world primary again before a screen opens. That world must therefore live as long as its replay.
 */
#include "screens/battle/results/post_battle_manager.h"

#include <utility>

#include "config/game_data.h"
#include "config/operations/live_records.h"
#include "model/chat/replay_sharing.h"
#include "model/events/points_event_config.h"
#include "model/events/user_event_points.h"
#include "screens/battle/experience/earned_levels.h"
#include "screens/battle/experience/post_battle_xp_dialog.h"
#include "screens/battle/replay/share_replay.h"
#include "screens/battle/results/battle_result_info.h"
#include "screens/battle/results/post_war_battle_screen.h"
#include "screens/together/events/points_events_dialog.h"
#include "session/session.h"
#include "sim/battle/battle_director.h"
#include "sim/battle/inputs/input_recorder.h"
#include "sim/battle/setups/attacks/raid_world_setup.h"
#include "sim/battle/setups/replays/replay_world_setup.h"
#include "sim/battle/setups/world_session.h"
#include "sim/host/world_host.h"
#include "sim/world/tile_world.h"
#include "view/travel/scene_transitions.h"
#include "view/world/world_view.h"

namespace vorn::PostBattleManager {
namespace {

// Asks for new levels only when the user attacked; a world without a director has raised nobody.
bool HasRaisedTroops(TileWorld& world) {
  const BattleDirector* director = world.BattleDirector();
  return director && director->UserOnAttack() && !FindNewLevels(world).empty();
}

// ---- Points events ----

const PointsEventConfig& PointsEvents() {
  return Online().Context().PointsEvents();
}

// Needs the feature switched on, an event that is visible now, and a battle that isn't a raid.
bool IsInPointsEvent() {
  return Online().Context().IsFeatureEnabled(ClientFeatureType::PointsEvents) &&
         PointsEvents().GetCurrentVisiblePointsEvent() && !PointsEvents().IsRaidBattle();
}

bool WasTotaliserFull(const BattleDirector& director) {
  // The user's points already include this battle, so its winnings are taken off to get the count
  // before it.
  const int32_t before = User().EventPoints().EventPoints() - GetEventPointsWon(director);
  return IsTotaliserMaxedWithPoints(PointsEvents().GetCurrentVisiblePointsEvent(), before);
}

// Its prize then leads to the event.
bool HasPassedMilestone(const BattleDirector& director) {
  if (!director.UserWon()) return false;
  const UserEventPoints& points = User().EventPoints();
  const int32_t total = points.TotaliserEventPointsToDisplay();
  const int32_t offset = points.PointsBeforeRound(points.PrestigeLevel());
  // Looks for the milestone ahead of the user before the battle. With an offset of 1000, a total
  // of 1250 and 100 points won, it searches at 150; a next milestone at 200 lies at 1200 in total
  // and has been passed. A total of exactly 1200 gives false.
  const auto [previous, next] =
      PointsEvents().FindPreviousAndCurrentRewards(total - GetEventPointsWon(director) - offset);
  return previous && next && total > next->eventPointsRequired + offset;
}

// Who watches an older battle again earns nothing.
bool IsOfPointsEvent(const BattleDirector& director) {
  return director.World().Setup().GetBattleType() == config::BattleType::BTPointEvent &&
         HasUserJustFought(director) && IsInPointsEvent();
}

// ---- The result ----

PostBattleScreen::Look GetLook(const BattleDirector& director) {
  // Whoever has watched others only hears who won: their points and strikes don't concern him.
  if (!director.UserOnAttack() && !director.UserOnDefense()) return &config::UIConfig::postBattle;
  // The raid goes before the war node, and both before the points event, so the first match
  // decides the look.
  if (director.World().Setup().GetBattleType() == config::BattleType::BTAllianceRaid) {
    return &config::UIConfig::postAllianceRaidBattle;
  }
  if (!GetWarNode(director).empty()) return &config::UIConfig::postWarBattleScreen;
  // If the event's prizes were already complete before the battle, there is nothing to count
  // towards, and the ordinary screen is used.
  return IsOfPointsEvent(director) && !WasTotaliserFull(director)
             ? &config::UIConfig::postEventBattle
             : &config::UIConfig::postBattle;
}

void ShowResult(const BattleDirector& director) {
  PostBattleScreen::Show(director.World(), GetLook(director));
}

// The battle must be primary again before a dialog opens on it. Raised troops bring the experience
// dialog instead of the result.
void ReturnFromReplay(TileWorld& battle) {
  ReturnTo(battle);
  if (HasRaisedTroops(battle)) {
    PostBattleXPDialog::Show(battle);
  } else if (battle.BattleDirector()) {
    ShowResult(*battle.BattleDirector());
  }
}

}  // namespace

void Show(TileWorld& world) {
  const BattleDirector* director = world.BattleDirector();
  if (!director) return;
  ShowResult(*director);
  // The event's dialog is queued after the result has been opened. It is left out for other
  // battles and when a milestone was passed.
  if (IsOfPointsEvent(*director) && !HasPassedMilestone(*director)) QueueEventDialog();
}

void ShowPostBattleXpSequenceOrGoHome(TileWorld& world) {
  const WorldSetup& setup = world.Setup();
  // All three must hold: a battle or replay that the setup counts as original, experience that can
  // be given, and at least one new level. Otherwise the way leads straight home.
  if (setup.IsOriginalBattleOrReplay() && setup.CanGiveXP() && HasRaisedTroops(world)) {
    PostBattleXPDialog::Show(world);
  } else {
    GoHome();
  }
}

// Works on the primary world, which need not be the one whose result was shown, and does nothing
// without one. If the war's last screen opens, the session isn't ended here.
void GoHome() {
  TileWorld* primary = PrimaryWorld();
  if (primary && !PostWarBattleScreen::ShowEndOfRaid(*primary)) {
    primary->WorldSession().OnEndOfSession();
  }
}

// ---- Replays ----

// By the config, not by the player: one without a tutorial has no place for replays either.
bool CanReplay(const TileWorld& world) {
  return world.Setup().CanViewReplay() && Data().GetPlayerSwitcheById("tutorialfinished");
}

// The replay of a replay plays the battle's own recording, which knows more than the replay does.
std::unique_ptr<ReplayWorldSetup> GetReplaySetup(TileWorld& world, bool recordScreen) {
  if (!world.FindComponent<InputRecorder>()) return nullptr;
  const WorldSetup& source = world.Setup();
  // Tells a replay from a fought battle. A replay hands on its stored result, while a fought
  // battle has its result gathered from the world as it stands now.
  const auto* replay = dynamic_cast<const ReplayWorldSetup*>(&source);
  auto setup = std::make_unique<ReplayWorldSetup>(
      world.Host(), source.layout, replay ? replay->Result() : source.PopulateToBattleResult(world),
      source.GetTroopLevelsTO(), source.GetPowerCoreLevelsTO());
  if (replay) {
    // Takes over what the earlier replay carried, so the links to the fought world in the other
    // branch aren't set here.
    replay->CopyTo(*setup);
  } else {
    setup->rewards.winningRewards = source.rewards.winningRewards;
    setup->immediateReplay = true;
    // Both this pointer and the lambda below refer to the world without owning it.
    setup->justFought = &world;
    const auto* raid = dynamic_cast<const RaidWorldSetup*>(&source);
    if (raid && raid->liveOpsRaidData) setup->raidBaseId = raid->liveOpsRaidData->id;
    setup->cancelledReplayOverride = [&world] { ReturnFromReplay(world); };
  }
  // Set after both branches, so for a replay of a replay these values win over what CopyTo may
  // have written.
  setup->preBattleTroopLevels = source.preBattleTroopLevels;
  setup->buildingHealth = source.buildingHealth;
  setup->overrideCanvasFaction = source.overrideCanvasFaction;
  setup->canShare = source.CanShareReplay();
  setup->recordScreen = recordScreen;
  return setup;
}

// Changes the primary world first, then closes the HUD of the current view if there is one.
void ReturnTo(TileWorld& battle) {
  battle.Host().primary = &battle;
  if (WorldView* view = WorldView::Current(); view && view->hud) view->hud->Close();
}

void Replay(TileWorld& world, bool recordScreen) {
  // Without a recording there is no setup, and the call does nothing. Otherwise the setup passes
  // to the travel.
  if (auto setup = GetReplaySetup(world, recordScreen)) Scenes().GoToWorldSetup(std::move(setup));
}

// ---- Showing it to the alliance ----

bool CanShareReplay(TileWorld& world) {
  return world.FindComponent<InputRecorder>() && world.Setup().CanShareReplay() &&
         vorn::CanShareReplay(User(), world.Setup().PopulateToBattleResult(world));
}

void ShareReplay(TileWorld& world, std::function<void(bool)> onEnded) {
  // When the battle can't be shared, onEnded is not called at all, so a caller that waits for it
  // should ask CanShareReplay first.
  if (!CanShareReplay(world)) return;
  StartShareReplay(world.Setup().PopulateToBattleResult(world), std::move(onEnded));
}

}  // namespace vorn::PostBattleManager
