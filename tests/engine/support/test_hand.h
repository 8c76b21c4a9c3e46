// Moves the mouse over an interface as a player would, and lets the frames pass that it takes.
#pragma once

#include <functional>
#include <string>

#include "engine/input/input.h"
#include "engine/support/test_scene.h"

namespace vorn {

class TestHand {
 public:
  template <class AnyScene>
  explicit TestHand(AnyScene& scene) : runFrame_([&scene] { scene.RunFrames(); }) {}

  // To a point of the object's space.
  void MoveTo(const SceneObject& object, Vector2 point = {});
  void Press();
  void MoveBy(Vector2 units, int frames = 1);
  void Release();

  void Tap(const SceneObject& object, Vector2 point = {});
  void Drag(const SceneObject& object, Vector2 units);  // and holds still before letting go
  void Key(const std::string& key);

  Input& input = Service<Input>();

 private:
  std::function<void()> runFrame_;
  Vector2 pixel_;
  float pixelsPerUnit_ = 1;
};

}  // namespace vorn
