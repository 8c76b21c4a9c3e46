// The power core that a troop or a building carries. It is either one of a player's own, which may
// change under it, or a private one made from a record.
#pragma once

#include <memory>
#include <vector>

#include "sim/world/entity/entity_component.h"

namespace vorn {

class PowerCore;

class EntityPowerCore : public EntityComponent {
 public:
  explicit EntityPowerCore(std::shared_ptr<vorn::PowerCore> core);  // not null

  // Each makes one that is still to be added, ahead of the entity's effects; null without a core.
  static EntityPowerCore* CreateComponentForTroop(TileEntity& entity);
  static EntityPowerCore* CreateComponentForBuilding(TileEntity& entity);
  static EntityPowerCore* CreateComponentFromPowerCore(TileEntity& entity,
                                                       std::shared_ptr<vorn::PowerCore> core);

  void PopulateFromLayoutTO(const config::LayoutEntity& to) override;
  void PopulateToLayoutTO(config::LayoutEntity& to) const override;
  void OnRemoved() override { onCoreChanged_.Reset(); }

  vorn::PowerCore& PowerCore() const { return *cores_.back(); }
  const config::PowerCoreTemplate* PowerCoreTemplate() const;  // null: not in the config
  Event<> coreUpdated;

  // ---- What it does to its carrier ----
  const config::EntityCombatAbilitiesTemplate* GetCombatAbilitiesOverride() const;  // may be null
  EffectList GetPassiveEffects() const;
  float AbilityDamageMultiplier() const;
  float AbilityDurationMultiplier() const;

 private:
  void Carry(std::shared_ptr<vorn::PowerCore> core);

  // The last is the one that counts. Earlier ones own records of effects that may still be at work.
  std::vector<std::shared_ptr<vorn::PowerCore>> cores_;
  Subscription onCoreChanged_;
};

}  // namespace vorn
