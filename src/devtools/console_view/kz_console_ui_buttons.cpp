/*
 * Fills the two kinds of console buttons. A toolbar button stands for one menu: it finds the
 * console above it, listens for changes of state and works out its own text and colors. A menu
 * button only shows the link it is handed; KzConsoleUI makes new ones whenever the state changes,
 * so it listens to nothing.
 */
#include "devtools/console_view/kz_console_ui_buttons.h"

#include <fmt/format.h>

#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"

namespace vorn {

void KzConsoleUIToolbarButton::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("menu", menuType_);
  settings.Require("name", name_);
  settings.Require("value", value_);
  settings.Require("whenActive", whenActive_);
  settings.Require("activeColor", activeColor_);
  settings.Require("inactiveColor", inactiveColor_);
  settings.Require("settingColor", settingColor_);
  settings.Require("plainColor", plainColor_);
  settings.Action("ButtonClicked", this, &KzConsoleUIToolbarButton::ButtonClicked);
}

void KzConsoleUIToolbarButton::OnCreated() {
  console_ = Object().GetInParents<KzConsole>();
  Listen(console_->stateChanged, [this] { Refresh(); });
  // Events tell only of later changes, so the first state is drawn here.
  Refresh();
}

void KzConsoleUIToolbarButton::Refresh() {
  const bool isActive = console_->CurrentMenu() == menuType_;
  const Setting setting = PresentSetting();
  whenActive_->SetActive(isActive);
  name_->SetColor(isActive ? activeColor_ : inactiveColor_);
  value_->SetText(setting.text);
  value_->SetColor(setting.isPlain ? plainColor_ : settingColor_);
  // Without a text the whole object of the label is switched off, not just emptied.
  value_->Object().SetActive(!setting.text.empty());
}

KzConsoleUIToolbarButton::Setting KzConsoleUIToolbarButton::PresentSetting() const {
  KzConsole& console = *console_;
  switch (menuType_) {
    case ConsoleMenu::Channels:
      if (console.ViewingChannels().empty()) return {"All", true};
      // " * " is in the list but is no channel, hence the minus one: with " * ", " - " and "net"
      // known and "net" chosen, it reads "1 of 2".
      return {fmt::format("{} of {}", console.ViewingChannels().size(),
                          console.Log().Channels().size() - 1)};
    case ConsoleMenu::Levels:
      // Debug is the lowest level and hides nothing, so it gets the plain color, as "All" does.
      return {std::string(Name(console.ViewingLevel())), console.ViewingLevel() == LogLevel::Debug};
    case ConsoleMenu::Search:
      // While the search is open its field shows the term already; the button shows it once the
      // panel is closed.
      return {console.CurrentMenu() == ConsoleMenu::Search ? "" : console.SearchTerm()};
    case ConsoleMenu::Menu:
      // Only a folder below the root is named, such as "gfx /"; the root has no name to show.
      return {console.Menu().Current().parent ? console.Menu().Current().LinkName() : ""};
    case ConsoleMenu::Hide:
      break;
  }
  return {};
}

REGISTER_COMPONENT(KzConsoleUIToolbarButton);

void KzConsoleUIMenuButton::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("label", label_);
  settings.Add("value", value_);
  settings.Add("whenOn", whenOn_);
  settings.Action("ButtonClicked", this, &KzConsoleUIMenuButton::ButtonClicked);
}

void KzConsoleUIMenuButton::Show(const KzCustomMenu::Link& link, int32_t index) {
  index_ = index;
  label_->SetText(link.text);
  // The value label and the mark for "on" are optional parts of a cell, so both may be missing
  // here.
  if (value_) value_->SetText(link.value);
  SceneObjectUtils::SetActiveIfExists(value_, !link.value.empty());
  SceneObjectUtils::SetActiveIfExists(whenOn_, link.isOn);
}

void KzConsoleUIMenuButton::SetLettering(Color color) {
  // Show leaves the color alone, so FillLinks may set it before the text.
  label_->SetColor(color);
}

REGISTER_COMPONENT(KzConsoleUIMenuButton);

}  // namespace vorn
