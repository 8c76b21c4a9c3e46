// The description of a world to build: its ground, its layout, its players and what the attacker
// brings. Each kind of world has its own kind of setup, which answers the world's questions its
// way. The world that is built from it owns it.
#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/math/vector2.h"
#include "model/army/squads/troop_shuttle.h"
#include "model/profile/stored_resources.h"
#include "model/rewards/user_boosts.h"
#include "records/config/entity.h"
#include "records/config/event.h"
#include "records/config/reward.h"
#include "records/net/health.h"
#include "records/net/model.h"
#include "sim/battle/setups/battle_rules.h"
#include "sim/world/world_player_info.h"

namespace vorn {

class EntityFactory;
class GameData;
class PowerCore;
class TileEntity;
class TileWorld;
class UserProfile;
class WorldHost;
class WorldSession;
struct QueryEnv;

// What a battle will bring. An amount may be negative.
struct BattleSetupRewards {
  BattleSetupRewards() {
    winningResources.negativeAllowed = losingResources.negativeAllowed = true;
  }

  std::vector<veskel::Box<config::BaseReward>> winningRewards;
  StoredResources winningResources;
  StoredResources losingResources;
};

// Which set of animations troops play.
enum class AnimatorControllerType : uint8_t { Canvas = 1, Battle = 2, UI = 3 };

// The records whose assets must be at hand before a world is shown, beside those of its layout.
struct RequiredAssets {
  std::vector<const config::TroopTemplate*> troops;
  std::vector<const config::TroopUpgradePath*> troopLines;
  std::vector<const config::PowerCoreTemplate*> powerCores;
  std::vector<const config::CombinerLevelTemplate*> combiners;
  std::vector<const config::WorldTrigger*> triggers;
};

class WorldSetup {
 public:
  static constexpr int32_t DEFENDER_IDX = 0;
  static constexpr int32_t ATTACKER_IDX = 1;

  // On the config's default ground. Without players it has two nameless ones.
  explicit WorldSetup(WorldHost& host, config::VillageLayout ofLayout = {},
                      std::vector<WorldPlayerInfo> ofPlayers = {});
  virtual ~WorldSetup();

  WorldHost& Host() const { return host_; }
  const GameData& Data() const;
  UserProfile* User() const;  // the player at this device; may be null

  // ---- The kind of world ----
  virtual config::WorldType GetWorldType() const = 0;
  virtual config::BattleType GetBattleType() const { return config::BattleType::BTUnknown; }
  bool IsPeaceful() const;  // the home base and visits

  // Both by world.New: the world adds them itself.
  virtual EntityFactory& MakeFactory(TileWorld& world) const = 0;
  virtual WorldSession& MakeSession(TileWorld& world) const = 0;
  // Adds the components that only this kind of world has.
  virtual void AttachWorldComponents(TileWorld&) {}

  // Asked once, when the world is built. Those of a battle are in battle_rules.h.
  virtual BattleRules GetRules() const { return {}; }
  // On the base of an alliance raid, which keeps its damage; not in the replay of one.
  virtual bool IsRaid() const { return false; }
  virtual bool IsReplay() const { return false; }
  // The radii [tiles] by which units are sorted into sizes for path finding.
  virtual std::vector<float> GetPathfinderRadiuses() const;
  virtual const config::CampaignNode* GetCampaignNode() const { return nullptr; }

  // ---- The players; the list is fixed once the world is built ----
  std::vector<WorldPlayerInfo> players;
  const WorldPlayerInfo* GetPlayer(int32_t index) const;  // null for none
  const WorldPlayerInfo* Defender() const { return GetPlayer(DEFENDER_IDX); }
  const WorldPlayerInfo* Attacker() const { return GetPlayer(ATTACKER_IDX); }
  const WorldPlayerInfo* UserPlayer() const;  // null when the user takes no part
  // The defender's; else the user's, or in a fight its rival. Null when none is known.
  virtual const config::FactionConfig* GetWorldFaction() const;

  // ---- The ground [tiles] ----
  int32_t width = 48;
  int32_t height = 48;
  // How deep each corner is cut off.
  int32_t cutTopLeft = 0, cutTopRight = 0, cutBottomLeft = 0, cutBottomRight = 0;
  // Whether those who stroll about a base may go to the very edge there.
  bool walkTopLeft = false, walkTopRight = false, walkBottomLeft = false, walkBottomRight = false;
  bool walkTop = false, walkRight = false, walkLeft = false, walkBottom = false;
  const config::CanvasLayoutConfig* canvasLayout = nullptr;
  std::span<const config::LandingPadTemplate> LandingZones() const;
  // The centres of buildings that have a fixed place, by the id of their line.
  std::map<std::string, Vector2, std::less<>> setBuildingPositions;
  std::optional<Vector2> GetValidPosition(const TileEntity& entity) const;

  // ---- The defender's base ----
  config::VillageLayout layout;
  veskel::Box<model::RaidableTO> raidable;
  bool isUserHomeworld = false;
  // Each gives nothing for a building without a core.
  std::shared_ptr<PowerCore> GetPowerCoreForDefensiveBuilding(const TileEntity& entity) const;
  std::optional<model::PowerCoreLevelTO> GetPowerCoreTOForDefensiveBuilding(
      const TileEntity& entity) const;
  // The defender's; empty without his profile.
  model::TroopLevelsTO GetTroopLevelsTO() const;
  model::PowerCoreLevelsTO GetPowerCoreLevelsTO() const;
  int32_t FindTotalResourceGivenToRaid(config::ResourceType type) const;
  // What earlier attacks left of a raid base; see results/building_health.h.
  std::vector<commands::BuildingHealthTO> buildingHealth;

  // ---- The attack ----
  std::optional<TroopShuttle> shuttle;
  const config::CombinerLevelTemplate* combiner = nullptr;
  std::optional<model::PowerCoreLevelTO> GetPowerCoreForOffensiveTroop(
      const config::TroopTemplate& troop) const;
  std::vector<config::WorldTrigger> triggers;
  int64_t startingServerTimeStamp = 0;  // [Unix ms] at tick 0; 0: the world follows the clock
  // Otherwise only a script ends the battle, never the clock, and no screen shows its result.
  bool showResultScreen = true;

  bool getTroopsFromUser = false;  // the squad is `shuttle`; otherwise a recording holds it
  std::vector<OwnedBoost> boostsAvailable;
  std::vector<const config::TroopTemplate*> GetTroops() const;  // of the squad
  // Those who may earn experience. Null for one that a recording names and the config lacks.
  virtual std::vector<const config::TroopTemplate*> GetOffensiveTroops() const;
  const config::FactionConfig* GetShuttleFaction() const;  // may be null
  model::BattleSetupTO PopulateToTO() const;               // the squad and the combiner

  // ---- What the battle brings ----
  BattleSetupRewards rewards;
  const config::BattleZoneTemplate* battleZone = nullptr;
  std::vector<model::TroopLevelTO> preBattleTroopLevels;  // for the screen that shows the gain
  virtual bool CanGiveXP() const { return true; }
  virtual int32_t GetEventPointsOnWin(const TileWorld&) const { return 0; }
  virtual int32_t GetDisplayEventPointsOnWin(const TileWorld& world) const;
  const std::vector<config::Resource>& GetAttackerRewardResourcesForDisplay(bool won) const;
  float GetOffenceBonusResourceMultiplier(config::ResourceType type) const;

  // ---- The result of the world built from it; the common steps are in results/ ----
  virtual model::BattleResultTO PopulateToBattleResult(TileWorld& world) const;
  // Writes which battle of the server's it was; a raid also names its base as the defender.
  virtual void IdentifyBattle(model::BattleResultTO&) const {}
  // Gives the deployed troops of a result their experience and their times of last use.
  virtual void AddXpAndReturnTimes(model::BattleResultTO& result, TileWorld& world) const;
  // Of all troops together.
  virtual int32_t CalculateDestructionXP(const TileWorld& world, bool attackerWon) const;
  float GetPreBattleHealth() const;

  // ---- For the screen ----
  int32_t maxDeployabilityGridCycle = 60;
  bool showUIOverlays = false;
  bool showVisitedPlayerProfileDialog = true;
  virtual std::string GetLoadingString() const;
  AnimatorControllerType GetTroopsAnimatorControllerType() const {
    return IsPeaceful() && !IsRaid() ? AnimatorControllerType::Canvas
                                     : AnimatorControllerType::Battle;
  }
  virtual bool ShouldViewRegisterModels() const { return !IsPeaceful(); }
  virtual RequiredAssets GetRequiredAssets() const;
  // The scenery: that of home, or of a battlefield. May be null.
  const config::CanvasConfig* GetCanvasConfig(const QueryEnv& env) const;
  // In whose style the scenery is; null for the usual one. See GetCanvasFaction.
  const config::FactionConfig* overrideCanvasFaction = nullptr;
  // The level that is played here, which may name such a style; null for none.
  virtual const config::CampaignLevel* GetLevel() const { return nullptr; }
  virtual bool IsOriginalBattleOrReplay() const { return false; }  // just fought by the user
  virtual bool CanShareReplay() const { return true; }
  virtual bool CanViewReplay() const { return true; }

 protected:
  virtual bool IsAtHome() const { return IsPeaceful(); }  // as far as the scenery goes
  // The configured radii, or the two that do without any.
  static std::vector<float> RadiusesOrDefault(const std::vector<float>& configured);

  // The ground, the base, the players and what they may win and bring.
  void CopyTo(WorldSetup& target) const;

  // What `players` point to and nobody else owns.
  PlayerProfile& Keep(std::unique_ptr<PlayerProfile> profile);
  const Alliance& KeepAlliance(const model::AllianceTO& alliance);
  const PerksCollection& KeepPerks(const std::vector<std::string>& perkIds);

 private:
  void TakeGround(const config::CanvasLayoutConfig& ground);

  WorldHost& host_;
  std::vector<std::shared_ptr<const void>> kept_;  // shared with the setups that it was copied to
};

}  // namespace vorn
