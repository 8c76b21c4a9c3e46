// How a battle comes onto the screen. The routines are stepped frame by frame.
#pragma once

#include "sim/host/world_presenter.h"
#include "sim/world/tile_task.h"

namespace vorn {

class TileEntity;
class TileWorld;

inline constexpr float kCameraIntroSeconds = 1;  // until the HUD appears

// With `battleIntro` the versus screen covers the loading of the view.
TickRoutine BeforeBattleViewLoadedTask(TileWorld& world, bool battleIntro);
TickRoutine AfterBattleViewLoadedTask(TileWorld& world, bool battleIntro);

// Once it was skipped or has had its time, and a moment more.
TickRoutine DismissVersusScreen(WorldPresenter& presenter);

// The world rests until the player has read that his interrupted battle goes on.
TickRoutine ResumeDialogSequence(TileWorld& world);

// To the castle or, if the tunables say so, to a point near the bottom corner of the map.
CameraIntro BattleCameraIntro(const TileEntity& castle);
CameraIntro CampaignCameraIntro(const TileEntity& castle);

const TileEntity* FindDefendersCastle(const TileWorld& world);  // null for none

}  // namespace vorn
