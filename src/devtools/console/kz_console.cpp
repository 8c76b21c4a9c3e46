/*
 * Keeps the console's state and tells views of changes through events. Each frame OnFrame reads
 * the logger, whose events lead back into the handlers set up in OnCreated: errors open the
 * console or leave a toast, and a cleared log drops what referred to it. Input comes in through
 * Select, OnLinkClicked, SetSearchTerm and EscapePressed, which change the state first and raise
 * events afterwards. Listeners then ask back through Links, Shows and Toast, so these must give
 * the new state by the time an event is raised.
 */
#include "devtools/console/kz_console.h"

#include <algorithm>
#include <array>
#include <utility>

#include "devtools/console/log_entry_texts.h"
#include "devtools/tools_root.h"
#include "engine/scene/scene.h"
#include "engine/templates/settings.h"
#include "foundation/text/color_text.h"
#include "foundation/text/letter_case.h"

namespace vorn {
namespace {

constexpr double kToastSeconds = 9;
// The place in this list is the index of the link, both in Links and in OnLinkClicked. KzConsoleUI
// also casts that index to LogLevel for its color, so the order must be that of the enum.
constexpr std::array kLevels{LogLevel::Debug, LogLevel::Info, LogLevel::Log, LogLevel::Warn,
                             LogLevel::Error};

struct CurrentConsole {
  Handle<KzConsole> console;
};

}  // namespace

KzConsole* KzConsole::Find() {
  return Service<CurrentConsole>().console;
}

KzConsole& KzConsole::Start(bool visible, bool isEditor) {
  // With a console already there, both arguments are ignored. Otherwise the added object must have
  // run OnCreated by the time Add returns, because the next lines use what Find gives without a
  // check.
  if (!Find()) {
    ToolsRoot::Add("ui/devtools/console");
    Find()->isEditor = isEditor;
    Find()->SetVisible(visible);
  }
  return *Find();
}

void KzConsole::Hide() {
  if (Find()) Find()->SetVisible(false);
}

void KzConsole::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("showConsoleOnError", showConsoleOnError);
  settings.Add("showToastOnError", showToastOnError);
  settings.Add("stackColor", stackColor_);
  settings.Action("EscapePressed", this, &KzConsole::EscapePressed);
}

void KzConsole::OnCreated() {
  Handle<KzConsole>& current = Service<CurrentConsole>().console;
  // The first console stays the current one; a second doesn't take its place while the handle
  // still holds.
  if (!current) current = this;
  menu_.AddButton("Clear", [this] { logger_.Clear(); });
  Listen(logger_.added,
         [this](LogEntryReference log, const LogEntry& entry) { OnAdded(log, entry); });
  Listen(logger_.channelAdded, [this] {
    if (currentMenu_ == ConsoleMenu::Channels) stateChanged.Raise();
  });
  // The toast and a focused entry point into the log that has just gone. A plug-in's text carries
  // no log index, so it stays open.
  Listen(logger_.cleared, [this] {
    DismissToast();
    if (focused_ && focused_->log.logIndex >= 0) SetFocus({});
  });
}

void KzConsole::SetVisible(bool visible) {
  visible_ = visible;
  if (visible) DismissToast();
  // Raised even when the value stays the same. visible_ begins as false, so with a test for a
  // change Start(false) would never tell a new view to hide its dock.
  visibilityChanged.Raise();
}

void KzConsole::OnFrame() {
  logger_.Read();
  if (SceneClock().UnscaledTime() > toastExpiry_) DismissToast();
}

void KzConsole::OnAdded(LogEntryReference log, const LogEntry& entry) {
  if (entry.level != LogLevel::Error || visible_) return;
  // The exchange disarms the flag, so only one error opens the console. This goes before the
  // toast, and later errors of the same Read find the console visible and return above.
  if (std::exchange(showConsoleOnError, false)) {
    SetVisible(true);
  } else if (showToastOnError && !toastLog_) {
    // A toast isn't replaced while it lasts: after errors at 100 s and 105 s the first stays until
    // 109 s, and the second gets none.
    toastLog_ = log;
    toastExpiry_ = SceneClock().UnscaledTime() + kToastSeconds;
  }
}

std::optional<LogEntry> KzConsole::Toast() const {
  // Looked up anew at each call, so the toast also ends when its entry has left the ring.
  return visible_ ? std::nullopt : toastLog_.Value();
}

void KzConsole::EscapePressed() {
  // The first press closes what is focused, and the next one hides the console.
  focused_ ? SetFocus({}) : SetVisible(false);
}

// ---- The menus ----

void KzConsole::Select(ConsoleMenu menu) {
  SetFocus({});
  // Hide is a switch and not a menu that opens: currentMenu_ is kept, so the same menu is open
  // when the console comes back.
  if (menu == ConsoleMenu::Hide) return SetVisible(!visible_);
  if (menu == ConsoleMenu::Menu) menu_.PopToRoot();
  // Choosing the open menu closes it: with Levels open, Levels gives none and Search gives Search.
  currentMenu_ = currentMenu_ == menu ? std::nullopt : std::optional(menu);
  stateChanged.Raise();
}

std::vector<KzCustomMenu::Link> KzConsole::Links() const {
  using enum KzCustomMenu::Link::Visual;
  std::vector<KzCustomMenu::Link> links;
  if (currentMenu_ == ConsoleMenu::Menu) {
    links = menu_.Links();
  } else if (currentMenu_ == ConsoleMenu::Levels) {
    for (const LogLevel level : kLevels) {
      links.push_back({std::string(Name(level)), kToggle, level == viewingLevel_});
    }
  } else if (currentMenu_ == ConsoleMenu::Channels) {
    for (const std::string& channel : logger_.Channels()) {
      // No chosen channel means all of them, which lights the " * " entry alone.
      const bool isOn = viewingChannels_.empty() ? channel == KzConsoleLogger::kAllChannelsName
                                                 : std::ranges::find(viewingChannels_, channel) !=
                                                       viewingChannels_.end();
      links.push_back({channel, kToggle, isOn});
    }
  }
  return links;
}

void KzConsole::OnLinkClicked(int32_t index) {
  SetFocus({});
  if (currentMenu_ == ConsoleMenu::Menu) {
    menu_.OnCurrentLinkClicked(index);
    // The command may have changed a toggle, a value or the open folder, so the links have to be
    // read again.
    stateChanged.Raise();
  } else if (currentMenu_ == ConsoleMenu::Levels) {
    viewingLevel_ = kLevels.at(index);
    ChangeFilter();
  } else if (currentMenu_ == ConsoleMenu::Channels) {
    OnChannelClicked(index);
  }
}

// ---- The filter ----

void KzConsole::OnChannelClicked(int32_t index) {
  const std::string channel = logger_.Channels().at(index);
  const auto chosen = std::ranges::find(viewingChannels_, channel);
  // " * " empties the choice and any other name is switched in or out. Taking out the last one
  // leaves the list empty, which shows everything again.
  if (channel == KzConsoleLogger::kAllChannelsName) {
    viewingChannels_.clear();
  } else if (chosen != viewingChannels_.end()) {
    viewingChannels_.erase(chosen);
  } else {
    viewingChannels_.push_back(channel);
  }
  ChangeFilter();
}

void KzConsole::SetSearchTerm(std::string_view term) {
  // Lowered once here, so that Shows has only the message to lower. "Err" after "err" is no change
  // and raises nothing.
  std::string lowered = ToLower(term);
  if (lowered == searchTerm_) return;
  searchTerm_ = std::move(lowered);
  SetFocus({});
  ChangeFilter();
}

void KzConsole::ChangeFilter() {
  filterChanged.Raise();
  stateChanged.Raise();
}

bool KzConsole::Shows(const LogEntry& entry) const {
  // Relies on the levels being ordered by severity: with Warn chosen, Info is hidden and Error
  // stays.
  if (entry.level < viewingLevel_) return false;
  if (!viewingChannels_.empty() &&
      std::ranges::find(viewingChannels_, KzConsoleLogger::GetChannel(entry)) ==
          viewingChannels_.end()) {
    return false;
  }
  return searchTerm_.empty() ||
         ToLower(entry.message.View()).find(searchTerm_) != std::string::npos;
}

// ---- Beside the log ----

void KzConsole::SetFocus(std::optional<Focused> focused) {
  // Callers may drop the focus freely; no event is raised if there was none.
  if (!focused && !focused_) return;
  focused_ = std::move(focused);
  focusChanged.Raise();
}

void KzConsole::Inspect(LogEntryReference log) {
  // The texts are built now, so they stay readable after the entry has left the ring.
  const std::optional<LogEntry> entry = log.Value();
  if (!entry) return SetFocus({});
  const std::string message = entry->message.ToString();
  SetFocus(Focused{.title = message,
                   .level = entry->level,
                   .body = GetStackMarkup(*entry, GetHexFromColor(stackColor_)),
                   .toCopy = message + "\n" + GetStackText(*entry),
                   .log = log});
}

REGISTER_COMPONENT(KzConsole);

}  // namespace vorn
