/*
 * Puts an arrow on the interface and moves it in each late frame to where its Locate function
 * says. The arrow destroys itself when that function has no answer or its time runs out. Create()
 * takes any such function, and CreateForUi() supplies one that follows a widget.
 */
#include "ui/highlights/action_highlight_overlay.h"

#include "config/game_data.h"
#include "engine/templates/settings.h"
#include "engine/widgets/panels/panel.h"
#include "engine/widgets/touch/touch_area.h"
#include "engine/widgets/widget.h"
#include "session/session.h"
#include "ui/dialogs/root_ui.h"

namespace vorn {

ActionHighlightOverlay* ActionHighlightOverlay::Create(bool atTop, Locate locate) {
  auto* arrow = RootUI::AddPrefab<ActionHighlightOverlay>(
      Service<ResourceLoader>().Load<ObjectTemplate>(Data().UIConfig().highlightArrow()));
  if (!arrow) return nullptr;
  arrow->locate_ = std::move(locate);
  if (atTop) return arrow;
  arrow->uiOffset_ = arrow->worldOffset_;
  if (Panel* panel = arrow->Object().Get<Panel>()) panel->SetDepth(arrow->worldDepth_);
  return arrow;
}

ActionHighlightOverlay* ActionHighlightOverlay::CreateForUi(SceneObject& target, Vector2 offset) {
  // Holds a handle and not a reference, so a destroyed target gives no answer and the arrow goes
  // with it.
  auto* arrow = Create(true, [followed = Handle(&target)](const SceneObject&) {
    return followed ? std::optional(followed->Position()) : std::nullopt;
  });
  if (arrow) arrow->uiOffset_ = offset;
  return arrow;
}

void ActionHighlightOverlay::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("worldDepth", worldDepth_);
  settings.Add("worldOffset", worldOffset_);
}

void ActionHighlightOverlay::OnLateFrame() {
  if (!locate_) return;
  const std::optional<Vector3> position = locate_(Object());
  if (!position) return Hide();

  Object().SetPosition(*position);
  // The offset is in local units, and since the position is set afresh just before, it doesn't add
  // up from frame to frame.
  const Vector3 place = Object().LocalPosition() + Vector3{uiOffset_.x, uiOffset_.y, 0};
  Object().SetLocalPosition(place);
  // Turns the arrow's up side towards the parent's origin: at (0, 200) up is (0, -200), so it
  // stands on its head. At the origin itself there is no direction, and the rotation stays.
  if (canRotate && (place.x != 0 || place.y != 0)) {
    Object().SetLocalRotation(LookRotation(kViewForward, {-place.x, -place.y, 0}));
  }
  // A lifeLeft of 0 never gets to the countdown. With 0.05 s left, a frame of 0.1 s brings it to
  // -0.05 and ends the arrow.
  if (lifeLeft > 0 && (lifeLeft -= SceneClock().DeltaTime()) <= 0) Hide();
}

bool ActionHighlightOverlay::IsHitAt(Vector2 pixel) const {
  const Widget* picture = Object().GetInChildren<Widget>();
  const std::optional<Vector2> point =
      picture ? PointAtPixel(picture->Object(), pixel) : std::nullopt;
  return point && picture->LocalRect().Contains(*point);
}

REGISTER_COMPONENT(ActionHighlightOverlay);

}  // namespace vorn
