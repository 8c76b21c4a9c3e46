/*
 * Gives a deploy button a picture, texts and a selection that a second click undoes. The tooltip
 * follows selected_, so it is brought up to date after the content is filled in and after each
 * call of SetSelection.
 */
#include "screens/battle/hud/deploy/toggle_deploy_button.h"

#include <utility>

#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "screens/shared/portraits/load_portrait.h"
#include "session/session.h"
#include "sim/world/tile_world.h"
#include "ui/labels/populate_util.h"

namespace vorn {

void ToggleDeployButton::Declare(Settings& settings) {
  BattleDeployButton::Declare(settings);
  settings.Require("picture", picture_);
  settings.Add("nameLabel", nameLabel_);
  settings.Add("title", title_);
  settings.Add("description", description_);
  settings.Add("tooltipHolder", tooltipHolder_);
}

void ToggleDeployButton::Show(const Portrait& portrait, const std::string& name,
                              std::string description) {
  LoadPortraitInto(picture_, portrait);
  PopulateUtil::Populate(nameLabel_, name);
  PopulateUtil::Populate(title_, name);
  PopulateUtil::Populate(description_, std::move(description));
  ShowTooltip();
}

void ToggleDeployButton::SetSelection(bool selected) {
  // Selecting holds only if the button wasn't selected yet and can deploy; true for a selected one
  // therefore gives false.
  ShowSelection(selected && !selected_ && CanDeploy());
  // This comes last, because it reads the resulting state and not the argument.
  ShowTooltip();
}

void ToggleDeployButton::ShowTooltip() {
  SceneObjectUtils::SetActiveIfExists(tooltipHolder_, selected_);
}

WorldAttackerState* ToggleDeployButton::AttackerState() {
  return PrimaryWorld() ? PrimaryWorld()->AttackerState() : nullptr;
}

}  // namespace vorn
