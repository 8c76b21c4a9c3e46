// Makes an input happen. An input may come from anybody's recording: one that can't be obeyed is
// logged and dropped, the same way each time the battle is played.
#pragma once

#include <string_view>

#include "foundation/collections/event.h"
#include "foundation/math/vector2.h"
#include "records/forward.h"
#include "sim/world/tile_world_component.h"

namespace vorn {

class WorldAttackerState;

struct CameraMove {
  Vector2 target;  // the ground in the middle of the view
  float height = 0;
  float seconds = 0;
};

class InputProcessor : public TileWorldComponent {
 public:
  void Process(const model::PlayerInputTO& input);
  Event<const model::PlayerInputTO&> onPreProcess;  // for each, whatever becomes of it

  bool trackCamera = false;  // whether camera inputs are passed on
  Event<const CameraMove&> cameraMoved;

 private:
  void DeployTroop(WorldAttackerState& attacker, const model::PlayerInputDeployTroopTO& deploy);
  void DeployBoost(WorldAttackerState& attacker,
                   const model::PlayerInputDeployBattleBoostTO& deploy);
  void DeployCombiner(WorldAttackerState& attacker,
                      const model::PlayerInputDeployCombinerTO& deploy);
  void StartTechnique(WorldAttackerState& attacker, std::string_view unitId,
                      std::string_view techniqueId, Vector2 target);
  void MoveCamera(const model::PlayerInputCameraTO& camera);
  void EndBattle();
};

}  // namespace vorn
