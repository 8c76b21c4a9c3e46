/*
 * Hands role changes to the dialog that announces them and tells by the visible title whether it
 * took them for a rise or a fall.
 */
#include <gtest/gtest.h>

#include "records/support/text_records.h"
#include "screens/together/alliance/notices/alliance_role_change_dialog.h"
#include "ui/support/ui_scene.h"

namespace vorn {
namespace {

TEST(RoleChangeNotice, TellsAPromotionFromADemotion) {
  UiScene scene;
  // The new role alone decides nothing: "officer" is a rise from "member" but a fall from
  // "commander".
  const struct {
    const char* change;
    const char* title;  // null: there is nothing to tell
  } cases[] = {
      {"role: 'officer' previousRole: 'member'", "promotedTitle"},
      {"role: 'commander' previousRole: 'officer'", "promotedTitle"},
      {"role: 'member' previousRole: 'officer'", "demotedTitle"},
      {"role: 'officer' previousRole: 'commander'", "demotedTitle"},
      {"role: 'jester'", nullptr},
  };
  for (const auto& each : cases) {
    auto* notice = AllianceRoleChangeDialog::ShowRoleChanged(
        FromText<model::AllianceMembershipRequestTO>(each.change));
    EXPECT_EQ(notice != nullptr, each.title != nullptr) << each.change;
    if (!notice) continue;
    EXPECT_TRUE(scene.Object(each.title).IsActiveInHierarchy()) << each.change;
    // Destroyed at once, so that the next case finds only its own titles.
    notice->Object().DestroyNow();
  }
}

}  // namespace
}  // namespace vorn
