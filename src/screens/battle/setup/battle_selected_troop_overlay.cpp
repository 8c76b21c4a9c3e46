/*
 * Fills the card for one troop and picks which of its parts are visible. Setup writes the texts
 * first and then lets ShowAbsence and ShowPowerCore switch parts on and off, an order that matters
 * because AskToFetch reads the name back from its label. The countdowns are listened to from
 * creation on, so the card also changes when a time runs out while it is open.
 */
#include "screens/battle/setup/battle_selected_troop_overlay.h"

#include <string>

#include "config/entities/names.h"
#include "config/entities/troop_progress.h"
#include "config/entities/troops.h"
#include "engine/templates/settings.h"
#include "engine/widgets/sprites/sprite.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "model/army/power_cores/player_power_cores.h"
#include "model/army/troops/player_troops.h"
#include "model/army/troops/power_level.h"
#include "model/army/troops/return_times.h"
#include "model/profile/player_env.h"
#include "records/config/entity.h"
#include "screens/army/power_cores/power_core_indicator.h"
#include "screens/shared/portraits/troop_star_component.h"
#include "session/session.h"
#include "ui/counters/countdown.h"
#include "ui/counters/limited_time_banner.h"
#include "ui/labels/populate_util.h"

namespace vorn {

void BattleSelectedTroopOverlay::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("nameLabel", nameLabel_);
  settings.Require("levelLabel", levelLabel_);
  settings.Require("powerLabel", powerLabel_);
  settings.Require("stars", stars_);
  settings.Require("classIcon", classIcon_);
  settings.Require("readyTime", readyTime_);
  settings.Require("switchedOffForReadyTime", switchedOffForReadyTime_);
  settings.Require("rank", rank_);
  settings.Require("inWorkshop", inWorkshop_);
  settings.Require("powerCoreEquippedIndicator", powerCoreEquippedIndicator_);
  settings.Require("countdownLimitedTime", countdownLimitedTime_);
}

void BattleSelectedTroopOverlay::OnCreated() {
  Listen(readyTime_->finished, [this] {
    // The same countdown serves troops that rest and troops in the workshop. Only the latter have
    // something to fetch, and the visible workshop label tells them apart.
    if (inWorkshop_->Object().IsActive()) AskToFetch();
  });
  Listen(countdownLimitedTime_->finished,
         [] { User().PowerCores().RefreshPowerCoresTimeLimited(); });
}

void BattleSelectedTroopOverlay::Setup(const config::TroopTemplate* troop) {
  // For null the old texts stay on the hidden card; the next troop overwrites them.
  Object().SetActive(troop != nullptr);
  if (!troop) return;
  const std::string name = GetName(GetQueryEnv(User()), troop);
  nameLabel_->SetText(name);
  // Written for every troop, even one that isn't in the workshop. This also replaces the request
  // to fetch that an earlier troop may have left in the label.
  inWorkshop_->SetText(Lang::Tran("squad-free-meanwhile", {{"troop", name}}));
  levelLabel_->SetText(
      Lang::Tran("level-n-short", {{"Level", std::to_string(troop->level)}}, "Lv [Level]"));
  powerLabel_->SetText(GetTroopPowerText(User(), troop));
  const config::TroopClass* troopClass = GetTroopClass(troop);
  PopulateUtil::Activate(classIcon_, troopClass ? troopClass->icon_id : "");
  stars_->SetTroop(troop);
  ShowAbsence(*troop);
  ShowPowerCore(*troop);
}

// There are three cases. A troop in the workshop shows its label and a countdown in place of name
// and rank; a resting one keeps name and rank beside the countdown; one that is ready shows no
// countdown but the part that stands in for it.
void BattleSelectedTroopOverlay::ShowAbsence(const config::TroopTemplate& troop) {
  const PlayerTroops& troops = User().Troops();
  const bool isInWorkshop = !troops.IsAvailableForBattle(&troop);
  const bool isAway = isInWorkshop || !CanTroopBeUsed(troops, troop.troopUpgradePath());
  nameLabel_->Object().SetActive(!isInWorkshop);
  rank_->SetActive(!isInWorkshop);
  inWorkshop_->Object().SetActive(isInWorkshop);
  readyTime_->Object().SetActive(isAway);
  switchedOffForReadyTime_->SetActive(!isAway);
  if (!isAway) return;
  const OwnedTroop owned = troops.GetTroopLevelByUpgradePathId(troop.troopUpgradePath_id);
  // Counts to the end of the upgrade in the workshop, else to the troop's return.
  readyTime_->SetTargetTime(isInWorkshop ? GetUpgradingFinishTime(Data(), owned.get())
                                         : EndTimeForTroop(troops, troop));
  // The upgrade may have been done before the card was filled, so this doesn't wait for the
  // countdown to finish. It must follow the switching above, which would turn the countdown on
  // again.
  if (isInWorkshop && IsUpgradeStageFinished(Data(), owned.get(), Online().Context().Now())) {
    AskToFetch();
  }
}

// Takes the name from the label, which holds it even while hidden, so Setup must have written it
// before.
void BattleSelectedTroopOverlay::AskToFetch() {
  readyTime_->Object().SetActive(false);
  inWorkshop_->SetText(Lang::Tran("squad-fetch-from-workshop", {{"troop", nameLabel_->Text()}}));
}

void BattleSelectedTroopOverlay::ShowPowerCore(const config::TroopTemplate& troop) {
  const auto core = User().PowerCores().FindPowerCoreAssignedTroop(&troop);
  const ModelContext& context = Online().Context();
  // A power core without a time limit counts as none here: the indicator shows only for one that
  // can expire.
  const bool expires = core && core->CanTimeExpire(context);
  powerCoreEquippedIndicator_->Object().SetActive(expires);
  if (expires) powerCoreEquippedIndicator_->Setup(*core);
  // Called without a core too, so that the banner isn't left with the time of the troop shown
  // before.
  countdownLimitedTime_->SetTimerIfRequired(core.get());
  // Covers a limit that ran out before the card was filled; one that runs out later is caught by
  // the listener from OnCreated.
  if (expires && core->HasLimitedTimeExpired(context)) {
    User().PowerCores().RefreshPowerCoresTimeLimited();
  }
}

REGISTER_COMPONENT(BattleSelectedTroopOverlay);

}  // namespace vorn
