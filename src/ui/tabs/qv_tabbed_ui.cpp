/*
 * Keeps one index as the active tab and brings the buttons and the contents in line with it.
 * Clicks and calls by index go through SetActiveTab, which drops missing and repeated indexes, and
 * then Activate, which stores the index, redraws through SetupForIndex and tells the listeners.
 * The first frame calls SetupForIndex alone, so a default tab is drawn while active_ stays -1.
 */
#include "ui/tabs/qv_tabbed_ui.h"

#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "ui/buttons/button_symbol.h"

namespace vorn {

void QVTabbedUI::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("tabs", tabs_);
  settings.Add("tabContents", tabContents_);
  settings.Add("defaultTabIndex", defaultTabIndex);
  settings.Add("onTabChanged", onTabChanged_);
  settings.Add("autoRegister", autoRegister_);
  settings.Add("hideActive", hideActive_);
}

void QVTabbedUI::OnRead(Reading& /*reading*/) {
  if (!tabs_.empty()) return;
  for (const auto& child : Object().Children()) {
    // Children without a button are skipped, so an index counts buttons and not children.
    if (auto* tab = child->Get<ButtonSymbol>()) tabs_.emplace_back(tab);
  }
}

void QVTabbedUI::OnFirstFrame() {
  // A tab that was activated before the first frame wins over the default.
  if (defaultTabIndex >= 0 && active_ < 0) SetupForIndex(defaultTabIndex);
  for (int32_t i = 0; autoRegister_ && i < TabCount(); ++i) {
    if (tabs_[i]) tabs_[i]->AddOnClick(*this, [this, i] { SetActiveTab(i); });
  }
}

ButtonSymbol* QVTabbedUI::GetTab(int32_t index) const {
  return index >= 0 && index < TabCount() ? tabs_[index].Get() : nullptr;
}

SceneObject* QVTabbedUI::GetTabContent(int32_t index) const {
  return index >= 0 && index < std::ssize(tabContents_) ? tabContents_[index].Get() : nullptr;
}

void QVTabbedUI::SetActiveTab(int32_t index) {
  if (GetTab(index) && index != active_) Activate(index);
}

void QVTabbedUI::SetActiveTab(const ButtonSymbol& tab) {
  for (int32_t i = 0; i < TabCount(); ++i) {
    if (tabs_[i] == &tab) return SetActiveTab(i);
  }
  // Unlike the overload by index, this tells the listeners even if none was active already.
  Activate(-1);
}

void QVTabbedUI::Activate(int32_t index) {
  // The index is stored before anyone is told, so a handler that asks for ActiveTabIndex gets the
  // new one.
  SetupForIndex(active_ = index);
  tabChanged.Raise(index);
  onTabChanged_(index);
}

void QVTabbedUI::SetupForIndex(int32_t index) {
  for (int32_t i = 0; i < TabCount(); ++i) {
    ButtonSymbol* tab = tabs_[i];
    if (!tab) continue;
    if (hideActive_) {
      tab->Object().SetActive(i != index);
    } else {
      i == index ? tab->DisableUsingPressedState() : tab->Enable();
    }
  }
  // Hiding comes first, since several tabs may share a content.
  SceneObject* shown = GetTabContent(index);
  for (SceneObject* content : tabContents_) {
    if (content && content != shown) content->SetActive(false);
  }
  SceneObjectUtils::SetActiveIfExists(shown, true);
}

REGISTER_COMPONENT(QVTabbedUI);

}  // namespace vorn
