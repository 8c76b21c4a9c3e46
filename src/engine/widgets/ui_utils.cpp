/*
 * Free functions that place objects of an interface and compare the screen's width with its
 * height. They keep no state of their own and work directly on the objects passed in.
 */
#include "engine/widgets/ui_utils.h"

#include "engine/drawing/materials/material.h"
#include "engine/drawing/screen.h"
#include "engine/drawing/textures/texture.h"
#include "engine/scene/scene.h"
#include "engine/templates/object_template.h"
#include "engine/widgets/bounds.h"
#include "engine/widgets/layout/edge_anchors.h"
#include "engine/widgets/sprites/atlas.h"
#include "engine/widgets/ui_root.h"

namespace vorn::UIUtils {
namespace {

float WayInto(float low, float high, float limit) {
  // With a limit of 400, a span from -500 to -300 gives 100, and one from 250 to 450 gives -50. If
  // both ends stick out, the low one is brought to the edge.
  return low < -limit ? -limit - low : high > limit ? limit - high : 0;
}

float ScreenRatio() {
  return Service<Screen>().Size().x / Service<Screen>().Size().y;
}

}  // namespace

SceneObject& AddChild(SceneObject& parent, const ObjectTemplate& child) {
  return child.Instantiate(&parent, [&](SceneObject& copy) {
    copy.SetLayerOfSubtree(parent.layer);
    copy.SetLocalPosition({});
    copy.SetLocalRotation({});
    copy.SetLocalScale({1, 1, 1});
  });
}

void StretchWidgetWidth(SceneObject& object) {
  if (!object.Get<Widget>()) return;
  EdgeAnchors& anchors = object.GetOrAdd<EdgeAnchors>();
  anchors.AnchorAll(object.Parent());
  // AnchorAll ties the top and bottom too; cleared, they leave the height alone.
  anchors.top = anchors.bottom = {};
  anchors.eachFrame = true;
  anchors.Update();
}

Vector2 ClampWithinScreen(SceneObject& target, float padding, Inactive inactive) {
  // Sought from the parent, so a root itself is not moved, nor is anything outside a root.
  const UiRoot* root = target.Parent() ? UiRoot::Of(*target.Parent()) : nullptr;
  if (!root) return {};
  const Rect bounds = WidgetBounds(target, root->Object(), inactive);
  const Vector2 half = root->Size() / 2;
  const Vector2 way{WayInto(bounds.x, bounds.Max().x, half.x - padding),
                    WayInto(bounds.y, bounds.Max().y, half.y - padding)};
  const Matrix4 toParent = SpaceBetween(root->Object(), target.Parent());
  // The way is a displacement in root units, so it is transformed as a vector: the parent's scale
  // and rotation count, its position does not.
  target.SetLocalPosition(target.LocalPosition() + toParent.TransformVector(ToVector3(way)));
  return way;
}

void UpdateAllAnchors(const SceneObject& subtree) {
  for (EdgeAnchors* anchors : subtree.GetAllInChildren<EdgeAnchors>()) anchors->Update();
}

bool IsRatioLowerThanOneFive() {
  // A screen of 1920 by 1280 is exactly 1.5 and does not count as lower.
  return ScreenRatio() < 1.5f;
}

bool IsRatioHigherThanTwo() {
  return ScreenRatio() > 2;
}

}  // namespace vorn::UIUtils
