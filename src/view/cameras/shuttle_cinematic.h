// The attacker's shuttle as an onlooker of the battle: it arrives, waits while he has troops to
// deploy, and leaves. The clips "Entrance" and "Exit" of its object carry the shuttle's model.
#pragma once

#include "engine/motion/clip_player.h"
#include "engine/scene/scene_object.h"

namespace vorn {

class TileWorld;

class ShuttleCinematic : public Component {
 public:
  // From the config's template. Null if there is none, or the attacker has no shuttle to show. It
  // destroys itself when it has left, or its world ends.
  static ShuttleCinematic* Create(TileWorld& world);

  bool IsEntering() const { return isEntering_; }  // also while it waits for the curtain to go

 private:
  void OnCreated() override { shuttleAnimation_ = Object().Get<ClipPlayer>(); }
  FrameRoutine Fly(const TileWorld& world, Handle<SceneObject> shuttle);
  FrameRoutine Play(std::string_view clip);
  void SkipEntrance();

  Handle<ClipPlayer> shuttleAnimation_;
  bool isEntering_ = true;
};

}  // namespace vorn
