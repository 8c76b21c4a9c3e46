// Keeps bubbles that point down at something from lying on each other: who would cover one that
// stands nearer to the player rises above it, on a stem that still leads to its place.
//
//   <panel><BubbleStacks/>...
//     <column pivot="bottom" place="bottom"><StackedBubble stem="stem"/>...</column>
#pragma once

#include <vector>

#include "engine/scene/scene_object.h"
#include "foundation/math/rect.h"

namespace vorn {

class StackedBubble;

// On an object above all the bubbles that it keeps apart.
class BubbleStacks : public Component {
 private:
  friend StackedBubble;

  void OnLateFrame() override;
  void SortByHeight();

  std::vector<StackedBubble*> bubbles_;  // the active ones
};

// On a widget whose pivot is its tip. One that has faded out takes no taps.
class StackedBubble : public Component {
 public:
  void Declare(Settings& settings) override;
  void OnRead(Reading& reading) override;

 private:
  friend BubbleStacks;

  void OnEnabled() override;
  void OnDisabled() override;

  void Look(const SceneObject& space);
  void RiseTowards(float height, const SceneObject& space);
  void SetHeight(float height);

  Handle<SceneObject> stem_;  // one unit long, hanging from its pivot
  Handle<BubbleStacks> stacks_;
  bool seen_ = false;
  Rect onGround_;                 // where it would be alone, in the stacks' space
  Vector3 ground_;                // the same, in its parent's: where the layout has it
  float height_ = 0, speed_ = 0;  // above that [units of its parent]
};

}  // namespace vorn
