// Lets the troops out of a shuttle that has landed in a battle, one after the other, and sends it
// away once every slot has been emptied. The entity must have its ShuttleNavigation already. Nobody
// queues troops yet: those of a battle come without it.
#pragma once

#include <cstdint>
#include <vector>

#include "foundation/math/vector2.h"
#include "sim/world/entity/entity_component.h"

namespace vorn {

class ShuttleNavigation;

class ShuttleTroopDeployer : public EntityComponent {
 public:
  explicit ShuttleTroopDeployer(const config::ShuttleTemplate& shuttle) : shuttle_(shuttle) {}
  void SetParent(TileEntity& parent) override;
  void Tick(float deltaTime) override;

  // It drives from the shuttle to `position`, if it has an entrance.
  void QueueTroop(const config::TroopTemplate& troop, Vector2 position, int32_t techniqueLevel);
  void QueueExit();

 private:
  struct QueuedTroop {
    const config::TroopTemplate* troop;
    Vector2 position;
    int32_t techniqueLevel;
  };

  bool IsTimeForNextTroop() const;
  void DeployNextTroop();

  const config::ShuttleTemplate& shuttle_;
  ShuttleNavigation* navigation_ = nullptr;
  std::vector<QueuedTroop> queuedTroops_;
  int32_t numSpawns_ = 0;
  float timeSinceSpawn_ = 0;  // [s]
  float exitCountdown_ = 0;   // [s]; it counts while above 0
};

}  // namespace vorn
