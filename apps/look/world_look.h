// What ./run look does for a whole world, with the game's own view and camera.
#pragma once

#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "engine/drawing/textures/image.h"

namespace vorn {

struct WorldLookRequest {
  bool IsMade() const { return !battle.empty() || !home.empty(); }

  std::string battle;
  std::string home;                           // a faction; with `battle`, on that battle's layout
  std::vector<float> moments{1};              // [s] of the world's time
  std::optional<std::pair<float, float>> on;  // [tiles]
  std::string follow;                         // the start of a template's id, instead of `on`
  std::optional<float> height;                // of the camera [tiles]
  bool low = false;                           // as a weak device shows it
};

// The moments side by side, in rows of two. `size` is of one [pixels].
Image DrawWorld(const WorldLookRequest& request, std::pair<int, int> size);

}  // namespace vorn
