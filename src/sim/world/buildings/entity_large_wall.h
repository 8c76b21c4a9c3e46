// Joins a wall to the walls near it. A joint is a segment: a hidden building halfway between the
// two, which shares this wall's health. A wall looks only towards lower x and higher y, so that two
// walls are joined once.
#pragma once

#include <array>
#include <bitset>
#include <cstdint>
#include <vector>

#include "sim/world/entity/entity_component.h"

namespace vorn {

class TileContainer;

// Where the other wall stands. "Top" is lower x, "right" is higher y; 2 leaves a gap of one tile.
enum class DualWallDirection : uint8_t {
  Invalid,
  TopSlightLeft,
  Top1,
  Top2,
  TopSlightRight,
  TopRight,
  RightSlightTop,
  Right1,
  Right2,
  RightSlightBottom,
  BottomRight,
};
inline constexpr size_t kWallDirectionCount = 11;

// From a wall to its neighbour in that direction.
TilePosition GetWallOffset(DualWallDirection direction);

// What makes an entity a segment.
class EntitySlaveWall : public EntityComponent {
 public:
  explicit EntitySlaveWall(TileEntity& parentWall) : parentWall_(parentWall) {}
  void SetParent(TileEntity& parent) override;

  TileEntity* connectingWall = nullptr;  // the one at its other end

 private:
  TileEntity& parentWall_;
};

class EntityLargeWall : public EntityComponent {
 public:
  void SetParent(TileEntity& parent) override;
  void Tick(float) override { UpdateIfRequired(); }
  void OnRemoved() override;

  // Null for none.
  EntitySlaveWall* GetWall(DualWallDirection direction) const {
    return segments_[static_cast<size_t>(direction)];
  }
  // Brings the segments up to date; a view need not wait for the tick.
  void UpdateIfRequired();
  Event<> wallsCountChanged;

 private:
  struct WatchedTile {
    TileContainer* tile;
    Subscription onBuildingChanged;
  };

  void SetInvalidated(bool invalidated);
  TileContainer* TileAt(TilePosition offset) const;  // from its top-left tile; may be null
  TileEntity* Watch(TilePosition offset);
  void StopWatching();

  std::bitset<kWallDirectionCount> FindNeighbours();
  const Vector3* ProbeForWall(TilePosition offset);
  DualWallDirection ProbeTop();
  DualWallDirection ProbeTopRight();
  DualWallDirection ProbeRight();
  DualWallDirection ProbeBottomRight();
  EntitySlaveWall& SpawnSegment();
  EntitySlaveWall* TakeSpareSegment();
  void DropSegment(EntitySlaveWall& segment);
  void PlaceSegment(EntitySlaveWall& segment, DualWallDirection direction);

  std::array<EntitySlaveWall*, kWallDirectionCount> segments_{};
  std::vector<EntitySlaveWall*> spareSegments_;
  std::vector<WatchedTile> watched_;
  bool invalidated_ = true;
  Subscription onMoved_;
  Subscription onGivenUpTiles_;
  Subscription onPreUpdateTiles_;
};

}  // namespace vorn
