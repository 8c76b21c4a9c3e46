// What is tapped above the log: the five menus, and what is in them.
#pragma once

#include <cstdint>
#include <string>

#include "devtools/console/kz_console.h"
#include "foundation/math/color.h"

namespace vorn {

class Label;

// One of the five, with what it is set to.
class KzConsoleUIToolbarButton : public Component {
 public:
  void Declare(Settings& settings) override;

 private:
  struct Setting {
    std::string text;
    bool isPlain = false;  // it hides nothing
  };

  void OnCreated() override;
  void Refresh();
  Setting PresentSetting() const;
  void ButtonClicked() { console_->Select(menuType_); }

  Handle<KzConsole> console_;
  ConsoleMenu menuType_ = ConsoleMenu::Channels;
  Handle<Label> name_, value_;
  Handle<SceneObject> whenActive_;
  Color activeColor_, inactiveColor_;  // of the name
  Color settingColor_, plainColor_;    // of the value
};

// A channel, a level, or an entry of the developers' menu.
class KzConsoleUIMenuButton : public Component {
 public:
  void Show(const KzCustomMenu::Link& link, int32_t index);
  void SetLettering(Color color);

  void Declare(Settings& settings) override;

 private:
  void OnCreated() override { console_ = Object().GetInParents<KzConsole>(); }
  void ButtonClicked() { console_->OnLinkClicked(index_); }

  Handle<KzConsole> console_;
  int32_t index_ = 0;
  Handle<Label> label_, value_;
  Handle<SceneObject> whenOn_;
};

}  // namespace vorn
