/*
 * Rebuilds the ground's mesh whenever the plates in it change. Adding, removing or moving a plate
 * only sets dirty_; the next OnFrame then makes the mesh anew from original_, without the
 * triangles under the plates and with the plates' own appended. The first rebuild indexes the
 * ground by tile and by tile corner, and later ones look up triangles and texture coordinates
 * there. All lookups are in scene space, with its x and z as the tile's x and y.
 */
#include "view/surroundings/canvas_hole_poker.h"

#include <algorithm>
#include <array>

#include "engine/scene/scene_object.h"
#include "engine/templates/settings.h"
#include "foundation/logging/logger.h"
#include "sim/world/buildings/entity_selectable.h"
#include "sim/world/entity/entity_position.h"
#include "sim/world/entity/tile_entity.h"

namespace vorn {
namespace {

constexpr int32_t kUnreadableMeshError = 61;

// Its pose in the scene, had `anchor` been put down to height 0.
Matrix4 Grounded(const SceneObject& object, const SceneObject& anchor) {
  Matrix4 pose = object.LocalToWorld();
  // Column 3 holds the translation. An object at height 5 whose anchor is at 2 ends up at 3.
  pose.columns[3].y -= anchor.Position().y;
  return pose;
}

bool IsDragged(const TileEntity& building) {
  return building.Selectable() && building.Selectable()->Moving();
}

}  // namespace

REGISTER_COMPONENT(CanvasHolePoker);

void CanvasHolePoker::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("ground", ground_);
}

void CanvasHolePoker::OnCreated() {
  if (ground_ && ground_->mesh) return;
  Logger::Error(kUnreadableMeshError, "Mesh should be readable", Object().Path());
}

void CanvasHolePoker::AddBaseplate(const SceneObject& placement, const Mesh* mesh,
                                   TileEntity& building) {
  // The building is kept as a bare pointer, so it must outlive the plate's entry, unless the
  // placement is gone first: RepokeNow checks that before it looks at the building.
  Baseplate plate{&placement, mesh, &building};
  const auto repoke = [this](const auto&...) { Repoke(); };
  plate.subscriptions.push_back(building.Position().moved.Subscribe(repoke));
  if (EntitySelectable* selectable = building.Selectable()) {
    plate.subscriptions.push_back(selectable->finishedMoving.Subscribe(repoke));
    plate.subscriptions.push_back(selectable->cancelledMoving.Subscribe(repoke));
  }
  plate.subscriptions.push_back(building.World().ending.Subscribe([this, &building] {
    Repoke();
    std::erase_if(baseplates_, [&](const Baseplate& one) { return one.building == &building; });
  }));
  baseplates_.push_back(std::move(plate));
  Repoke();
}

void CanvasHolePoker::RemoveBaseplate(const SceneObject& placement) {
  // Takes out every plate at this placement, and their subscriptions with them.
  std::erase_if(baseplates_, [&](const Baseplate& one) { return one.placement == &placement; });
  Repoke();
}

void CanvasHolePoker::OnFrame() {
  // Several changes before a frame cost one rebuild. The flag is cleared even if there is no
  // ground mesh to work on.
  if (std::exchange(dirty_, false) && ground_ && ground_->mesh) RepokeNow();
}

Matrix4 CanvasHolePoker::GroundToScene() const {
  return Grounded(ground_->Object(), Object());
}

void CanvasHolePoker::IndexGround() {
  // The copy has to be taken before the first cut. The index holds for the ground's pose at this
  // moment, so the ground must not shift along x or z later.
  original_ = *ground_->mesh;
  const Matrix4 toScene = GroundToScene();
  const auto inScene = [&](size_t vertex) {
    return ToVector2(SwapYZ(toScene.TransformPoint(original_.positions[vertex])));
  };
  for (size_t start = 0; start < original_.indices.size(); start += 3) {
    BoundingBox box;
    for (size_t i = start; i < start + 3; ++i)
      box.Include(ToVector3(inScene(original_.indices[i])));
    // A triangle belongs to the tile that holds the centre of its box. With corners (2, 3), (3, 3)
    // and (2, 4) the centre is (2.5, 3.5), so it goes to tile (2, 3), as does the other half of
    // that square.
    trianglesByTile_[{FloorToInt(box.Center().x), FloorToInt(box.Center().y)}].push_back(start);
  }
  for (size_t vertex = 0; vertex < original_.positions.size(); ++vertex) {
    const Vector2 point = inScene(vertex);
    const TilePosition corner{RoundToEvenInt(point.x), RoundToEvenInt(point.y)};
    // The first vertex near a corner takes the entry, and a closer one replaces it: for corner (2,
    // 3), a vertex at (2.02, 3) displaces one at (2.1, 3).
    size_t& nearest = vertexByCorner_.try_emplace({corner.x, corner.y}, vertex).first->second;
    if (Distance(point, corner.ToVector2()) < Distance(inScene(nearest), corner.ToVector2())) {
      nearest = vertex;
    }
  }
}

// Always from the ground as it was loaded, so that cuts don't add up.
void CanvasHolePoker::RepokeNow() {
  if (original_.positions.empty()) IndexGround();
  std::vector<const Baseplate*> lying;
  std::set<size_t> cut;
  for (const Baseplate& plate : baseplates_) {
    // Skipped plates cut nothing, so the ground is whole again where they lay.
    if (!plate.placement || IsDragged(*plate.building)) continue;
    lying.push_back(&plate);
    CollectTrianglesUnder(*plate.building, cut);
  }

  Mesh& mesh = ground_->OwnMesh();
  // Replaces only the MeshData part of the mesh, which brings back all triangles that were cut
  // before.
  static_cast<MeshData&>(mesh) = original_;
  if (!lying.empty()) {
    mesh.partStarts.clear();
    mesh.indices.clear();
    for (size_t i = 0; i < original_.indices.size(); ++i) {
      // Rounds down to the triangle's first index, which is what the set holds: 7 gives 6.
      // Vertices are left in place, since the remaining indices count on their positions.
      if (!cut.contains(i - i % 3)) mesh.indices.push_back(original_.indices[i]);
    }
    for (const Baseplate* plate : lying) mesh.Append(PrepareExtraMesh(*plate));
  }
  mesh.Changed();
}

void CanvasHolePoker::CollectTrianglesUnder(const TileEntity& building,
                                            std::set<size_t>& triangles) const {
  const EntityPosition& position = building.Position();
  // Floor comes before the truncation for the sake of negative places: -0.5 must give tile -1, as
  // in IndexGround, where truncation alone would give 0.
  const TilePosition first = TilePosition::Truncated(Floor(position.TopLeft()));
  for (int32_t y = first.y; y < first.y + position.TileHeight(); ++y) {
    for (int32_t x = first.x; x < first.x + position.TileWidth(); ++x) {
      if (const auto found = trianglesByTile_.find({x, y}); found != trianglesByTile_.end()) {
        triangles.insert(found->second.begin(), found->second.end());
      } else {
        Logger::Warn("No triangles found for index", TilePosition{x, y});
      }
    }
  }
}

// In the ground's space.
MeshData CanvasHolePoker::PrepareExtraMesh(const Baseplate& plate) const {
  // The tiles under such a plate are cut all the same, so nothing fills them.
  if (!plate.mesh) {
    Logger::Error(kUnreadableMeshError, "Mesh should be readable", plate.placement->Path());
    return {};
  }
  const Matrix4 toScene = Grounded(*plate.placement, *plate.placement);
  MeshData prepared;
  // Read from the right: from the plate into the scene, then from there into the ground's space.
  prepared.Append(*plate.mesh, Inverse(GroundToScene()) * toScene);
  for (size_t set = 0; set < MeshData::kUvSets; ++set) {
    // ContinueUvs writes by index into each set that the ground has, so these need their full size
    // even if the plate came without them.
    if (!original_.uvs[set].empty()) prepared.uvs[set].resize(prepared.positions.size());
  }
  for (size_t vertex = 0; vertex < prepared.positions.size(); ++vertex) {
    ContinueUvs(prepared, vertex, toScene.TransformPoint(plate.mesh->positions[vertex]));
  }
  return prepared;
}

// Blends the texture coordinates of the tile's four corners by the place within it. At (4.25, 7.5)
// the tile is (4, 7) and the shares are 0.25 and 0.5; between u 0.4 and 0.5 along x that gives
// 0.425. A point right on x = 6 counts to tile 6 and asks for corners at 7 too, so the ground has
// to reach past the plate's far edge.
void CanvasHolePoker::ContinueUvs(MeshData& plate, size_t vertex, Vector3 inScene) const {
  const TilePosition tile{FloorToInt(inScene.x), FloorToInt(inScene.z)};
  constexpr std::array<TilePosition, 4> kSteps{{{0, 0}, {1, 0}, {0, 1}, {1, 1}}};
  std::array<size_t, 4> corners{};
  for (size_t i = 0; i < corners.size(); ++i) {
    const TilePosition corner = tile + kSteps[i];
    const auto found = vertexByCorner_.find({corner.x, corner.y});
    // The vertex then keeps the coordinates it has, in all sets.
    if (found == vertexByCorner_.end()) return Logger::Warn("Missing vertex index", corner);
    corners[i] = found->second;
  }
  const Vector2 within = Vector2{inScene.x, inScene.z} - tile.ToVector2();
  for (size_t set = 0; set < MeshData::kUvSets; ++set) {
    const std::vector<Vector2>& uvs = original_.uvs[set];
    if (uvs.empty()) continue;
    plate.uvs[set][vertex] = Lerp(Lerp(uvs[corners[0]], uvs[corners[1]], within.x),
                                  Lerp(uvs[corners[2]], uvs[corners[3]], within.x), within.y);
  }
}

}  // namespace vorn
