// What battles against players and raids share: the server hands out the opponent, knows the battle
// by an id and follows it while it runs.
#pragma once

#include <string>

#include "records/net/battle_ops.h"
#include "sim/battle/setups/attacks/battle_world_setup.h"

namespace vorn {

class AuditedWorldSetup : public BattleWorldSetup {
 public:
  config::BattleType GetBattleType() const override { return battleType; }
  void AttachWorldComponents(TileWorld& world) override;
  model::BattleResultTO PopulateToBattleResult(TileWorld& world) const override;
  void IdentifyBattle(model::BattleResultTO& result) const override;

  // ---- As the server sent them, and as it wants them back when the battle is saved ----
  std::string battleId;
  config::BattleType battleType = config::BattleType::BTUnknown;
  int64_t villageSnapshotTimestamp = 0;  // [Unix ms]
  veskel::Box<commands::MatchMakingPickStats> matchMakingPickStats;
  veskel::Box<commands::PlayerToAttackTO> playerToAttack;  // all of it

 protected:
  using BattleWorldSetup::BattleWorldSetup;

  // Takes the battle, the base and both players from it. Gives the defender's profile.
  PlayerProfile& TakeOpponent(const commands::PlayerToAttackTO& battle);
};

}  // namespace vorn
