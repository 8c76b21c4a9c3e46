// What a battle tells the server, as commands. A client with screens derives from this.
#pragma once

#include "sim/host/battle_host.h"

namespace vorn {

class OnlineState;

class OnlineBattleHost : public BattleHost {
 public:
  explicit OnlineBattleHost(OnlineState& online) : online_(online) {}

  void RecordOngoingBattleStart(const std::string& battleId, config::BattleType battleType,
                                const model::BattleReplayTO& squad) override;
  void RecordOngoingBattleInput(const OngoingBattleInput& tick) override;
  void ClaimTutorialGift(const config::TutorialGift& gift) override;
  void SaveBattle(TileWorld& world, int32_t castleLevel) override;
  void SaveRaid(TileWorld& world, int32_t castleLevel) override;
  void PayForCampaign(PlayerCampaignNode& node) override;
  void SaveCampaign(TileWorld& world, PlayerCampaignNode& node) override;

 protected:
  OnlineState& online_;
};

}  // namespace vorn
