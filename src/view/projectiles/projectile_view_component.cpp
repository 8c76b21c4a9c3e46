/*
 * Gives a projectile of the simulation a model that flies from muzzle to target, with an effect at
 * either end. OnInit settles start, target and path, in that order, since the path's shape depends
 * on both places. After that, events of the simulation move the target and trigger the hit, while
 * OnUpdate feeds the flown time to the path. Without a projectile there is no path, and updates do
 * nothing.
 */
#include "view/projectiles/projectile_view_component.h"

#include <algorithm>

#include "foundation/time/world_time.h"
#include "records/config/combat.h"
#include "sim/combat/entity_projectile.h"
#include "sim/world/entity/entity_position.h"
#include "view/effects/vfx_fade_out.h"
#include "view/effects/vfx_nodes.h"
#include "view/effects/vfx_utils.h"
#include "view/entities/entity_view.h"
#include "view/world/tile_view_utils.h"

namespace vorn {
namespace {

using TileViewUtils::ModelToView;

void PlayOnce(const config::MavelAsset* asset, Vector3 position, Quaternion facing) {
  SceneObject* effect = VFXUtils::Spawn(asset, position, ProjectilePath::TailUp(facing));
  if (effect) effect->GetOrAdd<VFXAutoReleaser>();
}

// The later ones of a chain start at the last one's victim.
const SceneObject* FindMuzzle(const EntityProjectile& projectile) {
  // Without a muzzle the caller falls back on the projectile's own spawn position and the entity's
  // facing.
  if (projectile.Chain() && !projectile.Chain()->IsProjectileFirstInChain()) return nullptr;
  return FindEntityNode(projectile.Entity().parentEntity, projectile.vfxNode, projectile.shotCount);
}

}  // namespace

void ProjectileViewComponent::OnInit() {
  EntityProjectile* projectile = EntityProjectile::Of(Entity());
  projectile_ = projectile;
  if (!projectile) return;

  const SceneObject* muzzle = FindMuzzle(*projectile);
  const Quaternion facing =
      muzzle ? muzzle->Rotation() : LookRotation(ModelToView(Entity().Position().Facing()));
  spawnPosition_ = muzzle ? muzzle->Position() : ModelToView(projectile->SpawnPosition());
  // Stays the target if there is no target entity, for then UpdateTravelTarget returns without a
  // change.
  targetPosition_ = spawnPosition_;
  UpdateTravelTarget(projectile->targetPosition);
  path_ = CreateProjectilePath();
  // A view that is bound late joins the flight where it is: of 2 s in total with 1.5 s to go, 0.5
  // s are flown.
  flownSeconds_ = projectile->InitialTimeToTarget() - projectile->TimeToTarget();
  lastTick_ = Entity().World().TickNumber();
  Object().SetPosition(spawnPosition_);
  Object().SetRotation(ProjectilePath::TailUp(facing));

  const config::ProjectileTemplate& record = projectile->ProjTemplate();
  PlayOnce(
      VFXUtils::ForFaction(record.spawnVFXFactionPrefab, View().GetFaction(), record.spawnVfx()),
      spawnPosition_, facing);

  ListenWhileBound(projectile->onUpdateTravelTarget,
                   [this](Vector3 to) { UpdateTravelTarget(to); });
  ListenWhileBound(projectile->onProjectileRemoved, [this](bool, bool) { ShowHit(); });
}

void ProjectileViewComponent::UpdateTravelTarget(Vector3 position) {
  const TileEntity* target = projectile_->TargetEntity();
  if (!target) return;
  const bool tracking =
      projectile_->ProjTemplate().projectileType == config::ProjectileType::Tracking;
  // A tracking shot aims at a height on its target, the others at the ground.
  position.z = tracking ? position.z + GetProjectileTargetHeight(&target->Template()) : 0;
  targetPosition_ = ModelToView(position);
  if (path_) path_->UpdateTargetPosition(targetPosition_);
}

// A short shot flies lower.
float ProjectileViewComponent::HeightForDistance(float height) const {
  const float distance = Distance(spawnPosition_, targetPosition_);
  const float fullFrom = projectile_->ProjTemplate().focusHeightDistance;
  // With a height of 4 that is full from a distance of 8, a shot over 6 rises to 3. A fullFrom of
  // zero never divides, since no distance is below it.
  return height > 0 && distance < fullFrom ? height * distance / fullFrom : height;
}

std::unique_ptr<ProjectilePath> ProjectileViewComponent::CreateProjectilePath() const {
  const config::ProjectileTemplate& record = projectile_->ProjTemplate();
  if (const auto* rocket = veskel::As<config::FlightPathRocket>(record.flightPath())) {
    return std::make_unique<ProjectilePathRocket>(spawnPosition_, targetPosition_, *rocket,
                                                  HeightForDistance(rocket->peakHeight));
  }
  const float focusHeight = HeightForDistance(record.focusHeight);
  // An arc has to rise above both ends: with a focus of 3 and a muzzle at 4 the shot flies
  // straight.
  if (focusHeight != 0 && focusHeight > std::max(spawnPosition_.y, targetPosition_.y)) {
    return std::make_unique<ProjectilePathParabolic>(spawnPosition_, targetPosition_, focusHeight);
  }
  return std::make_unique<ProjectilePathStraight>(spawnPosition_, targetPosition_);
}

void ProjectileViewComponent::OnUpdate() {
  // Once its target is gone, the model stays where it is.
  if (!path_ || Entity().IsRemoved() || !projectile_->TargetEntity()) return;
  // By the ticks, since the time to the target stands still once it is dodged or nearly laid.
  const uint32_t tick = Entity().World().TickNumber();
  // A frame may see several ticks or none: two of them at a tickRate of 1 add twice
  // WORLD_DELTA_TIME.
  const auto ticks = static_cast<float>(tick - std::exchange(lastTick_, tick));
  flownSeconds_ += ticks * Constants::WORLD_DELTA_TIME * Entity().tickRate;
  // That time goes on growing while the world is paused.
  const float sinceTick = std::min(Entity().GetViewTimeSinceFrame(), Constants::WORLD_DELTA_TIME);
  // The time since the tick is added for this call only. Stored, it would count again when the
  // next tick comes.
  path_->Tick(Object(), projectile_->InitialTimeToTarget(), flownSeconds_ + sinceTick);
}

// Also for one that missed or was dodged.
void ProjectileViewComponent::ShowHit() {
  Object().SetPosition(targetPosition_);  // its trail reaches the hit
  const config::ProjectileTemplate& record = projectile_->ProjTemplate();
  PlayOnce(VFXUtils::ForFaction(record.hitVFXFactionPrefab, View().GetFaction(), record.hitVfx()),
           targetPosition_, LookRotation(targetPosition_ - spawnPosition_));
}

}  // namespace vorn
