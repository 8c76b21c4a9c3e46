/*
 * Keeps one of two routines going for a villager, the main one of its kind or the one that clears
 * the base, and swaps them when edit mode changes. SetParent starts the first. Both kinds put
 * points into path_ and let FollowPathTask use them up, so only one routine may run at a time.
 */
#include "sim/movement/home/villager_nav.h"

#include <algorithm>
#include <cmath>

#include "config/game_data.h"
#include "sim/combat/abilities/entity_abilities.h"
#include "sim/home/edit_mode.h"
#include "sim/movement/paths/home_path_finder_controls.h"
#include "sim/world/entity/entity_position.h"
#include "sim/world/entity/entity_status.h"
#include "sim/world/space/tile_map.h"

namespace vorn {
namespace {

// The last tile and a place `off` beyond it, at the nearer end of one axis.
struct WayOut {
  float edge;
  float outside;
};
WayOut NearerEnd(float fromMiddle, float length, float off) {
  // With a length of 50 and an off of 1.5, the near end gives 0 and -1.5, the far end 49 and 51.5.
  return fromMiddle < 0 ? WayOut{0, -off} : WayOut{length - 1, length + off};
}

float ClampToTiles(float position, float length) {
  return std::max(0.0f, std::min(position, length - 1));
}

}  // namespace

void VillagerNav::SetParent(TileEntity& parent) {
  EntityNavigation::SetParent(parent);
  Abilities().canAutoCast = false;
  Status().threat = 0;  // nobody goes for it

  EditMode* editMode = World().FindComponent<EditMode>();
  if (editMode) {
    onEditModeChanged_ =
        editMode->changed.Subscribe([this](bool active) { HandleEditModeChange(active); });
  }
  // Called once by hand, as the subscription tells only of later changes; this starts the first
  // routine.
  HandleEditModeChange(editMode && editMode->Active());
}

void VillagerNav::OnRemoved() {
  EntityNavigation::OnRemoved();
  onEditModeChanged_.Reset();
}

bool VillagerNav::Travelling() const {
  return EntityNavigation::Travelling() && !Status().Busy();
}

// ---- Making way for the editor ----

bool VillagerNav::IsInMainBitOfCanvas() const {
  return Tiles().Get(CenterPosition()) != nullptr;
}

void VillagerNav::HandleEditModeChange(bool editMode) {
  // One that is already off the grid when editing begins is in nobody's way and goes on with its
  // main routine.
  if (editMode && !editModeTask_ && IsInMainBitOfCanvas()) {
    SwitchTask(true);
  } else if (!task_ || editModeTask_) {
    SwitchTask(false);
  }
}

void VillagerNav::SwitchTask(bool toEditModeTask) {
  // The multiplier changes only when the kind of routine does, so each increase is taken back
  // exactly once and the first start adds nothing.
  if (toEditModeTask != editModeTask_) {
    AddToWalkSpeedMultiplier(toEditModeTask ? editModeWalkSpeedIncrease_
                                            : -editModeWalkSpeedIncrease_);
  }
  editModeTask_ = toEditModeTask;
  // A routine stopped halfway never gets to the SetTravelling(false) at the end of FollowPathTask,
  // so travelling is ended here.
  StopTravelling();
  if (task_) task_->Stop();
  task_ = &StartTask(toEditModeTask ? EditModeTask() : MainTaskLoop());
}

TickRoutine VillagerNav::EditModeTask() {
  SetPathToClosestEdgeOfVillage();
  co_yield FollowPathTask();
  const float x = World().UnSyncedRandom().Range(1.0f, 5.0f);
  const float y = World().UnSyncedRandom().Range(1.0f, 5.0f);
  Position().FaceVector({x, -y, 0});
}

void VillagerNav::SetPathToClosestEdgeOfVillage() {
  const Vector2 size = TilePosition{Tiles().Width(), Tiles().Height()}.ToVector2();
  const Vector2 center = ToVector2(CenterPosition());
  const Vector2 fromMiddle = center - size / 2;
  const float off = World().UnSyncedRandom().Range(0.5f, float{TileMap::kMargin});

  // It leaves along the axis on which it is further from the middle. On 50 by 50 tiles, one at
  // (30, 8) is 5 and -17 off the middle, so it heads for (30, 0) and then past that edge.
  if (std::abs(fromMiddle.x) < std::abs(fromMiddle.y)) {
    const float x = ClampToTiles(center.x, size.x);
    const WayOut y = NearerEnd(fromMiddle.y, size.y, off);
    SetPathTo({x, y.edge});
    path_.push_back({x, y.outside, 0});
  } else {
    const WayOut x = NearerEnd(fromMiddle.x, size.x, off);
    const float y = ClampToTiles(center.y, size.y);
    SetPathTo({x.edge, y});
    // The point outside lies beyond the last tile, so it is added by hand after the path to the
    // edge.
    path_.push_back({x.outside, y, 0});
  }
}

// ---- Paths ----

void VillagerNav::SetPathTo(Vector2 point) {
  CritterPathFinderControls controls;
  const PathPoints points = Tiles().FindPath(ToVector2(CenterPosition()), point, controls);
  path_.clear();
  // The first point is where it stands.
  for (size_t i = 1; i < points.size(); ++i) path_.push_back(ToVector3(points[i]));
}

// False at the end of the path.
bool VillagerNav::SetNextPathNode() {
  if (path_.empty()) return false;
  SetTravelTarget(path_.front());
  path_.erase(path_.begin());
  return true;
}

TickRoutine VillagerNav::FollowPathTask(Gaze gaze) {
  bool underWay = SetNextPathNode();
  while (underWay) {
    // Points already within reach are skipped without losing a tick, and an empty path ends at
    // once.
    if (ReachedTargetPosition()) {
      underWay = SetNextPathNode();
      continue;
    }
    ApplyNavigation(World().TickDeltaTime());
    SetTravelling(true);
    // After the move, so that this has the last word on where it faces.
    if (gaze == Gaze::AtTarget) Position().FaceToTarget();
    co_yield kNextTick;
  }
  SetTravelling(false);
}

}  // namespace vorn
