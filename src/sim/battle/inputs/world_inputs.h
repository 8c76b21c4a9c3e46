// Where the player may aim: what the controls ask before they turn a tap into an input. The
// simulation itself takes an input wherever it points. All in tiles.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>

#include "foundation/math/vector2.h"
#include "records/forward.h"
#include "sim/world/tile_world_component.h"

namespace vorn {

class WorldInputs : public TileWorldComponent {
 public:
  // The zone to which a script confines troops and techniques; without its far edges.
  struct DeployRect {
    Vector2 min{-5000, -5000};
    Vector2 size{10000, 10000};
  };
  const DeployRect& TroopDeployRect() const { return troopDeployRect_; }
  void SetDeployRect(const config::SetDeployZone* zone);  // without both ranges: everywhere

  bool WithinEdge(int32_t x, int32_t y) const;  // on the map or its margin
  bool CanDeployAt(int32_t x, int32_t y) const;
  bool CanDeployTroop(float x, float y, const config::EntityTemplate* troop) const;
  bool CanDeployTechniqueAt(float x, float y) const;

  // The point itself, or else an allowed one a few tiles away.
  std::optional<Vector2> GetDeployablePositionNear(float x, float y,
                                                   const config::EntityTemplate* troop) const;
  std::optional<Vector2> GetDeployablePositionNear(float x, float y,
                                                   const config::BattleBoost& boost) const;

  // The ground under a point of the screen; what narrowly misses the margin is pulled onto it.
  // `withOffset` aims above the finger.
  Vector3 GetDeployPositionFromView(const std::function<Vector3(Vector3)>& groundPointFromScreen,
                                    Vector3 screenPosition, bool withOffset) const;

 private:
  bool InDeployRect(int32_t x, int32_t y) const;

  DeployRect troopDeployRect_;
};

// The first that it spawns; null for none.
const config::TroopTemplate* GetBoostSpawnedTroop(const config::BattleBoost& boost);

}  // namespace vorn
