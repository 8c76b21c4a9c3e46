/*
 * Joins triangle lists under a pose and checks that they fit together. Append moves the positions,
 * turns the normals by PoseOfNormals and asks IsMirroring whether the triangles must be wound the
 * other way. Whoever fills the lists of a Mesh calls Changed afterwards, which checks them, works
 * out the bounds and marks the Gpu's copy stale. ReadXml goes the same way, through a ShapeBuilder
 * whose Fill ends in Changed.
 */
#include "engine/drawing/meshes/mesh.h"

#include <algorithm>
#include <stdexcept>

#include "engine/drawing/meshes/shapes.h"
#include "engine/templates/expansion.h"
#include "engine/templates/reading.h"

namespace vorn {
namespace {

// Where a pose takes the three axes.
std::array<Vector3, 3> AxesOf(const Matrix4& pose) {
  const auto& [x, y, z, translation] = pose.columns;
  return {{{x.x, x.y, x.z}, {y.x, y.y, y.z}, {z.x, z.y, z.z}}};
}

// The list stays empty only if both are; otherwise the side without values gets the filler, so
// that there is one entry for each vertex. Four vertices without colours and three with them give
// four whites, then the three.
template <class T>
void AppendPerVertex(std::vector<T>& list, size_t before, const std::vector<T>& more, size_t after,
                     T filler = {}) {
  if (list.empty() && more.empty()) return;
  list.resize(before, filler);
  list.insert(list.end(), more.begin(), more.end());
  list.resize(after, filler);
}

}  // namespace

REGISTER_ASSET(Mesh, "shapes");

bool IsMirroring(const Matrix4& pose) {
  const auto [x, y, z] = AxesOf(pose);
  return Dot(Cross(x, y), z) < 0;
}

// The cross products are the inverse transpose times the determinant, so a flattened pose needs no
// division by zero. For the scale 2 1 1 their lengths are 1, 2 and 2, which become 0.2, 0.4 and
// 0.4.
Matrix4 PoseOfNormals(const Matrix4& pose) {
  const auto [x, y, z] = AxesOf(pose);
  const std::array axes{Cross(y, z), Cross(z, x), Cross(x, y)};
  // A tiny pose must not make them too short to have a direction.
  const float size = Magnitude(axes[0]) + Magnitude(axes[1]) + Magnitude(axes[2]);
  Matrix4 ofNormals;
  for (size_t i = 0; i < axes.size() && size > 0; ++i) {
    // Mirroring turns the sign of the cross products, and the negative size turns it back.
    const Vector3 axis = axes[i] / (IsMirroring(pose) ? -size : size);
    ofNormals.columns[i] = {axis.x, axis.y, axis.z, 0};
  }
  return ofNormals;
}

void MeshData::Clear() {
  positions.clear();
  normals.clear();
  colors.clear();
  for (auto& set : uvs) set.clear();
  bones.clear();
  indices.clear();
  partStarts.clear();
  bindPoses.clear();
}

void MeshData::AddQuad(uint32_t firstVertex) {
  for (const uint32_t corner : {0, 1, 2, 0, 2, 3}) indices.push_back(firstVertex + corner);
}

void MeshData::Append(const MeshData& other, const Matrix4& pose) {
  const size_t before = positions.size(), after = before + other.positions.size();
  for (const Vector3 position : other.positions) positions.push_back(pose.TransformPoint(position));
  AppendPerVertex(normals, before, other.normals, after);
  AppendPerVertex(colors, before, other.colors, after, kWhite);
  AppendPerVertex(bones, before, other.bones, after);
  for (size_t set = 0; set < kUvSets; ++set) {
    AppendPerVertex(uvs[set], before, other.uvs[set], after);
  }

  const Matrix4 ofNormals = PoseOfNormals(pose);
  for (size_t i = before; i < normals.size(); ++i) {
    normals[i] = Normalized(ofNormals.TransformVector(normals[i]));
  }

  const bool mirrors = IsMirroring(pose);
  const size_t firstIndex = indices.size();
  for (const uint32_t index : other.indices) indices.push_back(index + before);
  // A mirrored triangle would run anticlockwise; swapping two corners of each new one keeps its
  // front outside.
  for (size_t i = firstIndex; mirrors && i + 2 < indices.size(); i += 3) {
    std::swap(indices[i + 1], indices[i + 2]);
  }
}

// With partStarts {6} and 18 indices, part 0 is the first 6 and part 1 the other 12. Part 2
// throws, from at().
std::span<const uint32_t> MeshData::Part(size_t part) const {
  const size_t start = part == 0 ? 0 : partStarts.at(part - 1);
  const size_t end = part < partStarts.size() ? partStarts[part] : indices.size();
  return std::span(indices).subspan(start, end - start);
}

void Mesh::Changed() {
  const size_t count = positions.size();
  const auto fits = [&](const auto& list) { return list.empty() || list.size() == count; };
  if (!fits(normals) || !fits(colors) || !fits(bones) || !std::ranges::all_of(uvs, fits) ||
      std::ranges::any_of(indices, [&](uint32_t index) { return index >= count; }) ||
      !std::ranges::is_sorted(partStarts) ||
      (!partStarts.empty() && partStarts.back() > indices.size())) {
    // Emptied first, so that no index past the vertices outlives the throw.
    Clear();
    throw std::logic_error("The lists of a mesh don't fit together.");
  }
  bounds = {};
  for (const Vector3 position : positions) bounds.Include(position);
  ++version_;
  MarkGpuCopyStale();
}

void Mesh::ReadXml(const Element& root) {
  Element shapes = Expand(root);
  shapes.name = "shapes";  // in place it is named like the setting
  Reading reading(*this);
  ShapeBuilder builder;
  builder.Add(shapes, reading);
  builder.Fill(*this);
}

}  // namespace vorn
