// Where a battle's inputs come from. They are all that the player contributes: the same setup and
// the same inputs give the same battle. Once a tick the provider hands them to the world's
// recorders and its processor.
#pragma once

#include <cstdint>
#include <span>
#include <string_view>

#include "records/forward.h"
#include "sim/world/tile_world_component.h"

namespace vorn {

// The inputs themselves last as long as their world, so that whoever has seen one may keep it.
using InputList = std::span<const model::PlayerInputTO* const>;

class InputProvider : public TileWorldComponent {
 public:
  void Tick(float deltaTime) override;

  // ---- What the player does, at a point in tiles; scripts hear of it at once ----
  void AddTroopDeploy(float x, float y, const config::TroopTemplate& troop, int32_t techniqueLevel);
  void AddCombinerDeploy(float x, float y, const config::CombinerLevelTemplate& combiner);
  void AddBoostDeploy(int32_t x, int32_t y, const config::BattleBoost& boost);
  void AddTechnique(std::string_view troopId, float x, float y, std::string_view techniqueId);
  void AddCombinerTechnique(std::string_view combinerId, float x, float y,
                            std::string_view techniqueId);
  void AddBattleEnded();
  // A camera move is added when it begins. What is written into the returned input later, when it
  // is known where the move ends, is what the recording will hold.
  model::PlayerInputTO& TrackCamera(model::PlayerInputTO tracking);

  // Those that take effect in this tick; asking may use them up. The list serves until the next
  // call, whatever is added meanwhile.
  virtual InputList GetInputs(uint32_t tickNumber) = 0;

 protected:
  // The input belongs to the world.
  virtual void AddInput(model::PlayerInputTO& input) = 0;

 private:
  model::PlayerInputTO& Add(model::PlayerInputTO input);
};

}  // namespace vorn
