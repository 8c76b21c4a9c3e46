// The parts of a result screen that tell how a battle went. Each fills itself from the primary
// world when it is created, and stays as its template made it in a world without a battle.
//
//   <label style="title"><BattleResultInfoResult/></label>
#pragma once

#include <vector>

#include "engine/scene/component.h"
#include "foundation/math/color.h"
#include "records/forward.h"

namespace vorn {

class BarSymbol;
class BattleDirector;
class Countdown;
class Label;
class QVUIGrid;
class ResourceAmountSymbol;

// The battle's own, also where that of its replay is given.
const BattleDirector& BattleOf(const BattleDirector& director);

class BattleResultInfo : public Component {
 protected:
  virtual void Setup(const BattleDirector& director) = 0;

 private:
  void OnCreated() override;
};

// Shows or hides its object after some battles: the later of its settings that fits wins.
class BattleResultInfoEnabler : public BattleResultInfo {
 public:
  void Declare(Settings& settings) override;

 private:
  void Setup(const BattleDirector& director) override;

  struct Rule {
    bool enable = false, disable = false;
  };
  Rule onUserWin_, onUserLose_, onAttackerWin_, onAttackerLose_;
};

// Victory or defeat, in a word.
class BattleResultInfoResult : public BattleResultInfo {
 public:
  void Declare(Settings& settings) override;
  void OnRead(Reading& reading) override;

 private:
  void Setup(const BattleDirector& director) override;

  Handle<Label> label_;  // left out: the first on or below its object
  Color winColor_, loseColor_;
};

// Who fought whom, and how much of the base fell.
class BattleResultInfoOpponent : public BattleResultInfo {
 public:
  void Declare(Settings& settings) override;

 private:
  void Setup(const BattleDirector& director) override;

  Handle<Label> defeatedWhoLabel_, defeatedAllianceLabel_, destructionLabel_;
  Handle<BarSymbol> destructionBar_;  // fills up
};

class BattleResultInfoTimeTaken : public BattleResultInfo {
 public:
  void Declare(Settings& settings) override;
  void OnRead(Reading& reading) override;

 private:
  void Setup(const BattleDirector& director) override;

  Handle<Label> label_;  // left out: the first on or below its object
};

// What the player's base has lost. Hidden where he wasn't robbed.
class BattleResultInfoResources : public BattleResultInfo {
 public:
  void Declare(Settings& settings) override;

 private:
  void Setup(const BattleDirector& director) override;

  std::vector<Handle<ResourceAmountSymbol>> resourceSymbols_;
};

// For an attacker who has brought home more of something than his stores hold.
class BattleResultInfoFullStores : public BattleResultInfo {
 private:
  void Setup(const BattleDirector& director) override;
};

// What could be done better, after an attack that the player has lost.
class BattleResultInfoAdvice : public BattleResultInfo {
 public:
  void Declare(Settings& settings) override;
  void OnRead(Reading& reading) override;

 private:
  void Setup(const BattleDirector& director) override;

  Handle<Label> label_;  // left out: the first on or below its object
};

// The attacks on the player before the latest one, newest first. Hidden without any.
class BattleResultInfoRecentDefences : public BattleResultInfo {
 public:
  void Declare(Settings& settings) override;

 private:
  void Setup(const BattleDirector& director) override;

  Handle<QVUIGrid> recentDefencesGrid_;  // its cells have a BattleLogItem
  int32_t maxRecentDefencesToShow_ = 3;
};

// What the player's troops have learnt, and for how long they rest now. Hidden for the battles of
// others and for old ones.
class BattleResultInfoTroopXP : public BattleResultInfo {
 public:
  void Declare(Settings& settings) override;

 private:
  void Setup(const BattleDirector& director) override;
  void ShowRestTime(Countdown& rest, const config::TroopTemplate* troop);

  Handle<QVUIGrid> troopExperienceGrid_;
  Handle<Label> xpLabel_;
};

}  // namespace vorn
