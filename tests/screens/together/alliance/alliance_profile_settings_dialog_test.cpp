/*
 * Opens the settings of an alliance, changes its type by hand while somebody else changes its
 * message, and checks that saving keeps both changes.
 */
#include "screens/together/alliance/alliance_profile_settings_dialog.h"

#include <gtest/gtest.h>

#include "model/alliance/alliance_registry.h"
#include "model/alliance/alliance_roles.h"
#include "model/profile/user_profile.h"
#include "session/session.h"
#include "ui/buttons/button_symbol.h"
#include "ui/support/ui_scene.h"

namespace vorn {
namespace {

// Several may have the right to it.
TEST(AllianceProfileSettingsDialog, SavesOnlyWhatThePlayerHasChanged) {
  UiScene scene;
  Alliance& alliance = Online().Context().Alliances().GetOrCreate("watch", "Harbour Watch");
  User().JoinAlliance(alliance, GetCreatorRole(Data()));
  alliance.info.motd = "Hello.";
  AllianceProfileSettingsDialog::Show();
  scene.RunSeconds(1);
  alliance.info.motd = "The war begins.";  // says somebody else
  // The second choice is the one for joining by request. The message is left untouched.
  scene.hand.Tap(*scene.Object("openCloseTab").Children()[1]);
  scene.RunSeconds(1);
  scene.hand.Tap(scene.Object("form").GetAllInChildren<ButtonSymbol>().back()->Object());
  scene.RunSeconds(1);
  EXPECT_EQ(alliance.info.type, AllianceType::ByRequest);
  // Had the dialog saved everything it was opened with, "Hello." would be back.
  EXPECT_EQ(alliance.info.motd, "The war begins.");
}

}  // namespace
}  // namespace vorn
