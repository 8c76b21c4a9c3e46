/*
 * Shows one of three faces over a building, for a job in progress, ready or inactive, as an
 * IProgressOverlay tells it. Create makes the overlay and gives it that source before its first
 * frame, which subscribes to whatever may change the job. Each such event leads to Setup, which
 * asks for the state and redraws everything from it.
 */
#include "screens/home/buildings/overlays/progress_overlay.h"

#include <utility>

#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "model/profile/user_profile.h"
#include "records/config/ui.h"
#include "screens/home/buildings/overlays/canvas_building_overlay_ui.h"
#include "session/session.h"
#include "sim/world/buildings/entity_building.h"
#include "ui/counters/countdown.h"
#include "ui/labels/populate_util.h"
#include "view/buildings/building_view_utils.h"

namespace vorn {

ProgressOverlay* ProgressOverlay::Create(TileEntity& entity,
                                         std::unique_ptr<IProgressOverlay> progress) {
  auto* overlay = CreateOverlay<ProgressOverlay>(entity, &config::UIConfig::blacksmithOverlay);
  // If no overlay could be made, the progress object is destroyed with the parameter on return.
  if (overlay) overlay->progress_ = std::move(progress);
  return overlay;
}

void ProgressOverlay::Declare(Settings& settings) {
  WorldCanvasOverlayUI::Declare(settings);
  settings.Require("overlayHolder", overlayHolder_);
  settings.Require("inProgress", inProgress_);
  settings.Require("clock", clock_);
  settings.Require("countdown", countdown_);
  settings.Require("ready", ready_);
  settings.Require("inactive", inactive_);
  settings.Require("inactiveTextLabel", inactiveTextLabel_);
  settings.Action("OnReadyClicked", this, &ProgressOverlay::OnReadyClicked);
  settings.Action("OnAvailableClicked", this, &ProgressOverlay::OnAvailableClicked);
}

void ProgressOverlay::OnFirstFrame() {
  // Without a source or a building nothing is subscribed, and the later methods check for both
  // themselves.
  if (!progress_ || !TrackingEntity()) return;
  // Takes any arguments, so that one lambda fits events of different signatures.
  const auto setup = [this](auto&&...) { Setup(); };
  Listen(progress_->needsRefresh, setup);
  Listen(User().resources.changed, setup);
  Listen(TrackingEntity()->Building()->workFinished, setup);
  Listen(countdown_->finished, setup);
  Listen(countdown_->overdue, setup);
  Setup();
  WorldCanvasOverlayUI::OnFirstFrame();
}

void ProgressOverlay::OnLateFrame() {
  WorldCanvasOverlayUI::OnLateFrame();
  const TileEntity* entity = TrackingEntity();
  // Switches the holder and not this object, whose own OnLateFrame has to bring it back.
  overlayHolder_->SetActive(entity && IsInViewablePosition() && !IsBeingBuiltOrUpgraded(*entity));
  // A job may end beside the one that it counts down.
  if (entity && progress_ && progress_->ResolveState().state != shown_) Setup();
}

void ProgressOverlay::Setup() {
  const JobProgress job = progress_->ResolveState();
  // Kept for the comparison in OnLateFrame; without it Setup would run again every frame.
  shown_ = job.state;
  inProgress_->SetActive(job.state == ProgressState::InProgress);
  ready_->SetActive(job.state == ProgressState::Ready);
  inactive_->SetActive(job.state == ProgressState::Inactive);
  if (job.state == ProgressState::Inactive) PopulateUtil::Tran(inactiveTextLabel_, job.text);
  // The clock and the countdown lie in the part for running jobs, so the other states leave them
  // alone.
  if (job.state != ProgressState::InProgress) return;
  clock_->SetActive(job.finishAt.has_value());
  // A job without a known end shows its text alone, with the clock hidden.
  if (!job.finishAt) return countdown_->OverrideLabel(Lang::Tran(job.text));
  // Here the text is the key of a format for the remaining time, not a finished label as above.
  countdown_->SetFormatTran(job.text);
  countdown_->SetTargetTime(*job.finishAt);
}

// What a tap on a finished job does is up to the source, such as opening the lab's dialog.
void ProgressOverlay::OnReadyClicked() {
  if (progress_) progress_->OnReadyClicked();
}

void ProgressOverlay::OnAvailableClicked() {
  // With nothing running, the tap acts as one on the building itself.
  if (TrackingEntity()) SelectBuilding(*TrackingEntity());
}

REGISTER_COMPONENT(ProgressOverlay);

}  // namespace vorn
