/*
 * Keeps one added object on each building's model and switches it by the player's profile. The
 * first view refreshes when bound and whenever the inventory reports a change, while the second
 * asks the profile anew on each update. Without a profile the added object is hidden.
 */
#include "view/buildings/army/army_building_views.h"

#include <utility>

#include "config/game_data.h"
#include "engine/scene/scene_object_utils.h"
#include "model/army/combiners/player_combiners.h"
#include "model/profile/user_profile.h"
#include "model/rewards/user_inventory.h"
#include "session/session.h"
#include "view/buildings/building_view_utils.h"

namespace vorn {

void SpaceBridgeViewComponent::OnInit() {
  if (!readyEffect_)
    readyEffect_ = AddToModel(Object(), Data().UIConfig().spaceBridgeReadyPrefab());
  if (Session::HasProfile()) {
    ListenWhileBound(User().Inventory().inventoryChanged, [this] { Refresh(); });
  }
  Refresh();
}

void SpaceBridgeViewComponent::Refresh() {
  const bool ready = Session::HasProfile() && !User().Inventory().GetSupplyDrops().empty();
  SceneObjectUtils::SetActiveIfExists(readyEffect_.Get(), ready);
}

void CombinerLabViewComponent::OnUpdate() {
  const config::CombinerLevelTemplate* active =
      Session::HasProfile() ? User().Combiners().ActiveCombinerLevelTemplate() : nullptr;
  // A null level never reaches the exchange, so combiner_ survives a pause between activations:
  // the same level again reuses the hologram, another one replaces it.
  if (active && active != std::exchange(combiner_, active)) {
    if (hologram_) hologram_->Destroy();
    const config::CombinerIdentity* identity = active->combiner();
    hologram_ = AddToModel(Object(), identity ? identity->labBuildingPrefab() : nullptr);
  }
  SceneObjectUtils::SetActiveIfExists(hologram_.Get(), active != nullptr);
}

}  // namespace vorn
