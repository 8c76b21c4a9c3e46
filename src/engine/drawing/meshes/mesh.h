// Triangles. Read and write the lists as you like, and then say Changed(). A file makes one of
// shapes; see shapes.h.
#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <vector>

#include "engine/assets/asset.h"
#include "engine/drawing/gpu/gpu_copy.h"
#include "engine/drawing/serial.h"
#include "foundation/math/color.h"
#include "foundation/math/geometry.h"
#include "foundation/math/vector2.h"

namespace vorn {

inline constexpr std::array<Vector2, 4> kQuadCorners{
    {{0, 0}, {0, 1}, {1, 1}, {1, 0}}};  // clockwise

// A value: `static_cast<MeshData&>(copy) = original` copies a mesh.
struct MeshData {
  static constexpr size_t kUvSets = 4;

  // Keeps the memory, so that filling it again allocates nothing.
  void Clear();
  // Of four vertices that go round clockwise, from this one on.
  void AddQuad(uint32_t firstVertex);
  // Adds the other's vertices, so moved, and its triangles: all of them, to the last part. A list
  // that only one of the two has is filled up. Bone numbers stay as they are.
  void Append(const MeshData& other, const Matrix4& pose = {});

  size_t PartCount() const { return partStarts.size() + 1; }
  std::span<const uint32_t> Part(size_t part) const;  // its stretch of `indices`

  // For each vertex. All but the positions may be empty.
  std::vector<Vector3> positions;
  std::vector<Vector3> normals;  // a vertex whose normal is zero ignores the light: it glows
  std::vector<Color> colors;     // white without
  std::array<std::vector<Vector2>, kUvSets> uvs;
  std::vector<uint16_t> bones;  // the one that it follows

  std::vector<uint32_t> indices;     // three for a triangle, clockwise seen from its front
  std::vector<uint32_t> partStarts;  // in `indices`, of the second part and on; each has a material
  std::vector<Matrix4> bindPoses;    // for each bone, into its space; without, they are in that
};

class Mesh : public Asset, public MeshData, public CopiedToGpu {
 public:
  // Works out the bounds, and has it sent to the Gpu again. Throws if the lists don't fit together.
  void Changed();
  uint32_t Version() const { return version_; }  // counts those

  BoundingBox bounds;  // what is culled by
  const uint32_t serial = NextSerial<Mesh>();

  void ReadXml(const Element& root) override;

 private:
  uint32_t version_ = 0;
};

// It turns a mesh inside out.
bool IsMirroring(const Matrix4& pose);
// What keeps normals at right angles to their faces under that pose. It changes their length.
Matrix4 PoseOfNormals(const Matrix4& pose);

}  // namespace vorn
