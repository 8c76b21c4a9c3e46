/*
 * Checks that BakedText takes just the ids listed in the settings, in the asked language or else
 * in English, and otherwise returns the caller's backup.
 */
#include "config/language/baked_text.h"

#include <gtest/gtest.h>

#include "config/language/client_texts.h"
#include "foundation/logging/captured_log.h"

namespace vorn {
namespace {

TEST(BakedText, GivesTheListedTextsInTheLanguageOrInEnglish) {
  auto texts = WrittenTexts({{"ok", "OK"},
                             {"ok", "Gut", "de"},
                             {"ok", "Second", "de"},
                             {"terms", "Terms"},
                             {"french", "Oui", "fr"},
                             {"unlisted", "No"}});
  // The second "terms" is logged and skipped; "missing" has no translation and is passed over
  // without a log line.
  texts.settings.Ensure().bakedTexts_id = {"ok", "terms", "french", "terms", "missing"};
  ClientTexts client;
  client.config.langHandle.Set(texts);

  CapturedLog log;
  const BakedText baked(Config::LangConfig(), "de");
  // The first of two German entries wins.
  EXPECT_EQ(baked.GetBakedText("ok", "backup"), "Gut");
  EXPECT_EQ(baked.GetBakedText("terms", "backup"), "Terms");
  // It has neither German nor English, and French isn't tried.
  EXPECT_EQ(baked.GetBakedText("french", "backup"), "backup");
  EXPECT_EQ(baked.GetBakedText("unlisted"), "");
  EXPECT_EQ(log.Lines(),
            (std::vector<std::string>{"Error: Error - ok has multiple entries for de",
                                      "Error: Error - PreObbText already contains terms"}));
}

}  // namespace
}  // namespace vorn
