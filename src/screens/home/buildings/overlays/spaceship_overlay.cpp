// The badge at the spaceship's place on the home base: how many troops have the experience for
// their next level. A tap leads to them.
#include <algorithm>

#include "config/entities/levels.h"
#include "config/entities/troop_progress.h"
#include "config/game_data.h"
#include "engine/templates/settings.h"
#include "model/army/troops/player_troops.h"
#include "model/profile/user_profile.h"
#include "records/config/ui.h"
#include "screens/army/troops/selector/troop_selector_dialog.h"
#include "session/session.h"
#include "sim/home/edit_mode.h"
#include "sim/world/tile_world.h"
#include "ui/symbols/rooster_symbol.h"
#include "view/cameras/iso_camera.h"
#include "view/world/tile_view_utils.h"
#include "view/world/world_dependent.h"
#include "view/world/world_view.h"

namespace vorn {
namespace {

// A troop counts when it has a next level, is not locked, has no stage upgrade running and has
// enough experience. If the next level takes 500, a troop with 500 counts and one with 499 does
// not. Without a profile the count is 0.
int32_t CountTroopsReadyToLevelUp() {
  if (!Session::HasProfile()) return 0;
  const GameData& data = Data();
  return static_cast<int32_t>(
      std::ranges::count_if(User().Troops().GetTroopLevels(), [&](const OwnedTroop& owned) {
        const config::TroopTemplate* next = GetNextLevel(data, GetTemplate(data, owned.get()));
        return next && !IsLocked(data, owned.get()) && owned->upgradeStageStartTime == 0 &&
               GetEffectiveXp(data, owned.get()) >= next->xpRequired;
      }));
}

class SpaceshipOverlay : public WorldDependent {
 public:
  void Declare(Settings& settings) override {
    WorldDependent::Declare(settings);
    settings.Require("rooster", rooster_);
    settings.Action("ShowTeam", this, &SpaceshipOverlay::ShowTeam);
  }

 private:
  void OnFirstFrame() override {
    if (Session::HasProfile()) Listen(User().Troops().troopsChanged, [this] { Refresh(); });
    EditMode* mode = World() ? World()->FindComponent<EditMode>() : nullptr;
    if (!mode) return;
    // The same listener hides the badge when editing starts and brings it back when it ends. The
    // call below it covers a mode that is already active by now, for which no event would come.
    Listen(mode->changed, [this](bool editing) { Object().SetActive(!editing); });
    Object().SetActive(!mode->Active());
  }

  void OnEnabled() override { Refresh(); }

  void Refresh() { rooster_->Refresh(CountTroopsReadyToLevelUp()); }

  void OnLateFrame() override {
    constexpr float kAltitude = 5, kHeightOfOwnSize = 20;  // [tiles]; the second of the camera
    // The height is a divisor below, so zero must not get past here.
    if (!View() || View()->camera->CameraHeight() <= 0) return;
    const auto& hud = Data().UIConfig().canvasHudConfig;
    if (!hud || !hud->spaceshipButton) return;
    // The configured place lies on the ground plane, so its y becomes the z of the world, and the
    // altitude takes the axis that points up.
    const Vector3 point{hud->spaceshipButton->x, kAltitude, hud->spaceshipButton->y};
    Object().SetPosition(TileViewUtils::UIPositionFromWorldView(point, Object()));
    // The badge keeps its size relative to the base: at a camera height of 20 the scale is 1, at
    // 40 it is 0.5 and at 10 it is 2.
    Object().SetLocalScale(Vector3{1, 1, 1} * (kHeightOfOwnSize / View()->camera->CameraHeight()));
  }

  void ShowTeam() { TroopSelectorDialog::ShowTeamScreen(); }

  Handle<RoosterSymbol> rooster_;
};

}  // namespace

REGISTER_COMPONENT(SpaceshipOverlay);

}  // namespace vorn
