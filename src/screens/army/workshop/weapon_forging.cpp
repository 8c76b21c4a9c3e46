/*
 * Decides whether a weapon can be forged without waiting, and carries that out: check the
 * requirements, start the upgrade, skip its remaining time for free and show the result.
 */
#include "screens/army/workshop/weapon_forging.h"

#include <chrono>

#include "config/entities/levels.h"
#include "config/entities/troop_progress.h"
#include "config/game_data.h"
#include "foundation/text/lang.h"
#include "foundation/text/number_text.h"
#include "model/army/troops/player_troops.h"
#include "model/requirements/requirements.h"
#include "model/requirements/time_cost.h"
#include "net/commands/army/troop_commands.h"
#include "records/config/entity.h"
#include "records/net/model.h"
#include "screens/army/workshop/upgrade_troop_complete_dialog.h"
#include "session/session.h"
#include "ui/dialogs/base_dialog.h"

namespace vorn {
namespace {

// Null unless what is left of it costs nothing.
const config::TroopTemplate* SkipForFree(const config::TroopTemplate& inWorkshop) {
  const OwnedTroop owned = User().Troops().GetTroopLevelByTroopId(inWorkshop.id);
  const TimeSpan left = GetUpgradingFinishTime(Data(), owned.get()) - Online().Context().Now();
  if (TimeCost::GetCostForTime(Data(), left) > 0) return nullptr;
  // The command's result is handed on as the level reached, and null tells the caller that there
  // is nothing to celebrate yet.
  return PayToSkipUpgradeTroopStageCommand::StartSequence(Online(), inWorkshop.id);
}

}  // namespace

bool IsForgedAtOnce(const config::TroopTemplate& next) {
  const std::chrono::seconds wait(next.troopStage ? next.troopStage->upgradeTimeSeconds : 0);
  // The stage is tested as well, because an ordinary level has a wait of 0 and would otherwise
  // pass as forged at once.
  return next.troopStage && TimeCost::GetCostForTime(Data(), wait) == 0;
}

std::string DescribeLostXp(const model::TroopLevelTO& owned, const config::TroopTemplate& next) {
  // With 1,250 xp against 1,000 required, 250 are reported as surplus; an exact match or less
  // gives an empty text.
  const int32_t surplus = owned.xp - next.xpRequired;
  if (surplus <= 0) return {};
  return Lang::Tran("weapons-upgrade-surplus",
                    {{"level", std::to_string(next.level)}, {"xp", AddCommasToNumber(surplus)}});
}

void ForgeNextWeapon(const config::TroopTemplate& current, BaseDialog& asker) {
  // There must be a next level; callers check this beforehand.
  const config::TroopTemplate& next = *GetNextLevel(Data(), &current);
  Requirements::Eval(Requirements::GetTroopPredicate(next, User(), true, true), {User()})
      .Act([dialog = Handle(&asker), &current](RequirementActionResult result) {
        if (!result.success) return;
        constexpr int32_t kSlot = 0;
        // Has to come before SkipForFree(), which reads the finish time of the upgrade begun here.
        StartUpgradeTroopStageCommand::CreateAndEnqueue(Online(), current, kSlot);
        const config::TroopTemplate* reached = SkipForFree(current);
        // The other dialogs go first, then the asker if it still exists, and the celebration opens
        // last so that it isn't closed along with them.
        RootUI::Instance().CloseAllButBottomDialog();
        if (dialog) dialog->Close();
        if (reached) UpgradeTroopCompleteDialog::Show(*reached, /*weaponUpgrade=*/true);
      });
}

}  // namespace vorn
