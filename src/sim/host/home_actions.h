// What the home base asks the client to do for the player: commands to the server and dialogs.
#pragma once

#include <functional>
#include <span>
#include <string>

#include "records/forward.h"

namespace vorn {

class EntityBuilding;
class ResourceHarvestEntity;
class TileEntity;
class UserProfile;
struct TilePosition;

class HomeActions {
 public:
  virtual ~HomeActions() = default;

  virtual bool IsOnline() const { return false; }
  // Fetches in the background the assets that will be wanted later.
  virtual void LoadAutoDownloadBundles(std::function<void(const std::string&)> /*onError*/) {}

  // Buildings have moved, by an edit or from where none may stand; the server must hear of it.
  virtual void MoveBuildings(std::span<const model::MoveBuildingTO>) {}

  // Each pays, and finishes at once what takes no time. The first gives the new building.
  virtual TileEntity& StartBuilding(UserProfile& user, const config::BuildingTemplate& building,
                                    TilePosition place);
  virtual void StartUpgrade(UserProfile& user, EntityBuilding& building,
                            const config::BuildingTemplate& target);

  // The job's time is up.
  virtual void FinishBuildingWork(EntityBuilding& building);
  // The player collects what a building has produced by now.
  virtual void HarvestResource(ResourceHarvestEntity& building);
  virtual void ShowCombinerLabDialog() {}
};

}  // namespace vorn
