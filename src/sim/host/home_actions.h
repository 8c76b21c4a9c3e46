// What the home base asks the client to do for the player: commands to the server and dialogs.
#pragma once

#include <functional>
#include <span>
#include <string>

#include "records/forward.h"

namespace vorn {

class EntityBuilding;
class ResourceHarvestEntity;
class TileWorld;

class HomeActions {
 public:
  virtual ~HomeActions() = default;

  // A home base is being built, and has its EditMode and ShuttleTraffic but no buildings yet: add
  // the editor, the director, and the controllers of troops and of drones, in that order.
  virtual void AttachControllers(TileWorld&) {}

  virtual bool IsOnline() const { return false; }
  // Fetches in the background the assets that will be wanted later.
  virtual void LoadAutoDownloadBundles(std::function<void(const std::string&)> /*onError*/) {}

  // The world has moved buildings that stood where none may; the server must hear of it.
  virtual void MoveBuildings(std::span<const model::MoveBuildingTO>) {}

  // The job's time is up. `tapped`: the player asked for it and gets to see it happen.
  virtual void FinishBuildingWork(EntityBuilding& building, bool tapped);
  // The player collects what a building has produced by now.
  virtual void HarvestResource(ResourceHarvestEntity& building);
  virtual void ShowCombinerLabDialog() {}
};

}  // namespace vorn
