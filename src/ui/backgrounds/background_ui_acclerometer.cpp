/*
 * Turns changes of the device's acceleration into a tilt, and the tilt into the widget's size and
 * position. Each frame a smoothed reading follows the sensor, and the distance it moved is added
 * to the tilt. Place() then works out the layout afresh from the tilt and the multiplier, so it
 * can be called at any time.
 */
#include "ui/backgrounds/background_ui_acclerometer.h"

#include <algorithm>

#include "engine/input/input.h"
#include "engine/templates/settings.h"
#include "engine/tweens/tween.h"
#include "engine/widgets/ui_root.h"
#include "foundation/math/rounding.h"

namespace vorn {

void BackgroundUIAcclerometer::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("baseSize", baseSize_);
  settings.Add("boundScale", boundScale_);
  settings.Add("accelSensitivity", accelSensitivity_);
}

void BackgroundUIAcclerometer::OnRead(Reading& /*reading*/) {
  // Place() uses the widget without a check of its own, so a template that lacks one has to fail
  // here.
  if (!Object().Get<Widget>()) throw Mistake("there is no widget to move");
}

void BackgroundUIAcclerometer::OnEnabled() {
  ResetInput();
  Place();
}

void BackgroundUIAcclerometer::SetMultiplier(float multiplier) {
  multiplier_ = std::clamp(multiplier, 0.0f, 1.0f);
  if (multiplier_ == 0) ResetInput();
  Place();
}

void BackgroundUIAcclerometer::ResetInput() {
  tilt_ = {};
  smoothedAcceleration_ = Service<Input>().Acceleration();
}

void BackgroundUIAcclerometer::OnFrame() {
  // Closes about twice the gap per second. The cap of 1 makes a long frame land on the reading
  // instead of passing it.
  const float share = std::min(2 * TweenDeltaSeconds(true), 1.0f);
  // Only the change counts: a device held still at any angle soon adds nothing, and the tilt stays
  // as it is.
  const Vector3 change = (Service<Input>().Acceleration() - smoothedAcceleration_) * share;
  smoothedAcceleration_ = smoothedAcceleration_ + change;
  tilt_ = {std::clamp(tilt_.x + change.x * accelSensitivity_, -1.0f, 1.0f),
           std::clamp(tilt_.y - change.z * accelSensitivity_, -1.0f, 1.0f)};
  Place();
}

void BackgroundUIAcclerometer::Place() {
  const UiRoot* root = UiRoot::Of(Object());
  if (!root) return;
  const Vector2 margin = root->Size() * (boundScale_ * multiplier_);
  // A root of 1000 by 600 at a share of 0.03 and a multiplier of 1 gives margins of 30 and 18, so
  // a size of 1060 by 636.
  const Vector2 size = baseSize_.value_or(root->Size()) + margin * 2;
  Object().Get<Widget>()->SetSize(CeilToInt(size.x), CeilToInt(size.y));
  // The smaller margin limits both axes, 18 in that example, so the drift never exceeds the growth
  // on a side. A tilt of -1 gives 18, 0 gives 0 and 1 gives -18.
  const auto drift = [reach = std::min(margin.x, margin.y)](float tilt) {
    return Blend(reach, -reach, Eased(Ease::kInOutSine, (tilt + 1) / 2));
  };
  Object().SetLocalPosition({drift(tilt_.x), drift(tilt_.y), Object().LocalPosition().z});
}

REGISTER_COMPONENT(BackgroundUIAcclerometer);

}  // namespace vorn
