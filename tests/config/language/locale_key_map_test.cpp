/*
 * Checks the mapping from device locales to the game's language codes, and the cleaning of a raw
 * locale text.
 */
#include "config/language/locale_key_map.h"

#include <gtest/gtest.h>

#include "foundation/logging/captured_log.h"

namespace vorn {
namespace {

TEST(LocaleKeyMap, KnowsTheLanguagesThatTheGameHasCodesFor) {
  // Chinese depends on the script or region: "zh-Hans" gives zh_CN, "zh-Hant-TW" gives zh_HK, and
  // a bare "zh" gives zh_TW.
  const std::pair<const char*, const char*> cases[] = {
      {"pt-BR", "pt"},      {"nb_NO", "no"}, {"zh_HK", "zh_HK"}, {"zh-Hant-TW", "zh_HK"},
      {"zh-Hans", "zh_CN"}, {"zh", "zh_TW"}, {"cy_GB", "none"},  {"", "none"}};
  for (const auto& [locale, code] : cases) EXPECT_EQ(GetLanguageOfLocale(locale, "none"), code);
}

TEST(LocaleKeyMap, CleansACountry) {
  CapturedLog log;
  EXPECT_EQ(GetLocaleCode("\"de\""), "de");
  EXPECT_EQ(GetLocaleCode(""), "");
  EXPECT_EQ(GetLocaleCode("en_GB@euro"), "en_GB");
  // An unknown locale is logged but still returned.
  EXPECT_EQ(log.Lines(), std::vector<std::string>{"Info config: Unknown locale - en_GB"});
}

}  // namespace
}  // namespace vorn
