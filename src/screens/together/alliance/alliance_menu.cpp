/*
 * Sends the player to the alliance screen that fits his state, where the first case that applies
 * wins.
 */
#include "screens/together/alliance/alliance_menu.h"

#include "foundation/text/lang.h"
#include "model/alliance/alliance.h"
#include "model/profile/user_profile.h"
#include "screens/together/alliance/alliance_hub_dialog.h"
#include "screens/together/alliance/join_alliance_dialog.h"
#include "screens/together/alliance/waiting_join_alliance_dialog.h"
#include "session/session.h"
#include "ui/dialogs/basic_dialog.h"

namespace vorn {

void GoToAllianceMenu() {
  ModelContext& context = Online().Context();
  if (context.IsFeatureEnabled(ClientFeatureType::DisableAlliances)) {
    BasicDialog::Show(Lang::Tran("alliances-disabled", "Alliances are not currently available"));
  } else if (!AreAlliancesUnlocked(context)) {
    // Also shown further down for an open application; here it is for a player who hasn't unlocked
    // alliances.
    WaitingJoinAllianceDialog::Show();
  } else if (User().InAlliance()) {
    // Membership is tested before the application, so a request still marked as open doesn't keep
    // a member out.
    AllianceHubDialog::Show();
  } else if (IsWaitingForAlliance()) {
    WaitingJoinAllianceDialog::Show();
  } else {
    JoinAllianceDialog::Show();
  }
}

bool IsWaitingForAlliance() {
  const auto& request = User().membershipRequest;
  return request && request->status == MembershipStatus::Requested;
}

}  // namespace vorn
