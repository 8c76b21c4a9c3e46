/*
 * Decides which components a new entity gets. SetupEntity looks at the kind of template and hands
 * buildings to SetupBuilding and troops to SetupTroop, which add components one after another. The
 * order matters in places, since some components are put ahead of others or look for ones added
 * before. The kinds of world differ through the virtual steps: a visit replaces the navigation of
 * troops, and the player's own base adds more to its buildings after the shared setup has run.
 */
#include "sim/world/factories/entity_factories.h"

#include "config/entities/building_tags.h"
#include "config/entities/buildings.h"
#include "config/entities/troops.h"
#include "sim/battle/setups/world_setup.h"
#include "sim/combat/abilities/entity_abilities.h"
#include "sim/combat/effects/entity_effects.h"
#include "sim/combat/entity_projectile.h"
#include "sim/movement/home/canvas_troop_nav.h"
#include "sim/movement/home/drone_nav.h"
#include "sim/movement/home/drone_pad_entity.h"
#include "sim/movement/journeys/entity_canvas_change_form.h"
#include "sim/movement/shuttles/shuttle_navigation.h"
#include "sim/movement/shuttles/shuttle_troop_deployer.h"
#include "sim/movement/units/entity_entrance.h"
#include "sim/movement/units/entity_flyer_navigation.h"
#include "sim/movement/units/entity_nav_building_defence.h"
#include "sim/movement/units/robot_nav.h"
#include "sim/world/buildings/entity_building.h"
#include "sim/world/buildings/entity_building_charges.h"
#include "sim/world/buildings/entity_large_wall.h"
#include "sim/world/buildings/entity_power_core.h"
#include "sim/world/buildings/entity_selectable.h"
#include "sim/world/buildings/special_buildings.h"
#include "sim/world/buildings/stores/entity_health_bars.h"
#include "sim/world/buildings/stores/entity_resource_storage.h"
#include "sim/world/buildings/stores/mana_storage.h"
#include "sim/world/buildings/stores/resource_harvest_entity.h"
#include "sim/world/buildings/troop_assignable_building.h"
#include "sim/world/entity/entity_nav_obstacle.h"

namespace vorn {
namespace {

using config::BuildingTemplate;
using config::BuildingType;

// Ahead of the abilities, so that it moves before it casts.
void AddRobotNav(TileEntity& entity) {
  entity.AddComponent(entity.MakeComponent<RobotNav>(), &entity.Abilities());
}

// A null core means that the entity has none, and nothing is added. Otherwise the core goes in
// ahead of the effects instead of at the end of the list.
void AddPowerCore(TileEntity& entity, EntityPowerCore* core) {
  if (core) entity.AddComponent(*core, &entity.Effects());
}

// The entity keeps the address of the template, not a copy, so the template must outlive it.
void AddShuttleNav(TileEntity& entity, const config::ShuttleTemplate& shuttle) {
  entity.Add<ShuttleNavigation>();
  entity.shuttleTemplate = &shuttle;
}

// A building with several health bars may have mana counted per bar. With the feature on,
// multipleHealthMana 50 and mana 200 give a storage of 50, while multipleHealthMana 0 falls back
// to 200. With the feature off, the plain mana counts, and 0 or less adds no storage.
void AddMana(TileEntity& entity, const BuildingTemplate& building) {
  if (building.multipleHealthBars &&
      entity.World().IsFeatureEnabled(ClientFeatureType::ManaPerHealthBar)) {
    entity.Add<ManaStorage>(building.multipleHealthMana >= 1 ? building.multipleHealthMana
                                                             : building.mana);
  } else if (building.mana > 0) {
    entity.Add<ManaStorage>(building.mana);
  }
  // After the mana, which must hear of a change of health first.
  if (building.multipleHealthBars) entity.Add<EntityHealthBars>();
}

}  // namespace

// The first kind of template that fits decides, and an entity that fits none gets no components
// here. Only troops make use of `shuttle`.
void BattleEntityFactory::SetupEntity(TileEntity& entity, const config::ShuttleTemplate* shuttle) {
  entity.Abilities().canAutoCast = !World().Setup().IsPeaceful();
  if (const BuildingTemplate* building = entity.TemplateAsBuilding()) {
    SetupBuilding(entity, *building);
  } else if (entity.TemplateAsTroop()) {
    SetupTroop(entity, shuttle);
  } else if (entity.TemplateAsCombiner()) {
    // Unlike a troop, a combiner gets its navigation and its entrance without a look at its speed
    // or its template's entrance.
    AddRobotNav(entity);
    entity.Add<EntityEntranceCombiner>();
  } else if (entity.TemplateAsProjectile()) {
    entity.Add<EntityProjectile>();
  }
}

// Asked while a layout is read, so it keeps shuttle buildings of the layout out of a battle.
// Create and Add don't ask it.
bool BattleEntityFactory::ShouldIgnoreBuilding(const BuildingTemplate& building) const {
  return building.type == BuildingType::Shuttle;
}

// Runs for the buildings of every kind of world here; CanvasEntityFactory calls it first and then
// adds its own. Most components hang on one value of the template, so a building may get many of
// them or just the basic ones.
void BattleEntityFactory::SetupBuilding(TileEntity& entity, const BuildingTemplate& building) {
  entity.Add<EntityBuilding>();
  AddBuildingPowerCore(entity);
  AddMana(entity, building);
  if (!building.charges.empty()) entity.Add<EntityBuildingCharges>();
  // Only walls wider than one tile count as large; a wall of width 1 goes without this component.
  if (building.width > 1 && HasTag(&building, BuildingTags::Wall)) entity.Add<EntityLargeWall>();
  // Either way the building gets exactly one navigation; having abilities picks the one for
  // defences.
  if (entity.GetAbilities().empty()) {
    entity.Add<EntityNavigation>();
  } else {
    entity.Add<EntityNavBuildingDefence>();
  }
  if (building.resourceStorageAmount > 0) entity.Add<EntityResourceStorage>();
  if (building.productionResourcePerSec > 0) entity.Add<ProductionEntity>();
  if (building.providesBuilder != 0) entity.Add<DronePadEntity>();
  const int32_t repathRange = World().Tunables().Battle_WallRepathfindRange;
  // The tunable is both the switch and the range: at 0 or below no building becomes an obstacle,
  // whatever its template says.
  if (repathRange > 0 && ObscuresPathFinding(building)) entity.Add<EntityNavObstacle>(repathRange);
  if (building.type == BuildingType::TroopOutpost) entity.Add<TroopAssignableBuilding>();
  entity.Add<EntitySelectable>();
}

// A step of its own so that a kind of world can leave out the cores of buildings. SetupTroop
// doesn't come through here, so overriding this leaves the cores of troops alone.
void BattleEntityFactory::AddBuildingPowerCore(TileEntity& entity) {
  AddPowerCore(entity, EntityPowerCore::CreateComponentForBuilding(entity));
}

// The navigation comes from the virtual AddTroopNav, so the same troop moves differently in a
// battle and on a visit.
void BattleEntityFactory::SetupTroop(TileEntity& entity, const config::ShuttleTemplate* shuttle) {
  AddPowerCore(entity, EntityPowerCore::CreateComponentForTroop(entity));
  AddTroopNav(entity, shuttle);
  if (GetEntrance(&entity.Template())) entity.Add<EntityEntrance>();
  // The AddTroopNav of a visit may have added this component already, so the check has to come
  // after that call; without it such a troop would get two.
  if (entity.Technique() && !entity.FindComponent<EntityCanvasChangeForm>()) {
    entity.Add<EntityCanvasChangeForm>();
  }
}

// A shuttle template wins over the troop's own speed and height. Without one, speed 0 means no
// navigation at all, and a flight height above 0 makes a flyer of a troop that moves.
void BattleEntityFactory::AddTroopNav(TileEntity& entity, const config::ShuttleTemplate* shuttle) {
  if (shuttle) {
    AddShuttleNav(entity, *shuttle);
    entity.Add<ShuttleTroopDeployer>(*shuttle);
  } else if (GetSpeed(&entity.Template()) > 0) {
    if (GetFlightHeight(entity.TemplateAsTroop()) > 0) {
      entity.Add<EntityFlyerNavigation>();
    } else {
      AddRobotNav(entity);
    }
  }
}

// Replaces the battle's choice entirely: speed and flight height play no part, and a shuttle gets
// no deployer. A troop without an upgrade path moves like a drone. The template must be a troop's,
// which SetupEntity has made sure of before it calls SetupTroop.
void VisitEntityFactory::AddTroopNav(TileEntity& entity, const config::ShuttleTemplate* shuttle) {
  const config::TroopUpgradePath* line = entity.TemplateAsTroop()->troopUpgradePath();
  if (shuttle) {
    AddShuttleNav(entity, *shuttle);
  } else if (line && line->id != "drone") {
    entity.Add<CanvasTroopNav>();
    entity.Add<EntityCanvasChangeForm>();
  } else {
    entity.Add<DroneNav>();
  }
}

void CanvasEntityFactory::SetupBuilding(TileEntity& entity, const BuildingTemplate& building) {
  VisitEntityFactory::SetupBuilding(entity, building);
  // The same condition as for ProductionEntity in the shared setup, so what can be harvested here
  // has its production component already.
  if (building.productionResourcePerSec > 0) entity.Add<ResourceHarvestEntity>();
  if (building.type == BuildingType::CombinerLab) entity.Add<EntityCombinerLab>();
  if (building.type == BuildingType::SpaceBridge) entity.Add<SpaceBridgeEntity>();
  if (building.type == BuildingType::TroopUpgrade) entity.Add<EntityBlacksmith>();
}

}  // namespace vorn
