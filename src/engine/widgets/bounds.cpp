/*
 * Computes rectangles round widgets by taking their corners through chains of local poses into a
 * bounding box, then dropping the depth. WidgetBounds settles the layout first, since the poses
 * and rectangles that it reads depend on it.
 */
#include "engine/widgets/bounds.h"

#include "engine/widgets/layout/layout.h"
#include "engine/widgets/panels/panel.h"
#include "engine/widgets/widget.h"
#include "foundation/math/geometry.h"

namespace vorn {
namespace {

// `above` must be the object itself, an ancestor of it, or null, as the walk up ends nowhere else.
Matrix4 PoseBelow(const SceneObject& object, const SceneObject* above) {
  if (&object == above) return {};
  const SceneObject* parent = object.Parent();
  return parent == above ? LocalPose(object) : PoseBelow(*parent, above) * LocalPose(object);
}

void IncludeCorners(BoundingBox& box, const Rect& rect, const Matrix4& pose) {
  for (const Vector2 corner : {Vector2{0, 0}, {0, 1}, {1, 1}, {1, 0}}) {
    box.Include(pose.TransformPoint(ToVector3(PointOf(rect, corner))));
  }
}

void IncludeWidgets(BoundingBox& box, const SceneObject& object, const Matrix4& pose,
                    Inactive inactive) {
  const bool all = inactive == Inactive::kInclude;
  const Widget* widget = object.Get<Widget>();
  if (widget && (all || widget->IsEnabled())) IncludeCorners(box, widget->RectAsLaidOut(), pose);
  for (const auto& child : object.Children()) {
    if (!all && !child->IsActive()) continue;
    const Panel* panel = child->Get<Panel>();
    if (panel && panel->Clips()) {
      // The clip rectangle stands for all below this panel, so the walk goes no deeper.
      IncludeCorners(box, panel->ClipRect(), pose * LocalPose(*child));
    } else {
      IncludeWidgets(box, *child, pose * LocalPose(*child), inactive);
    }
  }
}

Rect Flattened(const BoundingBox& box) {
  return Rect::Between(ToVector2(box.min), ToVector2(box.max));
}

}  // namespace

Rect WidgetBounds(const SceneObject& subtree, const SceneObject& relativeTo, Inactive inactive) {
  // For a subtree within relativeTo that object's own pose isn't used; otherwise it enters the
  // result and has to be settled too.
  if (!subtree.IsWithin(relativeTo)) Layout::Settle(relativeTo);
  Layout::SettleSubtree(subtree, inactive);
  const Matrix4 pose = SpaceBetween(subtree, &relativeTo);
  BoundingBox box;
  IncludeWidgets(box, subtree, pose, inactive);
  if (box.IsEmpty()) box.Include(pose.Translation());
  return Flattened(box);
}

Matrix4 LocalPose(const SceneObject& object) {
  return Matrix4::Pose(object.LocalPosition(), object.LocalRotation(), object.LocalScale());
}

Matrix4 SpaceBetween(const SceneObject& from, const SceneObject* to) {
  // Climbs from `to` to the first object above both. For siblings that is their parent, so one
  // pose leads up and the inverse of the other down; null means the world.
  const SceneObject* common = to;
  while (common && !from.IsWithin(*common)) common = common->Parent();
  const Matrix4 up = PoseBelow(from, common);
  return common == to ? up : Inverse(PoseBelow(*to, common)) * up;
}

Rect Transformed(const Rect& rect, const Matrix4& pose) {
  BoundingBox box;
  IncludeCorners(box, rect, pose);
  return Flattened(box);
}

}  // namespace vorn
