// The camera's part in a combiner's arrival: the battle slows down, the camera flies over, follows
// it if that feature is on, and goes back when it has fallen, unless the player has dragged the
// view away. The battle's controls add and drive it.
#pragma once

#include <optional>

#include "foundation/math/vector2.h"
#include "records/forward.h"
#include "view/world/world_dependent.h"

namespace vorn {

class IsoCamera;
class TileEntity;

class CombinerCamera : public WorldDependent {
 public:
  void StartCameraTask(const TileEntity& combiner);   // when the troops have left for it
  void ResumeCameraTask(const TileEntity& combiner);  // one that is on the field already
  void CheckState() { hurry_ = intro_.IsRunning() && !tracking_; }  // a pause ends the intro's wait

  // That of the selected button, or null. While there is a combiner, the view widens to its range
  // and clears it of the cards.
  void OnTechniqueButton(const config::TechniqueTemplate* technique);

 private:
  struct Outlook {
    Vector2 pan;
    float height;
  };

  void OnFrame() override;
  void OnDestroyed() override { LetGo(); }

  IsoCamera& WorldCamera() const;
  void Follow(const TileEntity& combiner);
  void LetGo();
  void SetUpCamera() const;
  Vector2 GetCenterCamPos() const;
  FrameRoutine Intro();
  FrameRoutine IntroWait(float seconds);
  void OnCombinerTroopKilled();
  FrameRoutine Outro();

  const TileEntity* combiner_ = nullptr;
  Subscription onKilled_, onWorldEnding_;
  bool mayTrack_ = false, tracking_ = false;
  bool aims_ = false;
  RoutineHandle intro_;
  bool hurry_ = false;
  std::optional<Outlook> before_;
  std::optional<float> heightBeforeTechnique_;
};

}  // namespace vorn
