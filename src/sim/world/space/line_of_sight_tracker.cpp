#include "sim/world/space/line_of_sight_tracker.h"

#include <algorithm>
#include <limits>
#include <numbers>

#include "foundation/collections/lists.h"
#include "foundation/math/trigonometry.h"
#include "sim/world/entity/entity_owner.h"
#include "sim/world/entity/entity_status.h"
#include "sim/world/space/tile_map.h"
#include "sim/world/world_entities.h"

namespace vorn {
namespace {

constexpr size_t kUpdatesPerTick = 10;
constexpr int32_t kRings = 8;
constexpr float kHalfBlock = 0.51f;  // [tiles] a little over, so that no ray slips between two
constexpr float kPi = std::numbers::pi_v<float>;
constexpr float kTurn = 2 * kPi;

// What one building sees. Ring by ring outwards, each blocked tile casts a shadow on the tiles that
// come after it. A tile stands for the point of its coordinates here, not for its middle.
class Survey {
 public:
  explicit Survey(TileEntity& viewer)
      : viewer_(viewer),
        map_(viewer.World().Tiles()),
        origin_(ToVector2(viewer.CenterPosition())) {}

  void Run() {
    using Limits = std::numeric_limits<int32_t>;
    constexpr TileArea kStarts{0, Limits::min(), Limits::max(), Limits::max()};
    for (int32_t ring = 0; ring < kRings; ++ring) {
      map_.ForEachTileOnRing(viewer_.CenterPosition(), ring, kStarts, [&](TileContainer& tile) {
        ProcessTile(tile, ring);
        return true;
      });
    }
  }

 private:
  // [radians] One that covers the direction of -x ends beyond π.
  struct Shadow {
    float start;
    float end;
  };

  void ProcessTile(TileContainer& tile, int32_t ring) {
    const Vector2 point = tile.Position().ToVector2();
    if (TileIsBlocked(tile)) {
      shadows_.push_back(ShadowOf(point));
      tile.UnsetLineOfSight(viewer_);
    } else if (IsInShadow(point)) {
      tile.UnsetLineOfSight(viewer_);
    } else {
      tile.SetLineOfSight(viewer_, ring);
    }
  }

  // By a wall, or as the inside of a corner that two walls beyond it form.
  bool TileIsBlocked(const TileContainer& tile) const {
    if (tile.GetWallSegment()) return true;
    const Vector2 point = tile.Position().ToVector2();
    const int32_t outX = (point.x > origin_.x) - (point.x < origin_.x);
    const int32_t outY = (point.y > origin_.y) - (point.y < origin_.y);
    return outX != 0 && outY != 0 && HasWall(tile.X() + outX, tile.Y()) &&
           HasWall(tile.X(), tile.Y() + outY);
  }

  bool HasWall(int32_t x, int32_t y) const {
    const TileContainer* tile = map_.Get(x, y);
    return tile && tile->GetWallSegment();
  }

  float AngleTo(Vector2 point) const { return Atan2(point.y - origin_.y, point.x - origin_.x); }

  Shadow ShadowOf(Vector2 point) const {
    float low = AngleTo(point);
    float high = low;
    for (const float dx : {-kHalfBlock, kHalfBlock}) {
      for (const float dy : {-kHalfBlock, kHalfBlock}) {
        float corner = AngleTo(point + Vector2{dx, dy});
        if (corner - low > kPi) corner -= kTurn;
        if (high - corner > kPi) corner += kTurn;
        high = std::max(high, corner);
        low = std::min(low, corner);
      }
    }
    return double{high - low} > std::numbers::pi ? Shadow{high, low + kTurn} : Shadow{low, high};
  }

  bool IsInShadow(Vector2 point) const {
    if (shadows_.empty()) return false;
    const float angle = AngleTo(point);
    const double turned = double{angle} + 2 * std::numbers::pi;
    return std::any_of(shadows_.begin(), shadows_.end(), [&](Shadow shadow) {
      return (shadow.start <= angle && angle <= shadow.end) ||
             (shadow.start <= turned && turned <= shadow.end);
    });
  }

  TileEntity& viewer_;
  const TileMap& map_;
  const Vector2 origin_;
  SmallVector<Shadow, (2 * kRings - 1) * (2 * kRings - 1)> shadows_;
};

}  // namespace

void WorldLineOfSightTracker::InitialEntitiesPopulated() {
  QueueUpdateAllEntities();
  if (EntityOwner* defender = World().DefensiveOwner()) {
    onEntityRemoved_ = defender->ownedEntityRemoved.Subscribe(
        [this](TileEntity& entity) { EntityRemoved(entity); });
  }
}

void WorldLineOfSightTracker::Tick(float /*deltaTime*/) {
  const auto begin = entitiesToUpdate_.begin();
  const auto end = begin + std::min(kUpdatesPerTick, entitiesToUpdate_.size());
  std::for_each(begin, end, [](TileEntity* entity) { Survey(*entity).Run(); });
  entitiesToUpdate_.erase(begin, end);
}

void WorldLineOfSightTracker::QueueUpdateAllEntities() {
  for (TileEntity* entity : World().Entities().All()) QueueEntityToUpdate(*entity);
}

void WorldLineOfSightTracker::QueueEntityToUpdate(TileEntity& entity) {
  if (entity.Building() && entity.Status().threat > 0 && entity.Targetable() &&
      !Contains(entitiesToUpdate_, &entity)) {
    entitiesToUpdate_.push_back(&entity);
  }
}

void WorldLineOfSightTracker::EntityRemoved(const TileEntity& entity) {
  if (!entity.IsWall()) return;
  World().Tiles().ForEachEntityInRange(entity.CenterPosition(),
                                       {.max = kRings, .usePhysicalRadius = true},
                                       [this](TileEntity& neighbour, float /*distance*/) {
                                         QueueEntityToUpdate(neighbour);
                                         return true;
                                       });
}

}  // namespace vorn
