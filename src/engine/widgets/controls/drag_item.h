// Something that the player picks up and drops somewhere. While it is carried it hangs on the root,
// above all else and clipped by nothing; dropped, it goes back to its place.
#pragma once

#include <string_view>

#include "engine/widgets/touch/control.h"

namespace vorn {

class DragItem : public Control {
 public:
  // How a drag must begin to pick it up. Any other scrolls the list that it is in.
  enum class PickUp { kAnyWay, kHorizontally, kVertically };
  friend constexpr std::string_view NamesOf(PickUp) { return "anyWay horizontally vertically"; }

  Event<> pickedUp;
  Event<SceneObject*> dropped;  // on what has a TouchArea, or null. It is back in its place by then

  void Declare(Settings& settings) override;

 private:
  void OnDisabled() override;
  bool KeepsDrag(Vector2 movement) const override;
  void OnDragStart() override;
  void OnDrag(Vector2 movement) override;
  void OnDragEnd() override;
  void PutBack();

  PickUp pickUp_ = PickUp::kAnyWay;
  Handle<SceneObject> carrier_, home_;
  size_t homeIndex_ = 0;
  Vector3 homePosition_;
};

}  // namespace vorn
