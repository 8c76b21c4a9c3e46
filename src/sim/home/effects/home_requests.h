// The requests for what a player does to his home base at this moment. Making one changes nothing
// of his; see HomeEffects for that.
#pragma once

#include <optional>

#include "records/net/base_ops.h"
#include "sim/world/space/tile_position.h"

namespace vorn {

class EntityBuilding;
class EntityBuildingCharges;
class ResourceHarvestEntity;
class TileWorld;
class UserProfile;

namespace HomeRequests {

// It uses up the next id of the world.
commands::ReqBuyBuilding Buy(TileWorld& world, const config::BuildingTemplate& building,
                             TilePosition place);
// No target: the removal of an obstacle.
commands::ReqUpgradeBuilding Upgrade(const EntityBuilding& building,
                                     const config::BuildingTemplate* target);
commands::ReqFinishBuilding Finish(const EntityBuilding& building);
commands::ReqPayToSkipBuilding PayToSkip(const EntityBuilding& building);

// None while it takes no further charge.
std::optional<commands::ReqChargeBuilding> Charge(const EntityBuildingCharges& charges);

commands::ReqHarvestResource Harvest(const ResourceHarvestEntity& producer);
// The battle stones that have grown and find room; none for none.
std::optional<commands::ReqHarvestStones> HarvestStones(const UserProfile& user);

}  // namespace HomeRequests
}  // namespace vorn
