// The developer's console: the log through a filter, and a menu of commands. It decides what is
// shown; KzConsoleUI shows it. It lies over the whole interface, and outlasts scenes and restarts.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "devtools/console/kz_console_logger.h"
#include "devtools/console/kz_custom_menu.h"
#include "engine/scene/scene_object.h"
#include "foundation/math/color.h"

namespace vorn {

enum class ConsoleMenu : uint8_t { Channels, Levels, Search, Menu, Hide };
constexpr std::string_view NamesOf(ConsoleMenu) {
  return "channels levels search menu hide";
}

class KzConsole : public Component {
 public:
  // The one that is there, or a new one with its view. `isEditor`: this is a developer's own run,
  // in which keys may be bound.
  static KzConsole& Start(bool visible, bool isEditor = false);
  static KzConsole* Find();
  static void Hide();  // if there is one

  bool isEditor = false;
  bool showConsoleOnError = false;  // at the next one only
  bool showToastOnError = false;

  bool Visible() const { return visible_; }
  void SetVisible(bool visible);
  Event<> visibilityChanged;

  KzCustomMenu& Menu() { return menu_; }
  KzConsoleLogger& Log() { return logger_; }
  // A plug-in is a component beside this one.
  template <class T>
  T& RegisterPlugin() {
    return Object().GetOrAdd<T>();
  }

  // ---- The five menus, of which one may be open ----
  std::optional<ConsoleMenu> CurrentMenu() const { return currentMenu_; }
  void Select(ConsoleMenu menu);  // the open one closes
  std::vector<KzCustomMenu::Link> Links() const;
  void OnLinkClicked(int32_t index);
  Event<> stateChanged;  // of what this section tells, or of the filter

  // ---- The filter ----
  bool Shows(const LogEntry& entry) const;
  LogLevel ViewingLevel() const { return viewingLevel_; }
  const std::vector<std::string>& ViewingChannels() const { return viewingChannels_; }  // or all
  const std::string& SearchTerm() const { return searchTerm_; }
  void SetSearchTerm(std::string_view term);
  Event<> filterChanged;

  // ---- What is shown beside the log: an entry of it, or a text of a plug-in ----
  struct Focused {
    std::string title;
    LogLevel level = LogLevel::Log;
    std::string body;  // with markup
    std::string toCopy;
    LogEntryReference log;  // if it is one
  };
  const std::optional<Focused>& Focus() const { return focused_; }
  void SetFocus(std::optional<Focused> focused);
  void Inspect(LogEntryReference log);  // nothing for one that has left the ring
  Event<> focusChanged;

  // ---- The latest error, while the console is hidden ----
  std::optional<LogEntry> Toast() const;
  void DismissToast() { toastLog_.Clear(); }

  void Declare(Settings& settings) override;

 private:
  void OnCreated() override;
  void OnFrame() override;
  void OnAdded(LogEntryReference log, const LogEntry& entry);
  void EscapePressed();
  void OnChannelClicked(int32_t index);
  void ChangeFilter();

  KzConsoleLogger logger_;
  KzCustomMenu menu_;
  bool visible_ = false;
  std::optional<ConsoleMenu> currentMenu_;
  LogLevel viewingLevel_ = LogLevel::Debug;
  std::vector<std::string> viewingChannels_;
  std::string searchTerm_;  // in lower case
  std::optional<Focused> focused_;
  Color stackColor_;  // of what isn't a function's own name
  LogEntryReference toastLog_;
  double toastExpiry_ = 0;  // [s] real time
};

}  // namespace vorn
