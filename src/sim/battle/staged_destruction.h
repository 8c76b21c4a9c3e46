// Once the castle has fallen the rest of the base follows, one by one from the castle outwards.
#pragma once

#include <limits>
#include <span>
#include <vector>

namespace vorn {

class TileEntity;

class StagedDestruction {
 public:
  // Lines up the living troops and buildings of the castle's owner, but not his walls.
  void Begin(const TileEntity& castle);
  void Tick(float deltaTime);

  bool HasBegun() const { return castlesFallen_ > 0; }
  std::span<TileEntity* const> Entities() const { return entities_; }  // the next one last

 private:
  int castlesFallen_ = 0;
  float intervalSeconds_ = 0;
  float secondsSinceLast_ = std::numeric_limits<float>::max();  // the first one goes at once
  std::vector<TileEntity*> entities_;
};

}  // namespace vorn
