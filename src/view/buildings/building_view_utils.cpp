/*
 * Answers the questions that several building views ask of a world or an entity, and puts copies
 * of assets into a model or the world; it keeps no state of its own.
 */
#include "view/buildings/building_view_utils.h"

#include "content/loading/load_into.h"
#include "records/config/entity.h"
#include "sim/battle/battle_director.h"
#include "sim/battle/setups/world_setup.h"
#include "sim/world/buildings/entity_building.h"
#include "sim/world/entity/tile_entity.h"
#include "view/entities/entity_model_factory.h"

namespace vorn {

bool IsAtHome(const TileWorld& world) {
  return world.Setup().GetWorldType() == config::WorldType::CanvasWorldType;
}

// A world without a battle director counts as not before a battle.
bool IsBeforeBattle(const TileWorld& world) {
  const BattleDirector* director = world.BattleDirector();
  return director && director->Stage() == BattleDirectorStage::NotStarted;
}

bool IsBeingBuiltOrUpgraded(const TileEntity& entity) {
  const EntityBuilding* building = entity.Building();
  return building && (building->BeingBuilt() || building->BeingUpgraded());
}

// The record's renderScale multiplies the tunable: 1.2 and 1.5 give 1.8. An entity that is no
// building gets the tunable alone.
float BuildingViewScale(const TileEntity& entity) {
  const config::BuildingTemplate* building = entity.TemplateAsBuilding();
  return entity.World().Tunables().View_BuildingScale * (building ? building->renderScale : 1);
}

SceneObject* AddToModel(SceneObject& model, const config::MavelAsset* asset) {
  return asset ? LoadUITemplateInto(model, asset) : nullptr;
}

// The copy comes from the model factory, so there is none while no factory exists; callers have to
// check for null.
SceneObject* ShowInWorld(const config::MavelAsset* asset, Vector3 position) {
  EntityModelFactory* models = EntityModelFactory::Instance();
  Model* copy = models && asset ? models->GetModelForAsset(asset, position) : nullptr;
  return copy ? &copy->Object() : nullptr;
}

}  // namespace vorn
