// A finished battle once more: its stored result holds the squad and the inputs, which are played
// on the ticks on which they came.
#pragma once

#include <functional>
#include <string>

#include "model/profile/battle_replay_id.h"
#include "sim/battle/setups/world_setup.h"

namespace vorn {

class ReplayWorldSetup : public WorldSetup {
 public:
  // The troops and cores are the defender's. For a raid, also set `buildingHealth`.
  ReplayWorldSetup(WorldHost& host, config::VillageLayout ofLayout, model::BattleResultTO result,
                   const model::TroopLevelsTO& troops = {},
                   const model::PowerCoreLevelsTO& powerCores = {});

  const model::BattleResultTO& Result() const { return result_; }
  const model::BattleReplayTO& Replay() const { return *result_.replay; }  // may be empty
  std::vector<config::Resource> GetDefenceRewards() const;
  const model::PlayerInputCameraTO* FindFirstCamera() const;  // null if nobody recorded his view

  config::WorldType GetWorldType() const override { return config::WorldType::ReplayWorldType; }
  config::BattleType GetBattleType() const override { return result_.type; }
  BattleRules GetRules() const override { return GetBattleRules(Data(), result_); }
  bool IsReplay() const override { return true; }
  EntityFactory& MakeFactory(TileWorld& world) const override;
  WorldSession& MakeSession(TileWorld& world) const override;
  void AttachWorldComponents(TileWorld& world) override;
  std::vector<const config::TroopTemplate*> GetOffensiveTroops() const override;
  int32_t GetEventPointsOnWin(const TileWorld&) const override { return result_.deltaEventPoints; }
  void IdentifyBattle(model::BattleResultTO& result) const override;

  // ---- For the screen ----
  std::string GetLoadingString() const override;
  const config::CampaignLevel* GetLevel() const override;
  bool IsOriginalBattleOrReplay() const override { return immediateReplay; }
  bool CanShareReplay() const override { return canShare; }

  BattleReplayId replayId;
  std::string raidBaseId;  // within its event; empty for other battles
  bool isUserAttackedReplay = false;
  bool immediateReplay = false;  // of the battle that the user has just fought
  bool masked = false;           // the attacker's troops aren't to be recognised
  bool canShare = false;
  bool recordScreen = false;
  // The battle itself, if the user has just fought it: its result is shown again after the replay.
  // Whoever owns the worlds keeps this one for as long.
  const TileWorld* justFought = nullptr;
  // In place of going home: when the player leaves early, and when it has ended.
  std::function<void()> cancelledReplayOverride;
  std::function<void()> endedReplayOverride;
  // For a replay that is started from this one: the same battle, which leads back to the same
  // place.
  void CopyTo(ReplayWorldSetup& target) const;

 protected:
  bool IsAtHome() const override;

 private:
  void AssumeUserFaction();
  void SeatPlayers();

  model::BattleResultTO result_;
};

}  // namespace vorn
