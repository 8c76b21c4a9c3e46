#include "ui/prompts/prompts_manager.h"

#include "records/record.h"
#include "session/session.h"

namespace vorn {

// What the session keeps lasts as long as its actions and its events.
PromptsManager::PromptsManager(Session& session) {
  BaseActionsRunner& actions = session.Actions();
  actions.RegisterBlocking<config::PromptAction>(
      [this](const auto& action, SequencePtr sequence) { RunPromptSequence(action, sequence); });
  actions.RegisterBlocking<config::DialogueAction>(
      [this](const auto& action, SequencePtr sequence) { RunDialogueSequence(action, sequence); });
  actions.RegisterBlocking<config::TroopStoryAction>(
      [this](const auto& action, SequencePtr sequence) { Show(action, sequence); });

  session.ports.hasOpenPrompt = [this] { return HasOpenPrompt(); };
  session.ports.showDialogue = [this](const auto& dialogue, std::function<void()> done) {
    return RunDialogDirect(dialogue, std::move(done));
  };
  session.Listen(session.updating, [this] { CloseIfStale(); });
  session.Listen(session.Context().preEvaluate, [this] {
    invalidated_ = true;
    hadPromptSinceInvalidate_ = false;
  });
  session.Listen(session.Context().evaluated, [this](const StoredActions* script) {
    hadPromptSinceInvalidate_ |= HasAction<config::PromptAction, config::DialogueAction>(script);
  });
}

PromptsManager* PromptsManager::Find() {
  return Session::Find() ? Session::Find()->Get<PromptsManager>() : nullptr;
}

void PromptsManager::RunPromptSequence(const config::PromptAction& action,
                                       const SequencePtr& sequence) {
  if (action.once && !oncePromptsShown_.insert(veskel::ToBytes(action)).second) {
    Logger::InfoCh(LogChannels::Actions,
                   "Not showing prompt again as it was already seen in this session.");
    return sequence->Next();
  }
  Show(action, sequence);
}

void PromptsManager::RunDialogueSequence(const config::DialogueAction& action,
                                         const SequencePtr& sequence) {
  const auto& script = action.dialogueScript;
  if (script && HasBeenShown(script->dialogue) && !action.allowRepeatViewings) {
    return sequence->Next();
  }
  Show(action, sequence);
}

void PromptsManager::Show(const config::BaseAction& action, const SequencePtr& sequence) {
  hadPromptSinceInvalidate_ = true;
  if (GetCurrent() && current_->TryRepopulate(action, sequence)) return;
  CloseCurrent();
  current_ = createPrompt && !turnOffPrompts ? createPrompt(action, sequence) : nullptr;
  if (!current_) sequence->Next();
}

bool PromptsManager::RunDialogDirect(const config::DialogScript& dialogue,
                                     std::function<void()> done) {
  if (HasOpenPrompt() || !createDialogue) return false;
  current_ = createDialogue(dialogue, std::move(done));
  return current_ != nullptr;
}

IActionPrompt* PromptsManager::GetCurrent() const {
  return current_ && !current_->IsClosed() ? current_.Get() : nullptr;
}

void PromptsManager::CloseCurrent() {
  IActionPrompt* prompt = GetCurrent();
  current_ = nullptr;
  if (prompt) prompt->Close();
}

bool PromptsManager::HasBeenShown(std::string_view dialogue) const {
  return dialogue.empty() || dialoguesShown_.contains(dialogue);
}

void PromptsManager::CloseIfStale() {
  if (!std::exchange(invalidated_, false) || hadPromptSinceInvalidate_) return;
  if (GetCurrent() && current_->GetsClosedByContextInvalidation()) CloseCurrent();
}

}  // namespace vorn
