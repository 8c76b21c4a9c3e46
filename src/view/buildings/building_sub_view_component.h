// One complete look of a building: a child of its model, with the clips that the building's views
// play. A building with variants has one for each, named after it. By itself it shows hits on its
// animator, and how full a store is by its clip "fill".
#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "engine/motion/clip_player.h"
#include "engine/scene/scene_object.h"

namespace vorn {

class Animator;
class TileEntity;
class VFXNodeHolder;

class BuildingSubViewComponent : public Component {
 public:
  enum class From { kWhereItIs, kAnywhere };  // within the clip

  SceneObject* TurretNode() const { return turret_; }  // turns to targets; may be null
  VFXNodeHolder* Nodes() const;                        // may be null

  // ---- For the building's view ----
  void Bind(TileEntity* entity);  // null lets go
  void OnUpdate();
  void Pause(bool paused);

  // ---- Its clips ----
  // False for one that it lacks, and while the building is built or upgraded. One that is playing
  // goes on, unless it is forced.
  bool PlayAnimation(std::string_view name, ClipWrap wrap, From from = From::kWhereItIs,
                     bool force = false);
  bool IsPlayingAnimation(std::string_view name) const;
  void StopAnimation();  // rewinds them; "Attack" is never cut short
  bool ArmAnimation();   // false without the clip "Arm"
  void DisarmAnimation();
  void ForceDisableAnimation();

  void Declare(Settings& settings) override;

 private:
  ClipPlayer* Player() const { return Object().Get<ClipPlayer>(); }
  ClipState* FindClip(std::string_view name) const;
  Animator* FindAnimator() const;
  void FollowHits();
  void FollowStorage();

  Handle<SceneObject> turret_;
  TileEntity* entity_ = nullptr;
  float fullness_ = 0;                   // from 0 to 1, as it is shown
  std::optional<float> fullnessTarget_;  // while it is on its way there
  std::optional<float> prePauseSpeed_;   // of the animator, while it is paused
  std::vector<Subscription> binding_;
};

}  // namespace vorn
