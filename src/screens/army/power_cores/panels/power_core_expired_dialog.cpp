/*
 * Tells the player that a power core has run out and offers a way to replace it. Show loads the
 * dialog, fills in its texts and two buttons, then draws the core through a reward record that it
 * builds on the spot. A press on the replace button runs Replace, which picks the next screen from
 * the troop or, without one, from the core's category.
 */
#include "screens/army/power_cores/panels/power_core_expired_dialog.h"

#include "config/entities/entity_common.h"
#include "config/game_data.h"
#include "engine/templates/settings.h"
#include "foundation/text/lang.h"
#include "model/army/power_cores/player_power_cores.h"
#include "model/profile/user_profile.h"
#include "records/config/entity.h"
#include "records/config/reward.h"
#include "records/config/ui.h"
#include "records/record.h"
#include "screens/army/power_cores/selector/power_core_selector_dialog.h"
#include "screens/army/troops/page/troop_info_dialog.h"
#include "screens/shop/rewards/reward_info.h"
#include "session/session.h"

namespace vorn {
namespace {

// The troop takes precedence over the category. If there is no troop and no category is found for
// the core either, nothing opens.
void Replace(const PowerCore& core, const config::TroopTemplate* troop) {
  if (troop) {
    TroopInfoDialog::Show(*troop);
  } else if (const auto* category = User().PowerCores().GetCategoryFromPowerCore(core)) {
    PowerCoreSelectorDialog::Show(*category);
  }
}

}  // namespace

void PowerCoreExpiredDialog::Declare(Settings& settings) {
  BasicDialog::Declare(settings);
  settings.Require("singleReward", singleReward_);
}

PowerCoreExpiredDialog* PowerCoreExpiredDialog::Show(const std::shared_ptr<PowerCore>& core,
                                                     const config::TroopTemplate* troop) {
  auto* dialog =
      RootUI::LoadShowDialog<PowerCoreExpiredDialog>(&config::UIConfig::powerCoreExpiredDialog);
  if (!dialog) return nullptr;
  // The replace button captures the shared pointer by value, so the core stays alive until the
  // press even if the caller lets go of it.
  dialog->Fill(
      {.body = troop ? Lang::Tran(GetName(troop)) : "",
       .title = Lang::Tran("powercore-expiredDialog-title", "Power Core Expired!"),
       .buttons = {{Lang::Tran("powercore-expiredDialog-replacePowercore", "Replace powercore"),
                    [core, troop] { Replace(*core, troop); }},
                   {Lang::Tran("continue-caps", "Continue"), {}}}});
  config::PowerCoreReward reward;
  // The id has to be set before Link, which ties this hand-made record to the loaded game data.
  reward.powerCoreTemplate_id = core->Template()->id;
  veskel::Link(reward, Data().Root());
  dialog->singleReward_->Setup(&reward, 1);
  return dialog;
}

REGISTER_COMPONENT(PowerCoreExpiredDialog);

}  // namespace vorn
