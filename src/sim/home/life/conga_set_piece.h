// The troops of the home base march in a line past three of its corners, round and round, and stop
// now and then to cheer.
#pragma once

#include <optional>
#include <utility>
#include <vector>

#include "foundation/math/vector2.h"
#include "sim/world/space/tile_position.h"

namespace vorn {

class CanvasTroopNav;
class TileWorld;

class CongaSetPiece {
 public:
  // For so many seconds of marching; the pauses come on top. None without troops or a free route.
  static std::optional<CongaSetPiece> StartConga(std::vector<CanvasTroopNav*> strollers,
                                                 float seconds, TileWorld& world);

  bool Update(float deltaTime);  // true when it is over
  void End();                    // the troops are their own masters again

 private:
  CongaSetPiece(std::vector<TilePosition> route, float seconds)
      : route_(std::move(route)), duration_(seconds), timeLeft_(seconds) {}

  void LineUp(std::vector<CanvasTroopNav*> strollers, TileWorld& world);
  Vector2 PointReachedAfter(float seconds) const;

  std::vector<TilePosition> route_;  // from its end it leads straight back to its start
  std::vector<CanvasTroopNav*> strollers_;

  // [s]
  float duration_;
  float timeLeft_;
  float pauseLeft_ = 0;
  float timeSincePause_ = -8;  // the first march is longer, for the line to form
};

}  // namespace vorn
