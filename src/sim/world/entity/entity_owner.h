// One player inside a world: who he is, what he has there and how much he can store. It is a
// component of an entity of its own, off the map, and hears of all that happens to his entities.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "records/config/enums.h"
#include "sim/world/entity/entity_component.h"

namespace vorn {

class EntityBuilding;
class TroopAssignableBuilding;
struct AttackData;
struct WorldPlayerInfo;

class EntityOwner : public EntityComponent {
 public:
  EntityOwner(const GameData& data, WorldPlayerInfo& playerInfo);
  void Tick(float deltaTime) override;

  // ---- Who it is ----
  WorldPlayerInfo& PlayerInfo() const { return playerInfo_; }
  bool IsUserPlayer() const;
  // The player's own; else the user's, or for his opponent its rival. Null when none is known.
  const config::FactionConfig* Faction() const;
  // There is no third party.
  bool IsEnemy(const EntityOwner& other) const { return &other != this; }
  bool IsEnemy(const TileEntity& entity) const { return IsEnemy(entity.Owner()); }
  bool IsFriendly(const EntityOwner& other) const { return !IsEnemy(other); }
  bool IsFriendly(const TileEntity& entity) const { return !IsEnemy(entity); }

  float maxHealthMultiplier = 1;  // for entities that are yet to come

  // ---- What he has ----
  int32_t TroopCount() const { return troopCount_; }  // of units that have any health
  int64_t BuildingsMana() const { return buildingsMana_; }

  // The last targetable building of its type, whoever owns it; null for none.
  TileEntity* Castle() const { return KeyBuilding(config::BuildingType::Castle); }
  TileEntity* Workshop() const { return KeyBuilding(config::BuildingType::TroopUpgrade); }
  TileEntity* AlliancePortal() const {  // nobody asks for it yet
    return KeyBuilding(config::BuildingType::AlliancePortal);
  }
  TileEntity* CombinerLab() const { return KeyBuilding(config::BuildingType::CombinerLab); }
  int32_t CastleLevel() const;  // 1 without a castle
  TileEntity* FindBuildingType(config::BuildingType type) const;

  int32_t NumBuilders() const;
  int32_t NumBuildersInUse() const;
  void InvalidateBuilderCounts();

  // ---- Storage ----
  int32_t GetResourceCap(config::ResourceType type);  // -1 for a type without one
  Event<> storageCapChanged;
  Event<> stoneCapChanged;
  Event<config::ResourceType, int32_t> resourceGained;  // the change

  // ---- What happens to his entities; whoever it happens to raises it, or calls the On... ----
  void OnOwnedEntityAdded(TileEntity& entity);
  void OnOwnedEntityRemoved(TileEntity& entity);
  void OnOwnedBuildingFinishedBuild(EntityBuilding& building);
  Event<TileEntity&> ownedEntityAdded;
  Event<TileEntity&> ownedEntityKilled;
  Event<TileEntity&> ownedEntityRemoved;
  Event<const AttackData&> ownedEntityReceivedAttack;
  Event<EntityBuilding&> ownedBuildingStartUpgrade;  // also a construction or a removal
  Event<EntityBuilding&> ownedBuildingFinished;      // after an upgrade: the new building
  Event<TroopAssignableBuilding&> outpostUpdated;

 private:
  struct StorageCap {
    config::ResourceType type;
    bool refreshedEachTick;         // others only when they are asked for
    std::optional<int32_t> amount;  // none: to be worked out
  };

  TileEntity* KeyBuilding(config::BuildingType type) const;
  StorageCap* FindCap(config::ResourceType type);
  void InvalidateCap(config::ResourceType type);
  void CheckBuildingCaps(const config::BuildingTemplate& building);
  void RefreshStorageCap(StorageCap& cap);
  std::optional<int32_t> FixedCap(config::ResourceType type) const;

  WorldPlayerInfo& playerInfo_;
  int32_t troopCount_ = 0;
  int64_t buildingsMana_ = 0;
  std::vector<StorageCap> storageCaps_;
  mutable SmallVector<TileEntity*, 4> keyBuildings_;
  mutable std::optional<int32_t> numBuilders_;
  mutable std::optional<int32_t> numBuildersInUse_;
};

// The player's name; "Unknown" in the player's language for no owner.
std::string GetName(const QueryEnv& env, const EntityOwner* owner);

}  // namespace vorn
