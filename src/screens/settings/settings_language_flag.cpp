/*
 * Shows one language with its flag and native name, marks the current one, and restarts the
 * application in another when that is clicked. Setup binds the click to ChangeLanguage, which
 * starts RestartInLanguage on the session. That routine empties the command queue, clears the
 * replacement fonts, stores the language and restarts, in this order.
 */
#include "screens/settings/settings_language_flag.h"

#include "content/fonts/font_replacement_set.h"
#include "engine/templates/settings.h"
#include "engine/widgets/sprites/sprite.h"
#include "engine/widgets/text/label.h"
#include "platform/application.h"
#include "session/client.h"
#include "session/session.h"
#include "ui/buttons/button_symbol.h"
#include "ui/curtain/transition.h"

namespace vorn {
namespace {

// Takes the string by value, as the caller's may be gone once the routine has waited.
FrameRoutine RestartInLanguage(std::string language) {
  // Held by the routine, so that the curtain covers the wait too.
  const Transition::Lock curtain = Transition::Show(TransitionType::Vorn);
  co_await Online()
      .DrainQueue();  // a restart would lose it, such as the name that he has just taken
  FontReplacementSet::Clear();
  DeviceSettings& settings = Client::Instance().settings;
  settings.SetLanguage(language);
  settings.SetLanguageChanged(true);
  Service<Application>().restartWithTransition();
}

}  // namespace

void SettingsLanguageFlag::ChangeLanguage(const std::string& language) {
  Session::Instance().Start(RestartInLanguage(language));
}

void SettingsLanguageFlag::Setup(const langconfig::LanguageConfig& language,
                                 const std::string& imageName) {
  const bool current = language.id == Client::Instance().settings.Language();
  imageSprite_->SetSprite(imageName);
  nativeName_->SetText(language.nativeName);
  selectedIcon_->SetActive(current);
  // The current language gets no click, so tapping it restarts nothing. The id is copied because
  // `language` need not outlive Setup.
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
