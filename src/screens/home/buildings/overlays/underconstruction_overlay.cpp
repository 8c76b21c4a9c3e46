// The time that the work on a building still takes, and then the button that finishes it.
#include <fmt/format.h>

#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "screens/home/buildings/overlays/canvas_building_overlay_ui.h"
#include "sim/world/buildings/entity_building.h"
#include "ui/bars/bar_symbol.h"
#include "ui/highlights/highlights_manager.h"
#include "ui/labels/populate_util.h"
#include "view/anchors/world_tracking_ui.h"
#include "view/highlights/world_highlights.h"

namespace vorn {
namespace {

class UnderconstructionOverlay : public WorldCanvasOverlayUI {
 public:
  void Declare(Settings& settings) override {
    WorldCanvasOverlayUI::Declare(settings);
    settings.Require("inProgress", inProgress_);
    settings.Require("timeLabel", timeLabel_);
    settings.Add("bar", bar_);
    settings.Add("free", free_);
    settings.Require("ready", ready_);
    settings.Action("OnInProgressClicked", this, &UnderconstructionOverlay::OnInProgressClicked);
    settings.Action("OnReadyClicked", this, &UnderconstructionOverlay::OnReadyClicked);
  }

 private:
  void OnFirstFrame() override {
    // The parts are set before the base has its first frame, so whatever it does there finds the
    // right ones active.
    if (TrackingEntity()) Show(*TrackingEntity()->Building());
    WorldCanvasOverlayUI::OnFirstFrame();
  }

  void OnFrame() override {
    WorldCanvasOverlayUI::OnFrame();
    if (!TrackingEntity()) return;
    // The state is drawn before the work gets its chance to finish by itself. What that changes is
    // drawn in the next frame.
    Show(*TrackingEntity()->Building());
    TrackingEntity()->Building()->TryAutoFinishWork();
  }

  // Exactly at zero the work no longer counts as running, so the progress gives way to the button.
  // The label, the bar and the sign for a free skip are updated only while time is left, as they
  // have no meaning after that.
  void Show(const EntityBuilding& building) {
    const TimeSpan left = building.GetTimeRemainingToFinish();
    const bool working = left > TimeSpan::zero();
    inProgress_->SetActive(working);
    if (working) {
      using Seconds = std::chrono::duration<float>;
      const TimeSpan whole = building.WorkFinishTime() - building.WorkStartTime();
      PopulateUtil::Populate(timeLabel_, left);
      // The bar gets the time that has passed, not the time left: of 60 seconds with 15 to go, it
      // shows 45 out of 60.
      if (bar_) bar_->SetValue(Seconds(whole - left).count(), Seconds(whole).count());
      SceneObjectUtils::SetActiveIfExists(free_, building.GetSkipWorkCost() == 0);
    }
    // A removal that has run out of time offers no button, since there will be no building to
    // finish.
    SetReady(!working && !building.BeingRemoved(), building.Entity());
  }

  void SetReady(bool ready, const TileEntity& building) {
    // Show() comes here in every frame. The object's own active flag serves as the memory, so the
    // highlight key is set only when the button turns on, not over and over.
    if (ready == ready_->IsActive()) return;
    ready_->SetActive(ready);
    if (!ready) return;
    HighlightsManager::SetHighlightKeyForObject(
        *ready_, fmt::format("finish:{}", GetName(&building.Template())));
  }

  void OnInProgressClicked() {
    if (TrackingEntity()) SelectBuilding(*TrackingEntity());
  }

  void OnReadyClicked() {
    if (!TrackingEntity()) return;
    WorldHighlights::PanBackFrom(TrackingEntity()->Id());
    TrackingEntity()->Building()->PressedOnCanvasView();
  }

  Handle<SceneObject> inProgress_, ready_;  // the second is inactive in the template
  Handle<SceneObject> free_;                // the rest of the work can be skipped for nothing
  Handle<Label> timeLabel_;
  Handle<BarSymbol> bar_;
};

}  // namespace

REGISTER_COMPONENT(UnderconstructionOverlay);

}  // namespace vorn
