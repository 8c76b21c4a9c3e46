/*
 * Keeps a mesh in a vertex array with three buffers, for vertices, indices and instances. Draw
 * creates them at first use, uploads the mesh when the copy is stale, sends the instances anew
 * each time and draws one part. The vertex lists lie one after another in one buffer. The vertex
 * array has to be bound before anything else, as it remembers the attributes and the index buffer.
 */
#include "engine/drawing/gpu/gl_mesh.h"

#include <algorithm>
#include <stdexcept>
#include <utility>

#include "engine/drawing/meshes/mesh.h"

namespace vorn {
namespace {

const void* BufferOffset(size_t bytes) {
  return reinterpret_cast<const void*>(bytes);
}

// [bytes] between the starts of two lists. Mesa makes one of lists that lie closer together, and
// llvmpipe then compiles the vertex stage anew for every number of vertices.
constexpr size_t kLeastDistance = 2048;

// Calls visit(attribute, list) for each list of the vertices.
void ForEachList(const Mesh& mesh, auto visit) {
  visit(kPositionAttribute, std::span(mesh.positions));
  visit(kNormalAttribute, std::span(mesh.normals));
  visit(kColorAttribute, std::span(mesh.colors));
  for (GLuint set = 0; set < Mesh::kUvSets; ++set) {
    visit(kFirstUvAttribute + set, std::span(mesh.uvs[set]));
  }
}

}  // namespace

GlMesh::~GlMesh() {
  if (!context) return;
  glDeleteVertexArrays(1, &array_);
  glDeleteBuffers(kBufferCount, buffers_);
}

void GlMesh::Create() {
  glGenVertexArrays(1, &array_);
  glGenBuffers(kBufferCount, buffers_);
  glBindVertexArray(array_);
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, buffers_[kIndices]);
  glBindBuffer(GL_ARRAY_BUFFER, buffers_[kInstances]);
  static_assert(sizeof(Gpu::Instance) == 5 * sizeof(Vector4));
  for (GLuint attribute = kFirstPoseAttribute; attribute <= kTintAttribute; ++attribute) {
    glEnableVertexAttribArray(attribute);
    // A mat4 takes four attributes in a row, so the pose lies at bytes 0 to 63 of an instance and
    // the tint at 64.
    glVertexAttribPointer(attribute, 4, GL_FLOAT, GL_FALSE, sizeof(Gpu::Instance),
                          BufferOffset((attribute - kFirstPoseAttribute) * sizeof(Vector4)));
    // Moves on once for each instance instead of each vertex.
    glVertexAttribDivisor(attribute, 1);
  }
}

void GlMesh::Upload(const Mesh& mesh) {
  size_t size = 0, offset = 0;
  const auto room = [](auto list) {
    // An empty list takes no room, one of 300 bytes takes 2048 and one of 5000 takes 5000. The sum
    // and the offsets must both use this, or the last list would run past the buffer.
    return list.empty() ? 0 : std::max(list.size_bytes(), kLeastDistance);
  };
  ForEachList(mesh, [&](GLuint, auto list) { size += room(list); });
  glBindBuffer(GL_ARRAY_BUFFER, buffers_[kVertices]);
  glBufferData(GL_ARRAY_BUFFER, size, nullptr, GL_DYNAMIC_DRAW);
  ForEachList(mesh, [&](GLuint attribute, auto list) {
    // The attribute may still be on from an earlier upload and would read at its old offset.
    if (list.empty()) return glDisableVertexAttribArray(attribute);
    glBufferSubData(GL_ARRAY_BUFFER, offset, list.size_bytes(), list.data());
    glEnableVertexAttribArray(attribute);
    // The number of floats in an element: 3 for one of 12 bytes.
    glVertexAttribPointer(attribute, list.size_bytes() / list.size() / sizeof(float), GL_FLOAT,
                          GL_FALSE, 0, BufferOffset(offset));
    offset += room(list);
  });
  glBufferData(GL_ELEMENT_ARRAY_BUFFER, std::span(mesh.indices).size_bytes(), mesh.indices.data(),
               GL_DYNAMIC_DRAW);
  indexCount_ = mesh.indices.size();
}

void GlMesh::Draw(const Mesh& mesh, size_t part, std::span<const Gpu::Instance> instances) {
  if (!array_) Create();
  glBindVertexArray(array_);
  if (std::exchange(isStale, false)) Upload(mesh);
  // The part is measured in the mesh's indices but drawn from the uploaded ones, so their counts
  // must agree.
  if (indexCount_ != mesh.indices.size()) throw std::logic_error("A mesh wasn't told it Changed.");
  // This value belongs to the context and not to the vertex array, so it is set for each draw.
  if (mesh.colors.empty()) glVertexAttrib4f(kColorAttribute, 1, 1, 1, 1);
  glBindBuffer(GL_ARRAY_BUFFER, buffers_[kInstances]);
  // New storage for the same buffer, so the pointers that Create has set still hold.
  glBufferData(GL_ARRAY_BUFFER, instances.size_bytes(), instances.data(), GL_STREAM_DRAW);
  const std::span<const uint32_t> indices = mesh.Part(part);
  // The part's start in bytes: if it begins at index 6, that is 24.
  glDrawElementsInstanced(GL_TRIANGLES, indices.size(), GL_UNSIGNED_INT,
                          BufferOffset((indices.data() - mesh.indices.data()) * sizeof(uint32_t)),
                          instances.size());
}

}  // namespace vorn
