// Plays the show with which a crystal's reward arrives on the space bridge, as the config's
// keyframes say. It sits on the stage, and rests while that is hidden.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/scene/scene_object.h"
#include "records/config/meta.h"
#include "records/forward.h"

namespace vorn {

class SpaceBridgeView;

class SpaceBridgeDirector : public Component {
 public:
  void WarmupSequence();  // goes on until a show begins or it is stopped
  void StopWarmup();

  // False if the config has no sequence for the reward. `overrideStars` choose the sequence of a
  // new troop; below 1 its own do. One that the player had already comes as a hologram.
  bool StartSequence(const config::BaseReward& reward, bool isNew, int32_t overrideStars);
  bool IsRunning() const { return isRunning_; }
  Event<> sequenceFinished;  // what has arrived is still there

  void RemoveReward(bool withVfx);
  void ResetCamera();

 private:
  struct Playing {
    const config::SpaceBridgeSequenceKeyframeTemplate* keyframe;
    bool begun = false, ended = false;
    Handle<SceneObject> effect = {};
  };

  void OnCreated() override;
  void OnFrame() override;

  const config::SpaceBridgeSequenceTemplate* ChooseSequence(const config::BaseReward& reward,
                                                            int32_t overrideStars);
  void Begin(Playing& playing);
  void End(Playing& playing);
  void EndAll();
  void ShowReward(const config::SpaceBridgeSequenceKeyframeTemplate& keyframe);
  void PlaySting();

  Handle<SpaceBridgeView> bridge_;
  std::vector<Playing> playing_;  // all began at once
  float seconds_ = 0;             // since then
  bool isRunning_ = false;        // a show, not only its warm-up

  const config::TroopTemplate* troop_ = nullptr;
  const config::PowerCoreTemplate* powerCore_ = nullptr;
  Handle<SceneObject> powerCoreObject_;
  bool isDuplicate_ = false;
  bool hasPlayedDupeSting_ = false;
};

}  // namespace vorn
