/*
 * Registers a panel with the widget system, gives it a renderer, and works out what it takes from
 * its surroundings: an unset depth from the panel above, an unset clip rectangle from the nearest
 * widget.
 */
#include "engine/widgets/panels/panel.h"

#include "engine/templates/settings.h"
#include "engine/widgets/bounds.h"
#include "engine/widgets/panels/panel_renderer.h"
#include "engine/widgets/widget.h"
#include "engine/widgets/widget_system.h"

namespace vorn {

void Panel::OnCreated() {
  renderer_ = &Object().GetOrAdd<PanelRenderer>();
  Service<WidgetSystem>().Add(*this);
}

int32_t Panel::Depth() const {
  if (depth_) return *depth_;
  const Panel* above = ParentPanel();
  return above ? above->Depth() : 0;
}

Panel* Panel::ParentPanel() const {
  // The search starts at the parent, as from its own object it would find this panel itself.
  const SceneObject* parent = Object().Parent();
  return parent ? parent->GetInParents<Panel>() : nullptr;
}

Rect Panel::ClipRect() const {
  if (clip_ != kNoClipRect) return clip_;
  const Widget* frame = Object().GetInParents<Widget>();
  if (!frame) return {};
  const Rect rect = frame->LocalRect();
  // The widget's rectangle is in the widget's space, and callers expect the panel's.
  return Transformed(rect, SpaceBetween(frame->Object(), &Object()));
}

void Panel::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("depth", depth_);
  settings.Add("alpha", alpha_);
  settings.Add("clipping", clipping);
  settings.Add("softness", softness);
  settings.Add("clip", clip_);
}

REGISTER_ELEMENT(Panel, "panel");

}  // namespace vorn
