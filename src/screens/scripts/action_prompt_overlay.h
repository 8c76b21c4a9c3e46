// What a script tells the player: a few texts, the first of which types itself, and a character who
// says them. See ui/scripts/speech and ui/scripts/hint.
//
// A prompt that is tappable and pauses holds its script up until the player taps. Any other lets it
// go on at once, and stays until something closes it.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/scene_object.h"
#include "foundation/time/date_time.h"
#include "records/config/action.h"
#include "ui/prompts/prompts_manager.h"

namespace vorn {

class FactionSpecificComponent;
class Label;
class QVUICameraWidget;
class Widget;

class ActionPromptOverlay : public Component, public IActionPrompt {
 public:
  // A line of a dialogue has its texts in the player's language already, and after a tap its
  // speaker stays in the background. Null if the action's template doesn't load.
  static ActionPromptOverlay* Create(const config::PromptAction& action,
                                     const SequencePtr& sequence, bool isLineOfDialogue = false);

  // "*This* matters" in the colour of what matters.
  std::string ReplaceFormatting(std::string_view text) const;

  void BringToForeground();

  bool TryRepopulate(const config::BaseAction& action, const SequencePtr& sequence) override;
  void Close() override;
  bool IsClosed() const override { return closed_; }  // from the moment in which it was asked to
  bool GetsClosedByContextInvalidation() const override;
  bool BlocksDeployment() const override { return HoldsScript(); }

  void Declare(Settings& settings) override;

 private:
  void OnFirstFrame() override;
  void OnDisabled() override { LockVeil(false); }

  bool HoldsScript() const { return action_.tappable && action_.pause; }
  void LockVeil(bool locked);

  void Populate();
  void Place();
  void ShowTexts();
  void Type(Label& label);
  void ShowSpeaker();
  void DressSpeaker(SceneObject& model);
  void Animate(SceneObject& model) const;
  void PlayStartSound() const;

  void HandleClickedBackground();
  bool FinishTyping();  // true if a text was still typing
  void SendToBackground();
  FrameRoutine PerformClose();
  void OnFadedOut();

  std::vector<Handle<Label>> labels_;
  Handle<SceneObject> offsetContainer_;
  bool clampScreen_ = false;
  Handle<SceneObject> tapToContinue_;
  Handle<Widget> darkBackground_;  // catches the taps
  Handle<SceneObject> textPanels_;
  Handle<SceneObject> contentContainer_;  // the place of the speaker
  Handle<QVUICameraWidget> cameraWidget_;
  Handle<FactionSpecificComponent> factionSpecific_;
  std::string fadeOutClip_;
  std::string startSound_, loopSound_;
  bool mayUseTypewriterEffect_ = true;
  std::string emphasisReplacement_ = "[FFCC00]$1[-]";

  config::PromptAction action_;
  SequencePtr sequence_;  // until it has been moved on
  bool isLineOfDialogue_ = false;
  bool closed_ = false;
  bool locksVeil_ = false;
  DateTime startTime_;
  double typingSince_ = 0;  // [s] of real time
  std::string shownSpeaker_;
};

}  // namespace vorn
