// The base of those who go about their business on a base at peace, which each kind writes as one
// routine. While the base is rearranged they walk off it instead, and start anew afterwards.
#pragma once

#include <vector>

#include "foundation/math/vector2.h"
#include "sim/movement/entity_navigation.h"
#include "sim/world/tile_task.h"

namespace vorn {

class VillagerNav : public EntityNavigation {
 public:
  void SetParent(TileEntity& parent) override;
  void OnRemoved() override;
  bool Travelling() const override;

  bool HasTask() const { return task_ && !task_->Ended(); }
  // Whether it is anywhere on the grid, the margin included.
  bool IsInMainBitOfCanvas() const;

 protected:
  // That much is added to its speed's multiplier while it clears the base.
  explicit VillagerNav(float editModeWalkSpeedIncrease = 0.2f)
      : editModeWalkSpeedIncrease_(editModeWalkSpeedIncrease) {}

  virtual TickRoutine MainTaskLoop() = 0;
  virtual TickRoutine EditModeTask();

  enum class Gaze { Ahead, AtTarget };
  TickRoutine FollowPathTask(Gaze gaze = Gaze::Ahead);
  void SetPathTo(Vector2 point);  // it is empty when there is no way

  std::vector<Vector3> path_;  // the points still to visit

 private:
  void HandleEditModeChange(bool editMode);
  void SwitchTask(bool toEditModeTask);
  bool SetNextPathNode();
  void SetPathToClosestEdgeOfVillage();

  const float editModeWalkSpeedIncrease_;
  TileTask* task_ = nullptr;
  bool editModeTask_ = false;
  Subscription onEditModeChanged_;
};

}  // namespace vorn
