/*
 * Announces the running war and holds the player for a minimum time. Setup fills in scores and
 * countdown and hides the ways out, OnFrame adds up the time and shows them again, and
 * CloseClicked obeys the same flag. The end of the war closes the dialog regardless of that flag.
 */
#include "screens/together/wars/announce_war_started_dialog.h"

#include "engine/scene/scene.h"
#include "engine/templates/settings.h"
#include "model/contests/user_contests.h"
#include "model/contests/war_stages.h"
#include "model/context/home_world.h"
#include "model/profile/user_profile.h"
#include "screens/together/wars/alliance_raid_score_summary.h"
#include "session/client.h"
#include "session/session.h"
#include "ui/counters/countdown.h"

namespace vorn {

void AnnounceWarStartedDialog::Declare(Settings& settings) {
  ContestStageDialog::Declare(settings);
  settings.Require("scoreSummary", scoreSummary_);
  settings.Require("countdown", countdown_);
  settings.Require("waysOut", waysOut_);
  settings.Action("GoToMainWarDialog", this, &AnnounceWarStartedDialog::GoToMainWarDialog);
}

void AnnounceWarStartedDialog::Setup(ContestStageBase&) {
  if (User().World()) User().World()->CancelEditMode();
  WarContestStage& war = User().Contests().War();
  // The war may have moved on before the dialog came up.
  if (!war.IsInProgress()) return Close();
  scoreSummary_->Setup(war);
  countdown_->SetTargetTime(war.ExpireTime());
  Listen(war.transitionedOut, [this](ContestStageBase&) { Close(); });
  for (const auto& way : waysOut_) way->SetActive(false);
}

// It counts only while the player sees it.
void AnnounceWarStartedDialog::OnFrame() {
  ContestStageDialog::OnFrame();
  // Once the time is up there is nothing left to count or show.
  if (closeAllowed_) return;
  secondsShown_ += static_cast<float>(SceneClock().UnscaledDeltaTime());
  // With a minimum of 2 and frames of 0.5 the fourth frame reaches it.
  closeAllowed_ = secondsShown_ >= Tunables().War_AnnounceDialogMinimumTime;
  if (!closeAllowed_) return;
  for (const auto& way : waysOut_) way->SetActive(true);
}

void AnnounceWarStartedDialog::CloseClicked() {
  if (closeAllowed_) Close();
}

void AnnounceWarStartedDialog::GoToMainWarDialog() {
  ShowMainDialog(User().Contests().War());
  Close();
}

REGISTER_COMPONENT(AnnounceWarStartedDialog);

}  // namespace vorn
