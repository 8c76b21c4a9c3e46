// A component that can take a tap on its entity in the home base.
#pragma once

namespace vorn {

class EntityInteractable {
 public:
  // False leaves the tap to the next.
  virtual bool PressedOnCanvasView() = 0;

 protected:
  ~EntityInteractable() = default;
};

}  // namespace vorn
