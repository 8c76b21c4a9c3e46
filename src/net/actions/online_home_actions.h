// What the home base does for the player, as commands. A client with screens derives from this.
#pragma once

#include "sim/host/home_actions.h"

namespace vorn {

class OnlineState;

class OnlineHomeActions : public HomeActions {
 public:
  explicit OnlineHomeActions(OnlineState& online) : online_(online) {}

  bool IsOnline() const override;
  void LoadAutoDownloadBundles(std::function<void(const std::string&)> onError) override;
  void MoveBuildings(std::span<const model::MoveBuildingTO> moves) override;
  TileEntity& StartBuilding(UserProfile&, const config::BuildingTemplate& building,
                            TilePosition place) override;
  void StartUpgrade(UserProfile&, EntityBuilding& building,
                    const config::BuildingTemplate& target) override;
  void FinishBuildingWork(EntityBuilding& building) override;
  void HarvestResource(ResourceHarvestEntity& building) override;

 protected:
  OnlineState& online_;
};

}  // namespace vorn
