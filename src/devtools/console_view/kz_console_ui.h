// The console on the screen, ui/devtools/console: a dock at the bottom with the five menus over the
// log, and the toast of an error while the dock is hidden. Its parts find the console above them.
#pragma once

#include <cstdint>
#include <vector>

#include "devtools/console/kz_console.h"
#include "foundation/math/color.h"

namespace vorn {

class Label;
class ObjectTemplate;
class QVUIGrid;
class TextInput;
class Widget;

class KzConsoleUI : public Component {
 public:
  Color ColorFor(LogLevel level) const { return levelColors_.at(static_cast<size_t>(level)); }

  void Declare(Settings& settings) override;

 private:
  void OnCreated() override;
  void OnFrame() override { ShowToast(); }
  void ShowMenu();
  void FillLinks();
  void FitMenu();
  void ShowToast();
  void ShowClicked() { console_->SetVisible(true); }
  void DismissClicked() { console_->DismissToast(); }

  Handle<KzConsole> console_;
  std::vector<Color> levelColors_;  // from Debug to Error
  Handle<SceneObject> visibleRoot_;

  // Of the panels, the one of the open menu is shown.
  Handle<SceneObject> chipsPanel_, searchPanel_, menuPanel_;
  Handle<QVUIGrid> chips_, menu_;
  Handle<const ObjectTemplate> folderCell_, parentFolderCell_;  // of `menu_`
  Handle<Widget> menuList_, menuCells_;
  int32_t menuHeight_ = 0;  // [units] beyond which it scrolls
  Handle<TextInput> searchField_;

  Handle<SceneObject> toast_;
  Handle<Label> toastText_;
};

}  // namespace vorn
