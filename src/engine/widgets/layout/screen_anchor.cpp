/*
 * Moves its object to a point of the container or the root whenever layout runs Follow, and
 * changes neither its size nor its depth.
 */
#include "engine/widgets/layout/screen_anchor.h"

#include "engine/templates/settings.h"
#include "engine/widgets/bounds.h"
#include "engine/widgets/layout/edge_anchors.h"
#include "engine/widgets/ui_root.h"

namespace vorn {

void ScreenAnchor::Follow() {
  SceneObject& object = Object();
  const UiRoot* root = UiRoot::Of(object);
  const SceneObject* around = container ? container.Get() : root ? &root->Object() : nullptr;
  // An object can't be anchored to itself. Without a container or a root it stays where it is.
  if (!around || around == &object) return;

  const Rect whole = AnchorRectOf(*around), safe = Inset(whole, SafeArea());
  const Vector2 fraction = FractionOf(side), onEdge = PointOf(safe, fraction);
  // With 20 taken off the left of a width of 100, the middle stays at 50, not 60. relativeOffset
  // counts in sizes of the safe area.
  const Vector2 point = Vector2{fraction.x == 0.5f ? whole.Center().x : onEdge.x,
                                fraction.y == 0.5f ? whole.Center().y : onEdge.y} +
                        PointOf({offset.x, offset.y, safe.width, safe.height}, relativeOffset);
  const Vector3 position = SpaceBetween(*around, object.Parent()).TransformPoint(ToVector3(point));
  object.SetLocalPosition({position.x, position.y, object.LocalPosition().z});
}

void ScreenAnchor::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("side", side);
  settings.Add("offset", offset);
  settings.Add("relativeOffset", relativeOffset);
  settings.Add("container", container);
}

REGISTER_COMPONENT(ScreenAnchor);

}  // namespace vorn
