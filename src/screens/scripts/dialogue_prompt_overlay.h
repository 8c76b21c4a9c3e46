// Plays a dialogue: the player taps through its lines, each an ActionPromptOverlay. Two speakers
// who take turns stay on the screen, the silent one darkened.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/scene/scene_object.h"
#include "foundation/time/date_time.h"
#include "ui/prompts/prompts_manager.h"

namespace vorn {

class ActionPromptOverlay;
class DialoguePromptCameraManager;

class DialoguePromptOverlay : public Component, public IActionPrompt {
 public:
  static DialoguePromptOverlay* Create(const config::DialogueAction& action, SequencePtr sequence);
  static DialoguePromptOverlay* CreateForStory(const config::TroopStoryAction& action,
                                               SequencePtr sequence);
  // Outside any script. `done` is called once, however it ends.
  static DialoguePromptOverlay* Create(const config::DialogScript& script,
                                       std::function<void()> done);

  bool TryRepopulate(const config::BaseAction&, const SequencePtr&) override { return false; }
  void Close() override;
  bool IsClosed() const override { return closed_; }  // from the moment in which it was asked to
  bool GetsClosedByContextInvalidation() const override;
  bool BlocksDeployment() const override { return !closed_; }

 private:
  static DialoguePromptOverlay* Create(StoredActions lines);

  void OnCreated() override;
  void OnFirstFrame() override;
  void OnFrame() override;
  void OnDestroyed() override;

  void RunPromptSequence(const config::PromptAction& action, const SequencePtr& lines);
  void RunCameraAction(const config::DialogCameraAction& action);
  void ClearCharacterPrompts();
  FrameRoutine PerformClose();

  StoredActions lines_;
  std::string marksAsShown_;  // the text that counts as seen once all lines were
  SequencePtr sequence_;      // the script's that waits for it
  std::function<void()> done_;
  bool isDirect_ = false;

  BaseActionsRunner runner_;
  SequencePtr playing_;
  std::vector<Handle<ActionPromptOverlay>> visiblePrompts_;
  Handle<DialoguePromptCameraManager> cameraManager_;
  bool dimsWorld_ = false;
  bool closed_ = false;
  DateTime startTime_;
};

}  // namespace vorn
