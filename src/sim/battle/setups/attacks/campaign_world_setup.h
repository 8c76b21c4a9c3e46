// A level of a campaign: it brings its base, its script and its loot, and may choose the troops. In
// some the user's own base is the one attacked.
#pragma once

#include <span>

#include "sim/battle/setups/attacks/battle_world_setup.h"

namespace vorn {

class PlayerCampaignNode;

class CampaignWorldSetup : public BattleWorldSetup {
 public:
  // A level that a script started has no `node`: it is neither paid for nor saved. `restored` is
  // the server's record of an interrupted battle.
  CampaignWorldSetup(WorldHost& host, const config::CampaignLevel& level,
                     PlayerCampaignNode* node = nullptr, bool alreadyPaid = false,
                     const commands::PlayerToAttackTO* restored = nullptr);

  const config::CampaignLevel& Campaign() const { return level_; }
  PlayerCampaignNode* PlayerNode() const { return node_; }

  config::BattleType GetBattleType() const override { return config::BattleType::BTCampaign; }
  WorldSession& MakeSession(TileWorld& world) const override;
  void AttachWorldComponents(TileWorld& world) override;
  const config::CampaignNode* GetCampaignNode() const override;
  const config::CampaignLevel* GetLevel() const override { return &level_; }
  const config::FactionConfig* GetWorldFaction() const override;

  bool CanGiveXP() const override;
  void AddXpAndReturnTimes(model::BattleResultTO& result, TileWorld& world) const override;

  std::string GetLoadingString() const override;
  bool ShouldViewRegisterModels() const override;
  RequiredAssets GetRequiredAssets() const override;
  bool CanShareReplay() const override { return false; }
  bool CanViewReplay() const override { return false; }

 private:
  void SeatPlayers();
  void ChooseSquad(UserProfile& user);
  void ChooseCombiner();
  void DistributeLoot();
  void AddCombinersOfOutposts(RequiredAssets& assets) const;

  const config::CampaignLevel& level_;
  PlayerCampaignNode* const node_;
  bool alreadyPaid_;
  Subscription onStageChanged_;
};

// The level's troops for players of that faction; none for others.
std::span<const config::ForcedTroopTemplate> GetForcedTroops(const config::CampaignLevel& level,
                                                             const config::FactionConfig* faction);

// For each line of the level's list, the first available troop of it or of its rival. Whoever has
// no troop at all gets a beginner of the first line, in his own faction.
std::vector<const config::TroopTemplate*> GetAvailableTroopsFromList(
    const GameData& data, std::vector<const config::TroopTemplate*> available,
    const config::CampaignLevel& level, const config::FactionConfig* faction);

}  // namespace vorn
