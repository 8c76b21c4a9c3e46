// A power core: an item that strengthens the troop line or the building that it is equipped to.
// Other cores fused into it give it experience, and with it levels.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "config/entities/entity_common.h"
#include "foundation/collections/event.h"
#include "records/box.h"
#include "records/config/values.h"
#include "records/forward.h"
#include "records/net/model.h"

namespace vorn {

class GameData;
class ModelContext;
class PlayerTroops;
struct RequirementContext;

class PowerCore {
 public:
  PowerCore(const GameData& data, model::PowerCoreLevelTO record);
  // One of which only the kind and the level are known.
  PowerCore(const GameData& data, std::string_view templateId, int32_t level);
  ~PowerCore();

  // After equipping, unequipping and a new level or more experience.
  Event<> changed;

  const std::string& Id() const { return levelTO_.powerCoreId; }
  const model::PowerCoreLevelTO& LevelTO() const { return levelTO_; }
  const config::PowerCoreTemplate* Template() const {
    return template_;
  }  // null: not in the config
  const config::PowerCoreCategoryTypesTemplate* PowerCoreCategoryType() const;

  // ---- Its level. Without a record of it there is no effect on the carrier. ----
  const config::PowerCoreLevel* CurrentLevel() const { return currentLevel_; }
  const config::PowerCoreLevel* UpgradeLevel() const { return upgradeLevel_; }  // the next one
  int32_t MaxLevel() const { return maxLevel_; }                                // -1: has no levels
  bool IsMaxed() const { return levelTO_.powerCoreLevel == maxLevel_; }

  // What it costs to add experience, and what it leads to.
  struct XPGain {
    std::vector<config::Resource> costs;
    int32_t newXP = 0;     // towards the next level
    int32_t newLevel = 0;  // 0: there is no level to be reached any more
  };
  XPGain GetCostsToAddXP(int32_t xp) const;
  // Spends nothing.
  void AddXP(int32_t xp);

  // ---- What it does to its carrier ----
  float PowerMultiplier() const;
  float AbilityDamageMultiplier() const;
  float AbilityDurationMultiplier() const;
  // Copies that are the core's own, made once for a level and kept as long as the core. So whoever
  // carries two equal cores has two different effects.
  EffectList PassiveEffects() const;
  // Whether the carrier's look changes, for which the bundle of the cores' assets is needed.
  bool HasVisualChanges() const;

  // ---- Its carrier ----
  // What places it: one of the two, or neither.
  const config::IsTroopRequirement* IsTroopRequirement() const { return isTroop_; }
  const config::IsBuildingRequirement* IsBuildingRequirement() const { return isBuilding_; }
  // Whether the context's target may carry it. An expired core fits nobody.
  bool IsEligible(const RequirementContext& context) const;
  // Whether the troop that carries it has to rest.
  bool IsAssignedToTroopOnCooldown(const PlayerTroops& troops) const;

  int32_t AssignedBuildingId() const { return levelTO_.assignedBuildingId; }  // 0: none
  const std::string& AssignedTroopUpgradePathId() const {                     // empty: none
    return levelTO_.assignedTroopUpgradePathId;
  }
  const config::TroopUpgradePath* AssignedTroopUpgradePath() const { return troopUpgradePath_; }
  bool IsEquipped() const { return IsEquippedToTroop() || IsEquippedToBuilding(); }
  bool IsEquippedToTroop() const { return !levelTO_.assignedTroopUpgradePathId.empty(); }
  bool IsEquippedToBuilding() const { return levelTO_.assignedBuildingId > 0; }

  // These only note it down. PlayerPowerCores equips.
  void AssignBuilding(int32_t buildingId);
  void AssignTroop(std::string_view troopUpgradePathId);

  // ---- Its end. Without the client feature PowerCoresTimeLimited no core expires. ----
  bool CanTimeExpire(const ModelContext& context) const;    // is of a kind that does
  bool IsExpiryTimeSet(const ModelContext& context) const;  // its time is running
  bool HasLimitedTimeExpired(const ModelContext& context) const;
  // The time runs from the first call on, for a core that can expire.
  void StartExpiryTime(const ModelContext& context);

 private:
  void ResolveLevel();
  const config::PowerCoreLevel* FindLevel(int32_t level) const;
  void MakePassiveEffects() const;

  const GameData& data_;
  model::PowerCoreLevelTO levelTO_;
  const config::PowerCoreTemplate* template_;
  const config::IsTroopRequirement* isTroop_ = nullptr;
  const config::IsBuildingRequirement* isBuilding_ = nullptr;
  const config::TroopUpgradePath* troopUpgradePath_ = nullptr;

  int32_t maxLevel_ = -1;
  const config::PowerCoreLevel* currentLevel_ = nullptr;
  const config::PowerCoreLevel* upgradeLevel_ = nullptr;

  mutable const config::PowerCoreLevel* effectsLevel_ = nullptr;  // that passiveEffects_ are for
  mutable std::vector<const config::EffectTemplate*> passiveEffects_;
  // Of all levels so far: what a level gave may still be at work on the carrier.
  mutable std::vector<veskel::Box<config::EffectTemplate>> effectCopies_;
};

}  // namespace vorn
