// The steps that lead into a battle and see it out.

#include <memory>

#include "config/game_data.h"
#include "driver/driver.h"
#include "model/contests/user_contests.h"
#include "model/contests/war_stages.h"
#include "model/progress/user_campaign.h"
#include "net/commands/battle/attack_player_command.h"
#include "net/commands/battle/campaign_commands.h"
#include "net/commands/contests/war_commands.h"
#include "screens/battle/experience/post_battle_xp_dialog.h"
#include "screens/battle/hud/battle_hud.h"
#include "screens/battle/selection/pre_battle_screen.h"
#include "session/session.h"
#include "sim/battle/setups/attacks/campaign_world_setup.h"
#include "sim/battle/setups/attacks/pvp_world_setup.h"
#include "sim/world/tile_world.h"
#include "view/travel/scene_transitions.h"
#include "view/world/world_view.h"

namespace vorn {
namespace {

// Turns the pointer of a config lookup into a reference, or fails the step with the id if it is
// null. The reference is to the record itself, so callers may keep its address, as MakeSearch and
// ReadSquad do.
template <class Record>
const Record& Known(const Record* record, const std::string& id) {
  if (!record) throw StepFailure('"' + id + "\" is not in the config");
  return *record;
}

std::unique_ptr<WorldSetup> StartCampaignNode(const std::string& id) {
  for (const config::CampaignGroup& group : Data().campaignGroups) {
    if (PlayerCampaignNode* node = User().Campaign().FindOrAddGroup(group).FindNode(id)) {
      return StartCampaignCommand::LoadCampaign(
          Online(), *node, StartCampaignCommand::CreateInitialBattleSetup(*node));
    }
  }
  // Battle takes null as nobody to attack, so a node that no group has ends the step with that
  // message and not with the one from Known.
  return nullptr;
}

// Gives the command without sending it: Battle executes it and later needs the same object to make
// the setup from the answer. `war` is tried first, so another word is taken for the id of a zone.
std::unique_ptr<AttackPlayerCommand> MakeSearch(Step& step) {
  if (step.Take("war")) {
    const auto* node = User().Contests().War().GetPlayerNodeToAttack(/*checkStrikes=*/true);
    if (!node) throw StepFailure("there is no base of a war to attack");
    return std::make_unique<AttackWarNodeCommand>(Online(), node->nodeId);
  }
  const std::string zone = step.Word();
  return std::make_unique<FindPlayerToAttackPvPCommand>(
      Online(), &Known(Data().GetBattleZoneConfigById(zone), zone));
}

// Without a `troop` the squad stays as it is. The first one clears it and the others add to it:
// after `troop a troop b` those two have been added to an emptied shuttle.
void ReadSquad(Step& step, WorldSetup& setup) {
  for (bool first = true; step.Take("troop"); first = false) {
    if (!setup.shuttle) throw StepFailure("the player has no shuttle");
    if (first) setup.shuttle->ClearTroops();
    const std::string id = step.Word();
    setup.shuttle->AddTroop(Known(Data().GetTroopById(id), id), &User());
  }
  if (step.Take("combiner")) {
    const std::string id = step.Word();
    setup.combiner = &Known(Data().GetCombinerLevelTemplateById(id), id);
  }
}

// WaitUntil asks this repeatedly while the scene changes, so the view may still be missing or have
// another kind of HUD; the cast then gives null and the answer is no.
bool AcceptsDeployment() {
  const WorldView* view = WorldView::Current();
  const auto* hud = view ? dynamic_cast<const BattleHud*>(view->hud.Get()) : nullptr;
  return hud && hud->Visibility() == 1 && !view->IsShuttleEntering() &&
         !Scenes().TravellingOrTransitioning();
}

std::string_view OutcomeOf(const BattleDirector& director) {
  return director.UserRetreated() ? "retreated" : director.UserWon() ? "won" : "lost";
}

}  // namespace

void Driver::Battle(Step& step) {
  ExpectPlayer();
  std::unique_ptr<WorldSetup> setup;
  if (step.Take("campaign")) {
    setup = StartCampaignNode(step.Word());
  } else {
    const std::unique_ptr<AttackPlayerCommand> search = MakeSearch(step);
    const VornServiceResult result = search->Execute();
    WaitUntil([&] { return result.Response() || result.Offline(); }, "the search has no answer");
    setup = search->MakeWorldSetup(result);
  }
  if (!setup) throw StepFailure("there is nobody to attack");
  ReadSquad(step, *setup);
  // Asked after ReadSquad, for the script's own troops may fill a squad that was empty.
  if (setup->GetTroops().empty()) throw StepFailure("there is nobody in the squad");
  Scenes().GoToWorldSetup(std::move(setup));
  if (step.Take("versus")) {
    return WaitUntil([] { return PreBattleScreen::Find() && PreBattleScreen::Find()->Finished(); },
                     "no opponent was introduced");
  }
  WaitUntil(AcceptsDeployment, "the battle's HUD didn't come");
}

void Driver::Outcome(Step& step) {
  ExpectPlayer();
  // Looked up anew at each use, for the world may change while the step waits.
  const auto director = [] { return PrimaryWorld() ? PrimaryWorld()->BattleDirector() : nullptr; };
  if (!director()) throw StepFailure("there is no battle");
  // With 120 s left in the battle and a patience of 30 s, the wait may take 150 s. RunVerb sets
  // the patience anew for the next step.
  patienceSeconds_ += director()->TimeRemaining();
  WaitUntil([&] { return director() && director()->saveState == BattleSaveState::Saved; },
            "the battle wasn't finished and saved");
  if (const std::string outcome(OutcomeOf(*director())); outcome != step.Word()) {
    throw StepFailure("the player has " + outcome);
  }

  const auto* attack = dynamic_cast<const PVPWorldSetup*>(&PrimaryWorld()->Setup());
  if (!attack) return;
  const auto stored = RunningGateway()->LastStoredBattle(User().clide);
  // The id tells this battle from an earlier one that the gateway may have stored last.
  if (!stored || stored->battleId != attack->battleId || !stored->isValidated) {
    throw StepFailure("the gateway's validator hasn't confirmed it");
  }
}

void Driver::Experience(Step&) {
  ExpectPlayer();
  if (!PrimaryWorld() || !PrimaryWorld()->BattleDirector()) throw StepFailure("there is no battle");
  PostBattleXPDialog::Show(*PrimaryWorld());
}

}  // namespace vorn
