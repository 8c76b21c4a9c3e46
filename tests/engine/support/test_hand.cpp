/*
 * Turns gestures on an object into mouse and key input, and runs the scene so that it can respond.
 * The pixel reached by MoveTo is kept, and presses, moves and releases start from there, so MoveTo
 * comes first. Each input is given before the frame that is to handle it.
 */
#include "engine/support/test_hand.h"

#include "engine/widgets/touch/touch_router.h"
#include "engine/widgets/ui_root.h"

namespace vorn {

void TestHand::MoveTo(const SceneObject& object, Vector2 point) {
  const UiRoot& root = *UiRoot::Of(object);
  pixelsPerUnit_ = root.PixelsPerUnit();
  pixel_ = root.ToScreen(point, object);
  // A move by nothing reports the new pixel and runs one frame.
  MoveBy({});
}

void TestHand::Press() {
  input.Press(pixel_);
  runFrame_();
}

void TestHand::MoveBy(Vector2 units, int frames) {
  for (int i = 0; i < frames; ++i) {
    // Ten units in two frames at 2 pixels per unit are 10 pixels a frame.
    pixel_ = pixel_ + units * (pixelsPerUnit_ / frames);
    input.Move(pixel_);
    runFrame_();
  }
}

void TestHand::Release() {
  input.Release(pixel_);
  runFrame_();
}

// Frames pass until the router would take a press at that pixel.
void TestHand::Tap(const SceneObject& object, Vector2 point) {
  MoveTo(object, point);
  while (!Service<TouchRouter>().TakesPressAt(pixel_)) runFrame_();
  Press();
  Release();
}

void TestHand::Drag(const SceneObject& object, Vector2 units) {
  MoveTo(object);
  Press();
  MoveBy(units, 2);
  const double until = SceneClock().UnscaledTime() + 0.45;
  while (SceneClock().UnscaledTime() < until) runFrame_();
  Release();
}

void TestHand::Key(const std::string& key) {
  input.PressKey(key);
  input.ReleaseKey(key);
  runFrame_();
  runFrame_();
}

}  // namespace vorn
