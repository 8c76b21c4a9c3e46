// An attack on another player's base, which matchmaking found or a war named.
#pragma once

#include <memory>
#include <string>

#include "sim/battle/setups/attacks/audited_world_setup.h"

namespace vorn {

class PVPWorldSetup : public AuditedWorldSetup {
 public:
  explicit PVPWorldSetup(WorldHost& host, config::VillageLayout ofLayout = {},
                         std::vector<WorldPlayerInfo> ofPlayers = {});
  static std::unique_ptr<PVPWorldSetup> Create(WorldHost& host,
                                               const commands::PlayerToAttackTO& battle);

  WorldSession& MakeSession(TileWorld& world) const override;
  int32_t GetEventPointsOnWin(const TileWorld& world) const override;
  void IdentifyBattle(model::BattleResultTO& result) const override;
  std::string GetLoadingString() const override;

  // ---- On the ladder of battle zones ----
  // Makes it such a battle. Only once: each call adds the rewards. The zone may be null.
  void PrepRewards(const config::BattleZoneTemplate* zone);
  void PopulatePvPBattleRewards(const config::BattleZoneTemplate* zone);
  bool advancePvpBattleStage = false;
  int32_t battleStreak = 0;  // the attacker's before this battle
  int32_t bestBattleStreak = 0;

  // ---- In a war ----
  void SetUpForWar(std::string nodeId);
  bool isWar = false;
  std::string contestNodeId;
};

}  // namespace vorn
