/*
 * Offers a player without an alliance two ways on: to search for one, or to found one at a price.
 * The founding costs are read from the game data for the button and again at the click. The dialog
 * closes when his membership changes, and also just before the one for founding opens.
 */
#include "screens/together/alliance/join_alliance_dialog.h"

#include "engine/templates/settings.h"
#include "model/alliance/alliance_effects.h"
#include "model/profile/user_profile.h"
#include "model/requirements/requirements.h"
#include "records/config/ui.h"
#include "screens/together/alliance/create_alliance_dialog.h"
#include "screens/together/alliance/find_alliance_dialog.h"
#include "session/session.h"
#include "ui/costs/multi_cost_button.h"

namespace vorn {

JoinAllianceDialog* JoinAllianceDialog::Show() {
  return RootUI::LoadShowDialog<JoinAllianceDialog>(&config::UIConfig::joinAllianceDialog);
}

void JoinAllianceDialog::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Require("createButton", createButton_);
  settings.Action("JoinClicked", this, &JoinAllianceDialog::JoinClicked);
  settings.Action("CreateClicked", this, &JoinAllianceDialog::CreateClicked);
}

void JoinAllianceDialog::OnFirstFrame() {
  BaseDialog::OnFirstFrame();
  createButton_->SetupCosts(GetFoundingCosts(Data()));
  // An alliance to which he had applied has let him in.
  Listen(User().allianceMembershipChanged, [this] { Close(); });
}

void JoinAllianceDialog::JoinClicked() {
  // This dialog stays open meanwhile; if the search gets him into an alliance, the listener from
  // OnFirstFrame closes it.
  FindAllianceDialog::Show();
}

// Who can't pay learns how he could, before he has thought of a name.
void JoinAllianceDialog::CreateClicked() {
  Requirements::Act(GetFoundingCosts(Data()), {User()},
                    [dialog = Handle(this)](RequirementActionResult result) {
                      // The result may come when this dialog has gone, which is why a handle is
                      // captured and tested. If the requirements aren't met, he stays where he
                      // was.
                      if (!result.success || !dialog) return;
                      dialog->Close();
                      CreateAllianceDialog::Show();
                    });
}

REGISTER_COMPONENT(JoinAllianceDialog);

}  // namespace vorn
