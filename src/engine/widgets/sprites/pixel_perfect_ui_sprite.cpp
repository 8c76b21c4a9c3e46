// Gives the sprite or the picture on its object its native size, on the first frame.
// No template of the demo has one.
#include "engine/templates/settings.h"
#include "engine/widgets/sprites/picture.h"
#include "engine/widgets/sprites/sprite.h"

namespace vorn {

class PixelPerfectUISprite : public Component {
  void OnFirstFrame() override {
    if (Sprite* sprite = Object().Get<Sprite>()) {
      sprite->MakePixelPerfect();
    } else if (Picture* picture = Object().Get<Picture>()) {
      picture->MakePixelPerfect();
    }
  }
};

REGISTER_COMPONENT(PixelPerfectUISprite);

}  // namespace vorn
