// An attack on the base of an alliance raid. The base keeps the damage of earlier attacks, is
// locked for the attacker until a fixed moment, and pays event points for the health that he takes.
#pragma once

#include <memory>
#include <string>

#include "foundation/time/date_time.h"
#include "records/config/live.h"
#include "sim/battle/setups/attacks/audited_world_setup.h"

namespace vorn {

// A raid base as the server tells of it.
struct RaidTarget {
  std::string eventId = {};
  veskel::Box<liveconfig::AllianceRaidBase> base = {};  // without it there are no points
  std::vector<commands::BuildingHealthTO> buildingHealth = {};
  DateTime lockExpiry = {};
};

class RaidWorldSetup : public AuditedWorldSetup {
 public:
  RaidWorldSetup(WorldHost& host, config::VillageLayout ofLayout,
                 std::vector<WorldPlayerInfo> ofPlayers, RaidTarget target);
  static std::unique_ptr<RaidWorldSetup> Create(WorldHost& host,
                                                const commands::PlayerToAttackTO& battle,
                                                RaidTarget target);

  WorldSession& MakeSession(TileWorld& world) const override;
  void AttachWorldComponents(TileWorld& world) override;
  config::BattleType GetBattleType() const override { return config::BattleType::BTAllianceRaid; }
  bool IsRaid() const override { return true; }
  const config::CampaignLevel* GetLevel() const override;
  std::string GetLoadingString() const override;

  void IdentifyBattle(model::BattleResultTO& result) const override;
  int32_t CalculateDestructionXP(const TileWorld& world, bool attackerWon) const override;

  // ---- Event points: the base's reward, in proportion to its health ----
  int32_t GetEventPointsOnWin(const TileWorld& world) const override;  // as the server counts them
  int32_t GetDisplayEventPointsOnWin(const TileWorld& world) const override;
  int32_t GetEventPointsRemainingToWin() const;
  int32_t ConvertHealthToBattlePoints(float health) const;

  std::string_view ZoneName() const;  // a text's id; empty for an unknown base
  std::string ZoneNameTranslation() const;

  std::string eventId;
  veskel::Box<liveconfig::AllianceRaidBase> liveOpsRaidData;
  DateTime battleExpiryTime;  // of the lock

 private:
  float RewardFor(float health) const;
  float PointsMultiplier() const;

  // The experience of the buildings that fell with the castle before any health bar of theirs did.
  int32_t remainingXp_ = 0;
  Subscription onCastleDestroyed_;
};

// What is fought on that base. Null for none or an unknown one.
const config::CampaignLevel* GetRaidLevel(const GameData& data,
                                          const liveconfig::AllianceRaidBase* base);

}  // namespace vorn
