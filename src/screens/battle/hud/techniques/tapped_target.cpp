#include "screens/battle/hud/techniques/tapped_target.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <vector>

#include "engine/widgets/widget.h"
#include "records/config/combat.h"
#include "screens/battle/hud/techniques/technique_aim.h"
#include "screens/battle/hud/techniques/technique_tap_controller.h"
#include "sim/world/entity/entity_position.h"
#include "sim/world/entity/entity_status.h"
#include "sim/world/entity/tile_entity.h"
#include "view/world/tile_view_utils.h"
#include "view/world/world_view.h"

namespace vorn {
namespace {

bool StandsAt(const TileEntity& entity, Vector3 ground) {
  const Vector3& center = entity.CenterPosition();
  return Distance(Vector2{center.x, center.y}, {ground.x, ground.y}) <
         entity.Position().PhysicalRadius();
}

// A healer's search passes over whoever stands right where it begins, the further the greater a
// threat he is.
Vector3 PointBeside(const TileEntity& target) {
  constexpr float kMargin = 0.1f;  // [tiles]
  return target.CenterPosition() + Vector3{std::sqrt(target.Status().threat) / 2 + kMargin, 0, 0};
}

}  // namespace

// A tap on the upper part of a target hits the ground far behind it. So from there it is followed
// back towards the camera, through the roof.
const TileEntity* FindTargetInSight(const TechniqueTapController& aim, Vector2 pixel) {
  constexpr float kPastRoof = 2.5f, kStep = 0.5f;  // [tiles] towards the camera
  const TileEntity* unit = aim.GetSelectedUnit();
  if (!unit) return nullptr;
  if (const TileEntity* marked = aim.FindTargetByMark(pixel)) return marked;

  const std::vector<TileEntity*> targets =
      GetValidTargetsForTroop(*unit, *aim.GetSelectedTechniqueTemplate());
  for (float nearer = 0; nearer <= kPastRoof; nearer += kStep) {
    const Vector3 point = WorldView::Current()->GetGroundPointFromScreen(pixel, nearer);
    const auto hit = std::ranges::find_if(
        targets, [&](const TileEntity* target) { return StandsAt(*target, point); });
    if (hit != targets.end()) return *hit;
  }
  return nullptr;
}

Vector3 AimedGround(const TechniqueTapController& aim, Vector2 pixel, Vector3 tapped) {
  const TileEntity* target = FindTargetInSight(aim, pixel);
  if (!target) return tapped;
  const config::AbilityTemplate* ability = aim.GetSelectedTechniqueTemplate()->abilityToCast();
  if (ability && ability->damagedTargetBias > 0) return PointBeside(*target);
  return StandsAt(*target, tapped) ? tapped : target->CenterPosition();
}

bool IsBehind(const TileEntity& target, const Widget& widget) {
  constexpr Vector2 kRoom{24, 24};                     // [units]
  constexpr std::array kHeights = {0.0f, 1.5f, 3.0f};  // [tiles] up to its mark
  const Rect covered = widget.LocalRect();
  const Rect rect = Rect::Between(covered.Min() - kRoom, covered.Max() + kRoom);
  const SceneObject& object = widget.Object();
  return std::ranges::any_of(kHeights, [&](float height) {
    const Vector3 seen = target.ProjectedViewPosition() + kViewUp * height;
    const Vector3 place =
        object.WorldToLocal().TransformPoint(TileViewUtils::UIPositionFromWorldView(seen, object));
    return rect.Contains({place.x, place.y});
  });
}

}  // namespace vorn
