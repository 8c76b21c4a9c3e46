/*
 * Plays a list of stored actions with a runner of its own. The Create functions fill in the lines
 * and whoever waits for the end. The first frame starts the runner, and later frames watch for the
 * end of its sequence; then the dialogue closes and moves the waiting script on. Closing sets
 * closed_ at once, but the object goes a frame later, and OnDestroyed then undoes the dimming and
 * calls done_.
 */
#include "screens/scripts/dialogue_prompt_overlay.h"

#include "config/access/config.h"
#include "screens/scripts/action_prompt_overlay.h"
#include "screens/scripts/dialogue_script.h"
#include "session/actions/set_switch_action_runner.h"
#include "session/client.h"
#include "session/session.h"
#include "ui/dialogs/root_ui.h"
#include "view/cameras/dialogue_prompt_camera_manager.h"

namespace vorn {

// ---- Making one ----

DialoguePromptOverlay* DialoguePromptOverlay::Create(StoredActions lines) {
  SceneObject& object = SceneObject::Create("DialoguePromptOverlay", &RootUI::Instance().Object());
  return &object.Add<DialoguePromptOverlay>(
      [&](DialoguePromptOverlay& dialogue) { dialogue.lines_ = std::move(lines); });
}

DialoguePromptOverlay* DialoguePromptOverlay::Create(const config::DialogueAction& action,
                                                     SequencePtr sequence) {
  const std::string text = action.dialogueScript ? action.dialogueScript->dialogue : "";
  DialoguePromptOverlay* dialogue = Create(ParseDialogue(text));
  dialogue->marksAsShown_ = text;
  dialogue->sequence_ = std::move(sequence);
  return dialogue;
}

DialoguePromptOverlay* DialoguePromptOverlay::CreateForStory(const config::TroopStoryAction& action,
                                                             SequencePtr sequence) {
  DialoguePromptOverlay* dialogue = Create(GetActionsForTroopStory(action, /*compound=*/false));
  dialogue->sequence_ = std::move(sequence);
  return dialogue;
}

DialoguePromptOverlay* DialoguePromptOverlay::Create(const config::DialogScript& script,
                                                     std::function<void()> done) {
  DialoguePromptOverlay* dialogue = Create(ParseDialogue(script.dialogue));
  dialogue->done_ = std::move(done);
  dialogue->isDirect_ = true;
  return dialogue;
}

void DialoguePromptOverlay::OnCreated() {
  Listen(Session::Instance().stopped, [this] { Close(); });
  runner_.RegisterBlocking<config::PromptAction>(
      [this](const auto& action, const SequencePtr& lines) { RunPromptSequence(action, lines); });
  // A troop's story carries this action behind its lines, to record that it has been heard.
  runner_.Register<config::SetSwitchAction>(SetSwitchActionRunner::Run);
  // The parser drops camera lines under the same feature flag, so a script yields none while there
  // is no runner for them.
  if (!Config::IsFeatureEnabled(ClientFeatureType::DialogueCameraActionsEnabled)) return;
  cameraManager_ = &Object().Add<DialoguePromptCameraManager>();
  runner_.Register<config::DialogCameraAction>(
      [this](const auto& action) { RunCameraAction(action); });
}

bool DialoguePromptOverlay::GetsClosedByContextInvalidation() const {
  // A dialogue that began at the very moment of the invalidation closes too. A direct one belongs
  // to no script and stays.
  return !isDirect_ && startTime_ <= Session::Instance().Context().LastInvalidatedAt();
}

// ---- Playing ----

void DialoguePromptOverlay::OnFirstFrame() {
  startTime_ = Online().Context().Now();
  // An empty dialogue neither dims the world nor closes the current dialog.
  if (!lines_.empty()) {
    // Kept in a field because OnDestroyed has to undo just what was done here, even if the setting
    // has changed meanwhile.
    dimsWorld_ = Tunables().UI_BlurDialogueBackground;
    if (dimsWorld_) RootUI::Instance().OpeningDialogOutside();
    RootUI::Instance().CloseCurrentDialog();
  }
  playing_ = runner_.Run(lines_);
}

void DialoguePromptOverlay::OnFrame() {
  // A dialogue that was closed early stops here, so it is neither marked as shown nor moves its
  // script on.
  if (closed_ || !playing_ || !playing_->Ended()) return;
  if (auto* prompts = PromptsManager::Find(); prompts && !marksAsShown_.empty()) {
    prompts->MarkAsShown(marksAsShown_);
  }
  Close();
  // Comes after Close, so that closed_ is already true for whatever the script does next. The
  // exchange lets Next run once.
  if (const SequencePtr next = std::exchange(sequence_, nullptr)) next->Next();
}

// The prompt of the line's type goes on with it. A line that can't be shown is passed over.
void DialoguePromptOverlay::RunPromptSequence(const config::PromptAction& action,
                                              const SequencePtr& lines) {
  // A prompt that has gone meanwhile leaves a null handle, which is passed over.
  for (ActionPromptOverlay* prompt : visiblePrompts_) {
    if (prompt && prompt->TryRepopulate(action, lines)) return prompt->BringToForeground();
  }
  auto* prompt = ActionPromptOverlay::Create(action, lines, /*isLineOfDialogue=*/true);
  if (!prompt) return lines->Next();
  visiblePrompts_.push_back(prompt);
}

void DialoguePromptOverlay::RunCameraAction(const config::DialogCameraAction& action) {
  if (action.clearCharacters) ClearCharacterPrompts();
  if (cameraManager_) cameraManager_->ApplyCamera(action);
}

void DialoguePromptOverlay::ClearCharacterPrompts() {
  for (ActionPromptOverlay* prompt : std::exchange(visiblePrompts_, {})) {
    if (prompt) prompt->Close();
  }
}

// ---- Its end ----

void DialoguePromptOverlay::Close() {
  // The stopped session and the last line may both ask for it; the first one counts.
  if (std::exchange(closed_, true)) return;
  Logger::InfoCh(LogChannels::Prompts, "Closing dialogue", marksAsShown_);
  runner_.Stop();
  Start(PerformClose());
}

FrameRoutine DialoguePromptOverlay::PerformClose() {
  // OnFrame still reads sequence_ after it has called Close, so the object must outlive that call.
  co_await NextFrame();
  ClearCharacterPrompts();
  Object().Destroy();
}

// Its camera gives the world's back as it goes.
void DialoguePromptOverlay::OnDestroyed() {
  // It may be destroyed without a Close, for instance together with its parent.
  closed_ = true;
  if (dimsWorld_ && RootUI::Find()) RootUI::Instance().ClosingDialogOutside();
  // Comes last, since the callback may start something new, and done_ is emptied first, so that it
  // can't be called twice.
  if (const auto done = std::exchange(done_, nullptr)) done();
}

}  // namespace vorn
