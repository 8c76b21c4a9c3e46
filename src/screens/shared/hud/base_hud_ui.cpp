/*
 * Opens a HUD for the current world view and drives its look from one number, visibility_.
 * SetVisible moves that number at once or by a tween; SetVisibility turns it into the panel's
 * alpha and the offsets of the anchored groups. Those are measured from the offsets recorded in
 * OnCreated, which must therefore run before anything slides.
 */
#include "screens/shared/hud/base_hud_ui.h"

#include <algorithm>

#include "config/game_data.h"
#include "engine/widgets/panels/panel.h"
#include "ui/dialogs/root_ui.h"
#include "ui/layout/ui_anchor.h"
#include "view/world/world_view.h"
#include "view/world/world_view_events.h"

namespace vorn {
namespace {

constexpr float kSlide = 25;  // [units]

// -1, 0 or 1 on each axis.
Vector2 TowardsEdge(Pivot side) {
  // A fraction of 0 gives -1, 0.5 gives 0 and 1 gives 1.
  return FractionOf(side) * 2 - Vector2{1, 1};
}

}  // namespace

BaseHudUi* BaseHudUi::OpenAny(const config::MavelAsset* (config::UIConfig::*asset)() const) {
  WorldView* view = WorldView::Current();
  if (!view) return nullptr;
  auto* hud = RootUI::AddPrefab<BaseHudUi>(
      Service<ResourceLoader>().LoadWithFallback<ObjectTemplate>(asset));
  // Set even if null, so that the view doesn't keep an earlier HUD.
  view->hud = hud;
  if (hud) hud->Object().SetActive(hud->OkToEnable());
  return hud;
}

void BaseHudUi::OnCreated() {
  // Includes inactive groups, so that they slide as well once they are shown.
  for (UIAnchor* anchor : Object().GetAllInChildren<UIAnchor>(Inactive::kInclude)) {
    groups_.push_back({anchor, anchor->offset});
  }
  Listen(Service<WorldViewEvents>().leavingWorld, [this](WorldView& view) {
    if (view.hud.Get() != this) return;
    view.hud = nullptr;
    Close();
  });
}

// Hidden at once, so that nothing on it gets another frame in a world that may be gone.
void BaseHudUi::Close() {
  Object().SetActive(false);
  SceneHud::Close();
}

void BaseHudUi::SetVisible(bool visible, bool animated) {
  // Ended first, so that a turn in mid-animation starts from the value reached, say 0.4.
  tween_.Kill();
  const float target = visible ? 1 : 0;
  if (visibility_ == target) return;
  if (!animated) return SetVisibility(target);
  tween_ = TweenTo(*this, &BaseHudUi::Visibility, &BaseHudUi::SetVisibility, target,
                   HudVisibleAnimationTime)
               .With(visible ? Ease::kOutCubic : Ease::kInOutSine);
}

void BaseHudUi::SetVisibility(float visibility) {
  visibility_ = std::clamp(visibility, 0.0f, 1.0f);
  if (Panel* panel = Object().Get<Panel>()) panel->SetAlpha(visibility_);
  for (const auto& [anchor, shownOffset] : groups_) {
    // At visibility 0.6 a group at an edge is 25 * 0.4 = 10 units towards it.
    if (anchor)
      anchor->offset = shownOffset + TowardsEdge(anchor->side) * (kSlide * (1 - visibility_));
  }
}

}  // namespace vorn
