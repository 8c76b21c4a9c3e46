/*
 * Takes a model from the factory, sets it at a point and gives it back when its purpose is over.
 * ShowEntrance fills in the state and then calls Regenerate, where a derived class adds its own
 * marks. After that OnFrame waits for the unit to appear and to finish entering. Dismiss and the
 * leaving of the world end it sooner, and all three go through RemoveSelf.
 */
#include "screens/battle/hud/previews/troop_visualiser.h"

#include "config/game_data.h"
#include "config/operations/entity_levels.h"
#include "content/device/vorn_device.h"
#include "engine/templates/settings.h"
#include "records/config/ui.h"
#include "sim/world/entity/tile_entity.h"
#include "view/entities/entity_model_factory.h"
#include "view/world/tile_view_utils.h"
#include "view/world/world_view_events.h"

namespace vorn {

TroopVisualiser* TroopVisualiser::ShowEntrance(TileWorld& world, const config::EntityTemplate& unit,
                                               Vector2 point) {
  const config::UIConfig& ui = world.Data().UIConfig();
  const config::MavelAsset* asset = dynamic_cast<const config::TroopTemplate*>(&unit)
                                        ? ui.troopEntranceVisualiser()
                                        : ui.combinerEntranceVisualiser();
  EntityModelFactory* models = EntityModelFactory::Instance();
  if (!asset || !models || Service<VornDevice>().isLowPerformance) return nullptr;
  Model* model = models->GetModelForAsset(asset, TileViewUtils::ModelToView({point.x, point.y, 0}));
  if (!model) return nullptr;

  auto& visualiser = model->Object().GetOrAdd<TroopVisualiser>();
  visualiser.shownAt_ = SceneClock().Time();
  visualiser.world_ = &world;
  visualiser.entityTemplate_ = &unit;
  // world_ is a bare pointer, so it has to be dropped when the view leaves that world.
  visualiser.onLeavingWorld_ = Service<WorldViewEvents>().leavingWorld.Subscribe(
      [&visualiser](WorldView&) { visualiser.RemoveSelf(); });
  visualiser.Regenerate(world, unit, point);
  return &visualiser;
}

void TroopVisualiser::Dismiss() {
  if (world_) RemoveSelf();
}

void TroopVisualiser::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("minSeconds", minSeconds_);
}

void TroopVisualiser::OnFrame() {
  if (!world_) return;
  // For a mere preview no unit may turn up. Then nothing here ends it, and it stays until Dismiss
  // or until the world is left.
  if (!unit_) unit_ = world_->GetOffensiveUnitById(GetId(entityTemplate_));
  // With 2 s as the minimum, a unit that arrives after 1 s keeps its mark for another second.
  // Dismiss doesn't wait for this.
  if (SceneClock().Time() < shownAt_ + minSeconds_) return;
  if (unit_ && (unit_->IsRemoved() || !unit_->IsEntering())) RemoveSelf();
}

void TroopVisualiser::RemoveSelf() {
  // A null world_ marks it as idle: OnFrame and Dismiss then do nothing until ShowEntrance uses it
  // again.
  world_ = nullptr;
  unit_ = nullptr;
  onLeavingWorld_ = {};
  if (!IsDestroyed()) ReleaseOrDestroy(Object());
}

REGISTER_COMPONENT(TroopVisualiser);

}  // namespace vorn
