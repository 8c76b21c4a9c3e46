/*
 * Tests the dialogs through which a commander passes a role from one member to another or takes it
 * away. The tests change the alliance while a dialog is open, so the answer has to be held against
 * the roles and members of that moment and not against those at the time of asking.
 */
#include "screens/together/alliance/role_changes.h"

#include <gtest/gtest.h>

#include "model/alliance/alliance_registry.h"
#include "model/alliance/alliance_roles.h"
#include "model/profile/user_profile.h"
#include "screens/together/alliance/role_member_select_dialog.h"
#include "screens/together/rankings/leaderboard_item.h"
#include "session/session.h"
#include "ui/support/ui_scene.h"

namespace vorn {
namespace {

// Another commander may have been busy while the player thought about his answer.
TEST(RoleChanges, TakeARoleOnlyFromWhoStillHasIt) {
  // In the case of "burr" with a replacement, Burr has become captain before the answer, so he
  // keeps that and Fenn still becomes officer. In the case of "fenn" it is Fenn who is captain, so
  // he isn't lowered to officer and Burr keeps his role.
  const struct {
    const char* by;     // whom somebody else has made a captain meanwhile
    bool replaces;      // else he only takes the role away
    const char* roles;  // Burr's and Fenn's in the end
  } cases[] = {
      {"", true, "member officer"},      {"burr", true, "captain officer"},
      {"fenn", true, "officer captain"}, {"", false, "member member"},
      {"burr", false, "captain member"},
  };
  for (const auto& each : cases) {
    UiScene scene({.moreConfig = R"(allianceRoleConfigs { id: "captain" maxLimit: 3 })",
                   .editConfig = [](config::GameConfig& game) {
                     for (auto& role : game.allianceRoleConfigs) {
                       if (role.id == "commander") role.changeRoles_id.push_back("captain");
                     }
                   }});
    const auto role = [](std::string_view id) { return Data().GetAllianceRoleConfigById(id); };
    Alliance& alliance = Online().Context().Alliances().GetOrCreate("watch", "Harbour Watch");
    User().JoinAlliance(alliance, role("commander"));
    AllianceMember& burr = alliance.Members().FindOrCreate("burr");
    AllianceMember& fenn = alliance.Members().FindOrCreate("fenn");
    burr.SetRole(role("officer"));
    fenn.honor = 1;  // and so the first in the list

    if (each.replaces) {
      ChooseRoleHolder(*role("officer"), &burr);
      scene.RunSeconds(1);
      // Takes the first line of the list, which is Fenn's because of his honor.
      scene.hand.Tap(scene.ui.Object().GetInChildren<LeaderboardItem>()->Object());
    } else {
      AskToTakeRole(burr);
    }
    scene.RunSeconds(1);
    // Comes after the question and before the answer. With an empty name nobody interferes.
    if (*each.by) alliance.Members().FindOrCreate(each.by).SetRole(role("captain"));
    scene.Tap("first");
    scene.RunSeconds(1);
    EXPECT_EQ(burr.Role()->id + " " + fenn.Role()->id, each.roles);
  }
}

TEST(RoleChanges, AreForNobodyWhoLeavesWhileHeIsListed) {
  UiScene scene;
  Alliance& alliance = Online().Context().Alliances().GetOrCreate("watch", "Harbour Watch");
  User().JoinAlliance(alliance, GetCreatorRole(Data()));
  AllianceMember& fenn = alliance.Members().FindOrCreate("fenn");
  bool isChosen = false;
  RoleMemberSelectDialog::Show(*GetCreatorRole(Data()), {&fenn},
                               [&](const AllianceMember&) { isChosen = true; });
  scene.RunSeconds(1);
  // His line is still on the screen, so the tap falls on somebody who is no longer a member.
  alliance.Members().Remove(fenn);
  scene.hand.Tap(scene.ui.Object().GetInChildren<LeaderboardItem>()->Object());
  scene.RunSeconds(1);
  EXPECT_FALSE(isChosen);
  EXPECT_TRUE(scene.ui.HasDialog()) << "he is told why";
}

}  // namespace
}  // namespace vorn
