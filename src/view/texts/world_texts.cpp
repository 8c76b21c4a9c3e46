/*
 * Puts two kinds of text into the world view's overlay UI and moves them after the world has had
 * its frame. Both are made by AddWorldText from a template that the UI config names, and both turn
 * a place in the world into one in the UI in OnLateFrame. The tooltip reads its place from the
 * object it follows; the generic text keeps the place that ShowText was given, and is hidden
 * rather than destroyed when its fade is over.
 */
#include "view/texts/world_texts.h"

#include <algorithm>

#include "config/game_data.h"
#include "content/loading/resource_loader.h"
#include "engine/templates/object_template.h"
#include "engine/templates/settings.h"
#include "engine/widgets/bounds.h"
#include "engine/widgets/text/label.h"
#include "engine/widgets/ui_root.h"
#include "session/session.h"
#include "view/cameras/iso_camera.h"
#include "view/world/tile_view_utils.h"
#include "view/world/world_view.h"

namespace vorn {
namespace {

// The view is asked for first, so without one no template is loaded. Callers have to expect null.
template <class Overlay>
Overlay* AddWorldText(ResourceLoader::UIConfigField text) {
  WorldView* view = WorldView::Current();
  if (!view) return nullptr;
  return view->AddOverlayUiPrefab<Overlay>(
      Service<ResourceLoader>().LoadWithFallback<ObjectTemplate>(text));
}

}  // namespace

FloatingTooltipOverlay* FloatingTooltipOverlay::Show(SceneObject& followed, std::string text) {
  auto* overlay = AddWorldText<FloatingTooltipOverlay>(&config::UIConfig::floatingTooltipOverlay);
  if (overlay) overlay->Set(followed, std::move(text));
  return overlay;
}

void FloatingTooltipOverlay::Set(SceneObject& followed, std::string text) {
  followed_ = &followed;
  label_->SetText(std::move(text));
}

void FloatingTooltipOverlay::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("label", label_);
  settings.Add("offset", offset);
}

void FloatingTooltipOverlay::OnLateFrame() {
  // The handle is empty once the followed object is gone, and also if Set was never called; either
  // way the overlay removes itself.
  if (!followed_) return Object().Destroy();
  Object().SetPosition(
      TileViewUtils::UIPositionFromWorldView(followed_->Position() + offset, Object()));
}

GenericTextOverlay* GenericTextOverlay::Create() {
  return AddWorldText<GenericTextOverlay>(&config::UIConfig::genericTextOverlay);
}

void GenericTextOverlay::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("label", label_);
}

void GenericTextOverlay::OnCreated() {
  // ShowText changes both values on the label. It starts from these each time, so that offsets
  // don't add up and a faded label becomes visible again.
  labelAlpha_ = label_->Alpha();
  labelPosition_ = label_->Object().LocalPosition();
}

void GenericTextOverlay::ShowText(std::string text, Vector3 viewPosition, Vector2 screenOffset,
                                  Color color, float holdSeconds, float fadeSeconds) {
  viewPosition_ = viewPosition;
  Object().SetActive(true);
  label_->SetText(std::move(text));
  label_->SetColor(color);
  // This comes after SetColor, so that the template's alpha holds whatever alpha the colour
  // brings.
  label_->SetAlpha(labelAlpha_);
  label_->Object().SetLocalPosition(labelPosition_ + Vector3{screenOffset.x, screenOffset.y, 0});

  // The fade of an earlier text must end here, or it would go on dimming the new one and then hide
  // it. With a hold of 2 s and a fade of 1 s the object is switched off after 3 s.
  fade_.Kill();
  fade_ = TweenTo(*label_, &Widget::Alpha, &Widget::SetAlpha, 0, fadeSeconds)
              .With(Ease::kInQuad)
              .Delayed(holdSeconds)
              .InRealTime()
              .OnComplete([this] { Object().SetActive(false); });
  // Places the text at once, so that it isn't seen for a frame where the last one stood.
  OnLateFrame();
}

void GenericTextOverlay::OnLateFrame() {
  constexpr float kHeightOfOwnSize = 40;  // of the camera
  constexpr float kSmallestLetters = 18;  // [units]
  const WorldView* view = WorldView::Current();
  if (!view || !view->camera) return;
  Object().SetPosition(TileViewUtils::UIPositionFromWorldView(viewPosition_, Object()));
  // The text shrinks as the camera's height grows, but its letters stay at 18 units or more. With
  // a font size of 24 the lower limit is 0.75: a height of 20 gives 2, and a height of 80 gives
  // 0.75 instead of 0.5.
  const float scale = std::max(kHeightOfOwnSize / view->camera->CameraHeight(),
                               kSmallestLetters / static_cast<float>(label_->FontSize()));
  Object().SetLocalScale(Vector3{1, 1, 1} * scale);
  // This has to be last, since it measures the text at its final place and scale. The position is
  // set afresh above, so corrections don't add up from frame to frame.
  KeepOnScreen();
}

void GenericTextOverlay::KeepOnScreen() {
  constexpr float kMargin = 8;
  const UiRoot* root = UiRoot::Of(Object());
  if (!root) return;
  const Rect text = WidgetBounds(label_->Object(), root->Object());
  const Rect screen = root->LocalRect();
  // If the screen starts at -500 and the text at -510, it moves right by 18. For a text too wide
  // for both margins the two shifts are both positive, and their difference centres it. Height
  // isn't corrected.
  const float toRight = std::max(screen.x + kMargin - text.x, 0.0f);
  const float toLeft = std::max(text.Max().x + kMargin - screen.Max().x, 0.0f);
  // The shift was measured in the root's own units, so it is turned into world units before it is
  // added.
  Object().SetPosition(Object().Position() +
                       root->Object().LocalToWorld().TransformVector({toRight - toLeft, 0, 0}));
}

REGISTER_COMPONENT(FloatingTooltipOverlay);
REGISTER_COMPONENT(GenericTextOverlay);

}  // namespace vorn
