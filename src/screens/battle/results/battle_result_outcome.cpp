// How a battle ended: won or lost, against whom, and how long it took.
#include <chrono>

#include "engine/templates/component_class.h"
#include "engine/templates/settings.h"
#include "foundation/math/rounding.h"
#include "foundation/text/lang.h"
#include "foundation/text/markup.h"
#include "foundation/time/time_span_text.h"
#include "model/alliance/alliance.h"
#include "model/profile/player_faction.h"
#include "model/profile/player_name.h"
#include "screens/battle/results/battle_result_info.h"
#include "session/session.h"
#include "sim/battle/battle_director.h"
#include "sim/battle/setups/results/battle_result.h"
#include "sim/battle/setups/world_setup.h"
#include "sim/world/tile_world.h"
#include "ui/bars/bar_symbol.h"
#include "ui/labels/own_label.h"
#include "ui/labels/populate_util.h"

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

std::string NameOf(const WorldPlayerInfo& player) {
  if (player.name.empty() && player.clide.empty()) return Lang::Tran("battle-unknown", "Unknown");
  return ShownName(player.name);
}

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

}  // namespace

// Shows or hides its object after some battles: the later of its settings that fits wins.
class BattleResultInfoEnabler : public BattleResultInfo {
 public:
  void Declare(Settings& settings) override {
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

 private:
  void Setup(const BattleDirector& director) override {
    for (const Rule& rule : {director.DidUserOrAllyWin() ? onUserWin_ : onUserLose_,
                             director.attackerWon ? onAttackerWin_ : onAttackerLose_}) {
      if (rule.enable) Object().SetActive(true);
      if (rule.disable) Object().SetActive(false);
    }
  }

  struct Rule {
    bool enable = false, disable = false;
  };
  Rule onUserWin_, onUserLose_, onAttackerWin_, onAttackerLose_;
};
REGISTER_COMPONENT(BattleResultInfoEnabler);

// Victory or defeat, in a word.
class BattleResultInfoResult : public BattleResultInfo {
 public:
  void Declare(Settings& settings) override {
    BattleResultInfo::Declare(settings);
    settings.Add("victoryOrFailLabel", label_);
    settings.Add("winColor", winColor_);
    settings.Add("loseColor", loseColor_);
  }

  void OnRead(Reading& /*reading*/) override { BindOwnLabel(label_, *this); }

 private:
  void Setup(const BattleDirector& director) override {
    const bool won = director.DidUserOrAllyWin();
    label_->SetText(won ? GetTitleOfVictory(director) : GetTitleOfDefeat(director));
    label_->SetColor(won ? winColor_ : loseColor_);
  }

  Handle<Label> label_;  // left out: the first on or below its object
  Color winColor_, loseColor_;
};
REGISTER_COMPONENT(BattleResultInfoResult);

// Who fought whom, and how much of the base fell.
class BattleResultInfoOpponent : public BattleResultInfo {
 public:
  void Declare(Settings& settings) override {
    BattleResultInfo::Declare(settings);
    settings.Add("defeatedWhoLabel", defeatedWhoLabel_);
    settings.Add("defeatedAllianceLabel", defeatedAllianceLabel_);
    settings.Add("destructionLabel", destructionLabel_);
    settings.Add("destructionBar", destructionBar_);
  }

 private:
  void Setup(const BattleDirector& director) override {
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

    const int32_t destruction = GetDestructionForResult(director.World());
    PopulateUtil::Populate(
        destructionLabel_,
        Lang::Tran("battle-result-destruction", {{"destruction", std::to_string(destruction)}},
                   "[destruction]% destruction"));
    if (!destructionBar_) return;
    destructionBar_->SetValue(0, 100);
    destructionBar_->AnimateValue(static_cast<float>(destruction), kSecondsToFillBar);
  }

  Handle<Label> defeatedWhoLabel_, defeatedAllianceLabel_, destructionLabel_;
  Handle<BarSymbol> destructionBar_;  // fills up
};
REGISTER_COMPONENT(BattleResultInfoOpponent);

class BattleResultInfoTimeTaken : public BattleResultInfo {
 public:
  void Declare(Settings& settings) override {
    BattleResultInfo::Declare(settings);
    settings.Add("timeTakenLabel", label_);
  }

  void OnRead(Reading& /*reading*/) override { BindOwnLabel(label_, *this); }

 private:
  void Setup(const BattleDirector& director) override {
    PopulateUtil::Populate(
        label_, CreateDurationString(std::chrono::seconds(FloorToInt(director.TimeSinceStart()))));
  }

  Handle<Label> label_;  // left out: the first on or below its object
};
REGISTER_COMPONENT(BattleResultInfoTimeTaken);

}  // namespace vorn
