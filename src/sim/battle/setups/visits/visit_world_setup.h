// Worlds to look around in: another player's base, and a raid base before the attack.
#pragma once

#include <functional>
#include <memory>

#include "sim/battle/setups/attacks/raid_world_setup.h"
#include "sim/battle/setups/world_setup.h"

namespace vorn {

class VisitWorldSetup : public WorldSetup {
 public:
  // `snapshotTimestamp` [Unix ms]: when the layout was taken.
  VisitWorldSetup(WorldHost& host, config::VillageLayout ofLayout,
                  std::unique_ptr<PlayerProfile> visited, int64_t snapshotTimestamp = 0);
  // Of a player as the server has sent him. Null for none, and for one whose base is missing or too
  // large.
  static std::unique_ptr<VisitWorldSetup> Create(WorldHost& host, const model::PlayerTO* player,
                                                 int64_t snapshotTimestamp = 0);
  // What play without a server scouts in the place of any other.
  static std::unique_ptr<VisitWorldSetup> CreateForOwnBase(WorldHost& host, UserProfile& user);

  config::WorldType GetWorldType() const override { return config::WorldType::VisitWorldType; }
  EntityFactory& MakeFactory(TileWorld& world) const override;
  WorldSession& MakeSession(TileWorld& world) const override;
  void AttachWorldComponents(TileWorld& world) override;
  BattleRules GetRules() const override;
  std::string GetLoadingString() const override;

  bool IsWarVisit() const;  // to the rival whom the running war has the user attack

  bool canHaveUpgradingState = true;
  std::function<void()> exitOverride;  // in place of going home

 private:
  const int64_t snapshotTimestamp_;
};

// It has a battle's components, by which the screens tell what there is to win, but no time limit
// and no audit: no battle ever starts.
class VisitRaidWorldSetup : public RaidWorldSetup {
 public:
  using RaidWorldSetup::RaidWorldSetup;
  // Its defender is the user's likeness in the other faction. Null for a base without a layout.
  static std::unique_ptr<VisitRaidWorldSetup> Create(WorldHost& host, UserProfile& user,
                                                     RaidTarget target);

  config::WorldType GetWorldType() const override { return config::WorldType::VisitWorldType; }
  EntityFactory& MakeFactory(TileWorld& world) const override;
  WorldSession& MakeSession(TileWorld& world) const override;
  void AttachWorldComponents(TileWorld& world) override;
  const config::FactionConfig* GetWorldFaction() const override;
  std::string GetLoadingString() const override;

  std::function<void()> exitOverride;  // in place of going home
};

}  // namespace vorn
