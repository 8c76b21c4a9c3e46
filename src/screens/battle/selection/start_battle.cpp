/*
 * Takes the player from his choice of a fight to the world where it happens, as routines that wait
 * frame by frame instead of blocking. Fights against players describe their differences in an
 * Attack and share GetAndFight; campaign battles have a shorter routine of their own, without a
 * search. The order matters: the squad is settled first, then the price, and only then does the
 * curtain come down. The curtain's lock is handed from step to step until the travel takes it
 * over.
 */
#include "screens/battle/selection/start_battle.h"

#include <cmath>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <utility>

#include "config/operations/resources.h"
#include "engine/scene/scene.h"
#include "foundation/text/lang.h"
#include "foundation/time/time_span_text.h"
#include "model/army/squads/player_squads.h"
#include "model/contests/user_contests.h"
#include "model/contests/war_stages.h"
#include "model/progress/user_campaign.h"
#include "model/requirements/requirements.h"
#include "net/commands/battle/attack_player_command.h"
#include "net/commands/battle/campaign_commands.h"
#include "net/commands/contests/war_commands.h"
#include "screens/battle/selection/battle_choice.h"
#include "screens/battle/selection/pre_battle_screen.h"
#include "screens/battle/setup/battle_shuttle_transition.h"
#include "session/session.h"
#include "sim/battle/setups/attacks/campaign_world_setup.h"
#include "sim/battle/setups/attacks/pvp_world_setup.h"
#include "ui/curtain/transition.h"
#include "ui/dialogs/basic_dialog.h"
#include "ui/dialogs/offline_utils.h"
#include "view/travel/scene_transitions.h"

namespace vorn {
namespace {

// Made on first use and then kept by the session, so that every later attempt asks the same guard.
// One made anew for each attempt would know nothing of the searches before.
SearchGuard& SessionsSearchGuard() {
  Session& session = Session::Instance();
  SearchGuard* guard = session.Get<SearchGuard>();
  return guard ? *guard : session.Keep<SearchGuard>();
}

// A bar that fills again and again, once the player has waited for a while.
void ShowSearch(float secondsWaited, const std::string& text) {
  // Serves both as the delay before anything shows and as the length of one filling. After 4.5 s
  // the bar is at fmod(1.5, 3) / 3 = 0.5, and at 6 s it begins again from 0.
  constexpr float kPatienceSeconds = 3;
  if (secondsWaited <= kPatienceSeconds) return;
  Transition::SetText(text);
  Transition::SetProgress(std::fmod(secondsWaited - kPatienceSeconds, kPatienceSeconds) /
                          kPatienceSeconds);
}

BasicDialog* TellThatNobodyIsThere() {
  return BasicDialog::Show(
      {.body = Lang::Tran("findplayer-noplayer", "Sorry there is no one to attack."),
       .title = Lang::Tran("findplayer-noplayer-title", "Multiplayer"),
       .headline = Lang::Tran("findplayer-noplayer-headline", "Sorry!"),
       .type = BasicDialog::DialogType::OneButton});
}

// Reads the text from the command itself, so it has to be the one that was executed.
BasicDialog* TellWhyNoWarBattle(const AttackWarNodeCommand& command) {
  return BasicDialog::Show(
      {.body = command.GetFailureText(),
       .title = Lang::Tran("attackcontestnode-fail-title", "Could not attack player"),
       .headline = Lang::Tran("attackcontestnode-fail-headline", "Sorry!"),
       .type = BasicDialog::DialogType::OneButton});
}

// A war that is over has nothing to ask: the server's answer says so.
std::optional<std::string> AskAboutWarBattle() {
  const WarContestStage& war = User().Contests().War();
  const TimeSpan left = war.ExpireTime() - Online().Context().Now();
  // Without a question the squad screen has nothing to confirm. The time left is taken when this
  // is called, not when the battle was started.
  if (!war.IsInProgress() || left <= TimeSpan::zero()) return std::nullopt;
  return Lang::Tran("confirm-war-attack", {{"time", CreateFriendlyTimeSpanString(left)}},
                    "You are about to attack in War. Are you sure you want to proceed with this "
                    "squad?");
}

// What sets one kind of fight apart from another. The defaults suit a search for any opponent; a
// war battle replaces most of them.
struct Attack {
  std::shared_ptr<AttackPlayerCommand> command;
  std::function<BasicDialog*()> tellOfRefusal = TellThatNobodyIsThere;
  bool asksForSquad = true;
  bool allowAltFaction = true;
  bool isOnLadder = true;
  bool searchIsFree = true;  // else it begins only when the player has agreed to the price
  std::function<std::optional<std::string>()> confirmation = {};  // see SquadQuestion
};

// Takes the attack by value, because the routine outlives the call that starts it: the copy keeps
// the command alive, and the reference below points into it.
FrameRoutine GetAndFight(Attack attack) {
  AttackPlayerCommand& command = *attack.command;
  const config::Resource* cost = command.Cost();
  if (attack.asksForSquad) {
    const SquadAnswerPtr squad =
        BattleShuttleTransition::Show({.costToBattle = cost,
                                       .recommendedPower = command.RecommendedPower(),
                                       .allowAltFaction = attack.allowAltFaction,
                                       .isOnLadder = attack.isOnLadder,
                                       .confirmation = attack.confirmation});
    while (!IsDecided(squad)) co_await NextFrame();
    // Turning back here costs nothing, since no request has been sent and no price asked.
    if (!GoesOn(squad)) co_return;
  }
  // A refusal ends the routine without a message, still ahead of request and payment.
  if (!SessionsSearchGuard().MayStart(static_cast<float>(SceneClock().Time()))) co_return;

  std::optional<VornServiceResult> search;
  // A free search starts before the price is agreed, so the server can work while the player
  // decides. If he declines, its answer is not used.
  if (attack.searchIsFree) search = command.Execute();
  if (HasCost(cost)) {
    // Has three states: empty while he hasn't answered, then false or true. That is why the loop
    // tests the outer value and the line after it the inner one. It is shared because the callback
    // needs it for as long as it may be called.
    const auto agreed = std::make_shared<std::optional<bool>>();
    Requirements::Act(*cost, {User()},
                      [agreed](RequirementActionResult answer) { *agreed = answer.success; });
    while (!*agreed) co_await NextFrame();
    if (!**agreed) co_return;
    Online().Context().events.sound.Raise("button_battle");
  }
  // A search that costs something is sent only here, after the player agreed. Either way the
  // command is executed once.
  const VornServiceResult result = search ? *search : command.Execute();

  Transition::Lock curtain = ShowBattleCurtain();
  co_await AwaitBehindCurtain(result, Lang::Tran("loading-findbattle", "Looking for players..."));

  std::unique_ptr<PVPWorldSetup> setup = command.MakeWorldSetup(result);
  // A quick answer still waits for the curtain, so that neither the change of world nor the
  // closing of dialogs is seen.
  co_await Transition::WaitUntilFadedIn();
  if (setup) {
    Scenes().GoToWorldSetup(std::move(setup), {}, std::move(curtain));
  } else {
    const VornServiceResp* reply = result.Response();
    // Tells a refusal from a failure. An OK reply that still gave no setup, or one that carries a
    // node of the war, is explained by the attack's own message; any other reply, or none, gets
    // the message that nothing was paid. Being offline is checked before both.
    const bool saysWhy =
        reply && (reply->status == commands::RespStatus::OK || reply->attackContestNode);
    EndWithoutBattle(result.Offline() ? OfflineUtils::ShowOfflineDialog
                     : saysWhy        ? attack.tellOfRefusal
                                      : OfflineUtils::ShowNothingPaid);
  }
}

// The player's progress may be filled anew while he chooses his troops.
PlayerCampaignNode* FindPlayersNode(const config::CampaignGroup& group,
                                    const config::CampaignNode& node) {
  return User().Campaign().FindOrAddGroup(group).FindNode(node.id);
}

// Both references are held across frames, so what they refer to must outlive the routine.
FrameRoutine StartCampaign(const config::CampaignGroup& group, const config::CampaignNode& node) {
  PlayerCampaignNode* played = FindPlayersNode(group, node);
  if (StartCampaignCommand::OffersTroopSelection(*played)) {
    const SquadAnswerPtr squad =
        BattleShuttleTransition::Show({.costToBattle = played->GetCostToPlay(),
                                       .recommendedPower = node.difficultyPower,
                                       .allowAltFaction = false});
    while (!IsDecided(squad)) co_await NextFrame();
    if (!GoesOn(squad)) co_return;
    // The pointer from before the wait may belong to progress that has since been replaced, so it
    // is fetched again before the setup is built from it.
    played = FindPlayersNode(group, node);
  }
  auto setup = StartCampaignCommand::LoadCampaign(
      Online(), *played, StartCampaignCommand::CreateInitialBattleSetup(*played));
  // No curtain is up yet, so the routine can simply end and the player stays where he is.
  if (!setup) co_return;
  // Not the curtain of a battle, which looks for an opponent.
  Scenes().GoToWorldSetup(std::move(setup), {}, Transition::Show(TransitionType::Default));
}

}  // namespace

Transition::Lock ShowBattleCurtain() {
  Transition::Lock curtain = Transition::Show(TransitionType::Battle);
  // Without an active squad the curtain stays as it was shown, with no faction set.
  if (const TroopShuttle* squad = User().Squads().GetActiveShuttle()) {
    curtain.Curtain()->SetFaction(squad->FactionConfig());
  }
  PreBattleScreen::Show(nullptr);
  return curtain;
}

// Holds its own copies, as both are read again in later frames. It ends on an answer as well as on
// a lost connection, so the caller has to look at the result to tell which it was.
FrameRoutine AwaitBehindCurtain(VornServiceResult result, std::string text) {
  for (float waited = 0; !result.Finished() && !result.Offline();
       waited += SceneClock().DeltaTime()) {
    ShowSearch(waited, text);
    co_await NextFrame();
  }
  // Replaces what the search wrote on the curtain, so it doesn't stay there during the travel.
  Transition::SetProgress(-1);
  Transition::SetText("");
}

void EndWithoutBattle(const std::function<BasicDialog*()>& tell) {
  // Has to come before `tell`, or the message would be closed along with the rest.
  RootUI::Instance().CloseAllDialogs();
  BasicDialog* message = tell();
  const auto goHome = [] { Scenes().GoToHomeWorld(); };
  if (message) {
    // The trip home waits until he has closed the message. If `tell` gives none, there is nothing
    // to wait for and he goes at once.
    message->closed.Add(Session::Instance(), goHome);
  } else {
    goHome();
  }
}

RoutineHandle StartPvPBattle(const config::BattleZoneTemplate& zone) {
  const config::EventBattleZoneTemplate* ofEvent = GetEventZone(Data(), zone);
  const auto command = ofEvent ? std::make_shared<FindPlayerToAttackPvPCommand>(Online(), *ofEvent)
                               : std::make_shared<FindPlayerToAttackPvPCommand>(Online(), &zone);
  // Where the squad isn't chosen last, the squad question is left out and the routine begins with
  // the search guard.
  return Online().routines.Start(
      GetAndFight({.command = command, .asksForSquad = IsSquadChosenLast(User())}));
}

RoutineHandle StartPvPBattle() {
  return Online().routines.Start(
      GetAndFight({.command = std::make_shared<FindPlayerToAttackPvPCommand>(
                       Online(), /*battleZone=*/nullptr)}));
}

RoutineHandle StartWarBattle(std::string nodeId) {
  // Shared by the attack and the function that tells of a refusal, so the failure text comes from
  // the same command that got the answer.
  const auto command = std::make_shared<AttackWarNodeCommand>(Online(), std::move(nodeId));
  return Online().routines.Start(
      GetAndFight({.command = command,
                   .tellOfRefusal = [command] { return TellWhyNoWarBattle(*command); },
                   .allowAltFaction = false,
                   .isOnLadder = false,
                   .searchIsFree = false,
                   .confirmation = AskAboutWarBattle}));
}

// Hands over the templates instead of the player's node, which may be replaced while the routine
// waits.
RoutineHandle StartCampaignBattle(const PlayerCampaignNode& node) {
  return Online().routines.Start(StartCampaign(node.Group().Template(), node.Template()));
}

}  // namespace vorn
