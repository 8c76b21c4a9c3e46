/*
 * Founds an alliance from the form's charter and keeps a second founding from starting meanwhile.
 * Submit passes the costs to Requirements, and on success it sets a flag kept by the session,
 * starts the Found routine and closes the dialog. Found waits for the server's answer, clears the
 * flag and tells the player the outcome.
 */
#include "screens/together/alliance/create_alliance_dialog.h"

#include "engine/templates/settings.h"
#include "foundation/text/lang.h"
#include "model/alliance/alliance_effects.h"
#include "model/profile/user_profile.h"
#include "model/requirements/requirements.h"
#include "net/client/refusal.h"
#include "net/commands/alliance/founding_commands.h"
#include "records/config/ui.h"
#include "screens/together/alliance/alliance_settings_component.h"
#include "screens/together/alliance/notices/membership_notices.h"
#include "session/session.h"
#include "ui/costs/multi_cost_button.h"
#include "ui/dialogs/basic_dialog.h"
#include "ui/dialogs/offline_utils.h"

namespace vorn {
namespace {

// Kept by the session, so that a restart doesn't leave it standing.
struct FoundingUnderWay {
  bool is = false;
};

bool& IsFounding() {
  Session& session = Session::Instance();
  // Made on first use, so a session that hasn't founded anything yet begins with false.
  auto* kept = session.Get<FoundingUnderWay>();
  return (kept ? *kept : session.Keep<FoundingUnderWay>()).is;
}

// Takes the charter by value, since the dialog and its form close while the request is still under
// way.
FrameRoutine Found(AllianceCharter charter) {
  const VornServiceResult result = CreateAllianceCommand::Request(Online(), charter);
  co_await result.Wait();
  // Cleared before the outcome is looked at, so that after a refusal or a lost connection the
  // dialog can be opened again.
  IsFounding() = false;
  if (result.Offline()) {
    OfflineUtils::ShowOfflineDialog();
  } else if (result.Response() && WasRefused(*result.Response())) {
    BasicDialog::Show(Lang::Tran("alliance-create-refused", {{"alliance", charter.name}},
                                 "[alliance] wasn't founded. You have paid nothing."));
  } else if (User().InAlliance()) {
    TellOfFounding();
  }
}

}  // namespace

CreateAllianceDialog* CreateAllianceDialog::Show() {
  if (IsFounding()) return nullptr;
  return RootUI::LoadShowDialog<CreateAllianceDialog>(&config::UIConfig::createAllianceDialog);
}

void CreateAllianceDialog::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Require("form", form_);
  settings.Require("createAlliance", createAlliance_);
  settings.Action("Submit", this, &CreateAllianceDialog::Submit);
}

void CreateAllianceDialog::OnFirstFrame() {
  BaseDialog::OnFirstFrame();
  createAlliance_->SetupCosts(GetFoundingCosts(Data()));
  // An alliance to which he had applied has let him in.
  Listen(User().allianceMembershipChanged, [this] { Close(); });
  Listen(form_->dataUpdated, [this] { RefreshButton(); });
  // The event comes with later changes, so the button's first state has to be set here.
  RefreshButton();
}

void CreateAllianceDialog::RefreshButton() {
  createAlliance_->SetButtonEnabled(MultiCostButton::ButtonUse::Regular,
                                    form_->CanCreateAlliance());
}

void CreateAllianceDialog::Submit() {
  if (!form_->CanCreateAlliance()) return;
  Requirements::Act(GetFoundingCosts(Data()), {User()},
                    [dialog = Handle(this)](RequirementActionResult result) {
                      // The result may come when the dialog is already gone, for instance because
                      // the player was let into an alliance meanwhile. Then nothing is founded.
                      if (!result.success || !dialog) return;
                      // Set before the routine starts, because the routine is what clears it; set
                      // afterwards, it could remain standing.
                      IsFounding() = true;
                      Online().routines.Start(Found(dialog->form_->Charter()));
                      dialog->Close();
                    });
}

REGISTER_COMPONENT(CreateAllianceDialog);

}  // namespace vorn
