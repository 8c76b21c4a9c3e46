/*
 * Runs the work on a building: construction, upgrade to another template, or removal, which is
 * work without a target. SetWork records the work and marks the building busy, StartWork also
 * tells the owner and listeners, and FinishWork picks one of three endings. An upgrade ends by
 * replacing the entity with a new one, handing its state over through a layout record. The same
 * record saves and restores work, with kept_ holding what was loaded.
 */
#include "sim/world/buildings/entity_building.h"

#include <chrono>

#include "config/entities/levels.h"
#include "config/game_data.h"
#include "config/operations/entity_levels.h"
#include "model/requirements/time_cost.h"
#include "sim/battle/setups/world_setup.h"
#include "sim/host/home_actions.h"
#include "sim/host/world_host.h"
#include "sim/world/entity/entity_owner.h"
#include "sim/world/entity/entity_position.h"
#include "sim/world/entity/entity_status.h"
#include "sim/world/factories/entity_factory.h"

namespace vorn {

using config::BuildingTemplate;

void EntityBuilding::PopulateFromLayoutTO(const config::LayoutEntity& to) {
  const config::BuildingState* state = to.building.get();
  if (!state) return;
  built_ = true;
  kept_ = *state;
  Entity().SetVariantName(state->variant);
  if (state->upgradeStartTime <= 0) return ForgetKeptWork();

  const BuildingTemplate* target = nullptr;
  if (!state->upgradeTargetId.empty()) {
    target = World().Data().GetBuildingById(state->upgradeTargetId);
    // kept_ still has the unknown id and its start time, so the next layout is written with them
    // unchanged.
    if (!target) {
      Logger::Error(36, "Target building upgrade id '" + state->upgradeTargetId +
                            "' doesn't exist in Config.");
      return;
    }
    if (target != &Template() && !World().Rules().canHaveUpgradingState) return ForgetKeptWork();
  }
  // The layout stores just the start; the finish follows from the template's present duration. No
  // start events are raised for work that is merely loaded.
  SetWork(target, UnixMsToDateTime(state->upgradeStartTime));
}

// It writes before all other components that know something of a building's state.
void EntityBuilding::PopulateToLayoutTO(config::LayoutEntity& to) const {
  config::BuildingState& state = to.building.Ensure();
  state = kept_;
  if (!Entity().VariantName().empty()) state.variant = Entity().VariantName();
  if (!workInProgress_) return;
  if (workSettled) {  // it counts as done, however long its new look may take to come
    if (upgradeTarget_) to.entityId = upgradeTarget_->id;
    return;
  }
  state.upgradeStartTime = DateTimeToUnixMs(workStartTime_);
  state.upgradeTargetId = GetId(upgradeTarget_);
}

void EntityBuilding::ForgetKeptWork() {
  kept_.upgradeStartTime = 0;
  kept_.upgradeTargetId.clear();
}

void EntityBuilding::ChooseVariant(std::string_view name) {
  // An empty name isn't written to the layout, so without this the old variant would come back
  // from kept_.
  kept_.variant.clear();
  Entity().SetVariantName(name);
}

bool EntityBuilding::PressedOnCanvasView() {
  if (!CanFinishWork()) return false;
  World().Host().Home().FinishBuildingWork(*this);
  return true;
}

const BuildingTemplate* EntityBuilding::FindNextLevel(bool showHidden) const {
  return FindNextBuildingLevel(World().Data(), &Template(), showHidden);
}

bool EntityBuilding::IsRemovableObstacle() const {
  return Template().type == config::BuildingType::Obstacle;
}

bool EntityBuilding::IsShuttle() const {
  return Template().type == config::BuildingType::Shuttle;
}

int32_t EntityBuilding::EffectiveLevel() const {
  return BeingBuilt() ? 0 : Template().level;
}

// ---- Starting ----

void EntityBuilding::SetWorkStartTime(int32_t upgradeSecs, DateTime start) {
  workStartTime_ = start;
  workFinishTime_ = start + std::chrono::seconds(upgradeSecs);
}

void EntityBuilding::SetWork(const BuildingTemplate* target, DateTime start) {
  ForgetKeptWork();
  workInProgress_ = true;
  upgradeTarget_ = target;
  // Without a target the building's own duration counts: with 90 s it is ready 90 s after the
  // start.
  SetWorkStartTime((target ? *target : Template()).upgradeSecs, start);
  Status().AddBusyLocker(*this);
}

void EntityBuilding::StartWork(const BuildingTemplate* target) {
  // The state is complete before the events go out, so listeners find the work in progress.
  SetWork(target, World().Now());
  Owner().InvalidateBuilderCounts();
  workStarted.Raise(target);
  Owner().ownedBuildingStartUpgrade.Raise(*this);
}

void EntityBuilding::StartUpgrade(const BuildingTemplate* target) {
  // A null target would start a removal instead.
  if (target) StartWork(target);
}

void EntityBuilding::SetBuildingReadyForCompletion(const BuildingTemplate& target) {
  // Dated back by the full duration, so the finish time is now and CanFinishWork holds at once.
  SetWork(&target, World().Now() - std::chrono::seconds(target.upgradeSecs));
}

// ---- Finishing ----

TimeSpan EntityBuilding::GetTimeRemainingToFinish() const {
  return workFinishTime_ - World().Now();
}

int32_t EntityBuilding::GetSkipWorkCost() const {
  return TimeCost::GetCostForTime(World().Data(), GetTimeRemainingToFinish());
}

bool EntityBuilding::CanFinishWork() const {
  return workInProgress_ && workFinishTime_ <= World().Now();
}

void EntityBuilding::TryAutoFinishWork() {
  // Only a removal ends by itself here.
  if (BeingRemoved() && CanFinishWork()) World().Host().Home().FinishBuildingWork(*this);
}

void EntityBuilding::FinishWork() {
  if (!workInProgress_) return;
  // Copied because both endings with a building left clear upgradeTarget_, while the listeners
  // below still need it.
  const BuildingTemplate* target = upgradeTarget_;
  // Must come before FinishUpgrade: with the work still marked, the layout would carry it over and
  // the new building would start it again. The time is not checked here; that is up to the caller.
  workInProgress_ = workSettled = false;
  if (BeingBuilt()) {
    FinishConstruction();
  } else if (target) {
    FinishUpgrade();
  } else {
    Entity().Remove();
  }
  // After an upgrade or a removal the entity has already been removed, yet it must stay usable
  // until this method returns.
  Owner().InvalidateBuilderCounts();
  workFinished.Raise(target);
}

void EntityBuilding::FinishConstruction() {
  built_ = true;
  upgradeTarget_ = nullptr;
  // The lock is lifted by hand because this ending keeps the entity; the other two remove it.
  Status().RemoveBusyLocker(*this);
  Owner().OnOwnedBuildingFinishedBuild(*this);
}

// The new building reads what the old one would have written into the layout.
void EntityBuilding::FinishUpgrade() {
  config::LayoutEntity state;
  // Taken while the old building still stands. Its tiles must be free before the new one is added,
  // which takes over the same id and place.
  Entity().PopulateToLayoutTO(state);
  state.entityId = upgradeTarget_->id;
  Position().GiveUpTiles();
  Entity().Remove();

  replacedBy_ = &World().Factory().Add(*upgradeTarget_, Owner(), static_cast<int32_t>(state.id),
                                       {state.x, state.y, 0});
  replacedBy_->PopulateFromLayoutTO(state);
  upgradeTarget_ = nullptr;
  Owner().ownedBuildingFinished.Raise(*replacedBy_->Building());
}

// ---- For developers ----

void EntityBuilding::DebugUpgrade() {
  StartUpgrade(FindNextLevel(true));
  // If there is no next level, this finishes whatever work was already under way, or does nothing.
  FinishWork();
}

void EntityBuilding::DebugSetLevel(int32_t level) {
  const config::BuildingUpgradePath* line = Template().buildingUpgradePath();
  const BuildingTemplate* target = line ? GetBuildingLevel(World().Data(), *line, level) : nullptr;
  if (!target) return;
  // Sets just what FinishWork looks at, with no busy lock, times or start events.
  workInProgress_ = true;
  upgradeTarget_ = target;
  FinishWork();
}

}  // namespace vorn
