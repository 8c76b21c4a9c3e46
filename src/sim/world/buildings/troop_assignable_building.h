// An outpost: a building that the player gives one troop, which comes out to defend it.
#pragma once

#include "sim/world/entity/entity_component.h"

namespace vorn {

class TroopAssignableBuilding : public EntityComponent {
 public:
  void SetParent(TileEntity& parent) override;
  void PopulateFromLayoutTO(const config::LayoutEntity& to) override;
  void PopulateToLayoutTO(config::LayoutEntity& to) const override;

  // Null for none. In a battle a troop that isn't available counts as none.
  const config::TroopTemplate* GetAssignedTroop() const { return assignedTroop_; }
  void SetAssignedTroop(const config::TroopTemplate* troop);
  // Known only in a battle; null for none.
  const config::PowerCoreTemplate* GetAssignedTroopPowerCore() const { return troopPowerCore_; }

  bool TroopSpawned() const { return troopSpawned_; }
  void FlagTroopSpawned() { troopSpawned_ = true; }

 private:
  const config::TroopTemplate* assignedTroop_ = nullptr;
  const config::PowerCoreTemplate* troopPowerCore_ = nullptr;
  bool troopSpawned_ = false;
};

}  // namespace vorn
