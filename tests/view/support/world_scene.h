// A UiScene in which worlds are shown with all their views: a demo battle, or the player's home.
//
//   WorldScene scene;
//   RecordedBattle& battle = scene.ShowBattle("small");
//   scene.RunUntil([&] { return scene.FindEntity("vor-marauder"); });
#pragma once

#include <functional>
#include <memory>
#include <string_view>

#include "sim/battle/validation/recorded_battle.h"
#include "sim/world/entity/tile_entity.h"
#include "ui/support/ui_scene.h"
#include "view/entities/entity_view.h"
#include "view/world/world_preview.h"
#include "view/world/world_view.h"

namespace vorn {

class WorldScene : public UiScene, public WorldPreview {
 public:
  explicit WorldScene(const SessionOptions& options = {});

  // The player attacks that level with his squad, and the test makes his inputs.
  TileWorld& ShowAttack(std::string_view levelId = "ridge-camp");

  // Both throw while none is shown.
  static WorldView& View();
  static TileWorld& World();

  // The first whose template's id starts so; null for none.
  static TileEntity* FindEntity(std::string_view templateId);
  // It gets its view in the next frame. `position` [tiles] is a building's corner, else the centre.
  static TileEntity& AddEntity(const config::EntityTemplate* entity, Vector2 position);
  template <class T>
  static T* ViewOf(const TileEntity& entity) {  // null if it has no such view
    const EntityView* view = View().FindView(&entity);
    return view ? view->FindViewComponent<T>() : nullptr;
  }

  // Throws if that takes longer than so much real time.
  void RunUntil(const std::function<bool()>& holds, float maxSeconds = 300);

 private:
  std::unique_ptr<TileWorld> attack_;
};

}  // namespace vorn
