/*
 * Keeps a portrait flag over a point of the battlefield. UpdatePosition only stores the point, in
 * model space, and sets the opacity. OnLateFrame turns the point into a place on the UI anew in
 * each frame, so the flag stays over it while the camera moves.
 */
#include "screens/battle/hud/markers/deploy_overlay_ui.h"

#include "config/access/config.h"
#include "engine/templates/settings.h"
#include "records/config/entity.h"
#include "records/config/ui.h"
#include "screens/shared/portraits/load_portrait.h"
#include "ui/dialogs/root_ui.h"
#include "view/world/tile_view_utils.h"

namespace vorn {

DeployOverlayUI* DeployOverlayUI::CreateTargetFlag(const config::EntityTemplate& unit) {
  // The template is optional, so callers must be ready for null.
  const config::MavelAsset* asset = Config::UIConfig().troopTargetOverlay();
  if (!asset) return nullptr;
  auto* flag =
      RootUI::AddPrefab<DeployOverlayUI>(Service<ResourceLoader>().Load<ObjectTemplate>(asset));
  if (flag) flag->SetUnit(unit);
  return flag;
}

void DeployOverlayUI::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("picture", picture_);
}

void DeployOverlayUI::SetUnit(const config::EntityTemplate& unit) {
  // A combiner's level has no portrait of its own here: the one of its combiner is taken. Anything
  // else is treated as a troop.
  const auto* combiner = dynamic_cast<const config::CombinerLevelTemplate*>(&unit);
  LoadPortraitInto(picture_, combiner
                                 ? PortraitOf(combiner->combiner())
                                 : PortraitOf(dynamic_cast<const config::TroopTemplate*>(&unit)));
}

void DeployOverlayUI::UpdatePosition(Vector3 modelPosition, bool valid) {
  constexpr float kInvalidAlpha = 0.33f;
  worldPosition_ = modelPosition;
  if (auto* widget = Object().Get<Widget>()) widget->SetAlpha(valid ? 1 : kInvalidAlpha);
}

void DeployOverlayUI::OnLateFrame() {
  const Vector3 viewPosition = TileViewUtils::ModelToView(worldPosition_);
  Object().SetPosition(TileViewUtils::UIPositionFromWorldView(viewPosition, Object()));
}

REGISTER_COMPONENT(DeployOverlayUI);

}  // namespace vorn
