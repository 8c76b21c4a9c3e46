// Shows one scripted prompt or dialogue at a time, passes over those that were seen in this
// session, and closes one that a change of place has made stale. The session keeps it.
#pragma once

#include <functional>
#include <set>
#include <string>
#include <string_view>

#include "engine/scene/handle.h"
#include "session/actions/action_sequence.h"

namespace vorn {

class Session;

// What the manager needs of an overlay, which is a component. It moves its sequence on by itself.
class IActionPrompt {
 public:
  virtual ~IActionPrompt() = default;

  // Whether it goes on with that action instead of making way for another overlay.
  virtual bool TryRepopulate(const config::BaseAction& action, const SequencePtr& sequence) = 0;
  virtual void Close() = 0;  // its sequence stays where it is
  virtual bool IsClosed() const = 0;
  virtual bool GetsClosedByContextInvalidation() const = 0;
  virtual bool BlocksDeployment() const = 0;
};

class PromptsManager {
 public:
  explicit PromptsManager(Session& session);  // serves its prompts, dialogues and troop stories
  static PromptsManager* Find();              // the session's; null without

  // The screens make the overlays. Where one gives null, the script goes on without it.
  std::function<IActionPrompt*(const config::BaseAction&, const SequencePtr&)> createPrompt;
  std::function<IActionPrompt*(const config::DialogScript&, std::function<void()> done)>
      createDialogue;
  bool turnOffPrompts = false;  // for developers

  // Outside any script. False, and `done` isn't called, if it can't be shown now.
  bool RunDialogDirect(const config::DialogScript& dialogue, std::function<void()> done);

  IActionPrompt* GetCurrent() const;  // null unless one is open
  bool HasOpenPrompt() const { return GetCurrent() != nullptr; }
  void CloseCurrent();

  // ---- The dialogues that were played to their end, by their text ----
  bool HasBeenShown(std::string_view dialogue) const;
  void MarkAsShown(std::string dialogue) { dialoguesShown_.insert(std::move(dialogue)); }
  void ClearSeenDialogues() { dialoguesShown_.clear(); }

 private:
  void RunPromptSequence(const config::PromptAction& action, const SequencePtr& sequence);
  void RunDialogueSequence(const config::DialogueAction& action, const SequencePtr& sequence);
  void Show(const config::BaseAction& action, const SequencePtr& sequence);
  void CloseIfStale();

  Handle<IActionPrompt> current_;
  bool invalidated_ = false;
  bool hadPromptSinceInvalidate_ = false;
  std::set<std::string> oncePromptsShown_;  // by their bytes, since a sequence has only a copy
  std::set<std::string, std::less<>> dialoguesShown_;
};

}  // namespace vorn
