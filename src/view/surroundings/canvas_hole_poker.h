// Lets buildings' baseplates into the ground: it cuts their tiles out of the ground's mesh, merges
// the plates in, and carries the ground's texture coordinates on across them.
#pragma once

#include <cstdint>
#include <map>
#include <set>
#include <utility>
#include <vector>

#include "engine/drawing/renderers/mesh_renderer.h"

namespace vorn {

class TileEntity;

// The ground needs triangles that keep to their tiles, and vertices at the tiles' corners.
class CanvasHolePoker : public Component {
 public:
  // The mesh lies where `placement` is, but at height 0. It stays until it is removed or its
  // world ends; a building that is being dragged leaves the ground whole. Changes show in the next
  // frame.
  void AddBaseplate(const SceneObject& placement, const Mesh* mesh, TileEntity& building);
  void RemoveBaseplate(const SceneObject& placement);
  void Repoke() { dirty_ = true; }

  void Declare(Settings& settings) override;

 private:
  using GridPoint = std::pair<int32_t, int32_t>;  // a tile, or its corner of the lowest x and y

  struct Baseplate {
    Handle<const SceneObject> placement;
    Handle<const Mesh> mesh;
    const TileEntity* building;
    std::vector<Subscription> subscriptions = {};
  };

  void OnCreated() override;
  void OnFrame() override;

  Matrix4 GroundToScene() const;
  void IndexGround();
  void RepokeNow();
  void CollectTrianglesUnder(const TileEntity& building, std::set<size_t>& triangles) const;
  MeshData PrepareExtraMesh(const Baseplate& plate) const;
  void ContinueUvs(MeshData& plate, size_t vertex, Vector3 inScene) const;

  Handle<MeshRenderer> ground_;
  MeshData original_;
  std::map<GridPoint, std::vector<size_t>> trianglesByTile_;  // where each starts in the indices
  std::map<GridPoint, size_t> vertexByCorner_;                // the nearest
  std::vector<Baseplate> baseplates_;
  bool dirty_ = false;
};

}  // namespace vorn
