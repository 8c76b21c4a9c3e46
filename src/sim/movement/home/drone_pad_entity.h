// Marks a building as the home of a builder drone, and is where that drone and the pad's view meet.
#pragma once

#include <cstdint>
#include <optional>

#include "sim/world/entity/entity_component.h"

namespace vorn {

// The cradle as it is shown. A drone leaves only once its take-off has been played.
class DronePad {
 public:
  enum class State : uint8_t { Full, Releasing, Empty, Reclaiming };

  virtual ~DronePad() = default;

  virtual State CurrentState() const = 0;
  virtual void DroneRelease() = 0;  // from Full, by Releasing, to Empty
  virtual void DroneReturn() = 0;   // from Empty, by Reclaiming, to Full
  // Where the drone docks, in the scene's coordinates; none when the model doesn't tell.
  virtual std::optional<Vector3> DroneSpawnPosition() const = 0;
};

class DronePadEntity : public EntityComponent {
 public:
  DronePad* view = nullptr;  // which enters itself here for as long as it exists
};

}  // namespace vorn
