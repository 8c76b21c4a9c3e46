// Any world in which the user attacks a base. As it stands it serves tests and developers; battles
// against players, raids and campaign levels build on it.
#pragma once

#include "sim/battle/setups/world_setup.h"

namespace vorn {

class BattleWorldSetup : public WorldSetup {
 public:
  explicit BattleWorldSetup(WorldHost& host, config::VillageLayout ofLayout = {},
                            std::vector<WorldPlayerInfo> ofPlayers = {});

  config::WorldType GetWorldType() const override { return config::WorldType::BattleWorldType; }
  BattleRules GetRules() const override;
  EntityFactory& MakeFactory(TileWorld& world) const override;
  WorldSession& MakeSession(TileWorld& world) const override;
  void AttachWorldComponents(TileWorld& world) override;
  bool IsOriginalBattleOrReplay() const override { return true; }

  bool battleIntro = true;  // it opens with the versus screen

  // ---- A battle that was interrupted and goes on ----
  bool isRestoredBattle = false;
  veskel::Box<model::BattleReplayTO> previousProgress;

  // ---- The squad ----
  // Takes what it still lacks of squad and combiner: from the interrupted battle, else the user's.
  void SetUpTroops(const commands::PlayerToAttackTO& battle);
  void SetPrototype(const config::PrototypeConfig& prototype);

  // Each call adds those of the zone once more.
  void PopulateRewardsForBattleZone();

 protected:
  UserProfile* AttackingUser() const;  // null when the attacker has no such profile

 private:
  void SetUpShuttle(const commands::PlayerToAttackTO& battle);
  const config::CombinerLevelTemplate* FindCombiner(const commands::PlayerToAttackTO& battle) const;
};

}  // namespace vorn
