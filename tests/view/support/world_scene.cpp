/*
 * Puts a world on show and gives tests access to it. FindEntity() and AddEntity() go through
 * World(), and that goes through View(), so they act on whatever world is shown at the time and
 * throw while there is none.
 */
#include "view/support/world_scene.h"

#include <stdexcept>

#include "config/operations/entity_levels.h"
#include "sim/battle/setups/attacks/battle_world_setup.h"
#include "sim/battle/setups/attacks/debug_battle_setup.h"
#include "sim/world/factories/entity_factory.h"
#include "sim/world/world_entities.h"

namespace vorn {

// UiScene is the first base, so the client handed to WorldPreview is already constructed.
WorldScene::WorldScene(const SessionOptions& options)
    : UiScene(options, WorldPreview::Connect), WorldPreview(static_cast<SteppedClient&>(*this)) {}

TileWorld& WorldScene::ShowAttack(std::string_view levelId) {
  attack_ = std::make_unique<TileWorld>(
      CreateDebugBattleSetup<BattleWorldSetup>(Online().Host(), User(), levelId));
  ShowWorld(*attack_);
  return *attack_;
}

WorldView& WorldScene::View() {
  if (!WorldView::Current()) throw std::logic_error("There is no world view.");
  return *WorldView::Current();
}

TileWorld& WorldScene::World() {
  if (!View().World()) throw std::logic_error("No world is shown.");
  return *View().World();
}

TileEntity* WorldScene::FindEntity(std::string_view templateId) {
  for (TileEntity* entity : World().Entities().All()) {
    // A prefix is enough: "gold-mine" also finds an entity whose template has a level at the end
    // of its id.
    if (GetId(&entity->Template()).starts_with(templateId)) return entity;
  }
  return nullptr;
}

TileEntity& WorldScene::AddEntity(const config::EntityTemplate* entity, Vector2 position) {
  if (!entity) throw std::invalid_argument("There is no such template.");
  return World().Factory().Add(*entity, *World().DefensiveOwner(), 0, {position.x, position.y, 0});
}

void WorldScene::RunUntil(const std::function<bool()>& holds, float maxSeconds) {
  // Unscaled time, so a changed game speed doesn't shift the limit. The condition is asked before
  // each frame, and if it holds at once no frame runs.
  const double deadline = SceneClock().UnscaledTime() + maxSeconds;
  while (!holds()) {
    if (SceneClock().UnscaledTime() > deadline) throw std::runtime_error("It never happened.");
    RunFrames();
  }
}

}  // namespace vorn
