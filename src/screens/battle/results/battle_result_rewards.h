// A row of what a battle brings, each amount with its icon: before it what there is to win, after
// it what was won. One row has what the troops carry out of the stores, even from a battle that is
// lost, and another one all the rest. An amount counts up as its cell arrives. Without any it
// hides. What the attacker's stores had room for it knows from the battle's HUD, by BattleReport.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/scene/component.h"
#include "records/config/values.h"
#include "records/forward.h"

namespace vorn {

class BattleDirector;
class QVUIGrid;
class TileWorld;
class WorldSetup;

// A resource or a crystal.
struct BattleReward {
  config::Resource resource = {};
  std::string postfix = {};  // what a perk of the attacker adds to the amount
  const config::ChestReward* chest = nullptr;
  bool isLoot = false;  // out of the defender's stores
};

// Also losses, and amounts of 0 that were at stake.
std::vector<BattleReward> GetRewardsWon(const BattleDirector& director);
std::vector<BattleReward> GetRewardsToWin(const WorldSetup& setup);
int32_t CalculatePossibleXPPerTroop(const WorldSetup& setup);

class BattleResultRewards : public Component {
 public:
  void SetUpWon(const BattleDirector& director);
  void SetUpToWin(const WorldSetup& setup);
  void SetupEventsRewards(const TileWorld& world);  // the points that it scores in an event

  void Declare(Settings& settings) override;

 private:
  void Setup(std::vector<BattleReward> rewards);

  Handle<QVUIGrid> rewardGrid_;
  bool showsLoot_ = false;           // and nothing else
  float secondsBetweenRewards_ = 0;  // for cells with an Arrival
};

}  // namespace vorn
