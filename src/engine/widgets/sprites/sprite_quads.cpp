/*
 * Turns rectangles into textured quads in a WidgetGeometry, and then mirrors or clips what is
 * there. The adding methods come first, since Flip and the cuts work on the vertices already
 * present, four to a quad. Both cuts take the vertices out and put back, through AddWithin, the
 * parts of each quad that lie in two half planes.
 */
#include "engine/widgets/sprites/sprite_quads.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>
#include <utility>

#include "foundation/collections/small_vector.h"

namespace vorn {
namespace {

using Polygon = SmallVector<WidgetVertex, 8>;

// Walks round a convex polygon and keeps the side of the line that `inwards` points to. Points on
// the line count as inside.
Polygon Clipped(const Polygon& polygon, Vector2 point, Vector2 inwards) {
  Polygon kept;
  for (size_t i = 0; i < polygon.size(); ++i) {
    const WidgetVertex &from = polygon[i], &to = polygon[(i + 1) % polygon.size()];
    const float a = Dot(from.position - point, inwards), b = Dot(to.position - point, inwards);
    if (a >= 0) kept.push_back(from);
    // Both ends lie on one side, or one is on the line and needs no second vertex there. Otherwise
    // the edge crosses: distances of 3 and -1 give t = 3 / 4.
    if (a * b >= 0) continue;
    const float t = a / (a - b);
    kept.push_back(
        {Lerp(from.position, to.position, t), Lerp(from.uv, to.uv, t), from.color, from.ink});
  }
  return kept;
}

}  // namespace

void SpriteQuads::Add(const Rect& rect, const Rect& uv) {
  if (!rect.IsEmpty()) geometry_.AddQuad(rect, uv, color_, ink_);
}

void SpriteQuads::AddSliced(const Rect& rect, const Insets& border, const Rect& uv,
                            const Rect& middleUv) {
  if (rect.IsEmpty()) return;
  const Vector2 ends = border.Sum();
  // This is 1 while the borders fit. At a width of 30, borders of 40 in all give 0.75, and the
  // smaller of the two directions counts for both, so corners keep their shape.
  const float scale = std::min(rect.width / std::max(ends.x, rect.width),
                               rect.height / std::max(ends.y, rect.height));
  const std::array<Vector2, 4> cuts{
      rect.Min(), rect.Min() + Vector2{border.left, border.bottom} * scale,
      rect.Max() - Vector2{border.right, border.top} * scale, rect.Max()};
  const std::array<Vector2, 4> uvs{uv.Min(), middleUv.Min(), middleUv.Max(), uv.Max()};
  // The nine parts are spanned by neighbouring cuts. Where a border is zero its parts are empty,
  // and Add drops them.
  for (int x = 0; x < 3; ++x) {
    for (int y = 0; y < 3; ++y) {
      Add(Rect::Between({cuts[x].x, cuts[y].y}, {cuts[x + 1].x, cuts[y + 1].y}),
          Rect::Between({uvs[x].x, uvs[y].y}, {uvs[x + 1].x, uvs[y + 1].y}));
    }
  }
}

void SpriteQuads::AddTiled(const Rect& rect, const Rect& uv, Vector2 tileSize) {
  constexpr float kMostAcross = 128;  // more tiles than that grow instead
  // A width of 1280 with tiles of 4 gives tiles of 10. This also keeps the steps above zero,
  // without which the loops wouldn't end.
  tileSize = {std::max(tileSize.x, rect.width / kMostAcross),
              std::max(tileSize.y, rect.height / kMostAcross)};
  for (float y = 0; y < rect.height; y += tileSize.y) {
    for (float x = 0; x < rect.width; x += tileSize.x) {
      // The last tile is cut in place and in uv alike: tiles of 40 over a width of 100 leave 20,
      // which shows half the picture.
      const float width = std::min(tileSize.x, rect.width - x);
      const float height = std::min(tileSize.y, rect.height - y);
      Add({rect.x + x, rect.y + y, width, height},
          {uv.x, uv.y, uv.width * width / tileSize.x, uv.height * height / tileSize.y});
    }
  }
}

void SpriteQuads::Flip(const Rect& rect, bool x, bool y) {
  for (WidgetVertex& vertex : geometry_.vertices) {
    if (x) vertex.position.x = 2 * rect.Center().x - vertex.position.x;
    if (y) vertex.position.y = 2 * rect.Center().y - vertex.position.y;
  }
}

void SpriteQuads::Cut(const Rect& rect, FillDirection direction, float amount) {
  if (amount >= 1) return;
  const std::vector<WidgetVertex> whole = std::exchange(geometry_.vertices, {});
  // Written this way round, it also lets NaN end with nothing drawn.
  if (!(amount > 0)) return;
  // The straight directions must stay the first four of the enum, in the order of kForwards.
  if (direction < FillDirection::kClockwise) {
    constexpr std::array<Vector2, 4> kForwards{{{1, 0}, {-1, 0}, {0, 1}, {0, -1}}};
    const Vector2 forward = kForwards[static_cast<int>(direction)];
    // The edge moves with the amount: at 0.25 it lies at a quarter from the left for kRight, and
    // at three quarters for kLeft. One half plane is enough, so it is passed twice.
    const HalfPlane behind{PointOf(rect, Vector2{0.5f, 0.5f} + forward * (amount - 0.5f)),
                           forward * -1};
    return AddWithin(whole, behind, behind);
  }
  // Each half of the round is a wedge between two half planes.
  const float side = direction == FillDirection::kClockwise ? 1 : -1;
  const float angle = amount * 2 * std::numbers::pi_v<float>;
  // The hand is stretched with the rectangle, so that an eighth of a round points at the corner
  // even if it isn't square. The vector stands at right angles to it, towards what was already
  // swept.
  const HalfPlane behindHand{rect.Center(),
                             {-side * std::cos(angle) * rect.height, std::sin(angle) * rect.width}};
  const HalfPlane firstHalf{rect.Center(), {side, 0}}, secondHalf{rect.Center(), {-side, 0}};
  // Two half planes can't hold more than half a round. At 0.75 the first half is kept whole and
  // the hand cuts the second.
  AddWithin(whole, firstHalf, amount < 0.5f ? behindHand : firstHalf);
  if (amount > 0.5f) AddWithin(whole, secondHalf, behindHand);
}

void SpriteQuads::CutCorners(const Rect& rect, Vector2 lengths) {
  const std::vector<WidgetVertex> whole = std::exchange(geometry_.vertices, {});
  const auto [topLeft, bottomRight] = lengths;
  // The diagonals run at 45 degrees, so a length of 8 takes 8 off both edges that meet in the
  // corner.
  AddWithin(whole, {{rect.x, rect.Max().y - topLeft}, {1, -1}},
            {{rect.Max().x, rect.y + bottomRight}, {-1, 1}});
}

// `quads` must not be the geometry's own vector, which grows here; the callers move the old
// vertices out first.
void SpriteQuads::AddWithin(const std::vector<WidgetVertex>& quads, HalfPlane first,
                            HalfPlane second) {
  for (size_t start = 0; start < quads.size(); start += 4) {
    const Polygon quad(std::span<const WidgetVertex>{&quads[start], 4});
    const Polygon kept =
        Clipped(Clipped(quad, first.point, first.inwards), second.point, second.inwards);
    // The polygon is fanned out from its first vertex, two triangles to a quad. Five vertices give
    // 0 1 2 3 and 0 3 4 4: an odd triangle repeats its last one. Fewer than three give nothing.
    for (size_t i = 1; i + 1 < kept.size(); i += 2) {
      const size_t last = std::min(i + 2, kept.size() - 1);
      geometry_.vertices.insert(geometry_.vertices.end(),
                                {kept[0], kept[i], kept[i + 1], kept[last]});
    }
  }
}

}  // namespace vorn
