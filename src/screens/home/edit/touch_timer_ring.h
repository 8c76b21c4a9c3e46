// The ring that fills round a building while the player holds it; see ui/home/touch_ring. It only
// shows: who starts it decides what the hold leads to.
#pragma once

#include "engine/scene/scene_object.h"

namespace vorn {

class Sprite;
class Widget;

class TouchTimerRing : public Component {
 public:
  // Over that point of the view's space. A short tap doesn't make it appear.
  void StartFilling(Vector3 worldPosition, float seconds);

  // It fades away: full, or as far as it has come.
  void FinishedFilling();
  void CancelFilling();

  void Declare(Settings& settings) override;

 private:
  void OnCreated() override { Object().SetActive(false); }
  void OnDisabled() override;
  void OnLateFrame() override;
  FrameRoutine Fill(float seconds);
  FrameRoutine FadeOut();

  Handle<Widget> widget_;  // all of it
  Handle<Sprite> fillerSprite_;

  Vector3 worldPosition_;
};

}  // namespace vorn
