/*
 * Surveys what each waiting defence can see and writes the result into the tiles. Every tick takes
 * a few buildings from the front of the queue and walks the rings of tiles around each from the
 * inside out, gathering the shadows of walls and testing later tiles against them. Rings must come
 * in that order, because a tile is tested only against shadows cast before its turn. Angles depend
 * on the building's centre and not on the walls, so they are kept from one survey to the next. The
 * fall of a defender's wall queues the buildings around it again.
 */
#include "sim/world/space/line_of_sight_tracker.h"

#include <algorithm>
#include <array>
#include <bitset>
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
// A survey visits rings 0 to 7. The side of the tables in Bearings and the range in which a fallen
// wall queues buildings follow from this number too.
constexpr int32_t kRings = 8;
constexpr float kHalfBlock = 0.51f;  // [tiles] a little over, so that no ray slips between two
constexpr float kPi = std::numbers::pi_v<float>;
constexpr float kTurn = 2 * kPi;

// [radians] One that covers the direction of -x ends beyond π.
struct Shadow {
  float start;
  float end;
};

// All the shadows of a survey so far. Those that overlap are kept as one, so they stay few.
class Shadows {
 public:
  bool Empty() const { return shadows_.empty(); }

  void Add(Shadow added) {
    // Written as a negation so that a NaN at either end is turned away as well.
    if (!(added.start <= added.end)) return;
    // One pass is enough: the stored shadows don't overlap each other, so one already passed over
    // can't touch what the new one grows into. With 0 to 1 and 2 to 3 stored, adding 0.5 to 2.5
    // leaves a single shadow from 0 to 3. Going backwards keeps the indices still to come valid
    // after an erase.
    for (size_t i = shadows_.size(); i-- > 0;) {
      const Shadow other = shadows_[i];
      if (other.start > added.end || added.start > other.end) continue;
      added = {std::min(added.start, other.start), std::max(added.end, other.end)};
      shadows_.erase(shadows_.begin() + i);
    }
    shadows_.push_back(added);
  }

  bool Cover(float angle) const {
    // Atan2 gives negative angles just past the direction of -x, where a shadow may run on beyond
    // π. So the angle is also tried a full turn later: -3.0 becomes about 3.28 and lies in a
    // shadow from 2.81 to 3.47.
    const double turned = double{angle} + 2 * std::numbers::pi;
    return std::any_of(shadows_.begin(), shadows_.end(), [&](Shadow shadow) {
      return (shadow.start <= angle && angle <= shadow.end) ||
             (shadow.start <= turned && turned <= shadow.end);
    });
  }

 private:
  SmallVector<Shadow, 32> shadows_;
};

}  // namespace

// How the tiles around a building lie as seen from it. It is surveyed anew whenever a wall falls
// nearby, and the angles are most of that work, so each is worked out once. A tile stands for the
// point of its coordinates here, not for its middle.
class Bearings {
 public:
  explicit Bearings(const TileEntity& ofViewer)
      : viewer(ofViewer),
        origin(ToVector2(viewer.CenterPosition())),
        middle_(TilePosition::Truncated(viewer.CenterPosition())) {}

  float AngleTo(TilePosition tile) {
    const size_t index = IndexOf(tile);
    if (!angleKnown_[index]) angles_[index] = AngleTo(tile.ToVector2());
    angleKnown_.set(index);
    return angles_[index];
  }

  // Holds for the tile whether or not a wall stands on it now, so an entry stays right when walls
  // fall.
  Shadow ShadowOf(TilePosition tile) {
    const size_t index = IndexOf(tile);
    if (!shadowKnown_[index]) shadows_[index] = CastShadow(tile);
    shadowKnown_.set(index);
    return shadows_[index];
  }

  // Must stay declared before the origin and the middle tile, whose initialisers read it.
  const TileEntity& viewer;
  const Vector2 origin;

 private:
  static constexpr int32_t kSide = 2 * kRings - 1;
  static constexpr size_t kTiles = kSide * kSide;

  size_t IndexOf(TilePosition tile) const {
    const TilePosition offset = tile - middle_;
    // The offset must be from -7 to 7 on both axes. That maps (-7, -7) to 0, the middle tile to 7
    // * 15 + 7 = 112 and (7, 7) to 224, the last of 225.
    return static_cast<size_t>((offset.x + kRings - 1) * kSide + (offset.y + kRings - 1));
  }

  float AngleTo(Vector2 point) const { return Atan2(point.y - origin.y, point.x - origin.x); }

  Shadow CastShadow(TilePosition tile) {
    float low = AngleTo(tile);
    float high = low;
    for (const float dx : {-kHalfBlock, kHalfBlock}) {
      for (const float dy : {-kHalfBlock, kHalfBlock}) {
        float corner = AngleTo(tile.ToVector2() + Vector2{dx, dy});
        // Brings each corner to within half a turn of the others, so that a tile across the
        // direction of -x doesn't seem to span nearly the whole circle. For a tile 2 to the left
        // of the origin, the angle is π and the corner at about -2.94 becomes 3.34.
        if (corner - low > kPi) corner -= kTurn;
        if (high - corner > kPi) corner += kTurn;
        high = std::max(high, corner);
        low = std::min(low, corner);
      }
    }
    return double{high - low} > std::numbers::pi ? Shadow{high, low + kTurn} : Shadow{low, high};
  }

  const TilePosition middle_;
  // The arrays below start without values; an entry may be read only once its bit is set here.
  std::bitset<kTiles> angleKnown_;
  std::bitset<kTiles> shadowKnown_;
  std::array<float, kTiles> angles_;
  std::array<Shadow, kTiles> shadows_;
};

namespace {

// What one building sees. Ring by ring outwards, each blocked tile casts a shadow on the tiles that
// come after it.
class Survey {
 public:
  Survey(TileEntity& viewer, Bearings& bearings)
      : viewer_(viewer), map_(viewer.World().Tiles()), bearings_(bearings) {}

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
  void ProcessTile(TileContainer& tile, int32_t ring) {
    if (TileIsBlocked(tile)) {
      shadows_.Add(bearings_.ShadowOf(tile.Position()));
      tile.UnsetLineOfSight(viewer_);
    } else if (!shadows_.Empty() && shadows_.Cover(bearings_.AngleTo(tile.Position()))) {
      tile.UnsetLineOfSight(viewer_);
    } else {
      tile.SetLineOfSight(viewer_, ring);
    }
  }

  // By a wall, or as the inside of a corner that two walls beyond it form.
  bool TileIsBlocked(const TileContainer& tile) const {
    if (tile.GetWallSegment()) return true;
    const Vector2 point = tile.Position().ToVector2();
    const Vector2 origin = bearings_.origin;
    // The step away from the viewer on each axis, 0 when in line with it. Seen from (10, 10), the
    // tile (12, 13) is blocked by walls at (13, 13) and (12, 14) together; a tile in line with the
    // viewer needs a wall of its own.
    const int32_t outX = (point.x > origin.x) - (point.x < origin.x);
    const int32_t outY = (point.y > origin.y) - (point.y < origin.y);
    return outX != 0 && outY != 0 && HasWall(tile.X() + outX, tile.Y()) &&
           HasWall(tile.X(), tile.Y() + outY);
  }

  bool HasWall(int32_t x, int32_t y) const {
    // There may be no tile beyond the edge of the map, which counts as no wall.
    const TileContainer* tile = map_.Get(x, y);
    return tile && tile->GetWallSegment();
  }

  TileEntity& viewer_;
  const TileMap& map_;
  Bearings& bearings_;
  // Only ever grows, so each run needs a new Survey.
  Shadows shadows_;
};

}  // namespace

void WorldLineOfSightTracker::InitialEntitiesPopulated() {
  QueueUpdateAllEntities();
  // Without a defender, only the first round of surveys takes place.
  if (EntityOwner* defender = World().DefensiveOwner()) {
    onEntityRemoved_ = defender->ownedEntityRemoved.Subscribe(
        [this](TileEntity& entity) { EntityRemoved(entity); });
  }
}

void WorldLineOfSightTracker::Tick(float /*deltaTime*/) {
  // The longest waiting go first: 25 buildings take three ticks, with 10, 10 and 5. Nothing may be
  // queued during the loop, as the vector could move and leave the iterators for the erase
  // dangling.
  const auto begin = entitiesToUpdate_.begin();
  const auto end = begin + std::min(kUpdatesPerTick, entitiesToUpdate_.size());
  std::for_each(begin, end,
                [this](TileEntity* entity) { Survey(*entity, BearingsOf(*entity)).Run(); });
  entitiesToUpdate_.erase(begin, end);
}

Bearings& WorldLineOfSightTracker::BearingsOf(const TileEntity& viewer) {
  // A building whose centre has changed gets a new entry, since every angle kept for the old
  // centre would be off. The list holds pointers, so a reference handed out survives its growth.
  Bearings** known = Find(bearings_, [&](const Bearings* some) {
    return &some->viewer == &viewer && some->origin == ToVector2(viewer.CenterPosition());
  });
  return known ? **known : *bearings_.emplace_back(&World().New<Bearings>(viewer));
}

void WorldLineOfSightTracker::QueueUpdateAllEntities() {
  for (TileEntity* entity : World().Entities().All()) QueueEntityToUpdate(*entity);
}

void WorldLineOfSightTracker::QueueEntityToUpdate(TileEntity& entity) {
  // Checked only on entry, not again when the survey runs. One that already waits needs no second
  // place, because its survey reads the walls as they are at its turn.
  if (entity.Building() && entity.Status().threat > 0 && entity.Targetable() &&
      !Contains(entitiesToUpdate_, &entity)) {
    entitiesToUpdate_.push_back(&entity);
  }
}

void WorldLineOfSightTracker::EntityRemoved(const TileEntity& entity) {
  if (!entity.IsWall()) return;
  // Queues instead of surveying at once, so several walls that fall before a defence's turn cost
  // it one survey.
  World().Tiles().ForEachEntityInRange(entity.CenterPosition(),
                                       {.max = kRings, .usePhysicalRadius = true},
                                       [this](TileEntity& neighbour, float /*distance*/) {
                                         QueueEntityToUpdate(neighbour);
                                         return true;
                                       });
}

}  // namespace vorn
