// The scene's service that is a square of side 1 round the origin, facing a camera that looks along
// z, with UVs from 0 to 1.
#pragma once

#include "engine/drawing/meshes/mesh.h"

namespace vorn {

struct UnitQuad : Mesh {
  UnitQuad() {
    uvs[0].assign(kQuadCorners.begin(), kQuadCorners.end());
    for (const Vector2 uv : uvs[0]) positions.push_back({uv.x - 0.5f, uv.y - 0.5f, 0});
    AddQuad(0);
    Changed();
  }
};

}  // namespace vorn
