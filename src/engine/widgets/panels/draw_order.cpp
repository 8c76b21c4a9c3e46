/*
 * Answers what a ray cast asks about stacking, fading and clipping by walking up the scene tree,
 * without keeping any state. Stacking goes from the coarse to the fine: panels are compared first,
 * and only within one panel do widget depth and then tree position count. Hiding and clipping
 * share one walk over the chain of panels, while alpha is multiplied down from the root.
 */
#include "engine/widgets/panels/draw_order.h"

#include <algorithm>

#include "engine/widgets/panels/panel.h"
#include "engine/widgets/widget.h"

namespace vorn {
namespace {

// Depth first, parents before their children.
bool ComesLater(const SceneObject& object, const SceneObject& other) {
  if (other.IsWithin(object)) return false;
  if (object.IsWithin(other)) return true;
  // Both climb until they are siblings below their nearest common ancestor, or roots if they have
  // none, so that their sibling indices can be compared.
  const SceneObject *own = &object, *others = &other;
  while (own->Parent() && !other.IsWithin(*own->Parent())) own = own->Parent();
  while (others->Parent() != own->Parent()) others = others->Parent();
  return own->SiblingIndex() > others->SiblingIndex();
}

int32_t DepthIn(const Panel* panel, const SceneObject& object) {
  const Widget* widget = object.GetInParents<Widget>();
  // The nearest widget may belong to a panel further up; its depth says nothing within this one,
  // so 0 counts.
  return widget && widget->GetPanel() == panel ? widget->Depth() : 0;
}

template <class Test>
bool AnyPanelOf(const SceneObject& object, Test test) {
  for (const Panel* panel = object.GetInParents<Panel>(); panel; panel = panel->ParentPanel()) {
    if (test(*panel)) return true;
  }
  return false;
}

}  // namespace

bool IsDrawnOver(const SceneObject& object, const SceneObject& other) {
  const Panel *own = object.GetInParents<Panel>(), *others = other.GetInParents<Panel>();
  if (own != others) {
    // What has a panel lies over what has none.
    if (!own || !others) return own != nullptr;
    if (own->Depth() != others->Depth()) return own->Depth() > others->Depth();
    return ComesLater(own->Object(), others->Object());
  }
  const int32_t depth = DepthIn(own, object), otherDepth = DepthIn(own, other);
  return depth != otherDepth ? depth > otherDepth : ComesLater(object, other);
}

float FinalAlphaOf(const SceneObject& object) {
  float alpha = object.Parent() ? FinalAlphaOf(*object.Parent()) : 1;
  // Each factor is clamped by itself, so an alpha of 2 above can't make up for one of 0.5 below.
  if (const Widget* widget = object.Get<Widget>()) alpha *= std::clamp(widget->Alpha(), 0.0f, 1.0f);
  if (const Panel* panel = object.Get<Panel>()) {
    alpha *= panel->IsEnabled() ? std::clamp(panel->Alpha(), 0.0f, 1.0f) : 0;
  }
  return alpha;
}

bool IsInHiddenPanel(const SceneObject& object) {
  return AnyPanelOf(object, [](const Panel& panel) {
    // Each panel's own alpha is tested, not their product.
    return !panel.IsEnabled() || panel.Alpha() < kInvisibleAlpha;
  });
}

bool IsClippedAway(const SceneObject& object, Vector3 worldPoint) {
  return AnyPanelOf(object, [&](const Panel& panel) {
    if (!panel.Clips()) return false;
    const Rect clip = panel.ClipRect();
    // ClipRect is in the space of its own panel, so the point is converted anew for each.
    return !clip.Contains(ToVector2(panel.Object().WorldToLocal().TransformPoint(worldPoint)));
  });
}

}  // namespace vorn
