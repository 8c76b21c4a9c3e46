/*
 * Shows one language as a flag with its native name and makes it selectable. Setup marks the
 * present language and gives the others a click that runs ChangeLanguage, which stores the choice
 * and restarts the game.
 */
#include "screens/player/settings/settings_language_flag.h"

#include "content/fonts/font_replacement_set.h"
#include "engine/templates/settings.h"
#include "engine/widgets/sprites/sprite.h"
#include "engine/widgets/text/label.h"
#include "platform/application.h"
#include "session/client.h"
#include "ui/buttons/button_symbol.h"

namespace vorn {

void SettingsLanguageFlag::ChangeLanguage(const std::string& language) {
  FontReplacementSet::Clear();
  DeviceSettings& settings = Client::Instance().settings;
  settings.SetLanguage(language);
  // Has to be set before the restart: SettingsDialog::ShowLanguageTabIfChanged reads it to bring
  // the player back to the language tab.
  settings.SetLanguageChanged(true);
  Service<Application>().restartWithTransition();
}

void SettingsLanguageFlag::Setup(const langconfig::LanguageConfig& language,
                                 const std::string& imageName) {
  const bool current = language.id == Client::Instance().settings.Language();
  imageSprite_->SetSprite(imageName);
  nativeName_->SetText(language.nativeName);
  selectedIcon_->SetActive(current);
  // The present language gets no handler, so clicking it can't cause a restart. The id is copied
  // into the lambda, which may outlive the config reference.
  if (!current) flagButton_->ResetOnClick(*this, [id = language.id] { ChangeLanguage(id); });
}

void SettingsLanguageFlag::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("imageSprite", imageSprite_);
  settings.Require("nativeName", nativeName_);
  settings.Require("flagButton", flagButton_);
  settings.Require("selectedIcon", selectedIcon_);
}

REGISTER_COMPONENT(SettingsLanguageFlag);

}  // namespace vorn
