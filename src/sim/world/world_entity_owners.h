// The owners of a world, one for each player of its setup: the defender and, in a battle, the
// attacker.
#pragma once

#include <cstdint>
#include <vector>

#include "records/forward.h"
#include "sim/world/tile_world_component.h"

namespace vorn {

class EntityOwner;
class TileEntity;

class WorldEntityOwners : public TileWorldComponent {
 public:
  // Throws unless the players are numbered 0, 1, ...
  void SetWorld(TileWorld& world) override;

  const std::vector<EntityOwner*>& AllOwners() const { return allOwners_; }
  EntityOwner* GetOwner(int32_t index) const;  // null for none
  EntityOwner* UserOwner() const;              // null when the user takes no part

  int32_t GetEnemyTroopCount(const EntityOwner& owner) const;
  int64_t GetEnemyBuildingMana(const EntityOwner& owner) const;
  // Above 0 as long as any enemy is left.
  int64_t GetEnemyEntitiesCount(const EntityOwner& owner) const {
    return GetEnemyTroopCount(owner) + GetEnemyBuildingMana(owner);
  }

  // For developers: it takes no damage, or deals so many times its own.
  void AttachGodModeEffects(TileEntity& entity);
  void AttachPowerModeEffects(TileEntity& entity, float multiplier);

 private:
  void ApplyHealthPerk(EntityOwner& defender);
  void ApplyCheats(EntityOwner& attacker);

  std::vector<EntityOwner*> allOwners_;
  config::EffectTemplate* godModeEffect_ = nullptr;
  config::EffectTemplate* powerModeEffect_ = nullptr;
};

}  // namespace vorn
