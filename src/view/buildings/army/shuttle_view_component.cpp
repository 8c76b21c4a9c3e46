/*
 * Copies the entity's position and orientation to the model on every update, and watches whether
 * the shuttle is on the ground. A change of that plays the clip for the legs and an effect at the
 * landing spot. The first update after a binding just sets the pose, since nothing has landed or
 * launched then.
 */
#include "view/buildings/army/shuttle_view_component.h"

#include <utility>

#include "engine/motion/clip_player.h"
#include "engine/templates/settings.h"
#include "model/profile/player_faction.h"
#include "model/profile/user_profile.h"
#include "records/config/ui.h"
#include "session/session.h"
#include "sim/battle/setups/world_setup.h"
#include "sim/movement/shuttles/shuttle_navigation.h"
#include "sim/world/entity/entity_owner.h"
#include "view/buildings/building_view_utils.h"

namespace vorn {

REGISTER_COMPONENT(ShuttleViewComponent);

// In a portrait it is the player's.
void ShuttleViewComponent::OnCreated() {
  if (Session::HasProfile()) ShowFaction(User().Faction().Faction());
}

void ShuttleViewComponent::OnInit() {
  flight_ = Entity().FindComponent<ShuttleNavigation>();
  // Emptied before the OnUpdate below, which thereby takes the shuttle's present state as its
  // first.
  grounded_.reset();
  ShowFaction(Entity().Owner().Faction());
  OnUpdate();
}

void ShuttleViewComponent::OnUpdate() {
  using enum ShuttleNavigation::State;
  Object().SetPosition(Entity().ProjectedViewPosition());
  if (!flight_) return;
  const bool grounded =
      flight_->CurrentState() == Landed || flight_->CurrentState() == LandedAtHome;
  Quaternion heading = Entity().ProjectedViewOrientation();
  // However steeply it came down, it stands level.
  if (grounded) heading = Euler(0, EulerAngles(heading).y, 0);
  Object().SetRotation(heading);
  // An empty optional equals neither true nor false, so the first update with a flight gets
  // through whichever it is.
  if (grounded != grounded_) ShowGrounded(grounded);
}

void ShuttleViewComponent::ShowFaction(const config::FactionConfig* faction) {
  const SceneObject* own = faction ? Object().FindChild(faction->id) : nullptr;
  // Without a child for the faction the looks stay as they are, rather than all being hidden.
  if (!own) return;
  for (const auto& look : Object().Children()) look->SetActive(look.get() == own);
}

void ShuttleViewComponent::ShowLegs(bool grounded, bool atOnce) {
  auto* player = Object().GetInChildren<ClipPlayer>();
  if (ClipState* clip = player ? player->Find(grounded ? "land" : "take_off") : nullptr) {
    player->Play(clip->name);
    // At 1 the clip is at its end, with the legs already in their final pose; at 0 the movement is
    // seen in full.
    clip->SetNormalizedTime(atOnce ? 1 : 0);
  }
}

void ShuttleViewComponent::ShowGrounded(bool grounded) {
  const bool isFirst = !std::exchange(grounded_, grounded).has_value();
  ShowLegs(grounded, isFirst);
  const config::CanvasLayoutConfig* ground = Entity().World().Setup().canvasLayout;
  if (isFirst || !ground) return;
  // OnUpdate returns early without a flight, so flight_ is not null here.
  ShowInWorld(grounded ? ground->shuttleLandingVfx() : ground->shuttleLaunchVfx(),
              SwapYZ(flight_->GetLandingSpot()));
}

}  // namespace vorn
