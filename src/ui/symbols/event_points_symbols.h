// The points of the current points event: how many, and what they are called.
#pragma once

#include <cstdint>

#include "engine/scene/component.h"
#include "ui/counters/animated_number.h"

namespace vorn {

class Label;
class Sprite;

// The icon of the visible event and an amount; with `auto` the user's. See ui/parts/event_points.
class EventPointsAmountSymbol : public Component {
 public:
  void SetAmount(int32_t amount, Animated animated = Animated::kNo);

  void Declare(Settings& settings) override;

 private:
  void OnEnabled() override;
  void OnFirstFrame() override;
  void Draw();

  Handle<Sprite> icon_;
  Handle<Label> amountLabel_;
  bool auto_ = false;

  AnimatedNumber number_{*this, [this] { Draw(); }};
};

// The icon and the name of the points of the running event. Without one it changes nothing.
class EventPointsDetail : public Component {
 public:
  void Declare(Settings& settings) override;

 private:
  void OnFirstFrame() override;

  Handle<Sprite> icon_;
  Handle<Label> nameLabel_;
};

}  // namespace vorn
