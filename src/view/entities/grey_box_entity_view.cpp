/*
 * Draws an entity as a tinted sprite. OnInit sets size, colour, facing and place once from the
 * entity's template and abilities, and OnUpdate then just moves the sprite after it.
 */
#include "view/entities/grey_box_entity_view.h"

#include <algorithm>

#include "engine/drawing/cameras/camera.h"
#include "engine/templates/settings.h"
#include "records/config/combat.h"
#include "records/config/entity.h"
#include "sim/combat/abilities/entity_abilities.h"
#include "sim/world/entity/tile_entity.h"
#include "view/world/tile_view_utils.h"

namespace vorn {
namespace {

// These are a code that developers read, not the look of a game.
Color GreyBoxColorOfBuilding(const config::BuildingTemplate& building,
                             const config::AbilityTemplate* weapon) {
  // The first match wins, so an armed building is red even if it also stores. Mana of 2 gives a
  // blue of 0.4.
  if (weapon) {
    if (weapon->spawnProjectiles().empty()) return {1, 0.75f, 0.75f};
    const bool bursts = !GetAbilitiesOnDestroy(weapon->spawnProjectiles().front()).empty();
    return {bursts ? 0.6f : 1, 0, 0};
  }
  if (building.resourceStorageAmount >= 1) return {1, 1, 0};
  if (building.productionResourcePerSec > 0) return {0.8f, 0.5f, 0};
  if (building.mana >= 2) return {0, 0, static_cast<float>(building.mana) / 5};
  return kWhite;
}

// Speed above 1.5. A troop of speed 2.25 gets a blue of 0.75, while one of 1.5 gets the floor of
// 0.25.
float Briskness(const TileEntity& troop) {
  return GetSpeed(&troop.Template()) - 1.5f;
}

Color GreyBoxColor(const TileEntity& entity) {
  if (const config::BuildingTemplate* building = entity.TemplateAsBuilding()) {
    return GreyBoxColorOfBuilding(*building, entity.Abilities().PrimaryAbility());
  }
  if (entity.TemplateAsTroop()) return {0, 0, std::max(0.25f, Briskness(entity))};
  return entity.TemplateAsProjectile() ? Color{1, 0, 1} : kWhite;
}

}  // namespace

REGISTER_COMPONENT(GreyBoxEntityView);

void GreyBoxEntityView::Declare(Settings& settings) {
  ViewComponent::Declare(settings);
  settings.Require("sprite", sprite_);
}

void GreyBoxEntityView::OnInit() {
  const TileEntity& entity = Entity();
  const float radius = GetPhysicalRadius(&entity.Template());
  // A radius of 0.5 gives 0.6, or 0.9 for a troop slower than 2. A radius of 0.1 is raised to
  // 0.33, to stay visible.
  float scale = std::max(0.33f, 1.2f * radius);
  if (entity.TemplateAsTroop() && Briskness(entity) < 0.5f) scale *= 1.5f;
  sprite_->Object().SetLocalScale({scale, scale, scale});
  sprite_->tint = GreyBoxColor(entity);
  sprite_->tint.a = radius > 0 ? 1 : 0.5f;

  const Camera* camera = TileViewUtils::WorldCamera();
  if (!camera) camera = Camera::Main();
  if (camera) Object().SetRotation(LookRotation(camera->Object().Forward()));
  Object().SetPosition(entity.ViewPosition());
}

void GreyBoxEntityView::OnUpdate() {
  // Covers a third of the remaining way each frame, which smooths the movement but trails behind
  // it.
  Object().SetPosition(Lerp(Object().Position(), Entity().ProjectedViewPosition(), 0.33f));
}

}  // namespace vorn
