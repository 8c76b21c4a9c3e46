/*
 * Shows one number over a point of the world view. Two movements are kept apart: the root object
 * is placed and scaled from the camera on each late frame, while the label inside it rises, fades
 * and pops by tweens. FloatUp starts a run, AddDamage changes the total during it, and StepOver
 * lifts the root. The rising_ flag ties them together, set by FloatUp and cleared when the fade
 * completes.
 */
#include "screens/battle/hud/combat_text/floating_combat_text_overlay.h"

#include <cmath>

#include "config/game_data.h"
#include "content/loading/resource_loader.h"
#include "engine/templates/settings.h"
#include "engine/tweens/tween.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/number_text.h"
#include "records/config/combat.h"
#include "view/cameras/iso_camera.h"
#include "view/world/tile_view_utils.h"
#include "view/world/world_view.h"

namespace vorn {

FloatingCombatTextOverlay* FloatingCombatTextOverlay::Create() {
  WorldView* view = WorldView::Current();
  if (!view) return nullptr;
  auto* text = view->AddOverlayUiPrefab<FloatingCombatTextOverlay>(
      Service<ResourceLoader>().LoadWithFallback<ObjectTemplate>(
          [](const GameData& data) { return data.WorldConfig().floatingCombatText(); }));
  if (text) text->Object().SetActive(false);
  return text;
}

void FloatingCombatTextOverlay::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("label", label_);  // free, at its origin
  settings.Add("lumarchTextColor", lumarchTextColor_);
  settings.Add("vorthaneTextColor", vorthaneTextColor_);
  settings.Add("buildingTextColor", buildingTextColor_);
  settings.Add("entityHealTextColor", entityHealTextColor_);
  settings.Add("rise", rise_);
  settings.Add("scaling", scaling_);
  settings.Add("healSize", healSize_);
}

void FloatingCombatTextOverlay::FloatUp(float damage, CombatTextType type, Vector3 viewPosition) {
  constexpr float kAddSeconds = 1.2f, kRiseSeconds = 1.5f, kFadeSeconds = 0.45f;
  rising_ = true;
  viewPosition_ = viewPosition;
  lift_ = 0;
  size_ = type == CombatTextType::EntityHeal ? healSize_ : 1;
  totalAmount_ = damage;
  // Counted from the start of the run; later additions don't extend it.
  addUntil_ = SceneClock().Time() + kAddSeconds;
  ShowTotal();
  label_->SetColor(CombatTextColour(type));
  label_->SetAlpha(1);
  Object().SetSiblingIndex(Object().Parent()->Children().size() - 1);  // over the older ones
  Object().SetActive(true);
  // Placed at once and not on the next late frame, because StepOver may measure its rectangle
  // right after this call.
  Place();

  SceneObject& number = label_->Object();
  number.SetLocalPosition({});
  TweenTo(number, &SceneObject::LocalPosition, &SceneObject::SetLocalPosition, {0, rise_, 0},
          kRiseSeconds)
      .With(Ease::kOutQuad);
  // The fade starts 1.5 - 0.45 = 1.05 s into the run and ends together with the rise. Its end
  // makes the overlay idle, so it can be given to another target.
  TweenTo(*label_, &Widget::Alpha, &Widget::SetAlpha, 0, kFadeSeconds)
      .Delayed(kRiseSeconds - kFadeSeconds)
      .With(Ease::kInQuad)
      .OnComplete([this] {
        rising_ = false;
        Object().SetActive(false);
      });
}

bool FloatingCombatTextOverlay::AddDamage(float damage) {
  constexpr float kPopScale = 1.2f, kPopSeconds = 0.1f;
  if (!rising_ || SceneClock().Time() > addUntil_) return false;
  totalAmount_ += damage;
  ShowTotal();

  SceneObject& number = label_->Object();
  const auto scaleTo = [&number](Vector3 scale) {
    return TweenTo(number, &SceneObject::LocalScale, &SceneObject::SetLocalScale, scale,
                   kPopSeconds);
  };
  // Each pop starts from the plain size, even if the one before has not finished.
  number.SetLocalScale({1, 1, 1});
  const Tween swell = scaleTo({kPopScale, kPopScale, 1});
  scaleTo({1, 1, 1}).After(swell);
  return true;
}

bool FloatingCombatTextOverlay::StepOver(const FloatingCombatTextOverlay& other) {
  if (!other.rising_) return false;
  const Rect mine = RectInOverlay(), theirs = other.RectInOverlay();
  if (Intersection(mine, theirs).IsEmpty()) return false;
  // The overlap is measured in the overlay's space, but lift_ is kept unscaled, as Place
  // multiplies it by the scale. If the other's top is at 130, this one's bottom at 100 and the
  // scale 0.5, lift_ grows by 60, which Place turns into the 30 needed.
  lift_ += (theirs.Max().y - mine.y) / Object().LocalScale().y;
  Place();
  return true;
}

void FloatingCombatTextOverlay::OnLateFrame() {
  Place();
}

void FloatingCombatTextOverlay::ShowTotal() {
  // The total keeps its fractions and is rounded down just for display: two hits of 0.6 show 0 and
  // then 1. A heal is negative, so rounding down enlarges it, and -12.5 shows as 13.
  label_->SetText(AddCommasToNumber(std::abs(std::floor(totalAmount_))));
}

void FloatingCombatTextOverlay::Place() {
  const WorldView* view = WorldView::Current();
  // Without a usable camera the number stays where it was last placed.
  if (!view || !view->camera || view->camera->CameraHeight() <= 0) return;
  // The further the camera, the smaller the number: with scaling_ at 40 and size_ at 1, a height
  // of 80 over the point gives a scale of 0.5.
  const float scale = size_ * scaling_ / view->camera->HeightOver(viewPosition_);
  Object().SetPosition(TileViewUtils::UIPositionFromWorldView(viewPosition_, Object()));
  // The line before sets the position anew each time, so the lift is added to a fresh value and
  // doesn't pile up from frame to frame.
  Object().SetLocalPosition(Object().LocalPosition() + Vector3{0, lift_ * scale, 0});
  Object().SetLocalScale(Vector3{1, 1, 1} * scale);
}

// That of its number, in the space of the overlay that all of them lie on.
Rect FloatingCombatTextOverlay::RectInOverlay() const {
  // The label's own scale is left out, so a pop that is under way doesn't widen the rectangle.
  const float scale = Object().LocalScale().y;
  const Rect rect = label_->LocalRect();
  const Vector2 corner = ToVector2(Object().LocalPosition()) +
                         (ToVector2(label_->Object().LocalPosition()) + rect.Min()) * scale;
  return {corner.x, corner.y, rect.width * scale, rect.height * scale};
}

Color FloatingCombatTextOverlay::CombatTextColour(CombatTextType type) const {
  if (type == CombatTextType::Lumarch) return lumarchTextColor_;
  if (type == CombatTextType::Vorthane) return vorthaneTextColor_;
  return type == CombatTextType::Building ? buildingTextColor_ : entityHealTextColor_;
}

REGISTER_COMPONENT(FloatingCombatTextOverlay);

}  // namespace vorn
