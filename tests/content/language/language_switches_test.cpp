/*
 * Builds objects with either kind of language switch and checks whether they are active when the
 * language is German.
 */
#include <gtest/gtest.h>

#include "config/language/translator.h"
#include "engine/scene/scene_object.h"
#include "engine/support/test_scene.h"

namespace vorn {
namespace {

TEST(LanguageSwitches, HideAnObjectThatIsForOtherLanguages) {
  const Translator german({}, "de");
  TestScene scene;
  // Without a list the object is hidden. With invert the match is turned round, so 'de' hides and
  // 'fr' shows.
  const std::pair<std::string, bool> cases[] = {
      {"<LangSelector/>", false},
      {"<LangSelector showLanguages='fr, de'/>", true},
      {"<LanguageEnabler/>", false},
      {"<LanguageEnabler languages='de'/>", true},
      {"<LanguageEnabler languages='de' invert='true'/>", false},
      {"<LanguageEnabler languages='fr' invert='true'/>", true}};
  for (const auto& [component, shown] : cases) {
    EXPECT_EQ(scene.Make("<object>" + component + "</object>").IsActive(), shown) << component;
  }
}

}  // namespace
}  // namespace vorn
