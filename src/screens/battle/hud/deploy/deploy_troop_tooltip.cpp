/*
 * Fills a tooltip with a technique's name, level, description and icon. Setup does it all in one
 * go and keeps none of its arguments in a member.
 */
#include "screens/battle/hud/deploy/deploy_troop_tooltip.h"

#include "config/entities/techniques.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "records/config/combat.h"
#include "screens/shared/portraits/load_portrait.h"
#include "session/session.h"
#include "ui/labels/populate_util.h"
#include "ui/stats/stat_descriptions.h"

namespace vorn {

void DeployTroopTooltip::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("header", header_);
  settings.Add("body", body_);
  settings.Add("levelLabel", levelLabel_);
  settings.Add("abilityIcon", abilityIcon_);
}

void DeployTroopTooltip::Setup(const config::TroopTemplate& troop,
                               const config::TechniqueTemplate& technique, int32_t techniqueLevel) {
  const auto* level = GetTechniqueLevelTemplate(&technique, techniqueLevel);
  // A level without a template of its own is described by the first one; if the technique has no
  // levels, the description gets null. The label below still shows the level asked for: level 7
  // without a template reads "LV 7" over the text of the first.
  if (!level && !technique.techniqueLevels.empty()) level = &technique.techniqueLevels.front();
  PopulateUtil::Populate(
      levelLabel_,
      Lang::Tran("ability-level", {{"number", std::to_string(techniqueLevel)}}, "LV [number]"));
  PopulateUtil::Tran(header_, technique.name);
  PopulateUtil::Populate(body_, TranslateDescription(Online().Context(), technique, level, troop));
  // Without an icon the whole sprite is hidden.
  SceneObjectUtils::SetActiveIfExists(abilityIcon_, technique.icon() != nullptr);
  LoadPortraitInto(abilityIcon_, PortraitOf(technique.icon()));
}

REGISTER_COMPONENT(DeployTroopTooltip);

}  // namespace vorn
