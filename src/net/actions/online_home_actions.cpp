/*
 * Carries out what the player does at the home base. Building, upgrading, moving and harvesting
 * become commands queued on the shared OnlineState, while the online check asks its network and
 * bundle loading goes through one of its ports.
 */
#include "net/actions/online_home_actions.h"

#include "net/client/vorn_network.h"
#include "net/commands/home/building_setting_commands.h"
#include "net/commands/home/building_work_commands.h"
#include "net/commands/home/resource_commands.h"
#include "net/online_state.h"

namespace vorn {

bool OnlineHomeActions::IsOnline() const {
  return online_.Network().IsOnline();
}

void OnlineHomeActions::LoadAutoDownloadBundles(std::function<void(const std::string&)> onError) {
  online_.ports.loadAutoDownloadBundles(std::move(onError));
}

void OnlineHomeActions::MoveBuildings(std::span<const model::MoveBuildingTO> moves) {
  EditVillageCommand::CreateAndEnqueue(online_, moves);
}

TileEntity& OnlineHomeActions::StartBuilding(UserProfile&, const config::BuildingTemplate& building,
                                             TilePosition place) {
  // The command itself hands back the new entity, so it has to exist as soon as the command is
  // queued; the caller doesn't wait for the server.
  return StartBuildingCommand::CreateAndEnqueue(online_, building, place);
}

void OnlineHomeActions::StartUpgrade(UserProfile&, EntityBuilding& building,
                                     const config::BuildingTemplate& target) {
  StartUpgradeBuildingCommand::CreateAndEnqueue(online_, building, &target);
}

void OnlineHomeActions::FinishBuildingWork(EntityBuilding& building) {
  FinishBuildingWorkCommand::Enqueue(online_, building);
}

void OnlineHomeActions::HarvestResource(ResourceHarvestEntity& building) {
  HarvestResourceCommand::CreateAndEnqueue(online_, building);
}

}  // namespace vorn
