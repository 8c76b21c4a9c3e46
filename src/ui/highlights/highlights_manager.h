// What scripts point at just now: some controls, by their keys, or one place in the world. It is
// cleared when the script that applies has no highlight in it. The session keeps it.
#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/scene_object.h"
#include "session/actions/action_sequence.h"

namespace vorn {

class ActionHighlightOverlay;
class ActionHighlightUi;
class Session;

class HighlightsManager {
 public:
  explicit HighlightsManager(Session& session);  // serves its actions that name controls
  static HighlightsManager* Find();              // the session's; null without

  // ---- Controls ----
  void SetUiActiveHighlightKey(std::string_view keys);  // with commas between them
  const std::vector<std::string>& ActiveKeys() const { return activeKeys_; }
  bool MatchesKey(std::string_view key) const;
  Event<> activeHighlightChanged;

  Event<const std::string&, bool> activateUI;  // shows or hides those with the key

  // Makes any object something to point at.
  static void SetHighlightKeyForObject(SceneObject& object, std::string key);
  void RegisterHighlight(ActionHighlightUi& element);
  ActionHighlightUi* GetHighlightNamed(std::string_view key) const;  // null for none

  // ---- The world ----
  void SetWorldOverlay(ActionHighlightOverlay* arrow);  // in the place of all else
  void Clear() { SetWorldOverlay(nullptr); }

 private:
  void ClearWorldOverlay();
  void HandleEvaluated(const StoredActions* actions);

  std::string lastValue_;
  std::vector<std::string> activeKeys_;
  std::map<std::string, Handle<ActionHighlightUi>, std::less<>> highlightUis_;
  Handle<ActionHighlightOverlay> worldOverlay_;
  Subscription onEvaluated_;
};

}  // namespace vorn
