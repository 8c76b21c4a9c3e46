/*
 * Answers how many buildings fit a selector or an upgrade path, and keeps the answers until the
 * base changes. Events only set a flag; both questions first go through ForgetIfChanged, which
 * drops the answers if the flag is set or a building in unsettled_ differs from its snapshot. The
 * same pass takes new snapshots, so these are older than the answers counted after it.
 */
#include "sim/home/building_counts.h"

#include <algorithm>

#include "foundation/collections/lists.h"
#include "sim/home/edit_mode.h"
#include "sim/world/buildings/entity_building.h"
#include "sim/world/buildings/entity_selectable.h"
#include "sim/world/entity/entity_owner.h"
#include "sim/world/space/castle_unlocks.h"
#include "sim/world/world_entities.h"

namespace vorn {
namespace {

// A missing level range equals only another missing one: levels 1 to 3 and no range at all are two
// questions, even if the same buildings fit both.
bool AskTheSame(const config::BuildingSelector& a, const config::BuildingSelector& b) {
  const bool sameLevels = a.levelRange && b.levelRange ? a.levelRange->min == b.levelRange->min &&
                                                             a.levelRange->max == b.levelRange->max
                                                       : !a.levelRange && !b.levelRange;
  return a.upgradePath() == b.upgradePath() && sameLevels && a.tag == b.tag &&
         a.underConstruction == b.underConstruction && a.readyToFinish == b.readyToFinish;
}

}  // namespace

BuildingCounts::Unsettled::Unsettled(const TileEntity& building)
    : entity(&building),
      level(building.Building()->EffectiveLevel()),
      placeholder(building.Selectable() && building.Selectable()->placeholder),
      atWork(building.Building()->WorkInProgress()),
      readyToFinish(building.Building()->CanFinishWork()) {}

BuildingCounts::BuildingCounts(TileWorld& world, EditMode& editMode) : world_(world) {
  const auto noteChange = [this](auto&...) { changed_ = true; };
  subscriptions_.push_back(world.Entities().added.Subscribe([this](const TileEntity& entity) {
    if (!entity.Building()) return;
    // Compared by address and never followed, so it may outlast the building.
    latestComer_ = &entity;
    changed_ = true;
  }));
  subscriptions_.push_back(world.Entities().buildingRemoved.Subscribe(noteChange));
  subscriptions_.push_back(world.DefensiveOwner()->ownedBuildingStartUpgrade.Subscribe(noteChange));
  subscriptions_.push_back(world.DefensiveOwner()->ownedBuildingFinished.Subscribe(noteChange));
  subscriptions_.push_back(editMode.inventoryChanged.Subscribe(noteChange));
}

int32_t BuildingCounts::Matching(const config::BuildingSelector& selector) {
  ForgetIfChanged();
  const Answer* known = Find(
      bySelector_, [&](const Answer& answer) { return AskTheSame(answer.selector, selector); });
  if (known) return known->count;
  ++walks_;
  bySelector_.push_back({selector, world_.Entities().CountBuildings(&selector)});
  return bySelector_.back().count;
}

int32_t BuildingCounts::ByUpgradePath(std::string_view pathId) {
  ForgetIfChanged();
  if (const auto known = byUpgradePath_.find(pathId); known != byUpgradePath_.end()) {
    return known->second;
  }
  ++walks_;
  return byUpgradePath_.emplace(pathId, CountBuildingsByUpgradePath(world_, pathId)).first->second;
}

void BuildingCounts::ForgetIfChanged() {
  const auto isAsItWas = [](const Unsettled& was) { return was == Unsettled(*was.entity); };
  // The flag comes first: a removal sets it, so the pointers in the snapshots, one of which may be
  // to the removed building, aren't followed then.
  if (!changed_ && std::ranges::all_of(unsettled_, isAsItWas)) return;

  changed_ = false;
  bySelector_.clear();
  byUpgradePath_.clear();
  unsettled_.clear();
  // This pass counts as a walk of its own, so the first question after a change adds two to
  // walks_, and the same one asked again at once adds none.
  ++walks_;
  world_.Entities().ForEachBuilding([this](const EntityBuilding& building) {
    const Unsettled state(building.Entity());
    if (state.atWork || state.placeholder || state.entity == latestComer_) {
      unsettled_.push_back(state);
    }
    return true;
  });
}

}  // namespace vorn
