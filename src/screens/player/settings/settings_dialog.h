// Music, effects and the player's name; on further tabs his language, account and reminders.
#pragma once

#include <cstdint>

#include "ui/dialogs/base_dialog.h"

namespace vorn {

class ButtonSymbol;
class Label;
class QVTabbedUI;
class Slider;

class SettingsDialog : public BaseDialog {
 public:
  static SettingsDialog* Show();
  static SettingsDialog* ShowLanguageTab();
  // A new language restarts the game. This takes the player back to where he chose it, once.
  static void ShowLanguageTabIfChanged();

  void Close() override;
  bool IsBlocking() const override { return false; }  // what a code brings appears over it

  void Declare(Settings& settings) override;

 private:
  void OnFirstFrame() override;
  void OnLateFrame() override;

  void HandleMusicToggleChange(int32_t side);
  void HandleSfxToggleChange(int32_t side);
  void ShowSliders();
  void ChangeNameClicked();

  Handle<QVTabbedUI> tabs_, musicToggle_, sfxToggle_;
  Handle<Slider> musicSlider_, sfxSlider_;  // the volumes, while there is something to hear
  Handle<ButtonSymbol> languageTab_, changeNameButton_;
  Handle<Label> playerName_, changeNameLeft_;
};

}  // namespace vorn
