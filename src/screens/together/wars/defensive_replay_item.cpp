/*
 * Fills one row of the list of attackers: the name, the outcome in words and colour, and a button
 * if the battle can be watched. Repopulate sets each of these parts on every call, so a row can be
 * filled again for someone else.
 */
#include "screens/together/wars/defensive_replay_item.h"

#include <utility>

#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "model/profile/player_name.h"
#include "model/profile/user_profile.h"
#include "records/net/contest.h"
#include "screens/battle/replay/replay_attack.h"
#include "screens/together/wars/raid_screen.h"
#include "session/session.h"
#include "ui/buttons/button_symbol.h"

namespace vorn {

void DefensiveReplayItem::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("playerName", playerName_);
  settings.Require("outcome", outcome_);
  settings.Require("replayButton", replayButton_);
  settings.Require("wonColor", wonColor_);
  settings.Require("lostColor", lostColor_);
}

void DefensiveReplayItem::Repopulate(const model::WarPlayerProgressTO& player,
                                     std::optional<BattleReplayId> replay, bool playerWon) {
  // Only the user's own empty name becomes "You"; another player's goes through ShownName.
  const bool isNamelessUser = player.name.empty() && player.clide == User().clide;
  playerName_->SetText(isNamelessUser ? Lang::Tran("myname-placeholder", "You")
                                      : ShownName(player.name));
  outcome_->SetText(playerWon ? Lang::Tran("war-attacker-won", "Took this base")
                              : Lang::Tran("war-attacker-lost", "Beaten back"));
  outcome_->SetColor(playerWon ? wonColor_ : lostColor_);
  replayButton_->Object().SetActive(replay.has_value());
  // The button is hidden by now, so a handler left from an earlier filling stays out of reach.
  if (!replay) return;
  // The handler outlives this call and therefore owns the id.
  replayButton_->ResetOnClick(*this, [id = *std::move(replay)] {
    StartReplayAttack({.id = id, .onFinishedReplay = ShowWarAfterBattle, .allowSharing = true});
  });
}

REGISTER_COMPONENT(DefensiveReplayItem);

}  // namespace vorn
