// The paths of a troop in battle. It breaks through what is in its way where that is cheaper than
// going round, and stops as soon as it has something to attack: a search may change its target.
#pragma once

#include <cstdint>
#include <optional>

#include "records/forward.h"
#include "sim/combat/abilities/target_filter.h"
#include "sim/movement/paths/path_finder_controls.h"
#include "sim/world/entity/tag_table.h"

namespace vorn {

class EntityNavigation;

struct TroopPathParams {
  bool firstPass = false;  // right up to the goal, rather than into range of it
  bool defender = false;   // it never stops on the way
  bool reducedWallCost = false;
};

class TroopPathFinderControls final : public PathFinderControls {
 public:
  // It keeps the navigation, primary ability and preferences that the troop has now. `randSeed`
  // makes each troop like other tiles. `techniqueAbility` is what a technique is about to cast.
  TroopPathFinderControls(TileEntity& troop, int32_t randSeed, TroopPathParams params,
                          const config::AbilityTemplate* techniqueAbility = nullptr);
  // For a further search; the range is that of its ordinary abilities from now on.
  void SetParams(TroopPathParams params);

  PathPoints Search(PathFinder& finder, const PathRequest& request) override;
  // How often its searches have given the troop another target.
  uint32_t Retargets() const { return retargets_; }

  float GetTileCost(const TileContainer& tile) const {
    return (tile.GetBuildingIfBlocking() ? 0 : GetOpenTileCost(tile)) + tile.GetRobotPathCost();
  }
  [[gnu::flatten]] float GetPassingCost(const PathStep& step) const {
    if (const TileEntity* barrier = step.to.GetWallOrBlockingBuilding()) {
      return barrier->IsRemoved() ? 0 : GetCost(*barrier);
    }
    return SqueezeCost(step, [this](const TileEntity& corner) { return GetCost(corner); })
        .value_or(0);
  }
  float GetDistToGoal(TilePosition tile, TilePosition goal) const {
    return requiresLineOfSight_ ? 0 : PathFinderControls::GetDistToGoal(tile, goal);
  }
  bool AcceptEnRouteTile(const TileContainer& tile, TilePosition goal) {
    if (params_.defender) return false;
    if (!NeedsTargetInSight() && goalRangeSq_ > 0 &&
        (tile.Position() - goal).GetSqrMagnitude() <= goalRangeSq_) {
      return true;
    }
    return takesTargetsEnRoute_ && (tile.GetBuilding() || NeedsTargetInSight()) &&
           TakeTargetAt(tile, goal);
  }

 private:
  static constexpr int32_t kRandAccuracy = 10000;

  // A tile without busy units gets a small cost of this troop's own, which may be negative.
  float GetOpenTileCost(const TileContainer& tile) const {
    const float busy = BusyPenalty(tile, troop_, wideBerth_);
    if (busy >= 0.5f || !(randFactor_ > 0)) return busy;
    const uint32_t product = randSeed_ * static_cast<uint32_t>(tile.X() + 8 * tile.Y());
    return randFactor_ * static_cast<float>(static_cast<int32_t>(product) % kRandAccuracy) -
           halfRandFactor_;
  }
  float GetCost(const TileEntity& barrier) const;

  void SetGoalRange(float attackRange);
  bool NeedsTargetInSight() const { return requiresLineOfSight_ && !params_.firstPass; }
  bool TakeTargetAt(const TileContainer& tile, TilePosition goal);
  TileEntity* FindTargetInSight(const TileContainer& tile, TilePosition goal) const;
  bool EntityIsValidTarget(const TileEntity* entity) const;

  TileEntity& troop_;
  EntityNavigation* const navigation_;
  const config::AbilityTemplate* const ability_;
  const config::BattleConfig& battle_;
  TargetFilter castable_;
  TagSet preferences_;
  TroopPathParams params_;
  bool takesTargetsEnRoute_ = false;
  bool requiresLineOfSight_ = false;
  const bool wideBerth_;
  float goalRange_ = 0;  // [tiles]
  float goalRangeSq_ = 0;
  float healthToCostMultiplier_ = 0.01f;
  const uint32_t randSeed_;
  float randFactor_ = 0;
  float halfRandFactor_ = 0;
  uint32_t retargets_ = 0;
};

// The searches of one troop. The first draws what makes it like other tiles than its comrades.
class TroopPathSearch {
 public:
  // At most half a tile beyond the map's edges, however far off the goal lies.
  PathPoints Find(TileEntity& troop, Vector3 goal, const TroopPathParams& params,
                  const config::AbilityTemplate* techniqueAbility = nullptr);
  uint32_t Retargets() const { return controls_ ? controls_->Retargets() : 0; }

 private:
  std::optional<TroopPathFinderControls> controls_;
};

}  // namespace vorn
