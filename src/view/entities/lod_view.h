// What a model leaves out on a weak device, and what only the strongest show. Both act once, when
// their object is created.
#pragma once

#include "engine/drawing/renderers/skinned_renderer.h"
#include "engine/motion/animator.h"
#include "engine/motion/clip_player.h"

namespace vorn {

class LodView : public Component {
 public:
  // Puts a plain model of the same look in its place, which no bone moves. Nothing for null.
  static void UnSkin(SkinnedRenderer* skin);

  void Declare(Settings& settings) override;

 private:
  // Each may be left out.
  struct Savings {
    Handle<SkinnedRenderer> unskin;
    Handle<Animator> disable;
    Handle<ClipPlayer> stop;
  };

  void OnCreated() override;

  Savings inFriendly_, inBattle_;
  Handle<SceneObject> lowHide_;
};

// Destroys its object on all but those devices.
class UltraLODView : public Component {
  void OnCreated() override;
};

}  // namespace vorn
