// Has a troop say what its personality has for the things that happen in its world, for as long as
// this lives.
#pragma once

#include <vector>

#include "engine/scene/scene_object.h"
#include "sim/battle/triggers/world_triggers.h"

namespace vorn {

class SpeechTriggers {
 public:
  SpeechTriggers(SceneObject& speaker, TileEntity& entity);
  ~SpeechTriggers();
  SpeechTriggers(const SpeechTriggers&) = delete;
  SpeechTriggers& operator=(const SpeechTriggers&) = delete;

 private:
  void Speak(const config::SpeechBubbleGroupTemplate& group, const config::WorldEvent& occasion);

  SceneObject& speaker_;
  TileEntity& entity_;
  std::vector<WorldTriggers::TriggerId> triggers_;
  Handle<Component> bubble_;  // one at a time
};

}  // namespace vorn
