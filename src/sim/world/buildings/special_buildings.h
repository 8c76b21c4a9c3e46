// The buildings of the player's own base that have a tap or a display of their own.
#pragma once

#include "sim/world/entity/entity_component.h"
#include "sim/world/entity/entity_interactable.h"

namespace vorn {

// A tap opens the lab when a combiner's unlocking, level or rank waits to be completed.
class EntityCombinerLab : public EntityComponent, public EntityInteractable {
 public:
  bool PressedOnCanvasView() override;
};

// The workshop. A tap finishes the troop upgrades that are due.
class EntityBlacksmith : public EntityComponent, public EntityInteractable {
 public:
  bool PressedOnCanvasView() override;
};

// Marks the space bridge for its view.
class SpaceBridgeEntity : public EntityComponent {};

}  // namespace vorn
