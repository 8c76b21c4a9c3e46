/*
 * Fills the tip for a technique: its cost anew at each call, and the panel, names, portrait and
 * class only when the troop's template or the technique is another one. Both are remembered as
 * pointers and compared by address, so the templates must outlive their use here.
 */
#include "screens/battle/hud/techniques/technique_info_tip.h"

#include <fmt/format.h>

#include "config/entities/levels.h"
#include "config/entities/names.h"
#include "config/entities/troops.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "model/profile/player_env.h"
#include "model/profile/user_profile.h"
#include "records/config/combat.h"
#include "records/config/entity.h"
#include "screens/shared/portraits/load_portrait.h"
#include "screens/shared/portraits/portrait_panel_symbol.h"
#include "session/session.h"
#include "sim/combat/entity_technique.h"
#include "sim/world/entity/tile_entity.h"
#include "ui/labels/populate_util.h"

namespace vorn {

void TechniqueInfoTip::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("techniquePanel", techniquePanel_);
  settings.Add("costLabel", costLabel_);
  settings.Add("troopName", troopName_);
  settings.Add("troopLevel", troopLevel_);
  settings.Add("troopClass", troopClass_);
  settings.Add("troopClassIcon", troopClassIcon_);
  settings.Add("troopPicture", troopPicture_);
}

// A unit that is no troop, or has no techniques, leaves the tip as it was. The cost is written
// before the early return because it is asked of the unit, not of the template: two units with the
// same template needn't agree.
void TechniqueInfoTip::SetTroopTechnique(const TileEntity& troop,
                                         const config::TechniqueTemplate& technique,
                                         int32_t techniqueLevel) {
  if (!troop.TemplateAsTroop() || !troop.Technique()) return;
  PopulateUtil::Populate(costLabel_, troop.Technique()->GetManaCost(technique.id));
  if (troop.TemplateAsTroop() == troop_ && &technique == technique_) return;

  technique_ = &technique;
  // Must come before the panel is filled, which reads troop_.
  SetTroop(*troop.TemplateAsTroop());
  techniquePanel_->SetTemplate(technique, *troop_, techniqueLevel);
  techniquePanel_->Object().name = "techniquePanel";  // the technique's id names its button
}

void TechniqueInfoTip::SetTroop(const config::TroopTemplate& troop) {
  troop_ = &troop;
  PopulateUtil::Populate(troopName_, GetName(GetQueryEnv(User()), &troop));
  LoadPortraitInto(troopPicture_, PortraitOf(&troop));

  const config::TroopClass* troopClass = GetTroopClass(&troop);
  PopulateUtil::Activate(troopClassIcon_, troopClass ? troopClass->icon_id : "");
  PopulateUtil::Tran(troopClass_, troopClass ? troopClass->name : "");

  // Shows the level beside the highest on its upgrade path, such as 3/8. If no highest is found,
  // the troop's own level stands in, giving 3/3.
  const config::TroopTemplate* highest = GetMaxTroopLevel(Data(), troop.troopUpgradePath());
  PopulateUtil::Populate(troopLevel_,
                         fmt::format("{}/{}", troop.level, (highest ? *highest : troop).level));
}

REGISTER_COMPONENT(TechniqueInfoTip);

}  // namespace vorn
