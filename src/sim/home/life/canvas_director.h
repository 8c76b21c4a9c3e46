// Keeps the home base in step with its player while it is shown: it tells the scripts what he is
// doing there, fills the stores with what he has, and puts his shuttle on the hangar.
#pragma once

#include <optional>
#include <vector>

#include "foundation/collections/event.h"
#include "records/config/event.h"
#include "sim/world/tile_world_component.h"

namespace vorn {

class TileEntity;
class WorldEditor;

class CanvasDirector : public TileWorldComponent {
 public:
  explicit CanvasDirector(WorldEditor& editor) : editor_(editor) {}
  void InitialEntitiesPopulated() override;
  void Tick(float deltaTime) override;
  void OnPromotedToPrimaryWorld() override;
  void OnDemotedFromPrimaryWorld() override;

  // For the view, the first time before it promotes the world. When the base comes into sight
  // after a battle, the shuttle flies in.
  void HandleVisibilityChange(bool visible);

 private:
  void UpdateClientContext();
  void DistributeResources();
  void SetupShuttle();
  void RemoveShuttle();

  WorldEditor& editor_;

  std::optional<config::MyCanvasContext> context_;  // while it is pushed
  bool needsToUpdateContext_ = false;
  bool resourceInvalidated_ = true;

  bool needsShuttle_ = true;
  TileEntity* shuttle_ = nullptr;
  bool returnedFromBattleMap_ = false;
  bool visible_ = false;

  std::vector<Subscription> onOwner_;
  std::vector<Subscription> onEditor_;  // while it is the primary world
};

}  // namespace vorn
