// How a shell, a bolt or a mine flies: in equal steps along a line, for a time that is fixed when
// it is aimed. It may miss or be dodged, and deals its payload when it leaves the world.
#pragma once

#include <cstdint>

#include "records/config/enums.h"
#include "sim/combat/attack_chain.h"
#include "sim/movement/entity_navigation.h"

namespace vorn {

class EntityProjectile : public EntityNavigation {
 public:
  // Null for an entity that is no projectile.
  static EntityProjectile* Of(const TileEntity& entity);

  void SetParent(TileEntity& parent) override;
  void Tick(float deltaTime) override;
  void OnRemoved() override;
  // Aims at the target, which starts the flight.
  void SetTargetEntity(TileEntity* value, bool soft = false, bool highPriority = false) override;
  void ApplyNavigation(float deltaTime) override;

  AttackChain* Chain() const { return chain_; }            // null when it is part of none
  void JoinChain(AttackChain& chain) { chain_ = &chain; }  // before it is in its world

  // ---- Set by whoever fires it, before it gets its target ----
  void SetTargetOffset(Vector3 offset) { targetOffset_ = offset; }  // a spot within a building
  void SetSpawnPosition(Vector3 position);
  int32_t shotCount = 0;  // how many its caster has fired, this one included
  config::VFXNodeType vfxNode{};

  // ---- For views ----
  const config::ProjectileTemplate& ProjTemplate() const { return *template_; }
  const Vector3& SpawnPosition() const { return spawnPosition_; }  // where it is to appear
  float TimeToTarget() const { return timeToTarget_; }             // [s]
  float InitialTimeToTarget() const { return initialTimeToTarget_; }
  Event<Vector3> onUpdateTravelTarget;
  Event<Vector3> onUpdateSpawnPosition;
  Event<bool /*dodged*/, bool /*missed*/> onProjectileRemoved;

 private:
  void Aim(const TileEntity& target);
  void AimAtOffsetFrom(const TileEntity& target);
  void UpdateTravelTarget(Vector3 position);
  void SetStartVelocity();
  void ConsiderMissing();
  Vector3 StepFor(float deltaTime) const;

  bool LandmineHasArrived();
  void Fly(TileEntity& target, float deltaTime);
  void ConsiderDodge(const TileEntity& target);
  void RemoveAfter(float seconds, float deltaTime);
  void RemoveProjectile();
  CastData& CreateCastData(Vector3 position) const;

  const config::ProjectileTemplate* template_ = nullptr;
  AttackChain* chain_ = nullptr;
  Vector3 spawnPosition_;
  Vector3 startPosition_;
  Vector3 aimOffset_;  // by how much its aim is off
  Vector3 targetOffset_;
  float timeToTarget_ = 0;
  float initialTimeToTarget_ = 0;
  float timeLingered_ = 0;  // [s] as a mine on the ground, or since it was dodged
  bool hasMissed_ = false;
  bool hasCheckedDodge_ = false;
  bool hasBeenDodged_ = false;
  bool proximityTriggered_ = false;
  bool landmineArrived_ = false;
};

}  // namespace vorn
