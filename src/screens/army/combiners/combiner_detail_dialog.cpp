/*
 * Shows the combiner that already stands on the lab's stage, with a camera the player can turn
 * around it. The stage is borrowed, not owned: Setup hides its posts and hands its camera to the
 * rotater, and Close puts the posts, camera and pose back for the lab dialog.
 */
#include "screens/army/combiners/combiner_detail_dialog.h"

#include "engine/templates/settings.h"
#include "model/army/combiners/combiner.h"
#include "records/config/ui.h"
#include "screens/shared/portraits/portrait_panel_symbol.h"
#include "screens/shared/showcase/combiner_lab_view.h"
#include "screens/shared/showcase/troop_3d_container.h"
#include "screens/shared/showcase/view_rotater.h"

namespace vorn {

void CombinerDetailDialog::Show(const Combiner& combiner) {
  auto* dialog =
      RootUI::LoadShowDialog<CombinerDetailDialog>(&config::UIConfig::combinerDetailDialogPrefab);
  if (dialog) dialog->Setup(combiner);
}

void CombinerDetailDialog::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Require("portrait", portrait_);
  settings.Require("viewRotater", viewRotater_);
  settings.Action("TroopViewTapped", this, &CombinerDetailDialog::TroopViewTapped);
}

void CombinerDetailDialog::Setup(const Combiner& combiner) {
  portrait_->SetTemplate(combiner);
  CombinerLabView* stage = CombinerLabView::InstanceAsCombinerView();
  if (!stage) return;
  stage->SetPostsShown(false);
  OrbitDistances distances = OrbitDistances::ForCombiners();
  // Starts from the farthest distance allowed, instead of the usual initial one.
  distances.initial = distances.max;
  viewRotater_->Setup(stage->MainCamera(), stage->TroopContainer().Object(), distances);
}

void CombinerDetailDialog::TroopViewTapped() {
  if (auto* stage = CombinerLabView::InstanceAsCombinerView()) stage->TryToggleCombineDecombine();
}

void CombinerDetailDialog::Close() {
  // Looked up before the base class closes, while IsClosed still tells a first call from a
  // repeated one. A repeated Close gets null and leaves the stage alone.
  CombinerLabView* stage = IsClosed() ? nullptr : CombinerLabView::InstanceAsCombinerView();
  BaseDialog::Close();
  if (!stage) return;
  stage->SetPostsShown(true);
  stage->AnimateToCentralPosition(CameraKeyframe::kTweenSeconds);
  stage->PoseAsItIs();
}

REGISTER_COMPONENT(CombinerDetailDialog);

}  // namespace vorn
