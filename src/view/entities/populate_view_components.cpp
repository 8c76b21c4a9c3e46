/*
 * Maps the components of a simulated entity to the view components on its model.
 * PopulateViewComponents passes each part through three groups of tests, for buildings, troops and
 * combat, and then raises an event so that others can add to the finished set. The two Prepare
 * functions do the work that is needed once for an instance rather than at each binding.
 */
#include "view/entities/populate_view_components.h"

#include "config/entities/buildings.h"
#include "engine/scene/scene.h"
#include "sim/battle/setups/world_setup.h"
#include "sim/combat/abilities/entity_abilities.h"
#include "sim/combat/entity_minion.h"
#include "sim/combat/entity_projectile.h"
#include "sim/combat/entity_technique.h"
#include "sim/world/buildings/entity_building.h"
#include "sim/world/buildings/entity_selectable.h"
#include "sim/world/buildings/special_buildings.h"
#include "sim/world/buildings/stores/entity_resource_storage.h"
#include "sim/world/buildings/stores/resource_harvest_entity.h"
#include "sim/world/entity/entity_component.h"
#include "sim/world/entity/tile_entity.h"
#include "view/abilities/entity_ability_view.h"
#include "view/buildings/army/army_building_views.h"
#include "view/buildings/army/drone_pad_view_component.h"
#include "view/buildings/defences/defence_views.h"
#include "view/buildings/economy/production_view_component.h"
#include "view/buildings/economy/storage_view_component.h"
#include "view/effects/vfx_behaviours.h"
#include "view/projectiles/projectile_view_component.h"
#include "view/selection/entity_selectable_view.h"
#include "view/status/entity_status_view.h"
#include "view/troops/entity_technique_view.h"
#include "view/troops/minion_view_component.h"
#include "view/troops/troop_sub_view_component.h"
#include "view/world/world_view_events.h"

namespace vorn {
namespace {

template <class T>
bool Is(const EntityComponent& part) {
  // A class derived from T matches too, so one part may pass several of the tests below and bring
  // several views.
  return dynamic_cast<const T*>(&part) != nullptr;
}

void AddBuildingViews(EntityComponent& part, SceneObject& model) {
  const config::BuildingTemplate* building = part.Entity().TemplateAsBuilding();
  // Parts of anything that isn't a building end here, so the views below can rely on a building
  // template.
  if (!building) return;
  const config::BuildingType type = GetBuildingType(*building);
  if (Is<EntityBuilding>(part)) {
    // GetOrAdd matters throughout: a pooled model bound again still has the views of its last
    // binding, and a plain Add would double them.
    model.GetOrAdd<BuildingViewComponent>();
    if (type == config::BuildingType::Castle) model.GetOrAdd<CastleViewComponent>();
    if (type == config::BuildingType::Chargable) model.GetOrAdd<ChargeViewComponent>();
  }
  // The component alone isn't enough here; the template's type must be Production as well.
  if (Is<ProductionEntity>(part) && type == config::BuildingType::Production) {
    model.GetOrAdd<ProductionViewComponent>();
  }
  if (Is<EntityResourceStorage>(part) && StorageViewComponent::NeedsStorageVisuals(building)) {
    model.GetOrAdd<StorageViewComponent>();
  }
  if (Is<DronePadEntity>(part)) model.GetOrAdd<DronePadViewComponent>();
  if (Is<SpaceBridgeEntity>(part)) model.GetOrAdd<SpaceBridgeViewComponent>();
  if (Is<EntityCombinerLab>(part)) model.GetOrAdd<CombinerLabViewComponent>();
  if (Is<EntitySelectable>(part)) model.GetOrAdd<EntitySelectableView>();
}

void AddTroopViews(EntityComponent& part, SceneObject& model) {
  if (Is<EntityTechnique>(part)) model.GetOrAdd<EntityTechniqueView>();
  if (Is<EntityMinion>(part)) model.GetOrAdd<MinionViewComponent>();
}

void AddCombatViews(EntityComponent& part, SceneObject& model) {
  const TileEntity& entity = part.Entity();
  // A status component on something that is neither a unit nor a building gets no view.
  if (Is<EntityStatus>(part) && (entity.IsUnit() || entity.TemplateAsBuilding())) {
    model.GetOrAdd<EntityStatusView>();
  }
  if (Is<EntityAbilities>(part)) model.GetOrAdd<EntityAbilityView>();
  if (Is<EntityProjectile>(part)) model.GetOrAdd<ProjectileViewComponent>();
}

}  // namespace

void PopulateViewComponents(TileEntity& entity, SceneObject& model) {
  for (EntityComponent* part : entity.Components()) {
    AddBuildingViews(*part, model);
    AddTroopViews(*part, model);
    AddCombatViews(*part, model);
  }
  // Raised after the loop, so that listeners find all the views of this entity on the model.
  Service<WorldViewEvents>().entityPopulated.Raise(entity, model);
}

void PrepareEntityModel(SceneObject& model, const TileWorld& world) {
  // Inactive forms are included because this isn't repeated at binding: a form that is hidden now
  // would otherwise miss its animator controller when it is shown later.
  for (auto* form : model.GetAllInChildren<TroopSubViewComponent>(Inactive::kInclude)) {
    form->InitModelAnimation(world.Setup().GetTroopsAnimatorControllerType());
  }
}

void PrepareEffect(SceneObject& effect) {
  // A template that already carries a resetter keeps its own.
  effect.GetOrAdd<VFXResetter>();
}

}  // namespace vorn
