/*
 * Runs in the scene's layout phase and works on the topmost active panels. Each of their trees is
 * first settled, and widgets whose size changed tell their subscribers, which may call for further
 * rounds. Then the panels are walked from the top down, their widgets are collected into batches,
 * and the renderers are shown in order of depth. Layout comes first because the geometry is filled
 * from the settled sizes.
 */
#include "engine/widgets/widget_system.h"

#include <algorithm>

#include "engine/scene/scene.h"
#include "engine/widgets/bounds.h"
#include "engine/widgets/layout/layout.h"
#include "engine/widgets/panels/draw_order.h"
#include "engine/widgets/panels/panel.h"
#include "engine/widgets/panels/panel_renderer.h"
#include "engine/widgets/text/glyph_cache.h"
#include "engine/widgets/ui_root.h"

namespace vorn {

WidgetSystem::WidgetSystem()
    : onLayout_(Scene::Current().phases.layout.Subscribe([this] { Update(); })) {}

void WidgetSystem::Update() {
  std::erase(panels_, nullptr);
  tops_.clear();
  for (Panel* panel : panels_) {
    if (panel->IsActiveAndEnabled() && !panel->ParentPanel()) tops_.push_back(panel);
  }
  for (const Panel* top : tops_) {
    if (!top->IsDestroyed()) LayOut(top->Object());
  }
  // Subscribers that ran during the layout may have switched some of these off.
  std::erase_if(tops_, [](const Panel* top) { return !top->IsActiveAndEnabled(); });
  std::ranges::sort(
      tops_, [](const Panel* a, const Panel* b) { return IsDrawnOver(b->Object(), a->Object()); });

  figures_ = {};
  const uint32_t glyphGeneration = Service<GlyphCache>().Generation();
  BuildAll();
  // A glyph generation that changed during the build calls for a second one; that one isn't
  // checked, so a frame has at most two.
  if (Service<GlyphCache>().Generation() != glyphGeneration) BuildAll();
}

// ---- Layout ----

// Who hears of a new size may change others.
void WidgetSystem::LayOut(const SceneObject& top) {
  constexpr int kMostRounds = 4;
  for (int round = 1;; ++round) {
    Layout::SettleSubtree(top);
    // The fourth round only settles, so the tree is laid out even if subscribers keep resizing
    // each other. Sizes not yet told still differ from toldSize_ and are found next frame.
    if (round == kMostRounds) return;
    resized_.clear();
    FindResized(top);
    if (resized_.empty()) return;
    // Telling waits until the walk is over, because a subscriber may change the tree.
    for (Widget* widget : resized_) {
      if (!widget->IsDestroyed()) widget->TellSize();
    }
  }
}

void WidgetSystem::FindResized(const SceneObject& object) {
  if (Widget* widget = object.Get<Widget>(); widget && widget->size_ != widget->toldSize_) {
    if (widget->sizeChanged.HasSubscribers()) {
      resized_.push_back(widget);
    } else {
      widget->toldSize_ = widget->size_;
    }
  }
  for (const auto& child : object.Children()) {
    if (child->IsActive()) FindResized(*child);
  }
}

// ---- Geometry ----

void WidgetSystem::BuildAll() {
  for (const Panel* panel : panels_) {
    if (panel && panel->renderer_) panel->renderer_->Hide();
  }
  shown_.clear();
  for (const Panel* top : tops_) {
    const SceneObject* parent = top->Object().Parent();
    const UiRoot* root = UiRoot::Of(top->Object());
    Build(*top, parent ? FinalAlphaOf(*parent) : 1, root ? root->PixelsPerUnit() : 1);
  }
  std::ranges::sort(shown_, {},
                    [](const Shown& shown) { return std::pair(shown.depth, shown.order); });
  int32_t order = 1;  // after what is in no panel
  figures_.drawCalls = 0;
  for (const Shown& shown : shown_) {
    shown.renderer->Show(*shown.panel, shown.alpha, order, shown.rebuilt);
    const auto batches = shown.renderer->batches.Batches();
    // Each batch takes a place of its own: a panel with 3 batches starting at 1 has 1 to 3, and
    // the next starts at 4.
    order += batches.size();
    figures_.drawCalls +=
        std::ranges::count_if(batches, [](const auto& batch) { return !batch.slot; });
    figures_.panelsRebuilt += shown.rebuilt;
  }
}

void WidgetSystem::Build(const Panel& panel, float alphaAbove, float pixelsPerUnit) {
  const float alpha = alphaAbove * std::clamp(panel.Alpha(), 0.0f, 1.0f);
  // Returning here leaves out the panels nested within this one too.
  if (!panel.IsEnabled() || !panel.renderer_ || alpha <= kInvisibleAlpha) return;
  const size_t index = shown_.size();
  const Shown shown{panel.Depth(), static_cast<int32_t>(index), &panel, panel.renderer_, alpha};
  shown_.push_back(shown);
  shown.renderer->batches.Begin(pixelsPerUnit);
  Collect(panel.Object(), shown, {}, pixelsPerUnit);
  // Written by index, because nested panels have been added to shown_ meanwhile and may have moved
  // its elements.
  shown_[index].rebuilt = shown.renderer->batches.End();
}

void WidgetSystem::Collect(const SceneObject& object, const Shown& shown, Inherited inherited,
                           float pixelsPerUnit) {
  if (Widget* widget = object.Get<Widget>()) {
    inherited.alpha *= std::clamp(widget->Alpha(), 0.0f, 1.0f);
    // Alpha and depth pass to the children even if this widget is disabled and isn't drawn itself.
    inherited.depth = widget->depth_.value_or(inherited.depth);
    if (widget->IsEnabled() && inherited.alpha > kInvisibleAlpha) {
      shown.renderer->batches.Add(*widget, inherited.pose, inherited.alpha, inherited.depth);
    }
  }
  for (const auto& child : object.Children()) {
    if (!child->IsActive()) continue;
    if (const Panel* panel = child->Get<Panel>()) {
      // A nested panel takes over alpha only: 0.8 for this panel and 0.5 within it give 0.4.
      Build(*panel, shown.alpha * inherited.alpha, pixelsPerUnit);
    } else {
      Collect(*child, shown, {inherited.pose * LocalPose(*child), inherited.alpha, inherited.depth},
              pixelsPerUnit);
    }
  }
}

}  // namespace vorn
