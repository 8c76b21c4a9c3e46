/*
 * Shows one battle of the log in detail: the opponent, the destruction, the time, what was taken,
 * the honour and the troops deployed. Populate stores the battle and fills the widgets; the two
 * button actions work later from that stored copy. Whether a replay can still be shown is decided
 * in one place, on which the look of the replay button, the sight of the share button and the
 * replay's start all depend.
 */
#include "screens/battle/log/battle_log_detail.h"

#include <cstdlib>
#include <string>
#include <vector>

#include "config/game_data.h"
#include "config/operations/battle_results.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "foundation/text/number_text.h"
#include "foundation/time/time_span_text.h"
#include "model/chat/replay_sharing.h"
#include "screens/battle/log/battle_log_item.h"
#include "screens/battle/replay/replay_attack.h"
#include "screens/battle/replay/share_replay.h"
#include "screens/battle/replay/troops_deployed.h"
#include "session/session.h"
#include "sim/world/engine_version.h"
#include "ui/buttons/button_symbol.h"
#include "ui/dialogs/basic_dialog.h"
#include "ui/labels/populate_util.h"
#include "ui/symbols/content_filler.h"
#include "ui/symbols/resource_amount_symbol.h"

namespace vorn {
namespace {

// Under other rules, or in another engine, it would go another way now.
bool CanShowReplay(const model::BattleResultTO& battle) {
  // The replay is tested first, since the other conditions read from it. Both versions must match
  // exactly; an older one isn't accepted.
  return battle.replay && !battle.replay->inputs.empty() &&
         battle.replay->configVersion == Data().WorldConfig().battleConfigVersion &&
         battle.replay->engineVersion == Constants::BATTLE_ENGINE_VERSION;
}

}  // namespace

void BattleLogDetail::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("enemyName", enemyName_);
  settings.Require("enemyAlliance", enemyAlliance_);
  settings.Require("destruction", destruction_);
  settings.Require("timeTaken", timeTaken_);
  settings.Require("resources", resources_);
  settings.Require("noResources", noResources_);
  settings.Require("fromStores", fromStores_);
  settings.Require("honour", honour_);
  settings.Require("troopsDeployed", troopsDeployed_);
  settings.Require("replayButton", replayButton_);
  settings.Require("shareButton", shareButton_);
  settings.Action("ShowReplay", this, &BattleLogDetail::ShowReplay);
  settings.Action("ShareReplay", this, &BattleLogDetail::ShareReplay);
}

void BattleLogDetail::Populate(const model::BattleResultTO& battle, bool isAttack) {
  // Stored before anything else, because ShowResources reads the member and not the argument.
  battle_ = battle;
  // The other side's alliance: the defender's if the player attacked, the attacker's if he was
  // raided.
  const auto& alliance = isAttack ? battle.defenderAlliance : battle.attackerAlliance;
  PopulateUtil::Populate(enemyName_, NameOfOpponent(battle, isAttack));
  PopulateUtil::Activate(enemyAlliance_, alliance ? alliance->name : std::string());
  PopulateUtil::Populate(destruction_, Lang::Tran("percent-destruction",
                                                  {{"Amount", std::to_string(battle.destruction)}},
                                                  "[Amount]% Destruction"));
  PopulateUtil::Populate(timeTaken_,
                         CreateDurationString(GetTimeTaken(battle, /*ignorePreBattleStage=*/true)));
  ShowResources(isAttack);
  troopsDeployed_->Populate(battle);

  if (CanShowReplay(battle)) {
    replayButton_->Enable();
  } else {
    // Unlike the share button, which is hidden, this one stays in sight with its disabled look.
    replayButton_->EnableUsingDisabledState();
  }
  shareButton_->Object().SetActive(CanShowReplay(battle) && CanShareReplay(User(), battle));
}

void BattleLogDetail::ShowResources(bool isAttack) {
  std::vector<config::Resource> loot = GetRaidedResources(battle_);
  // Amounts of zero go first, so that a battle which yielded nothing counts as empty below. Of 0
  // and 500, only the 500 gets a symbol. Either the note about no resources or the line on their
  // source is shown, never both.
  std::erase_if(loot, [](const config::Resource& taken) { return taken.amount == 0; });
  ContentFiller::ContentActivate(
      resources_, loot,
      [](ResourceAmountSymbol& symbol, const config::Resource& taken) { symbol.SetCost(taken); });
  noResources_->SetActive(loot.empty());
  fromStores_->Object().SetActive(!loot.empty());
  // More than the attacker got if his own stores were full.
  fromStores_->SetKey(isAttack ? "battle-log-taken-from-them" : "battle-log-taken-from-you");

  const int32_t honour = isAttack ? battle_.attackerHonourChange : battle_.defenderHonourChange;
  // No change hides the symbol. A gain gets a plus sign in front, while a loss keeps the label
  // that SetCost gives it.
  honour_->Object().SetActive(honour != 0);
  honour_->SetCost({.type = config::ResourceType::Honour, .amount = honour});
  // It stands beside what was taken.
  if (honour > 0) honour_->SetLabel("+" + AddCommasToNumber(honour));
}

// Checks again rather than trusting the button's state, and tells the player with a dialog if the
// replay can't be shown.
void BattleLogDetail::ShowReplay() {
  if (CanShowReplay(battle_)) {
    return StartReplayAttack(
        {.id = {battle_.attackerClide, battle_.battleId, battle_.type}, .allowSharing = true});
  }
  BasicDialog::Show({.body = Lang::Tran("replay-not-available", "Replay not available."),
                     .title = Lang::Tran("replay-not-available-title", "Replay"),
                     .headline = Lang::Tran("replay-not-available-headline", "Sorry!"),
                     .type = BasicDialog::DialogType::OneButton});
}

void BattleLogDetail::ShareReplay() {
  // The answer comes through a callback, so it captures the button alone and not this detail, and
  // tests it before use. The button is hidden only if the replay was really shared; otherwise it
  // stays for another try.
  StartShareReplay(battle_, [button = shareButton_](bool shared) {
    if (shared && button) button->Object().SetActive(false);
  });
}

REGISTER_COMPONENT(BattleLogDetail);

}  // namespace vorn
