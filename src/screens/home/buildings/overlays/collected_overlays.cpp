/*
 * Plays two short animations for a collected resource: an amount that rises over the building, and
 * icons that fly to a purse. Each is started by one call on a fresh copy and destroys its object
 * after a time fixed at the start, so neither can be used twice.
 */
#include "screens/home/buildings/overlays/collected_overlays.h"

#include "engine/templates/settings.h"
#include "engine/widgets/layout/layout.h"
#include "engine/widgets/sprites/sprite.h"
#include "ui/symbols/resource_amount_symbol.h"
#include "ui/symbols/resource_looks.h"

namespace vorn {

void ResourceFloatingOverlay::Declare(Settings& settings) {
  WorldTrackingUI::Declare(settings);
  settings.Require("amount", resource_);
}

void ResourceFloatingOverlay::AnimateFor(TileEntity& entity, config::ResourceType type,
                                         int32_t amount) {
  // Has to last at least as long as the float-up animation, which runs apart from this timer.
  constexpr float kSecondsUntilFaded = 2;
  Track(entity);
  resource_->Set(type, amount);
  DoFloatUpAnimation(resource_->Object());
  Object().Destroy(kSecondsUntilFaded);
}

void ResourceFlight::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("scatterSeconds", scatterSeconds_);
  settings.Add("flightSeconds", flightSeconds_);
  settings.Add("secondsBetween", secondsBetween_);
}

void ResourceFlight::Fly(config::ResourceType type, const SceneObject& from,
                         const SceneObject& to) {
  // The sprites are children, so this lays their places from the template around the starting
  // point.
  Object().SetPosition(from.Position());
  // The target's layout must be settled before its position is read below.
  Layout::Settle(to);
  float wait = 0;
  for (Sprite* sprite : Object().GetAllInChildren<Sprite>()) {
    ShowResourceIcon(sprite, type);
    SceneObject& icon = sprite->Object();
    // Remembered before the icon is moved to the start, as it is the goal of the first tween.
    const Vector3 scattered = icon.Position();
    icon.SetPosition(from.Position());
    const auto moveTo = [&icon](Vector3 end, float seconds) {
      return TweenTo(icon, &SceneObject::Position, &SceneObject::SetPosition, end, seconds);
    };
    const Tween scatter = moveTo(scattered, scatterSeconds_);
    // Flights start one after the other: with 0.06 seconds between, the third icon waits 0.12
    // after its scatter. Each icon vanishes on arrival.
    moveTo(to.Position(), flightSeconds_)
        .After(scatter)
        .Delayed(wait)
        .With(Ease::kInQuad)
        .OnComplete([&icon] { icon.SetActive(false); });
    wait += secondsBetween_;
  }
  // wait is already one step past the last icon's delay. Five icons at the default times land by
  // 0.99 seconds, and the object goes at 1.05.
  Object().Destroy(scatterSeconds_ + wait + flightSeconds_);
}

REGISTER_COMPONENT(ResourceFloatingOverlay);
REGISTER_COMPONENT(ResourceFlight);

}  // namespace vorn
