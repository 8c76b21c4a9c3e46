/*
 * Works off a queue of troops while the shuttle stands in its Landed state, at most one per tick
 * and with a fixed interval between them. Each troop is created at the shuttle's centre and sent
 * to its own position. The last slot starts a countdown, at whose end the navigation is told to
 * leave. The component ticks only while one of these has work left, so whatever adds work must
 * switch ticking on again.
 */
#include "sim/movement/shuttles/shuttle_troop_deployer.h"

#include "sim/combat/entity_technique.h"
#include "sim/movement/shuttles/shuttle_navigation.h"
#include "sim/movement/units/entity_entrance.h"
#include "sim/world/entity/entity_position.h"
#include "sim/world/factories/entity_factory.h"
#include "sim/world/world_entities.h"

namespace vorn {

void ShuttleTroopDeployer::SetParent(TileEntity& parent) {
  EntityComponent::SetParent(parent);
  navigation_ = parent.FindComponent<ShuttleNavigation>();
}

void ShuttleTroopDeployer::Tick(float deltaTime) {
  if (exitCountdown_ > 0) {
    exitCountdown_ -= deltaTime;
    if (exitCountdown_ <= 0) navigation_->Exit();
  }
  if (navigation_->CurrentState() == ShuttleNavigation::State::Landed && IsTimeForNextTroop() &&
      !queuedTroops_.empty()) {
    DeployNextTroop();
  }
  // Counts from 0 for the first troop too, so that one also waits for the interval.
  timeSinceSpawn_ += deltaTime;
  // An empty queue is not enough to stop: the interval must run out first, or a troop queued later
  // would wait for the rest of it.
  SetTicking(exitCountdown_ > 0 || !queuedTroops_.empty() || !IsTimeForNextTroop());
}

void ShuttleTroopDeployer::QueueTroop(const config::TroopTemplate& troop, Vector2 position,
                                      int32_t techniqueLevel) {
  queuedTroops_.push_back({&troop, position, techniqueLevel});
  SetTicking(true);
}

void ShuttleTroopDeployer::QueueExit() {
  exitCountdown_ = World().Tunables().Shuttle_TimeToFlyAway;
  SetTicking(true);
}

bool ShuttleTroopDeployer::IsTimeForNextTroop() const {
  return timeSinceSpawn_ >= World().Tunables().Shuttle_TimeBetweenSpawns;
}

void ShuttleTroopDeployer::DeployNextTroop() {
  // A copy, since erasing the front would leave a reference dangling.
  const QueuedTroop next = queuedTroops_.front();
  queuedTroops_.erase(queuedTroops_.begin());

  EntityFactory& factory = World().Factory();
  TileEntity& troop = factory.Create(*next.troop, *World().OffensiveOwner(), factory.GenerateId());
  troop.Position().SetCenterPosition(CenterPosition());
  troop.Position().FaceVector(ToVector3(next.position) - CenterPosition());
  World().Entities().Add(troop);
  if (troop.Technique()) troop.Technique()->SetTechniqueLevel(next.techniqueLevel);
  if (troop.Entrance()) troop.Entrance()->StartEntrance(next.position.x, next.position.y);

  if (++numSpawns_ >= shuttle_.numSlots) QueueExit();
  timeSinceSpawn_ = 0;
}

}  // namespace vorn
