/*
 * Brings a row of pips from the amount it shows to a new one. Show decides for each pip whether to
 * set it at once, or to animate it with Gain or Spend. A spent pip stays active while it fades, so
 * spent_ tells it from one that counts, and keeps the place to which PutToRest returns it.
 */
#include "ui/symbols/counter_pips.h"

#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "engine/widgets/widget.h"

namespace vorn {
namespace {

constexpr float kPipFadeInSeconds = 0.1f, kPipGrowSeconds = 0.25f, kPipSpendSeconds = 0.5f;
constexpr Vector3 kPipScale{1, 1, 1}, kSpentPipScale{3, 3, 1};

Tween ScalePip(Widget& pip, Vector3 scale, float seconds) {
  return TweenTo(pip.Object(), &SceneObject::LocalScale, &SceneObject::SetLocalScale, scale,
                 seconds);
}

}  // namespace

void CounterPips::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("pips", pips_);
  settings.Add("backgrounds", backgrounds_);
  settings.Add("spendTarget", spendTarget_);
}

void CounterPips::Show(int32_t amount, bool hasNumber, Animated animated) {
  // With three pips, an amount of 5 lights one beside a number, and all three without one.
  const bool isMereSign = !CanShow(amount) && hasNumber;
  const int32_t count = isMereSign ? 1 : amount;
  for (int32_t i = 0; i < std::ssize(backgrounds_); ++i) {
    SceneObjectUtils::SetActiveIfExists(backgrounds_[i], !isMereSign || i < count);
  }
  for (int32_t i = 0; i < std::ssize(pips_); ++i) {
    Widget& pip = *pips_[i];
    const bool isThere = pip.Object().IsActive() && !spent_.contains(&pip);
    if (animated == Animated::kNo || !CanShow(amount)) {
      PutToRest(pip, i < count);
    } else if (i < count && !isThere) {
      Gain(pip);
    } else if (i >= count && isThere) {
      Spend(pip);
    }
  }
}

void CounterPips::PutToRest(Widget& pip, bool shown) {
  // Alpha is tweened on the widget, place and scale on its object. Both must stop first, or they
  // would go on to overwrite the values set below.
  Service<Tweens>().KillAllOn(pip);
  Service<Tweens>().KillAllOn(pip.Object());
  if (const auto spent = spent_.extract(&pip)) pip.Object().SetLocalPosition(spent.mapped());
  pip.SetAlpha(1);
  pip.Object().SetLocalScale(kPipScale);
  pip.Object().SetActive(shown);
}

void CounterPips::Gain(Widget& pip) {
  // Starts from rest, so that a pip still on its way out is back at its place.
  PutToRest(pip, true);
  pip.SetAlpha(0);
  pip.Object().SetLocalScale({});
  TweenTo(pip, &Widget::Alpha, &Widget::SetAlpha, 1, kPipFadeInSeconds);
  ScalePip(pip, kPipScale, kPipGrowSeconds);
}

void CounterPips::Spend(Widget& pip) {
  // Noted before the move starts, as the tween changes the position.
  spent_.emplace(&pip, pip.Object().LocalPosition());
  if (spendTarget_) {
    TweenTo(pip.Object(), &SceneObject::Position, &SceneObject::SetPosition,
            spendTarget_->Position(), kPipSpendSeconds);
  }
  TweenTo(pip, &Widget::Alpha, &Widget::SetAlpha, 0, kPipSpendSeconds);
  ScalePip(pip, kSpentPipScale, kPipSpendSeconds).OnComplete([&pip] {
    pip.Object().SetActive(false);
  });
}

REGISTER_COMPONENT(CounterPips);

}  // namespace vorn
