// The player's own base, called the canvas: a world at peace that lasts as long as his profile.
#pragma once

#include "sim/battle/setups/world_setup.h"

namespace vorn {

class CanvasWorldSetup : public WorldSetup {
 public:
  CanvasWorldSetup(WorldHost& host, config::VillageLayout ofLayout,
                   std::vector<WorldPlayerInfo> ofPlayers);

  config::WorldType GetWorldType() const override { return config::WorldType::CanvasWorldType; }
  EntityFactory& MakeFactory(TileWorld& world) const override;
  WorldSession& MakeSession(TileWorld& world) const override;
  void AttachWorldComponents(TileWorld& world) override;
  std::vector<float> GetPathfinderRadiuses() const override;
  std::string GetLoadingString() const override;
};

}  // namespace vorn
