// A piece of the interface that stays over an entity of the world, and ends with that entity or
// with its world:
//
//   <column pivot="bottom"><WorldTrackingUI worldOffset="0 2 0" scaling="30"/>...</column>
#pragma once

#include "engine/scene/scene_object.h"
#include "engine/tweens/tween.h"

namespace vorn {

class TileEntity;

class WorldTrackingUI : public Component {
 public:
  // Both from the entity's middle [tiles]. The first is for a camera height of 25, and is shorter
  // for a higher one.
  Vector3 offset, worldOffset;
  float scaling = 0;  // the camera height at which it has its own size; 0: at every height

  virtual void Track(TileEntity& entity);  // and it is there at once
  TileEntity* TrackingEntity() const { return entity_; }
  bool IsInViewablePosition() const { return inViewablePosition_; }  // not behind the camera

  void SetActive(bool active);
  static void DoFloatUpAnimation(SceneObject& target);  // it rises and fades away in 2 s

  void Declare(Settings& settings) override;

 protected:
  // Who overrides one of these calls it too.
  virtual void SetInViewablePosition(bool viewable) { inViewablePosition_ = viewable; }
  void OnFrame() override { CheckAlpha(); }
  void OnLateFrame() override { UpdateTrack(); }

 private:
  void UpdateTrack();
  void CheckAlpha();

  bool hideWhenZoomedOut_ = false;  // counts in the home base only
  TileEntity* entity_ = nullptr;
  Subscription onWorldEnding_;
  bool inViewablePosition_ = true;
  bool fadedOut_ = false;
  Tween fade_;
};

// One that gets out of the way while the base is edited.
class WorldCanvasOverlayUI : public WorldTrackingUI {
 protected:
  void OnFirstFrame() override;  // who overrides it calls it too
};

}  // namespace vorn
