#include "screens/together/raids/raid_messages.h"

#include <gtest/gtest.h>

#include "ui/support/ui_scene.h"

namespace vorn {
namespace {

TEST(RaidMessages, EverybodyReadsTheDamageInHisOwnLanguage) {
  const UiScene scene;
  const std::pair<const char*, const char*> cases[] = {
      {"9,63% - DER SCHWARZE LEUCHTTURM", "9.63% - The Black Lighthouse"},
      {"Bernd: 100,00% - DER SCHWARZE LEUCHTTURM", "Bernd: 100.00% - The Black Lighthouse"},
      {"9.63% - THE BLACK LIGHTHOUSE", "9.63% - The Black Lighthouse"},
      {"9,63% - MEIN TURM", "9,63% - MEIN TURM"},
      {"% - DER SCHWARZE LEUCHTTURM", "% - DER SCHWARZE LEUCHTTURM"},
  };
  for (const auto& [written, read] : cases) EXPECT_EQ(TranslateRaidDamage(written), read);
}

}  // namespace
}  // namespace vorn
