// The faces of the plain solids that shapes.h offers: white, each with vertices and a normal of its
// own.
#pragma once

#include <vector>

#include "engine/drawing/meshes/mesh.h"

namespace vorn {

// A closed line on the ground, as x and z.
using Outline = std::vector<Vector2>;
Outline RegularOutline(int sides, float radius);  // a side looks along z
Outline RectangleOutline(Vector2 size);

// How an outline rises from y = 0.
struct Rise {
  Vector3 TopOf(Vector2 point) const {
    return {point.x * taper.x + lean.x, height, point.y * taper.y + lean.y};
  }

  float height = 1;
  Vector2 taper{1, 1};
  Vector2 lean;
  bool hasBottom = true;
  bool hasTop = true;
};

// Throws Mistake for an outline that crosses itself.
MeshData Extruded(Outline outline, const Rise& rise);
MeshData RingSolid(int sides, float radius, float innerRadius, const Rise& rise);
MeshData SphereSolid(int sides, float radius, bool upperHalf, bool hasBottom);
// Facing up, a quad for each cell, row after row, with UVs from 0 to 1 over the whole.
MeshData GridOfQuads(Vector2 size, int columns, int rows);

}  // namespace vorn
