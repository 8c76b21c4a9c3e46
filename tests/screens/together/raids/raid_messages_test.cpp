#include "screens/together/raids/raid_messages.h"

#include <gtest/gtest.h>

#include "model/alliance/alliance_registry.h"
#include "ui/dialogs/basic_dialog.h"
#include "ui/support/ui_scene.h"

namespace vorn {
namespace {

TEST(RaidMessages, WhoWasThrownOutInHisBattleDoesNotReadThatHeWasLate) {
  UiScene scene;
  Alliance& alliance = Online().Context().Alliances().GetOrCreate("amber", "Amber Hall");
  for (const bool isMember : {false, true}) {
    if (isMember) User().JoinAlliance(alliance, nullptr);
    BasicDialog* dialog = ShowRaidRefused(commands::LockAttemptStatus::EXPIRED);
    EXPECT_EQ(scene.TextOf("body").starts_with("You were too late"), isMember);
    dialog->Object().DestroyNow();
  }
  ShowRaidRefused(commands::LockAttemptStatus::OK);  // the server named no reason
  EXPECT_TRUE(scene.TextOf("body").starts_with("The server hasn't accepted this attack"));
}

TEST(RaidMessages, EverybodyReadsTheDamageInHisOwnLanguage) {
  const UiScene scene;
  const std::pair<const char*, const char*> cases[] = {
      {"9,63% - DER SCHWARZE LEUCHTTURM", "9.63% of The Black Lighthouse destroyed"},
      {"Bernd: 100,00% - DER SCHWARZE LEUCHTTURM",
       "Bernd: 100.00% of The Black Lighthouse destroyed"},
      {"9.63% - THE BLACK LIGHTHOUSE", "9.63% of The Black Lighthouse destroyed"},
      {"9,63% - MEIN TURM", "9,63% - MEIN TURM"},
      {"% - DER SCHWARZE LEUCHTTURM", "% - DER SCHWARZE LEUCHTTURM"},
  };
  for (const auto& [written, read] : cases) EXPECT_EQ(TranslateRaidDamage(written), read);
}

}  // namespace
}  // namespace vorn
