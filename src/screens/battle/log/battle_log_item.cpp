/*
 * Fills one row of a battle list, told from the user's side, and lets the list make that row
 * selectable. The same record reads as a victory or a defeat depending on whether the user
 * attacked, so the caller must pass the right side.
 */
#include "screens/battle/log/battle_log_item.h"

#include <utility>

#include "config/operations/battle_results.h"
#include "engine/templates/settings.h"
#include "engine/widgets/sprites/sprite.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "foundation/time/time_span_text.h"
#include "model/profile/player_name.h"
#include "records/net/model.h"
#include "session/session.h"
#include "ui/buttons/button_symbol.h"
#include "ui/labels/populate_util.h"
#include "ui/visibility/boolean_switcher.h"

namespace vorn {

std::string NameOfOpponent(const model::BattleResultTO& battle, bool isAttack) {
  return ShownName(isAttack ? battle.defenderName : battle.attackerName);
}

void BattleLogItem::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("statusIcon", statusIcon_);
  settings.Add("statusName", statusName_);
  settings.Add("attackTime", attackTime_);
  settings.Add("opponentName", opponentName_);
  settings.Add("victorySwitch", victorySwitch_);
  settings.Add("recolouredWidgets", recolouredWidgets_);
  settings.Add("victoryColour", victoryColour_);
  settings.Add("defeatColour", defeatColour_);
}

void BattleLogItem::Populate(const model::BattleResultTO& battle, bool isAttack) {
  const std::string age =
      CreateShortTimeSpanString(Online().Context().Now() - GetTimestamp(battle), "");
  PopulateUtil::Populate(attackTime_,
                         Lang::Tran("battle-log-time-ago", {{"Time", age}}, "[Time] ago"));
  PopulateUtil::Populate(opponentName_, NameOfOpponent(battle, isAttack));

  // True when the user's side and the winning side are the same. A defence that the attacker lost
  // gives false == false, so the user won; a defence that the attacker won gives false == true, a
  // defeat.
  const bool userWon = isAttack == battle.attackerWon;
  if (userWon) {
    PopulateUtil::Tran(statusName_, "battle-log-victory", "VICTORY!");
  } else {
    PopulateUtil::Tran(statusName_, "battle-log-defeat", "DEFEAT");
  }
  if (victorySwitch_) victorySwitch_->SetSwitch(userWon);
  for (const auto& widget : recolouredWidgets_) {
    widget->SetColor(userWon ? victoryColour_ : defeatColour_);
  }
  // This follows the attacker's result, not the user's: the castle shows as defeated after a won
  // attack and after a lost defence alike.
  if (statusIcon_) {
    statusIcon_->SetSprite(battle.attackerWon ? "PVP_Castle_defeated" : "PVP_Castle_ready");
  }
}

// Needs a ButtonSymbol on the same object; without one the row can't be chosen and the call does
// nothing. The click is replaced rather than added, since a pooled row is filled again for other
// battles and must not keep their callbacks.
void BattleLogItem::ShowSelected(bool selected, std::function<void()> onClick) {
  auto* button = Object().Get<ButtonSymbol>();
  if (!button) return;
  button->ResetOnClick(*this, std::move(onClick));
  // The chosen row takes no further taps but keeps its pressed look. Every other row has to be
  // enabled again, as it may have been the chosen one before.
  if (selected) {
    button->DisableUsingPressedState();
  } else {
    button->Enable();
  }
}

REGISTER_COMPONENT(BattleLogItem);

}  // namespace vorn
