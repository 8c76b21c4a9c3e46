// What ./run look does.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <utility>

#include "look/world_look.h"

namespace vorn {

struct LookRequest {
  std::string name;
  WorldLookRequest world;  // instead of a template
  std::string clip;
  int frames = 6;
  std::string out = "look.png";
  std::optional<std::pair<int, int>> size;  // [pixels]
  float turnDegrees = 0;
  std::optional<int32_t> level;  // of a building
  float afterSeconds = 0;
  bool inWindow = false;
};

// Gives the exit status: 1 if an error was logged on the way.
int Look(const LookRequest& request);

}  // namespace vorn
