/*
 * Looks at the membership after the base's own frame work and closes itself when it has ended.
 */
#include "screens/together/alliance/own_alliance_dialog.h"

#include "model/profile/user_profile.h"
#include "session/session.h"

namespace vorn {

void OwnAllianceDialog::OnFrame() {
  BaseDialog::OnFrame();
  if (!User().InAlliance()) Close();
}

}  // namespace vorn
