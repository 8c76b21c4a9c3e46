// The two signs that a building can be upgraded now.
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "model/profile/user_profile.h"
#include "model/requirements/requirements.h"
#include "screens/home/buildings/overlays/canvas_building_overlay_ui.h"
#include "session/session.h"
#include "sim/world/buildings/entity_building.h"

namespace vorn {
namespace {

// A widget, over the shuttle's building.
class UpgradeBuildingOverlay : public CanvasBuildingOverlayUI {
 public:
  void Declare(Settings& settings) override {
    CanvasBuildingOverlayUI::Declare(settings);
    settings.Require("display", display_);
  }

 private:
  void Begin(TileEntity& building) override {
    // Looked up once, for every later check. Null, when there is no next level, keeps the sign
    // hidden.
    nextLevel_ = building.Building()->FindNextLevel();
    Listen(building.Building()->workStarted, [this](auto*) { Refresh(); });
    Refresh();
  }

  void OnFrame() override {
    CanvasBuildingOverlayUI::OnFrame();
    // Resources and other requirements can change without any event that this class listens to, so
    // the check is repeated from time to time.
    if (refresh_.IsDue()) Refresh();
  }

  void SetInViewablePosition(bool viewable) override {
    // The comparison has to come before the base call, which changes the value it compares with.
    // An unchanged position costs no new look at the requirements.
    if (viewable == IsInViewablePosition()) return;
    CanvasBuildingOverlayUI::SetInViewablePosition(viewable);
    Refresh();
  }

  void OnTap() override { SelectBuilding(*TrackingEntity()); }

  // The position is asked first, so the requirements of a building out of view are not evaluated
  // at all.
  void Refresh() { display_->SetActive(IsInViewablePosition() && CanUpgradeNow()); }

  bool CanUpgradeNow() const {
    if (!nextLevel_ || TrackingEntity()->Building()->WorkInProgress()) return false;
    const PredicatePtr needs =
        Requirements::GetBuildingPredicate(*nextLevel_, User(), /*includeResourceCosts=*/true);
    // No predicate means that nothing is required. As the resource costs are part of it, the sign
    // also goes when the user can't afford the level.
    return !needs || needs->Evaluate({User(), nextLevel_});
  }

  Handle<SceneObject> display_;
  const config::BuildingTemplate* nextLevel_ = nullptr;
  SlowRefresh refresh_;
};

// A model, on the footprint of any building from two to five tiles wide. See UpgradeIndicator.
class BuildingUpgradeOverlay : public Component {
 public:
  void Declare(Settings& settings) override {
    Component::Declare(settings);
    settings.Add("twoByTwo", twoByTwo_);
    settings.Add("threeByThree", threeByThree_);
    settings.Add("fourByFour", fourByFour_);
    settings.Add("fiveByFive", fiveByFive_);
    settings.Action("SetBuildingSize", this, &BuildingUpgradeOverlay::SetBuildingSize);
  }

 private:
  // At most one model stays on: 3 shows threeByThree_ and hides the others, while a size below 2
  // or above 5 hides all four. A template may leave some of them out.
  void SetBuildingSize(int32_t tiles) {
    SceneObjectUtils::SetActiveIfExists(twoByTwo_.Get(), tiles == 2);
    SceneObjectUtils::SetActiveIfExists(threeByThree_.Get(), tiles == 3);
    SceneObjectUtils::SetActiveIfExists(fourByFour_.Get(), tiles == 4);
    SceneObjectUtils::SetActiveIfExists(fiveByFive_.Get(), tiles == 5);
  }

  Handle<SceneObject> twoByTwo_, threeByThree_, fourByFour_, fiveByFive_;
};

}  // namespace

REGISTER_COMPONENT(UpgradeBuildingOverlay);
REGISTER_COMPONENT(BuildingUpgradeOverlay);

}  // namespace vorn
