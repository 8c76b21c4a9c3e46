/*
 * Draws the console's state and passes typed text back to it. A change of state rebuilds the
 * panels and all links through ShowMenu and FillLinks, and visibility follows its own event. The
 * toast has no event and is asked for every frame instead. Nothing of the console's state is kept
 * here, so the widgets are filled anew from KzConsole each time.
 */
#include "devtools/console_view/kz_console_ui.h"

#include <algorithm>

#include "devtools/console/log_entry_texts.h"
#include "devtools/console_view/kz_console_ui_buttons.h"
#include "engine/templates/settings.h"
#include "engine/widgets/controls/text_input.h"
#include "engine/widgets/text/label.h"
#include "ui/tables/qv_ui_grid.h"

namespace vorn {

void KzConsoleUI::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("levelColors", levelColors_);
  settings.Require("visibleRoot", visibleRoot_);
  settings.Require("chipsPanel", chipsPanel_);
  settings.Require("searchPanel", searchPanel_);
  settings.Require("menuPanel", menuPanel_);
  settings.Require("chips", chips_);
  settings.Require("menu", menu_);
  settings.Require("folderCell", folderCell_);
  settings.Require("parentFolderCell", parentFolderCell_);
  settings.Require("menuList", menuList_);
  settings.Require("menuCells", menuCells_);
  settings.Require("menuHeight", menuHeight_);
  settings.Require("searchField", searchField_);
  settings.Require("toast", toast_);
  settings.Require("toastText", toastText_);
  settings.Action("ShowClicked", this, &KzConsoleUI::ShowClicked);
  settings.Action("DismissClicked", this, &KzConsoleUI::DismissClicked);
}

void KzConsoleUI::OnCreated() {
  console_ = Object().Get<KzConsole>();
  // Listening alone doesn't set the dock; the first state comes with the SetVisible that
  // KzConsole::Start calls after creation.
  Listen(console_->visibilityChanged, [this] { visibleRoot_->SetActive(console_->Visible()); });
  Listen(console_->stateChanged, [this] { ShowMenu(); });
  Listen(searchField_->changed, [this] { console_->SetSearchTerm(searchField_->Text()); });
  // The height of the cells can change after FillLinks has measured it, so the list is fitted
  // again then.
  Listen(menuCells_->sizeChanged, [this] { FitMenu(); });
  // The key that hides the console is typed too.
  searchField_->SetValidator([](std::string_view /*text*/, size_t /*offset*/, char32_t typed) {
    return typed == U'`' ? U'\0' : typed;
  });
}

void KzConsoleUI::ShowMenu() {
  const auto menu = console_->CurrentMenu();
  const bool hasChips = menu == ConsoleMenu::Channels || menu == ConsoleMenu::Levels;
  // Has to be read before the panel is activated below. Each typed letter changes the filter and
  // leads back here, and only the opening of the panel may take the focus.
  const bool beginsSearch = menu == ConsoleMenu::Search && !searchPanel_->IsActive();
  chipsPanel_->SetActive(hasChips);
  searchPanel_->SetActive(menu == ConsoleMenu::Search);
  menuPanel_->SetActive(menu == ConsoleMenu::Menu);
  if (beginsSearch) searchField_->SetFocus(true);
  FillLinks();
}

void KzConsoleUI::FillLinks() {
  using enum KzCustomMenu::Link::Visual;
  // Both grids are emptied, as the links of the menu that was open before may be in the other one.
  chips_->RemoveAll();
  menu_->RemoveAll();
  int32_t index = 0;
  for (const KzCustomMenu::Link& link : console_->Links()) {
    // Channels and Levels fill the chips. Search and a closed menu have no links, so the loop adds
    // nothing for them.
    const bool isChip = console_->CurrentMenu() != ConsoleMenu::Menu;
    auto& cell = isChip                   ? chips_->Add<KzConsoleUIMenuButton>()
                 : link.visual == kFolder ? menu_->Add<KzConsoleUIMenuButton>(*folderCell_)
                 : link.visual == kParentFolder
                     ? menu_->Add<KzConsoleUIMenuButton>(*parentFolderCell_)
                     : menu_->Add<KzConsoleUIMenuButton>();
    if (console_->CurrentMenu() == ConsoleMenu::Levels) {
      // The links of this menu come in the order of the levels, so the index is the level's value.
      cell.SetLettering(ColorFor(static_cast<LogLevel>(index)));
    }
    // The position in Links is what KzConsole::OnLinkClicked expects back, so no link may be left
    // out of the count.
    cell.Show(link, index++);
  }
  FitMenu();
}

void KzConsoleUI::FitMenu() {
  // A short list shrinks to its cells and a long one stops at the limit: with a limit of 300,
  // cells of 180 give 180 and cells of 500 give 300.
  menuList_->SetHeight(std::min(menuCells_->Height(), menuHeight_));
}

void KzConsoleUI::ShowToast() {
  constexpr size_t kLongest = 200;  // [bytes]
  const std::optional<LogEntry> error = console_->Toast();
  if (error) {
    const std::string_view message = error->message.View();
    // The limits keep a long message from filling the screen; the dots tell that something was
    // left out.
    const std::string_view start = StartOf(message, kLongest, /*maxLines=*/4);
    toastText_->SetText(std::string(start) + (start.size() < message.size() ? "..." : ""));
  }
  toast_->SetActive(error.has_value());
}

REGISTER_COMPONENT(KzConsoleUI);

}  // namespace vorn
