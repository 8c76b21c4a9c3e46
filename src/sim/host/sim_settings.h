// Everything beside the config, the setup and the inputs that can change what happens in a world.
// It is frozen when the world is built: the same settings give the same battle anywhere.
#pragma once

#include <cstdint>
#include <string>

#include "config/entities/query_env.h"
#include "config/features/client_feature_flags.h"
#include "config/features/game_features.h"

namespace vorn {

class WorldHost;

struct SimSettings {
  // A castle level above 0 takes the place of the user's.
  SimSettings(const WorldHost& host, int32_t castleLevel);

  GameFeatures tunables;
  ClientFeatureSet clientFeatures;
  QueryEnv env;  // questions about records, as the user sees them; there may be no user
  std::string appVersion;
  bool headless = true;
  bool trace = false;
};

}  // namespace vorn
