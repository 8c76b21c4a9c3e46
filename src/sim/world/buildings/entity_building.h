// What every building has: whether it is built, and the one job that may run on it. A job is its
// construction, an upgrade, or the removal of an obstacle; it goes by the server's clock, not by
// ticks, and ends when a command finishes it.
#pragma once

#include <cstdint>

#include "foundation/time/date_time.h"
#include "records/config/entity.h"
#include "sim/world/entity/entity_component.h"
#include "sim/world/entity/entity_interactable.h"

namespace vorn {

class EntityBuilding : public EntityComponent, public EntityInteractable {
 public:
  void PopulateFromLayoutTO(const config::LayoutEntity& to) override;
  void PopulateToLayoutTO(config::LayoutEntity& to) const override;
  bool PressedOnCanvasView() override;

  const config::BuildingTemplate& Template() const { return *Entity().TemplateAsBuilding(); }
  const config::BuildingTemplate* FindNextLevel(bool showHidden = false) const;  // null for none
  bool IsRemovableObstacle() const;
  bool IsShuttle() const;
  bool IsMoveable() const { return !IsRemovableObstacle() && !IsShuttle(); }

  // The player's choice; empty for the usual look.
  void ChooseVariant(std::string_view name);

  // Of a hidden part of a large wall: that wall.
  EntityBuilding* placementParent = nullptr;

  // ---- The job ----
  bool WorkInProgress() const { return workInProgress_; }
  // Its own template during its construction; null for a removal and without a job.
  const config::BuildingTemplate* UpgradeTarget() const { return upgradeTarget_; }
  bool BeingBuilt() const { return upgradeTarget_ == &Template() || !built_; }
  bool BeingUpgraded() const { return upgradeTarget_ && upgradeTarget_ != &Template(); }
  bool BeingRemoved() const { return workInProgress_ && !upgradeTarget_; }
  int32_t EffectiveLevel() const;  // 0 until it is built

  DateTime WorkStartTime() const { return workStartTime_; }
  DateTime WorkFinishTime() const { return workFinishTime_; }
  void SetWorkStartTime(int32_t upgradeSecs, DateTime start);
  TimeSpan GetTimeRemainingToFinish() const;  // negative once it is overdue
  int32_t GetSkipWorkCost() const;            // [premium currency]

  void StartBuilding() { StartWork(&Template()); }
  void StartUpgrade(const config::BuildingTemplate* target);  // nothing for null
  void StartRemove() { StartWork(nullptr); }
  // A job whose time is up already, for a building that was won. Nobody is told.
  void SetBuildingReadyForCompletion(const config::BuildingTemplate& target);

  bool CanFinishWork() const;
  void TryAutoFinishWork();  // a removal needs no tap
  bool workSettled = false;  // the job's rewards are given: only FinishWork is still to come
  // An upgrade removes the entity; a new one takes over its id and state.
  void FinishWork();
  TileEntity* ReplacedBy() const { return replacedBy_; }

  // Both with the job's target.
  Event<const config::BuildingTemplate*> workStarted;
  Event<const config::BuildingTemplate*> workFinished;

  // ---- For tests: at once, where there is such a level ----
  void DebugUpgrade();
  void DebugSetLevel(int32_t level);

 private:
  void StartWork(const config::BuildingTemplate* target);
  void SetWork(const config::BuildingTemplate* target, DateTime start);
  void ForgetKeptWork();
  void FinishConstruction();
  void FinishUpgrade();

  bool built_ = false;
  bool workInProgress_ = false;
  const config::BuildingTemplate* upgradeTarget_ = nullptr;
  DateTime workStartTime_;
  DateTime workFinishTime_;
  TileEntity* replacedBy_ = nullptr;
  // As it came, for what no component uses, since the config lacks it just now: a job's target, a
  // look, charges. It stays his until something new takes its place.
  config::BuildingState kept_;
};

}  // namespace vorn
