/*
 * StartEntrance notes an enemy near the drop point and sets up the path, so it must come before
 * any driving. ApplyNavigation then moves the troop and checks whether the drive is over, which a
 * hit can also decide. Once set, the finished flag stays, and further steps do nothing.
 * EndEntrance undoes the flying state and hands over the enemy.
 */
#include "sim/movement/units/entrance_navigation.h"

#include "records/config/entity.h"
#include "sim/combat/abilities/entity_abilities.h"
#include "sim/world/entity/entity_position.h"
#include "sim/world/space/tile_map.h"

namespace vorn {

void EntranceNavigation::StartEntrance(Vector2 target) {
  AnnounceWhenAttackedByTroop();
  Position().SetFlyingOverride(true);
  SetTravelling(true);

  // With this off there is no enemy to reach, so range can't end the drive.
  if (const GameFeatures& tunables = World().Tunables(); tunables.GamePlay_AttackDragTarget) {
    enemyAtTarget_ =
        FindTargetForAbility(Abilities().PrimaryAbility(),
                             {.deprioritiseSelf = true,
                              .focusPosition = ToVector3(target),
                              .overrideRangeSq = tunables.GamePlay_AttackDragTargetRangeSq});
  }
  subNavigation_.emplace(Entity(), entrance_).SetTargetPosition(ToVector3(target));
  targetable_ = !entrance_.ignoredByDefences;
}

TileEntity* EntranceNavigation::EndEntrance() {
  SetTravelling(false);
  Position().SetFlyingOverride(false);
  // Keeps x and y and sets only the height.
  Position().SetCenterPosition(ToVector3(ToVector2(CenterPosition()), Position().FlightHeight()));
  return enemyAtTarget_;
}

void EntranceNavigation::ApplyNavigation(float deltaTime) {
  if (isFinished_) return;
  // Taken before the step, so that a wall counts only on entering its tile. A troop that starts on
  // a wall tile can drive off it.
  const TileContainer* tileBefore = Tiles().Get(CenterPosition());
  subNavigation_->Drive(deltaTime);

  const TileContainer* tile = Tiles().Get(CenterPosition());
  const bool metWall =
      !entrance_.ignoresWalls && tile && tile != tileBefore && tile->GetWallSegment();
  if (HasEnemyInRange() || metWall || subNavigation_->HasReachedEndOfPath()) isFinished_ = true;
}

bool EntranceNavigation::HasEnemyInRange() const {
  return enemyAtTarget_ &&
         Abilities().IsTargetInRangeForAbility(enemyAtTarget_, Abilities().PrimaryAbility(), true);
}

void EntranceNavigation::OnReceivedAttack(AttackData& /*attack*/) {
  // With the feature on, hits don't shorten the drive.
  if (!World().IsFeatureEnabled(ClientFeatureType::IgnoreDamageDuringEntrance)) isFinished_ = true;
}

Vector3 EntranceNavigation::GetProjectedViewPosInternal(float deltaTime) const {
  return subNavigation_->GetProjectedViewPositionAtHeight(deltaTime);
}

}  // namespace vorn
