/*
 * Holds what the deploy buttons share. A click goes on to whoever has set the handler; selection
 * changes the overlay, the size and whether the button takes clicks. The landing helpers are for
 * buttons that put a unit down: one finds a place or none, the other shows the entrance there.
 */
#include "screens/battle/hud/deploy/battle_deploy_button.h"

#include "content/sound/sound.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "screens/battle/hud/previews/troop_visualiser.h"
#include "session/session.h"
#include "sim/battle/inputs/world_inputs.h"
#include "sim/world/space/tile_map.h"
#include "sim/world/tile_world.h"
#include "ui/buttons/button_symbol.h"
#include "ui/highlights/action_highlight_ui.h"

namespace vorn {

void BattleDeployButton::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("selectedOverlay", selectedOverlay_);
  settings.Add("selectedScale", selectedScale_);
  settings.Add("selectedScaleSeconds", selectedScaleSeconds_);
  settings.Add("selectedScaleObject", selectedScaleObject_);
}

void BattleDeployButton::OnCreated() {
  // The handler is looked up at the click, so it may be set or replaced after creation; without
  // one a click does nothing.
  Button().AddOnClick(*this, [this] {
    if (onClick) onClick(*this);
  });
}

ButtonSymbol& BattleDeployButton::Button() const {
  return Object().GetOrAdd<ButtonSymbol>();
}

void BattleDeployButton::SetHighlightKey(std::string key) {
  if (auto* highlight = Object().GetInChildren<ActionHighlightUi>(Inactive::kInclude)) {
    highlight->SetHighlightKey(std::move(key));
  }
}

void BattleDeployButton::AllowHighlight(bool allowed) {
  if (auto* highlight = Object().GetInChildren<ActionHighlightUi>(Inactive::kInclude)) {
    highlight->SetEnabled(allowed);
  }
}

void BattleDeployButton::SetSelection(bool selected) {
  ShowSelection(selected);
  // A spent button stays unclickable even when it is deselected.
  Button().SetClickable(!selected && !haveSpent_);
}

void BattleDeployButton::ShowSelection(bool selected) {
  selected_ = selected;
  SceneObjectUtils::SetActiveIfExists(selectedOverlay_, selected);
  // With 1 there is nothing to animate, and 0 or less would make the button vanish or mirror it.
  if (selectedScale_ <= 0 || selectedScale_ == 1) return;
  const float scale = selected ? selectedScale_ : 1;
  // A tween still running from the last change would pull the scale the other way.
  scaling_.Kill();
  scaling_ =
      TweenTo(selectedScaleObject_ ? *selectedScaleObject_ : Object(), &SceneObject::LocalScale,
              &SceneObject::SetLocalScale, Vector3{scale, scale, scale}, selectedScaleSeconds_)
          .With(Ease::kInOutSine);
}

std::optional<Vector2> BattleDeployButton::FindLanding(const config::EntityTemplate& unit,
                                                       Vector2 tile) {
  const TileWorld& world = *PrimaryWorld();
  const TileContainer* ground = world.Tiles().Get(tile.x, tile.y);
  // Asked first, for the search nearby could otherwise answer such a tap with a spot beside the
  // building.
  if (ground && ground->GetWallOrBuildingOrObstacle()) return std::nullopt;
  return world.Inputs().GetDeployablePositionNear(tile.x, tile.y, &unit);
}

void BattleDeployButton::ShowLanding(const config::EntityTemplate& unit, Vector2 place,
                                     std::string_view voice) {
  TroopVisualiser::ShowEntrance(*PrimaryWorld(), unit, place);
  if (!voice.empty()) Service<Sound>().PostVOEvent(voice);
}

}  // namespace vorn
