/*
 * Animates the experience a troop has earned. Setup works out the start, the target and the amount
 * the next level requires, then OnFrame moves the count towards the target and UpdateProgress
 * draws each step. Where there is nothing to count, Setup writes a fixed text, fills the bar and
 * makes current equal to target, which keeps OnFrame idle.
 */
#include "screens/army/troops/troop_xp_gain.h"

#include <algorithm>

#include "config/entities/levels.h"
#include "config/entities/troop_progress.h"
#include "config/game_data.h"
#include "engine/templates/component_class.h"
#include "engine/templates/settings.h"
#include "engine/widgets/controls/progress_bar.h"
#include "engine/widgets/text/label.h"
#include "foundation/math/rounding.h"
#include "foundation/text/lang.h"
#include "model/army/troops/player_troops.h"
#include "model/profile/user_profile.h"
#include "screens/army/troops/xp_text.h"
#include "screens/shared/portraits/portrait_panel_symbol.h"
#include "session/session.h"

namespace vorn {

void TroopXpGain::Setup(const model::TroopExperienceEarnedTO& earned) {
  const config::TroopTemplate* troop = Data().GetTroopById(earned.troopId);
  if (portrait_ && troop) portrait_->SetTemplate(*troop);

  const config::TroopTemplate* next = GetNextLevel(Data(), troop);
  // A next level with a nonzero troopStage needs an upgrade, not more experience; no next level
  // means the maximum.
  if (!next || next->troopStage) {
    xpCurrent_ = xpTarget_;
    xpLabel_->SetText(next ? Lang::Tran("troopxp-needsupgrade", "NEED UPGRADE")
                           : Lang::Tran("troopxp-max", "MAX"));
    if (xpProgress_) xpProgress_->SetValue(1);
    return;
  }
  const OwnedTroop owned = User().Troops().GetTroopLevelByUpgradePathId(troop->troopUpgradePath_id);
  // The report names the troop as it was when it earned this, so its level is compared with the
  // one the user's troop has now.
  const config::TroopTemplate* reached = GetTemplate(Data(), owned.get());
  if (reached && reached->level > troop->level) {  // it has been raised since
    xpCurrent_ = xpTarget_;
    xpLabel_->SetText(Lang::Tran("troopxp-levelup"));
    if (xpProgress_) xpProgress_->SetValue(1);
    return;
  }
  xpRequired_ = next->xpRequired;
  // The count starts at the target less the earnings, held between 0 and the target. With a target
  // of 30 and 50 earned it starts at 0, not at -20.
  xpTarget_ = GetEffectiveXp(Data(), owned.get());
  // It may have earned more than its level holds.
  xpCurrent_ = xpTarget_ - std::clamp(earned.xpEarned, 0, std::max(xpTarget_, 0));
  UpdateProgress();
}

void TroopXpGain::OnFrame() {
  if (xpCurrent_ == xpTarget_ || xpRequired_ < 1) return;
  const int32_t left = xpTarget_ - xpCurrent_;
  // With 10 left and a rate of 0.2 the step is 2. With 2 left, 0.4 rounds to 0, so the whole
  // remainder is added; otherwise the count would never arrive.
  const int32_t step = RoundToEvenInt(static_cast<float>(left) * increaseLerp_);
  xpCurrent_ += step == 0 ? left : step;
  UpdateProgress();
}

void TroopXpGain::UpdateProgress() {
  if (xpProgress_) {
    // A requirement below 1 gives a full bar instead of a division by zero.
    xpProgress_->SetValue(xpRequired_ < 1 ? 1 : static_cast<float>(xpCurrent_) / xpRequired_);
  }
  const int32_t counted = std::min(xpCurrent_, xpRequired_);  // the next level takes the rest
  xpLabel_->SetText(GetXpText(counted, xpRequired_));
}

void TroopXpGain::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("portrait", portrait_);
  settings.Add("xpProgress", xpProgress_);
  settings.Require("xpLabel", xpLabel_);
  settings.Add("increaseLerp", increaseLerp_);
}

REGISTER_COMPONENT(TroopXpGain);

}  // namespace vorn
