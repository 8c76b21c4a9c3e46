#include "ui/highlights/highlights_manager.h"

#include "foundation/text/split.h"
#include "session/session.h"
#include "ui/highlights/action_highlight_overlay.h"
#include "ui/highlights/action_highlight_ui.h"

namespace vorn {

HighlightsManager::HighlightsManager(Session& session)
    : onEvaluated_(session.Context().evaluated.Subscribe(
          [this](const StoredActions* actions) { HandleEvaluated(actions); })) {
  session.Actions().Register<config::HighlightUiAction>(
      [this](const auto& action) { SetUiActiveHighlightKey(action.key); });
  session.Actions().Register<config::ActivateUiAction>(
      [this](const auto& action) { activateUI.Raise(action.uiKey, action.show); });
}

HighlightsManager* HighlightsManager::Find() {
  return Session::Find() ? Session::Find()->Get<HighlightsManager>() : nullptr;
}

void HighlightsManager::HandleEvaluated(const StoredActions* actions) {
  using namespace config;
  if (!HasAction<HighlightUiAction, HighlightBuildingAction, HighlightWorldAction>(actions))
    Clear();
}

// ---- Controls ----

void HighlightsManager::SetUiActiveHighlightKey(std::string_view keys) {
  if (keys == lastValue_) return;
  lastValue_ = keys;
  Logger::LogCh(LogChannels::Actions, "Set highlight key:", keys);
  activeKeys_ = keys.empty() ? std::vector<std::string>() : SplitByComma(keys);
  ClearWorldOverlay();
  activeHighlightChanged.Raise();
}

bool HighlightsManager::MatchesKey(std::string_view key) const {
  return std::ranges::find(activeKeys_, key) != activeKeys_.end();
}

void HighlightsManager::SetHighlightKeyForObject(SceneObject& object, std::string key) {
  object.GetOrAdd<ActionHighlightUi>().SetHighlightKey(std::move(key));
}

void HighlightsManager::RegisterHighlight(ActionHighlightUi& element) {
  const std::string& key = element.HighlightKey();
  const ActionHighlightUi* holder = GetHighlightNamed(key);
  if (key.empty() || holder == &element) return;
  if (holder && !holder->allowOverride) {
    return Logger::WarnCh(LogChannels::UI, "Refusing to override still active highlight object",
                          holder->Object().Path(), element.Object().Path());
  }
  if (holder) {
    Logger::WarnCh(LogChannels::UI, "Overriding active highlight object key", key,
                   holder->Object().Path(), element.Object().Path());
  }
  highlightUis_[key] = &element;
}

ActionHighlightUi* HighlightsManager::GetHighlightNamed(std::string_view key) const {
  const auto found = highlightUis_.find(key);
  ActionHighlightUi* element = found == highlightUis_.end() ? nullptr : found->second.Get();
  return element && element->HighlightKey() == key ? element : nullptr;
}

// ---- The world ----

void HighlightsManager::SetWorldOverlay(ActionHighlightOverlay* arrow) {
  SetUiActiveHighlightKey({});
  ClearWorldOverlay();
  worldOverlay_ = arrow;
}

void HighlightsManager::ClearWorldOverlay() {
  if (ActionHighlightOverlay* arrow = std::exchange(worldOverlay_, nullptr)) arrow->Hide();
}

}  // namespace vorn
