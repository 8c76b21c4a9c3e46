// A picture that its class draws itself, with a camera, as sharp as the window shows it.
#pragma once

#include <memory>

#include "engine/widgets/sprites/picture.h"

namespace vorn {

class DrawnPicture : public Picture {
 protected:
  float NaturalWidth() const override { return 0; }  // its texture follows its size
  float NaturalHeight(float /*width*/) const override { return 0; }
  bool IsElastic() const override { return true; }

  bool IsInView() const;
  // Makes the target fit the widget. True if it is another one, which holds nothing of use yet.
  bool FitTarget();
  Texture& Target() const { return *target_; }
  void DropTarget();

 private:
  Vector2 SizeInPixels() const;

  std::shared_ptr<Texture> target_;
};

}  // namespace vorn
