/*
 * Places a ring from the configured template on the ground of the current world view and scales it
 * to the range it shows, or gives null if the view, the asset or the component is missing.
 */
#include "screens/battle_hud/markers/deploy_troop_target_view.h"

#include "config/access/config.h"
#include "content/loading/resource_loader.h"
#include "engine/templates/object_template.h"
#include "engine/templates/settings.h"
#include "records/config/combat.h"
#include "view/world/tile_view_utils.h"
#include "view/world/world_view.h"

namespace vorn {

DeployTroopTargetView* DeployTroopTargetView::Create(float x, float y) {
  constexpr float kRange = 3.2f;                    // [tiles] to the far side of the last one
  // (3.2 - 0.5) * 2 = 5.4, which serves directly as the scale because the ring is one tile across.
  constexpr float kDiameter = (kRange - 0.5f) * 2;  // through the middles of those

  const config::MavelAsset* asset = Config::WorldConfig().deployTargetRadius();
  if (!asset || !WorldView::Current()) return nullptr;
  const auto* ring = Service<ResourceLoader>().Load<ObjectTemplate>(asset);
  // Checked on the template, so that nothing is instantiated that would then be left over.
  if (!ring || !ring->Root().Get<DeployTroopTargetView>()) return nullptr;

  auto* view = ring->Instantiate(&WorldView::Current()->Object()).Get<DeployTroopTargetView>();
  view->Object().SetPosition(TileViewUtils::ModelToView({x, y, 0}));
  view->ring_->SetLocalScale({kDiameter, kDiameter, kDiameter});
  return view;
}

void DeployTroopTargetView::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("ring", ring_);
}

REGISTER_COMPONENT(DeployTroopTargetView);

}  // namespace vorn
