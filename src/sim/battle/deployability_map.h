// On which tiles the attacker may put troops. The tunables choose between three rules: bands along
// two edges of the map, anywhere but on a wall, or a strip in front of the standing buildings.
#pragma once

#include <cstdint>
#include <vector>

#include "foundation/collections/event.h"
#include "sim/world/tile_world_component.h"

namespace vorn {

class DeployabilityMap : public TileWorldComponent {
 public:
  void InitialEntitiesPopulated() override;

  bool CanDeployAt(int32_t x, int32_t y) const;
  void Regenerate();  // it does so itself when a building falls or is moved

 private:
  bool UsesGrid() const;
  bool IsInEdgeBands(int64_t x, int64_t y) const;

  bool InGrid(int32_t x, int32_t y) const { return x >= 0 && x < width_ && y >= 0 && y < height_; }
  size_t Index(int32_t x, int32_t y) const { return static_cast<size_t>(x * height_ + y); }
  bool IsClear(int32_t x, int32_t y) const { return !InGrid(x, y) || squares_[Index(x, y)]; }
  int64_t Row(int64_t x, int64_t y) const { return x + (height_ - y); }
  int64_t FindLowestOccupiedRow() const;
  bool CanBeReached(int32_t x, int32_t y) const;
  bool HasBuildingAround(int32_t x, int32_t y) const;
  bool IsWithinDepth(int32_t x, int32_t y) const;

  // The grid is made only for the third rule.
  int32_t width_ = 0;
  int32_t height_ = 0;
  std::vector<bool> squares_;
  Subscription onDefenderRemoved_;
  Subscription onMovingChanged_;
};

}  // namespace vorn
