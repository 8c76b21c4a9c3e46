/*
 * Gives a troop or a building its power core and answers for what the core does. Every way of
 * making the component ends in CreateComponentFromPowerCore, either with a shared core, whose
 * changes are passed on as coreUpdated, or with a private one built from a record. A layout may
 * later put another core on top through Carry, and all queries read the last one.
 */
#include "sim/world/buildings/entity_power_core.h"

#include <optional>
#include <utility>

#include "config/game_data.h"
#include "model/army/power_cores/player_power_cores.h"
#include "model/profile/player_profile.h"
#include "sim/battle/setups/world_setup.h"
#include "sim/world/entity/entity_owner.h"

namespace vorn {
namespace {

EntityPowerCore* CreateComponentFromTO(TileEntity& entity,
                                       std::optional<model::PowerCoreLevelTO> to) {
  if (!to) return nullptr;
  return EntityPowerCore::CreateComponentFromPowerCore(
      entity, std::make_shared<PowerCore>(entity.World().Data(), std::move(*to)));
}

}  // namespace

EntityPowerCore::EntityPowerCore(std::shared_ptr<vorn::PowerCore> core) {
  Carry(std::move(core));
}

EntityPowerCore* EntityPowerCore::CreateComponentForTroop(TileEntity& entity) {
  const TileWorld& world = entity.World();
  const config::TroopTemplate& troop = *entity.TemplateAsTroop();
  // Troops of the defender share the core object of the owner's profile, and so follow its
  // changes; others get a private core from the setup's record.
  if (&entity.Owner() == world.DefensiveOwner()) {
    const PlayerProfile* profile = entity.Owner().PlayerInfo().profile;  // a level has none
    return profile ? CreateComponentFromPowerCore(
                         entity, profile->PowerCores().FindPowerCoreAssignedTroop(&troop))
                   : nullptr;
  }
  return CreateComponentFromTO(entity, world.Setup().GetPowerCoreForOffensiveTroop(troop));
}

EntityPowerCore* EntityPowerCore::CreateComponentForBuilding(TileEntity& entity) {
  const WorldSetup& setup = entity.World().Setup();
  // A core object from the setup comes first; its record is asked for only when there is none.
  if (auto core = setup.GetPowerCoreForDefensiveBuilding(entity)) {
    return CreateComponentFromPowerCore(entity, std::move(core));
  }
  return CreateComponentFromTO(entity, setup.GetPowerCoreTOForDefensiveBuilding(entity));
}

EntityPowerCore* EntityPowerCore::CreateComponentFromPowerCore(
    TileEntity& entity, std::shared_ptr<vorn::PowerCore> core) {
  return core ? &entity.MakeComponent<EntityPowerCore>(std::move(core)) : nullptr;
}

void EntityPowerCore::Carry(std::shared_ptr<vorn::PowerCore> core) {
  // Assigning replaces the subscription to the core before, so only the current one raises
  // coreUpdated. It has to happen before the move below, which leaves core empty. Carry itself
  // raises nothing.
  onCoreChanged_ = core->changed.Subscribe([this] { coreUpdated.Raise(); });
  cores_.push_back(std::move(core));
}

// A record that says nothing new is that of a player's own core, which has to be followed.
void EntityPowerCore::PopulateFromLayoutTO(const config::LayoutEntity& to) {
  if (!to.building || to.building->powerCore.empty()) return;
  // Its own state, written the way a layout holds it, serves for the comparison. The same core at
  // level 3 in both changes nothing; level 4 in the record puts a private core on top.
  config::LayoutEntity known;
  PopulateToLayoutTO(known);
  if (known.building->powerCore == to.building->powerCore &&
      known.building->powerCoreLevel == to.building->powerCoreLevel) {
    return;
  }
  Carry(std::make_shared<vorn::PowerCore>(World().Data(), to.building->powerCore,
                                          to.building->powerCoreLevel));
}

void EntityPowerCore::PopulateToLayoutTO(config::LayoutEntity& to) const {
  config::BuildingState& state = to.building.Ensure();
  state.powerCore = PowerCore().LevelTO().powerCoreTemplateId;
  const config::PowerCoreLevel* level = PowerCore().CurrentLevel();
  // Without a level in the config the recorded number is written back, so it isn't lost on saving.
  state.powerCoreLevel = level ? level->level : PowerCore().LevelTO().powerCoreLevel;
}

const config::PowerCoreTemplate* EntityPowerCore::PowerCoreTemplate() const {
  return PowerCore().Template();
}

const config::EntityCombatAbilitiesTemplate* EntityPowerCore::GetCombatAbilitiesOverride() const {
  // Without a template there is nothing to override with, so the carrier gets null here too.
  return PowerCoreTemplate() ? PowerCoreTemplate()->overrideCombatAbilities() : nullptr;
}

EffectList EntityPowerCore::GetPassiveEffects() const {
  return PowerCore().PassiveEffects();
}

float EntityPowerCore::AbilityDamageMultiplier() const {
  return PowerCore().AbilityDamageMultiplier();
}

float EntityPowerCore::AbilityDurationMultiplier() const {
  return PowerCore().AbilityDurationMultiplier();
}

}  // namespace vorn
