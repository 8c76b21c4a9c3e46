/*
 * Writes a troop's name, level, stars, power and experience into whatever widgets the template
 * supplies. The three setters are independent and keep no copy of what they are given, so the
 * experience can be updated repeatedly without setting the troop again.
 */
#include "screens/battle/experience/xp_panel.h"

#include "config/entities/entity_common.h"
#include "engine/templates/component_class.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "model/army/troops/power_level.h"
#include "model/profile/user_profile.h"
#include "records/config/entity.h"
#include "screens/army/troops/xp_text.h"
#include "screens/shared/portraits/troop_star_component.h"
#include "session/session.h"
#include "ui/bars/bar_symbol.h"
#include "ui/labels/populate_util.h"

namespace vorn {

void XPPanel::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("nameLabel", nameLabel_);
  settings.Add("stars", stars_);
  settings.Add("nextLevel", nextLevel_);
  settings.Add("currentLevel", currentLevel_);
  settings.Add("xpLabel", xpLabel_);
  settings.Add("progressBar", progressBar_);
  settings.Add("powerLevel", powerLevel_);
}

void XPPanel::SetTroopTemplate(const config::TroopTemplate& troop) {
  PopulateUtil::Populate(nameLabel_, Lang::Tran(GetName(&troop)));
  PopulateUtil::Populate(currentLevel_, troop.level);
  if (stars_) stars_->SetTroop(&troop);
  PopulateUtil::Populate(powerLevel_, GetTroopPowerText(User(), &troop));
}

void XPPanel::SetNextLevel(int32_t level) {
  PopulateUtil::Populate(nextLevel_, level);
}

void XPPanel::SetNewXP(int32_t value, int32_t required, int32_t maxValue) {
  // A requirement of 0 or less gives 0 and not a division by zero. With 200 required, 50 gives
  // 0.25 and 150 gives 0.75; nothing is clamped here, so 250 gives 1.25.
  const auto share = [required](int32_t part) {
    return required > 0 ? static_cast<float>(part) / static_cast<float>(required) : 0;
  };
  if (progressBar_) {
    // Both marks are shares of the same requirement, which keeps them comparable on one bar.
    progressBar_->SetValue(share(value), 1);
    progressBar_->SetSecondaryValue(share(maxValue), 1);
  }
  PopulateUtil::Populate(xpLabel_, GetXpText(value, required));
}

REGISTER_COMPONENT(XPPanel);

}  // namespace vorn
