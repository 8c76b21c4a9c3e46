/*
 * Places a menu beside a tracked element and lifts it when its bound widget would reach below the
 * screen. Track names the element and raises the menu's panel over the element's; late frames then
 * follow it, but only when it has moved. The first frame lays an invisible button behind the menu
 * to catch taps elsewhere.
 */
#include "view/anchors/base_context_menu_overlay.h"

#include <utility>

#include "engine/templates/settings.h"
#include "engine/widgets/bounds.h"
#include "engine/widgets/controls/button.h"
#include "engine/widgets/layout/edge_anchors.h"
#include "engine/widgets/panels/panel.h"
#include "engine/widgets/ui_root.h"

namespace vorn {

void BaseContextMenuOverlay::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("boundWidget", boundWidget_);
  settings.Action("Close", this, &BaseContextMenuOverlay::Close);
}

void BaseContextMenuOverlay::OnRead(Reading& /*reading*/) {
  if (!Object().Get<Panel>()) throw Mistake("a context menu needs a panel");
}

void BaseContextMenuOverlay::Track(SceneObject& element, Vector3 offset) {
  element_ = &element;
  offset_ = offset;
  // Forgetting the last place makes the next late frame place the menu even if the new element is
  // exactly where the old one was.
  placedFor_.reset();
  Panel& own = Object().GetOrAdd<Panel>();
  const Panel* below = element.GetInParents<Panel>();
  // An element in a panel of depth 5 lifts a menu of depth 5 to 6, while one of depth 7 stays.
  if (below && below->Depth() >= own.Depth()) own.SetDepth(below->Depth() + 1);
}

void BaseContextMenuOverlay::OnFirstFrame() {
  constexpr int32_t kBehindAll = -1000;
  const UiRoot* root = UiRoot::Of(Object());
  if (!root) return;
  SceneObject& background = SceneObject::Create("background", &Object());
  Widget& widget = background.Add<Widget>();
  widget.SetWishes({.place = Place::kFree});
  // The menu's own widgets must lie above this one, or it would take their taps and close the
  // menu.
  widget.SetDepth(kBehindAll);
  background.Add<EdgeAnchors>().AnchorAll(&root->Object());
  Listen(background.Add<Button>().clicked, [this] { CloseFromBackground(); });
}

void BaseContextMenuOverlay::OnLateFrame() {
  if (!element_) return;
  // The layout has to be settled before the position is read, or the menu would follow an outdated
  // one.
  Layout::Settle(*element_);
  const Vector3 position = element_->Position();
  if (std::exchange(placedFor_, position) == position) return;
  Object().SetLocalPosition(SpaceBetween(*element_, Object().Parent()).Translation() + offset_);
  FitWithinScreen();
}

void BaseContextMenuOverlay::FitWithinScreen() {
  const UiRoot* root = UiRoot::Of(Object());
  if (!boundWidget_ || !root) return;
  // A root whose lower edge is at -360 and a widget reaching down to -400 give 40, the distance to
  // raise.
  const float below = root->LocalRect().y - WidgetBounds(boundWidget_->Object(), root->Object()).y;
  if (below <= 0) return;
  const Vector3 raise{0, below, 0};
  Object().SetLocalPosition(Object().LocalPosition() + raise);
  OnFitWithinScreenOffset(raise);
}

REGISTER_COMPONENT(BaseContextMenuOverlay);

}  // namespace vorn
