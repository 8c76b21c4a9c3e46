/*
 * Builds solids out of flat faces that share no vertices, so that each can have its own normal.
 * Outlines lie on the ground and are made clockwise first, because the walls, the lids and the
 * cutting into triangles all take their direction from that. AddWalls joins an outline to its
 * raised copy, and AddLids closes the top and the bottom with triangles given by number. A sphere
 * is stacked from bands instead, and a grid is laid out cell by cell.
 */
#include "engine/drawing/meshes/solids.h"

#include <algorithm>
#include <numbers>
#include <numeric>

#include "engine/templates/element.h"
#include "foundation/math/trigonometry.h"

namespace vorn {
namespace {

constexpr float kHalfTurn = std::numbers::pi_v<float>;

Vector3 OnGround(Vector2 point) {
  return {point.x, 0, point.y};
}

// Convex and clockwise. Corners that fall together count once, so a cone's side is a triangle.
void AddFace(MeshData& mesh, std::vector<Vector3> corners) {
  // unique() only compares neighbours, so the last corner is held against the first separately.
  corners.erase(std::unique(corners.begin(), corners.end(), NearlyEqual), corners.end());
  if (NearlyEqual(corners.front(), corners.back())) corners.pop_back();
  if (corners.size() < 3) return;
  const Vector3 normal = Cross(corners[1] - corners[0], corners.back() - corners[0]);
  // Without an area there is no direction, and the division below would be by zero.
  if (SqrMagnitude(normal) == 0) return;
  const auto first = static_cast<uint32_t>(mesh.positions.size());
  mesh.positions.insert(mesh.positions.end(), corners.begin(), corners.end());
  // Fills only the new vertices, provided that the normals were as many as the positions before.
  mesh.normals.resize(mesh.positions.size(), normal / Magnitude(normal));
  for (uint32_t i = 2; i < corners.size(); ++i) {
    mesh.indices.insert(mesh.indices.end(), {first, first + i - 1, first + i});
  }
}

// Positive if the way from a over b to c turns clockwise, seen from above.
float TurnAt(Vector2 a, Vector2 b, Vector2 c) {
  return Cross(OnGround(b - a), OnGround(c - a)).y;
}

// Adds up the signed triangles from the first corner. Where the outline bends inwards they count
// negative, so the sum has the right sign for any shape that doesn't cross itself.
void MakeClockwise(Outline& outline) {
  float area = 0;
  for (size_t i = 2; i < outline.size(); ++i)
    area += TurnAt(outline[0], outline[i - 1], outline[i]);
  if (area < 0) std::ranges::reverse(outline);
}

// Cuts off one corner after another that has no other within it.
std::vector<uint32_t> TrianglesWithin(const Outline& outline) {
  std::vector<uint32_t> left(outline.size()), triangles;
  std::iota(left.begin(), left.end(), 0);
  for (size_t i = 0, tries = 0; left.size() > 2; ++i) {
    // Counts the failures since the last cut: once every corner left has been tried in vain, going
    // round again would never end.
    if (++tries > left.size()) throw Mistake("the outline crosses itself");
    const std::array<uint32_t, 3> ear{left[i % left.size()], left[(i + 1) % left.size()],
                                      left[(i + 2) % left.size()]};
    const Vector2 a = outline[ear[0]], b = outline[ear[1]], c = outline[ear[2]];
    const auto isWithin = [&](uint32_t other) {
      const Vector2 p = outline[other];
      // Corners are told apart by place, not by number, so one that lies exactly on a corner of
      // the ear doesn't block it. One on its edge does.
      return p != a && p != b && p != c && TurnAt(a, b, p) >= 0 && TurnAt(b, c, p) >= 0 &&
             TurnAt(c, a, p) >= 0;
    };
    const float turn = TurnAt(a, b, c);
    // A corner that bends inwards can't be cut off yet. One on a straight line has no area: it
    // goes without a triangle.
    if (turn < 0 || (turn > 0 && std::ranges::any_of(left, isWithin))) continue;
    if (turn > 0) triangles.insert(triangles.end(), ear.begin(), ear.end());
    std::erase(left, ear[1]);
    tries = 0;
  }
  return triangles;
}

// They face outwards for a clockwise outline.
void AddWalls(MeshData& mesh, const Outline& outline, const Rise& rise) {
  if (rise.height == 0) return;
  for (size_t i = 0; i < outline.size(); ++i) {
    const Vector2 a = outline[i], b = outline[(i + 1) % outline.size()];
    AddFace(mesh, {OnGround(a), OnGround(b), rise.TopOf(b), rise.TopOf(a)});
  }
}

// `triangles` are clockwise seen from above.
void AddLids(MeshData& mesh, const Outline& points, const std::vector<uint32_t>& triangles,
             const Rise& rise) {
  MeshData lid{.indices = triangles};
  lid.normals.resize(points.size(), kViewUp);
  // A top that has shrunk to a point or a line has no area.
  if (rise.hasTop && rise.taper.x != 0 && rise.taper.y != 0) {
    for (const Vector2 point : points) lid.positions.push_back(rise.TopOf(point));
    mesh.Append(lid);
  }
  // At height 0 both lids would lie in the same place, so only the top one is made.
  if (rise.hasBottom && rise.height != 0) {
    lid.positions.clear();
    for (const Vector2 point : points) lid.positions.push_back(OnGround(point));
    // Flipping y leaves points on the ground where they are, but turns the normals down and makes
    // Append wind the triangles the other way.
    mesh.Append(lid, Matrix4::Pose({}, {}, {1, -1, 1}));
  }
}

}  // namespace

Outline RegularOutline(int sides, float radius) {
  Outline outline;
  for (int i = 0; i < sides; ++i) {
    // Starts half a step off z, so that a side faces it: four sides have corners at 45, 135, 225
    // and 315 degrees.
    const float angle = (2 * i + 1) * kHalfTurn / sides;
    outline.push_back(Vector2{Sin(angle), Cos(angle)} * radius);
  }
  return outline;
}

Outline RectangleOutline(Vector2 size) {
  const auto [x, z] = size / 2;
  return {{-x, -z}, {-x, z}, {x, z}, {x, -z}};
}

MeshData Extruded(Outline outline, const Rise& rise) {
  MakeClockwise(outline);
  MeshData mesh;
  AddWalls(mesh, outline, rise);
  AddLids(mesh, outline, TrianglesWithin(outline), rise);
  return mesh;
}

MeshData RingSolid(int sides, float radius, float innerRadius, const Rise& rise) {
  Outline points = RegularOutline(sides, radius);
  const Outline inner = RegularOutline(sides, innerRadius);
  MeshData mesh;
  AddWalls(mesh, points, rise);
  // Backwards, so that these walls face the hole.
  AddWalls(mesh, {inner.rbegin(), inner.rend()}, rise);

  // Only after the walls, which would otherwise run round both circles as one line.
  points.insert(points.end(), inner.begin(), inner.end());
  std::vector<uint32_t> triangles;
  for (uint32_t i = 0, count = sides; i < count; ++i) {
    const uint32_t next = (i + 1) % count;
    // The inner corners are numbered from `count` on. With 4 sides, the last pair is 3 0 4 and 3 4
    // 7, which closes the ring.
    triangles.insert(triangles.end(), {i, next, count + next, i, count + next, count + i});
  }
  AddLids(mesh, points, triangles, rise);
  return mesh;
}

MeshData SphereSolid(int sides, float radius, bool upperHalf, bool hasBottom) {
  const Outline equator = RegularOutline(sides, radius);
  // About a quarter of the sides, so that the faces come out roughly square: 8 sides give 2 bands
  // of 45 degrees.
  const int bands = std::max(1, (sides + 2) / 4);  // from the equator to a pole
  const auto at = [&](int side, int band) {
    const float angle = band * kHalfTurn / 2 / bands;
    // Exactly 0 at a pole, where a rounded cosine might not be, so that AddFace sees one corner
    // there and makes a triangle.
    const float width = std::abs(band) == bands ? 0 : Cos(angle);
    return OnGround(equator[side % sides] * width) + kViewUp * (radius * Sin(angle));
  };
  MeshData mesh;
  for (int band = upperHalf ? 0 : -bands; band < bands; ++band) {
    for (int i = 0; i < sides; ++i) {
      AddFace(mesh, {at(i, band), at(i + 1, band), at(i + 1, band + 1), at(i, band + 1)});
    }
  }
  // The default height of 1 only gets past the test in AddLids; the bottom lid doesn't use it.
  if (upperHalf && hasBottom) AddLids(mesh, equator, TrianglesWithin(equator), {.hasTop = false});
  return mesh;
}

MeshData GridOfQuads(Vector2 size, int columns, int rows) {
  MeshData mesh;
  for (int cell = 0; cell < columns * rows; ++cell) {
    // Comes before the corners, while the size is still the number of the first.
    mesh.AddQuad(static_cast<uint32_t>(mesh.positions.size()));
    for (const Vector2 corner : kQuadCorners) {
      // The row needs the whole-number division. In 3 columns and 2 rows, cell 4 is column 1 of
      // row 1, and its corner 1 1 gets the UV 2/3, 1.
      const Vector2 uv{(cell % columns + corner.x) / columns, (cell / columns + corner.y) / rows};
      mesh.positions.push_back({(uv.x - 0.5f) * size.x, 0, (uv.y - 0.5f) * size.y});
      mesh.normals.push_back(kViewUp);
      mesh.uvs[0].push_back(uv);
    }
  }
  return mesh;
}

}  // namespace vorn
