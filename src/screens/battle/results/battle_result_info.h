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

class BattleResultInfo : public Component {
 protected:
  virtual void Setup(const BattleDirector& director) = 0;

 private:
  void OnCreated() override;
};

// Hides its object after some battles.
class BattleResultInfoEnabler : public BattleResultInfo {
 public:
  void Declare(Settings& settings) override;

 private:
  void Setup(const BattleDirector& director) override;

  bool disableOnUserWin_ = false, disableOnUserLose_ = false;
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
