#include "screens/battle/results/battle_result_info.h"

#include <algorithm>
#include <chrono>

#include "config/game_data.h"
#include "engine/templates/component_class.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "engine/widgets/text/markup.h"
#include "foundation/math/rounding.h"
#include "foundation/text/lang.h"
#include "foundation/text/number_text.h"
#include "model/alliance/alliance.h"
#include "model/army/troops/player_troops.h"
#include "model/army/troops/return_times.h"
#include "model/profile/player_faction.h"
#include "model/rewards/user_records.h"
#include "screens/battle/log/battle_log_item.h"
#include "screens/battle/results/defeat_advice.h"
#include "screens/rewards/confirm_loss.h"
#include "screens/troops/troop_xp_gain.h"
#include "session/session.h"
#include "sim/battle/battle_director.h"
#include "sim/battle/setups/replays/replay_world_setup.h"
#include "sim/battle/setups/results/battle_result.h"
#include "sim/world/tile_world.h"
#include "ui/bars/bar_symbol.h"
#include "ui/counters/countdown.h"
#include "ui/labels/own_label.h"
#include "ui/labels/populate_util.h"
#include "ui/symbols/resource_amount_symbol.h"
#include "ui/tables/qv_ui_grid.h"

namespace vorn {
namespace {

constexpr float kSecondsToFillBar = 1;

struct ResultText {
  std::string_view key, fallback;
};

// A recording doesn't hold why the battle ended, but the battle itself still knows.
bool HasRetreated(const BattleDirector& director) {
  return BattleOf(director).UserRetreated();
}

// ---- Who fought whom ----

ResultText GetTextOfDefence(const BattleDirector& director) {
  if (director.UserWon()) {
    return {"battle-result-def-victory-who", "You defeated [ee4444][UserName][-]"};
  }
  return {"battle-result-def-loss-who", "You failed to defeat [ee4444][UserName][-]"};
}

ResultText GetTextOfAttack(const BattleDirector& director) {
  if (director.UserWon()) {
    return {"battle-result-epic-victory-who", "You defeated [ee4444][UserName][-]"};
  }
  return {HasRetreated(director) ? "battle-result-retreat-who" : "battle-result-loss-who",
          "You failed to defeat [ee4444][UserName][-]"};
}

ResultText GetTextOfOthers(const BattleDirector& director) {
  if (director.attackerWon) {
    return {"battle-result-epic-victory-who_vs_who",
            "[AttackerUserName] defeated [ee4444][DefenderUserName][-]"};
  }
  return {
      HasRetreated(director) ? "battle-result-retreat-who_vs_who" : "battle-result-loss-who_vs_who",
      "[AttackerUserName] failed to defeat [ee4444][DefenderUserName][-]"};
}

// Without its tags: a player may have typed some.
std::string NameOf(const WorldPlayerInfo& player) {
  return player.name.empty() ? Lang::Tran("battle-unknown", "Unknown") : StripMarkup(player.name);
}

// ---- In a word ----

std::string GetTitleOfVictory(const BattleDirector& director) {
  const WorldSetup& setup = director.World().Setup();
  const config::FactionConfig* squad =
      director.UserOnAttack() ? setup.GetShuttleFaction() : nullptr;
  const auto* faction = squad ? squad : GetUserFaction(Online().Context());
  const bool isEpic = director.DestructionDone() >= director.DestructionAvailable();
  const ResultText text = isEpic ? ResultText{"battle-result-epic-victory-title", "EPIC VICTORY!"}
                                 : ResultText{"battle-result-epic-title", "VICTORY!"};
  return Lang::TranForFaction(text.key, faction ? faction->id : std::string(), {}, text.fallback);
}

std::string GetTitleOfDefeat(const BattleDirector& director) {
  if (HasRetreated(director)) return Lang::Tran("battle-result-retreat-title", "RETREAT!");
  return director.attackerWon ? Lang::Tran("battle-result-def-loss-title", "DEFENCE FAILED!")
                              : Lang::Tran("battle-result-loss-title", "ATTACK FAILED!");
}

// ---- The troops ----

// Also while he watches it again.
bool HasUserJustFought(const BattleDirector& director) {
  const auto* replay = dynamic_cast<const ReplayWorldSetup*>(&director.World().Setup());
  return director.UserOnAttack() && (!replay || replay->justFought);
}

// All that were deployed, also when the battle taught them nothing.
std::vector<model::TroopExperienceEarnedTO> GetExperienceEarned(TileWorld& world) {
  const model::BattleResultTO result = world.Setup().PopulateToBattleResult(world);
  if (!result.troopsExperienceEarned.empty()) return result.troopsExperienceEarned;
  std::vector<model::TroopExperienceEarnedTO> earned;
  for (const std::string_view id : GetDeployedTroopIds(result)) {
    earned.emplace_back().troopId = id;
  }
  return earned;
}

}  // namespace

const BattleDirector& BattleOf(const BattleDirector& director) {
  const auto* replay = dynamic_cast<const ReplayWorldSetup*>(&director.World().Setup());
  return replay && replay->justFought ? *replay->justFought->BattleDirector() : director;
}

void BattleResultInfo::OnCreated() {
  const TileWorld* world = PrimaryWorld();
  if (world && world->BattleDirector()) Setup(*world->BattleDirector());
}

// ---- BattleResultInfoEnabler ----

void BattleResultInfoEnabler::Declare(Settings& settings) {
  BattleResultInfo::Declare(settings);
  settings.Add("enableOnUserWin", onUserWin_.enable);
  settings.Add("disableOnUserWin", onUserWin_.disable);
  settings.Add("enableOnUserLose", onUserLose_.enable);
  settings.Add("disableOnUserLose", onUserLose_.disable);
  settings.Add("enableOnAttackerWin", onAttackerWin_.enable);
  settings.Add("disableOnAttackerWin", onAttackerWin_.disable);
  settings.Add("enableOnAttackerLose", onAttackerLose_.enable);
  settings.Add("disableOnAttackerLose", onAttackerLose_.disable);
}

void BattleResultInfoEnabler::Setup(const BattleDirector& director) {
  for (const Rule& rule : {director.DidUserOrAllyWin() ? onUserWin_ : onUserLose_,
                           director.attackerWon ? onAttackerWin_ : onAttackerLose_}) {
    if (rule.enable) Object().SetActive(true);
    if (rule.disable) Object().SetActive(false);
  }
}

REGISTER_COMPONENT(BattleResultInfoEnabler);

// ---- BattleResultInfoResult ----

void BattleResultInfoResult::Declare(Settings& settings) {
  BattleResultInfo::Declare(settings);
  settings.Add("victoryOrFailLabel", label_);
  settings.Add("winColor", winColor_);
  settings.Add("loseColor", loseColor_);
}

void BattleResultInfoResult::OnRead(Reading& /*reading*/) {
  BindOwnLabel(label_, *this);
}

void BattleResultInfoResult::Setup(const BattleDirector& director) {
  const bool won = director.DidUserOrAllyWin();
  label_->SetText(won ? GetTitleOfVictory(director) : GetTitleOfDefeat(director));
  label_->SetColor(won ? winColor_ : loseColor_);
}

REGISTER_COMPONENT(BattleResultInfoResult);

// ---- BattleResultInfoOpponent ----

void BattleResultInfoOpponent::Declare(Settings& settings) {
  BattleResultInfo::Declare(settings);
  settings.Add("defeatedWhoLabel", defeatedWhoLabel_);
  settings.Add("defeatedAllianceLabel", defeatedAllianceLabel_);
  settings.Add("destructionLabel", destructionLabel_);
  settings.Add("destructionBar", destructionBar_);
}

void BattleResultInfoOpponent::Setup(const BattleDirector& director) {
  const WorldSetup& setup = director.World().Setup();
  const WorldPlayerInfo &attacker = *setup.Attacker(), &defender = *setup.Defender();
  const bool defends = director.UserOnDefense();
  const WorldPlayerInfo& opponent = defends ? attacker : defender;
  const ResultText text = defends                   ? GetTextOfDefence(director)
                          : director.UserOnAttack() ? GetTextOfAttack(director)
                                                    : GetTextOfOthers(director);
  PopulateUtil::Populate(defeatedWhoLabel_, Lang::Tran(text.key,
                                                       {{"UserName", NameOf(opponent)},
                                                        {"AttackerUserName", NameOf(attacker)},
                                                        {"DefenderUserName", NameOf(defender)}},
                                                       text.fallback));
  PopulateUtil::Activate(defeatedAllianceLabel_,
                         opponent.alliance ? opponent.alliance->Name() : std::string());

  const int32_t destruction = director.GetDestructionDonePercent();
  PopulateUtil::Populate(
      destructionLabel_,
      Lang::Tran("battle-result-destruction", {{"destruction", std::to_string(destruction)}},
                 "[destruction]% destruction"));
  if (!destructionBar_) return;
  destructionBar_->SetValue(0, 100);
  destructionBar_->AnimateValue(static_cast<float>(destruction), kSecondsToFillBar);
}

REGISTER_COMPONENT(BattleResultInfoOpponent);

// ---- BattleResultInfoTimeTaken ----

void BattleResultInfoTimeTaken::Declare(Settings& settings) {
  BattleResultInfo::Declare(settings);
  settings.Add("timeTakenLabel", label_);
}

void BattleResultInfoTimeTaken::OnRead(Reading& /*reading*/) {
  BindOwnLabel(label_, *this);
}

void BattleResultInfoTimeTaken::Setup(const BattleDirector& director) {
  PopulateUtil::Populate(label_, std::chrono::seconds(FloorToInt(director.TimeSinceStart())));
}

REGISTER_COMPONENT(BattleResultInfoTimeTaken);

// ---- BattleResultInfoResources ----

void BattleResultInfoResources::Declare(Settings& settings) {
  BattleResultInfo::Declare(settings);
  settings.Add("resourceSymbols", resourceSymbols_);
}

void BattleResultInfoResources::Setup(const BattleDirector& director) {
  bool wasRobbed = false;
  for (ResourceAmountSymbol* symbol : resourceSymbols_) {
    const int32_t stolen = director.StolenResources().Get(symbol->Type());
    symbol->Object().SetActive(stolen > 0);
    symbol->SetAmount(-stolen);
    wasRobbed |= stolen > 0;
  }
  Object().SetActive(wasRobbed && director.UserOnDefense());
}

REGISTER_COMPONENT(BattleResultInfoResources);

// ---- BattleResultInfoFullStores ----

// The battle has been settled by now: what didn't fit is gone.
void BattleResultInfoFullStores::Setup(const BattleDirector& director) {
  const auto filledItsStore = [](const config::Resource& stolen) {
    return stolen.amount > 0 && IsTooMuch({stolen.type, 1});
  };
  Object().SetActive(HasUserJustFought(director) &&
                     std::ranges::any_of(director.StolenResources().List(), filledItsStore));
}

REGISTER_COMPONENT(BattleResultInfoFullStores);

// ---- BattleResultInfoAdvice ----

void BattleResultInfoAdvice::Declare(Settings& settings) {
  BattleResultInfo::Declare(settings);
  settings.Add("label", label_);
}

void BattleResultInfoAdvice::OnRead(Reading& /*reading*/) {
  BindOwnLabel(label_, *this);
}

void BattleResultInfoAdvice::Setup(const BattleDirector& director) {
  const bool hasLost = HasUserJustFought(director) && !director.UserWon();
  Object().SetActive(hasLost);
  if (hasLost) label_->SetText(GetDefeatAdvice(BattleOf(director)));
}

REGISTER_COMPONENT(BattleResultInfoAdvice);

// ---- BattleResultInfoRecentDefences ----

void BattleResultInfoRecentDefences::Declare(Settings& settings) {
  BattleResultInfo::Declare(settings);
  settings.Require("recentDefencesGrid", recentDefencesGrid_);
  settings.Add("maxRecentDefencesToShow", maxRecentDefencesToShow_);
}

void BattleResultInfoRecentDefences::Setup(const BattleDirector& director) {
  std::vector<const model::BattleResultTO*> earlier;
  const auto& defences = User().Records().recentDefences;
  for (size_t age = 1; age < defences.size() && std::ssize(earlier) < maxRecentDefencesToShow_;
       ++age) {
    earlier.push_back(&defences[defences.size() - 1 - age]);
  }
  Object().SetActive(director.UserOnDefense() && !earlier.empty());
  recentDefencesGrid_->Populate(earlier,
                                [](BattleLogItem& cell, const model::BattleResultTO* defence) {
                                  cell.Populate(*defence, /*isAttack=*/false);
                                });
}

REGISTER_COMPONENT(BattleResultInfoRecentDefences);

// ---- BattleResultInfoTroopXP ----

void BattleResultInfoTroopXP::Declare(Settings& settings) {
  BattleResultInfo::Declare(settings);
  settings.Require("troopExperienceGrid", troopExperienceGrid_);
  settings.Add("xpLabel", xpLabel_);
}

void BattleResultInfoTroopXP::Setup(const BattleDirector& director) {
  std::vector<model::TroopExperienceEarnedTO> earned;
  if (HasUserJustFought(director)) earned = GetExperienceEarned(director.World());
  Object().SetActive(!earned.empty());
  if (earned.empty()) return;
  const int32_t xp = earned.front().xpEarned;
  PopulateUtil::Activate(
      xpLabel_,
      xp == 0 ? std::string()
              : Lang::Tran("result-xp-gain", {{"xp", AddCommasToNumber(xp)}}, "Gained [xp] XP"));
  troopExperienceGrid_->Populate(
      earned, [this](TroopXpGain& cell, const model::TroopExperienceEarnedTO& troop) {
        cell.Setup(troop);
        auto* rest = cell.Object().GetInChildren<Countdown>(Inactive::kInclude);
        if (rest) ShowRestTime(*rest, Data().GetTroopById(troop.troopId));
      });
}

void BattleResultInfoTroopXP::ShowRestTime(Countdown& rest, const config::TroopTemplate* troop) {
  const PlayerTroops& troops = User().Troops();
  const bool rests = troop && !CanTroopBeUsed(troops, troop->troopUpgradePath());
  rest.Object().SetActive(rests);
  if (!rests) return;
  rest.SetTargetTime(EndTimeForTroop(troops, *troop));
  Listen(rest.finished, [&rest] { rest.Object().SetActive(false); });
}

REGISTER_COMPONENT(BattleResultInfoTroopXP);

}  // namespace vorn
