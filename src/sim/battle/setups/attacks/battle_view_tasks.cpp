/*
 * Runs the steps that bring a battle onto the screen, as coroutines that yield a tick, a delay or
 * another routine. The versus screen is shown and waited for before the view loads; afterwards it
 * is dismissed, the camera moves to its target and the HUD appears. The state of the versus screen
 * lives in the presenter, and the routines ask for it anew on each tick.
 */
#include "sim/battle/setups/attacks/battle_view_tasks.h"

#include "sim/battle/setups/setup_queries.h"
#include "sim/battle/setups/world_setup.h"
#include "sim/battle/world_display_bridge.h"
#include "sim/host/world_host.h"
#include "sim/world/entity/entity_owner.h"
#include "sim/world/tile_world.h"

namespace vorn {
namespace {

// Waited even when there was no versus screen to fade.
constexpr float kSettleSeconds = 0.1f;
constexpr float kLowestHeightOverRaid = 20;

Vector2 IntroTarget(const TileEntity& castle, bool useOffset, float offset) {
  // With a width of 40 and an offset of 6 the target is (34, 6), wherever the castle stands.
  if (useOffset) return {static_cast<float>(castle.World().Setup().width) - offset, offset};
  return {castle.CenterPosition().x, castle.CenterPosition().y};
}

void SetBattleHud(TileWorld& world, bool hidden) {
  world.DisplayBridge().SetHud(config::HudType::Battle, true, hidden);
}

TickRoutine BattleIntroSequence(TileWorld& world) {
  // Without a castle the camera stays put, but the wait and the HUD still follow.
  if (const TileEntity* castle = FindDefendersCastle(world)) {
    CameraIntro intro = BattleCameraIntro(*castle);
    if (IsRaidCanvas(world.Setup())) intro.lowestHeight = kLowestHeightOverRaid;
    world.Host().Presenter().PlayCameraIntro(intro);
  }
  // The HUD waits for this constant, not for the length of the camera's move, which comes from the
  // tunables.
  co_yield kCameraIntroSeconds;
  SetBattleHud(world, false);
}

bool IsStillPlaying(const std::optional<VersusScreen>& screen) {
  return screen && !screen->finished;
}

// No screen, a skipped one or one that has had its minimum time needn't stay. With a minimum of 3
// seconds, one shown for 2.9 stays on unless skipped.
bool MustStay(const std::optional<VersusScreen>& screen) {
  return screen && !screen->skipped && screen->secondsShown < screen->minimumDisplayTime;
}

}  // namespace

TickRoutine BeforeBattleViewLoadedTask(TileWorld& world, bool battleIntro) {
  WorldPresenter& presenter = world.Host().Presenter();
  presenter.StopMusic();
  // Without the intro only the music is stopped.
  if (!battleIntro) co_return;
  presenter.ShowVersusScreen(world);
  while (IsStillPlaying(presenter.GetVersusScreen())) co_yield kNextTick;
}

TickRoutine AfterBattleViewLoadedTask(TileWorld& world, bool battleIntro) {
  WorldPresenter& presenter = world.Host().Presenter();
  // With an intro the HUD starts hidden; BattleIntroSequence shows it in either case.
  SetBattleHud(world, battleIntro);
  co_yield DismissVersusScreen(presenter);
  // Started on the presenter and not awaited, so this routine ends while the camera still moves.
  presenter.StartRoutine(BattleIntroSequence(world));
}

TickRoutine DismissVersusScreen(WorldPresenter& presenter) {
  while (MustStay(presenter.GetVersusScreen())) co_yield kNextTick;
  // The wait also ends when there is no screen, so this has to be asked again before the fade.
  if (presenter.GetVersusScreen()) presenter.FadeOutVersusScreen();
  co_yield kSettleSeconds;
}

TickRoutine ResumeDialogSequence(TileWorld& world) {
  WorldPresenter& presenter = world.Host().Presenter();
  // Lets one tick pass before the world is paused and the dialog opens.
  co_yield kNextTick;
  world.SetPaused(true);
  presenter.ShowResumeDialog(world);
  while (presenter.IsResumeDialogOpen()) co_yield kNextTick;
  world.SetPaused(false);
}

// Differs from the campaign's version only in the tunables it reads, so the two can be tuned
// apart.
CameraIntro BattleCameraIntro(const TileEntity& castle) {
  const GameFeatures& tunables = castle.World().Tunables();
  return {.target = IntroTarget(castle, tunables.Camera_BattleUseOffsets,
                                tunables.Camera_BattleIntroOffsetFromBottom),
          .startZoom = tunables.Camera_BattleIntroStartZoom,
          .endZoom = tunables.Camera_BattleIntroEndZoom,
          .seconds = tunables.Camera_BattleZoomSpeed};
}

CameraIntro CampaignCameraIntro(const TileEntity& castle) {
  const GameFeatures& tunables = castle.World().Tunables();
  return {.target = IntroTarget(castle, tunables.Camera_CampaignUseOffsets,
                                tunables.Camera_CampaignIntroOffsetFromBottom),
          .startZoom = tunables.Camera_CampaignIntroStartZoom,
          .endZoom = tunables.Camera_CampaignIntroEndZoom,
          .seconds = tunables.Camera_CampaignZoomSpeed};
}

const TileEntity* FindDefendersCastle(const TileWorld& world) {
  return world.DefensiveOwner() ? world.DefensiveOwner()->Castle() : nullptr;
}

}  // namespace vorn
