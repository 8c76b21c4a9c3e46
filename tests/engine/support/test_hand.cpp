#include "engine/support/test_hand.h"

#include "engine/widgets/ui_root.h"

namespace vorn {

void TestHand::MoveTo(const SceneObject& object, Vector2 point) {
  const UiRoot& root = *UiRoot::Of(object);
  pixelsPerUnit_ = root.PixelsPerUnit();
  pixel_ = root.ToScreen(point, object);
  MoveBy({});
}

void TestHand::Press() {
  input.Press(pixel_);
  scene_.RunFrames();
}

void TestHand::MoveBy(Vector2 units, int frames) {
  for (int i = 0; i < frames; ++i) {
    pixel_ = pixel_ + units * (pixelsPerUnit_ / frames);
    input.Move(pixel_);
    scene_.RunFrames();
  }
}

void TestHand::Release() {
  input.Release(pixel_);
  scene_.RunFrames();
}

void TestHand::Tap(const SceneObject& object, Vector2 point) {
  MoveTo(object, point);
  Press();
  Release();
}

void TestHand::Drag(const SceneObject& object, Vector2 units) {
  MoveTo(object);
  Press();
  MoveBy(units, 2);
  scene_.RunSeconds(0.5f);
  Release();
}

void TestHand::Key(const std::string& key) {
  input.PressKey(key);
  input.ReleaseKey(key);
  scene_.RunFrames(2);
}

}  // namespace vorn
