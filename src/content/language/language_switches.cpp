#include "content/language/language_switches.h"

#include <fmt/format.h>

#include "engine/scene/scene_object.h"
#include "engine/templates/settings.h"
#include "foundation/collections/lists.h"
#include "foundation/logging/logger.h"

namespace vorn {

REGISTER_COMPONENT(LangSelector);
REGISTER_COMPONENT(LanguageEnabler);

void LangSelector::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("showLanguages", showLanguages_);
}

void LangSelector::OnCreated() {
  if (!Contains(showLanguages_, Lang::CurrentLanguage())) Object().SetActive(false);
}

void LanguageEnabler::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("languages", languages_);
  settings.Add("invert", invert_);
}

void LanguageEnabler::OnCreated() {
  const bool match = Contains(languages_, Lang::CurrentLanguage());
  const bool shown = match != invert_;
  Logger::InfoCh(LogChannels::UI,
                 fmt::format("LanguageEnabler: {} in {}: match {}, active {}",
                             Lang::CurrentLanguage(), fmt::join(languages_, ","), match, shown));
  Object().SetActive(shown);
}

}  // namespace vorn
