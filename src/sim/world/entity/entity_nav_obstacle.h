// On a building that blocks paths: when it falls, it tells the units near by that a way has opened.
#pragma once

#include <cstdint>

#include "sim/world/entity/entity_component.h"

namespace vorn {

class EntityNavObstacle : public EntityComponent {
 public:
  explicit EntityNavObstacle(int32_t broadcastRange) : broadcastRange_(broadcastRange) {}

  void OnRemoved() override { BroadcastRemoval(); }
  void OnDisrupted() { BroadcastRemoval(); }

 private:
  void BroadcastRemoval() const;

  int32_t broadcastRange_;  // [tiles]
};

}  // namespace vorn
