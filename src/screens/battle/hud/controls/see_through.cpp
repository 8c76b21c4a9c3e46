// Fades a widget while one of the attacker's troops is behind it, so that nobody fights unseen.

#include <algorithm>

#include "engine/templates/settings.h"
#include "engine/widgets/widget.h"
#include "sim/world/entity/entity_owner.h"
#include "sim/world/entity/entity_status.h"
#include "sim/world/entity/tile_entity.h"
#include "sim/world/tile_world.h"
#include "sim/world/world_entities.h"
#include "view/world/tile_view_utils.h"
#include "view/world/world_dependent.h"

namespace vorn {

class SeeThrough : public WorldDependent {
 public:
  void Declare(Settings& settings) override {
    WorldDependent::Declare(settings);
    settings.Add("alpha", alpha_);
  }

 private:
  void OnFrame() override {
    constexpr float kFadePerSecond = 3;
    auto* widget = Object().Get<Widget>();
    if (!widget || !World()) return;
    const float goal = CoversTroop(*widget) ? alpha_ : 1;
    const float step = kFadePerSecond * SceneClock().UnscaledDeltaTime();
    // Moves by one step at most, and not past the goal: at 3 per second the way from 1 to 0.5
    // takes a sixth of a second, in steps of 0.05 at 60 frames per second.
    widget->SetAlpha(std::clamp(goal, widget->Alpha() - step, widget->Alpha() + step));
  }

  bool CoversTroop(const Widget& widget) const {
    constexpr Vector3 kToItsChest{0, 1, 0};
    constexpr Vector2 kHalfTroop{24, 24};  // [units] round its chest
    const Rect covered = widget.LocalRect();
    // Widened by half a troop on each side, so that testing one point does for the whole body: a
    // chest 20 units beyond the edge still counts, one 30 units beyond doesn't.
    const Rect rect = Rect::Between(covered.Min() - kHalfTroop, covered.Max() + kHalfTroop);
    const Matrix4 toLocal = Object().WorldToLocal();
    return std::ranges::any_of(World()->Entities().All(), [&](const TileEntity* entity) {
      if (!entity->IsUnit() || &entity->Owner() != World()->OffensiveOwner() ||
          !entity->Status().Alive()) {
        return false;
      }
      // The rectangle is in the widget's own units, so the troop's place must be brought from the
      // model through the view and the UI into them.
      const Vector3 seen = TileViewUtils::ModelToView(entity->CenterPosition()) + kToItsChest;
      const Vector3 place =
          toLocal.TransformPoint(TileViewUtils::UIPositionFromWorldView(seen, Object()));
      return rect.Contains({place.x, place.y});
    });
  }

  float alpha_ = 0.5f;
};

REGISTER_COMPONENT(SeeThrough);

}  // namespace vorn
