// A combiner to choose for the next battles: ui/army/combiners/choice. One that is being raised
// shows how long that takes.
#pragma once

#include "engine/scene/component.h"

namespace vorn {

class Combiner;
class Countdown;
class Label;
class TroopStarComponent;
class UIScalingSprite;

class CombinerSelectorItem : public Component {
 public:
  void Setup(const Combiner& combiner);
  const Combiner* Shown() const { return combiner_; }
  void SetSelected(bool selected);

  void Declare(Settings& settings) override;

 private:
  void OnCreated() override;
  void SetUpDetails();
  void SetUpStates();

  Handle<SceneObject> selectedState_, unlockedState_, lockedState_, upgradingState_;
  Handle<SceneObject> reactivationState_;
  Handle<Label> botCount_, combinerName_, powerLevel_;
  Handle<TroopStarComponent> stars_;
  Handle<UIScalingSprite> combinerPortrait_;
  Handle<Countdown> stateCountdown_, reactivationCountdown_;

  const Combiner* combiner_ = nullptr;
};

}  // namespace vorn
