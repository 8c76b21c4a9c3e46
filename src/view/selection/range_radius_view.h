// The circles that show how near and how far a building reaches. Each of its two rings is drawn one
// unit across.
#pragma once

#include "engine/scene/scene_object.h"

namespace vorn {

class RangeRadiusView : public Component {
 public:
  static RangeRadiusView* Create(SceneObject& parent);  // the config's; null if it doesn't load

  void SetRange(float min, float max);  // [tiles] a ring of less than 1 is hidden

  void Declare(Settings& settings) override;

 private:
  Handle<SceneObject> minRing_, maxRing_;  // either may be left out
  float minScale_ = 1, maxScale_ = 1;
};

}  // namespace vorn
