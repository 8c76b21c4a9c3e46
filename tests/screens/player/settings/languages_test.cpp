/*
 * Checks that the shipped translations have an entry in every enabled language for each text.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "config/access/config.h"
#include "records/config/lang.h"
#include "session/support/session_scene.h"

namespace vorn {
namespace {

TEST(Languages, EachOnOfferHasEveryText) {
  const SessionScene scene;
  const langconfig::LangConfig& texts = Config::LangConfig();
  // With an empty list the loops below would check nothing and still pass.
  ASSERT_FALSE(texts.translations.empty());
  for (const auto& language : texts.languages) {
    const auto isInIt = [&](const auto& entry) { return entry.key == language.id; };
    for (const auto& text : texts.translations) {
      // A language that isn't enabled passes by the first operand, whatever texts it lacks.
      EXPECT_TRUE(!language.enabled || std::ranges::any_of(text.extensions, isInIt))
          << text.id << " lacks " << language.id;
    }
  }
}

}  // namespace
}  // namespace vorn
