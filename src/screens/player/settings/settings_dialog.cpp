/*
 * Shows the sound settings and the player's name, and opens the language tab on request.
 * OnFirstFrame copies the present state into the toggles and sliders; after that their changes go
 * straight to the Sound service. The name and the number of changes left are read anew in every
 * late frame. Closing the dialog saves the device settings.
 */
#include "screens/player/settings/settings_dialog.h"

#include "content/sound/sound.h"
#include "engine/templates/settings.h"
#include "engine/widgets/controls/slider.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "foundation/text/number_text.h"
#include "records/config/ui.h"
#include "screens/player/account/name_player_dialog.h"
#include "session/client.h"
#include "session/session.h"
#include "ui/buttons/button_symbol.h"
#include "ui/tabs/qv_tabbed_ui.h"

namespace vorn {
namespace {

// The sides of the two-sided tabs for music and effects, used both for setting them and for
// reading a change.
constexpr int32_t kSwitchOff = 0, kSwitchOn = 1;

}  // namespace

SettingsDialog* SettingsDialog::Show() {
  return RootUI::LoadShowDialog<SettingsDialog>(&config::UIConfig::settingsDialog);
}

SettingsDialog* SettingsDialog::ShowLanguageTab() {
  SettingsDialog* dialog = Show();
  // Show may return null, in which case there is no tab to select and the caller gets the null.
  if (dialog) dialog->tabs_->SetActiveTab(*dialog->languageTab_);
  return dialog;
}

void SettingsDialog::ShowLanguageTabIfChanged() {
  DeviceSettings& settings = Client::Instance().settings;
  if (!settings.LanguageChanged()) return;
  // Cleared before the dialog opens, so that the next call finds nothing to do.
  // SettingsLanguageFlag::ChangeLanguage sets the mark just before it restarts the game.
  settings.SetLanguageChanged(false);
  ShowLanguageTab();
}

void SettingsDialog::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Require("tabs", tabs_);
  settings.Require("languageTab", languageTab_);
  settings.Require("musicToggle", musicToggle_);
  settings.Require("sfxToggle", sfxToggle_);
  settings.Require("musicSlider", musicSlider_);
  settings.Require("sfxSlider", sfxSlider_);
  settings.Require("playerName", playerName_);
  settings.Require("changeNameLeft", changeNameLeft_);
  settings.Require("changeNameButton", changeNameButton_);
  settings.Action("HandleMusicToggleChange", this, &SettingsDialog::HandleMusicToggleChange);
  settings.Action("HandleSfxToggleChange", this, &SettingsDialog::HandleSfxToggleChange);
  settings.Action("ChangeNameClicked", this, &SettingsDialog::ChangeNameClicked);
}

void SettingsDialog::OnFirstFrame() {
  BaseDialog::OnFirstFrame();
  Sound& sound = Service<Sound>();
  musicToggle_->SetActiveTab(sound.MusicEnabled() ? kSwitchOn : kSwitchOff);
  sfxToggle_->SetActiveTab(sound.SfxEnabled() ? kSwitchOn : kSwitchOff);

  const DeviceSettings& settings = Client::Instance().settings;
  // The sliders get their stored values before the listeners are added, so filling them in does
  // not count as a change of the volume.
  musicSlider_->SetValue(settings.musicVolume.Get());
  sfxSlider_->SetValue(settings.sfxVolume.Get());
  Listen(musicSlider_->changed, [&sound](float volume) { sound.SetMusicVolume(volume); });
  Listen(sfxSlider_->changed, [&sound](float volume) { sound.SetSfxVolume(volume); });
  ShowSliders();
}

// A slider is visible only while its kind of sound is enabled. It asks the service instead of the
// toggles, so it has to run after SetMusicEnabled or SetSfxEnabled.
void SettingsDialog::ShowSliders() {
  musicSlider_->Object().SetActive(Service<Sound>().MusicEnabled());
  sfxSlider_->Object().SetActive(Service<Sound>().SfxEnabled());
}

// The only place in this dialog that saves, so a slider being dragged does not cause a save for
// each step.
void SettingsDialog::Close() {
  Client::Instance().settings.Save();
  BaseDialog::Close();
}

// Reading the profile each frame lets a rename show up here without any signal from
// NamePlayerDialog. Without a profile the labels and the button stay as they are.
void SettingsDialog::OnLateFrame() {
  if (!Session::HasProfile()) return;
  const int32_t changes = User().profileExtra.nameChangesAvailable;
  playerName_->SetText(User().Name().empty() ? Lang::Tran("player-nameless") : User().Name());
  changeNameLeft_->SetText(Lang::Tran("change-name-left", {{"count", AddCommasToNumber(changes)}},
                                      "Changes left: [count]"));
  // With 0 changes left the button stays visible but can't be clicked.
  changeNameButton_->SetClickable(changes > 0);
}

void SettingsDialog::HandleMusicToggleChange(int32_t side) {
  Service<Sound>().SetMusicEnabled(side == kSwitchOn);
  ShowSliders();
}

void SettingsDialog::HandleSfxToggleChange(int32_t side) {
  Service<Sound>().SetSfxEnabled(side == kSwitchOn);
  ShowSliders();
}

void SettingsDialog::ChangeNameClicked() {
  NamePlayerDialog::ShowRename();
}

REGISTER_COMPONENT(SettingsDialog);

}  // namespace vorn
