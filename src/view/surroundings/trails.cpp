// The trails of an island. They are drawn for a castle in its middle, where they meet. For one that
// stands elsewhere they are bent towards it, and still leave the field at the same places.
#include <algorithm>

#include "engine/drawing/renderers/mesh_renderer.h"
#include "engine/scene/scene_object.h"
#include "engine/templates/component_class.h"
#include "sim/world/entity/tile_entity.h"
#include "sim/world/tile_world.h"
#include "sim/world/world_entities.h"
#include "view/world/world_dependent.h"

namespace vorn {
namespace {

class Trails : public WorldDependent {
 private:
  void OnFrame() override {
    const TileEntity* castle = World() ? World()->Entities().FindCastle() : nullptr;
    auto* renderer = Object().Get<MeshRenderer>();
    if (!castle || !renderer) return;
    const Vector2 middle = ToVector2(SwapYZ(Object().Position()));
    const Vector2 meeting = ToVector2(castle->CenterPosition()) - middle;
    if (meeting == meeting_) return;
    meeting_ = meeting;
    Bend(*renderer);
  }

  void Bend(MeshRenderer& renderer) {
    if (drawn_.empty()) drawn_ = renderer.mesh->positions;
    Mesh& mesh = renderer.OwnMesh();
    for (size_t i = 0; i < drawn_.size(); ++i) {
      const Vector2 shift = meeting_ * ShareOfShift(ToVector2(SwapYZ(drawn_[i])));
      mesh.positions[i] = drawn_[i] + SwapYZ(ToVector3(shift));
    }
    mesh.Changed();
  }

  // Whole for the place where they meet, nothing where they leave the field.
  static float ShareOfShift(Vector2 fromMiddle) {
    constexpr float kPlace = 4, kField = 22;  // [tiles]
    return std::clamp((kField - Magnitude(fromMiddle)) / (kField - kPlace), 0.0f, 1.0f);
  }

  std::vector<Vector3> drawn_;
  Vector2 meeting_;  // from the island's middle
};

REGISTER_COMPONENT(Trails);

}  // namespace
}  // namespace vorn
