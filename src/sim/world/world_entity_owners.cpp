/*
 * Makes one owner for each player of the setup as soon as the component joins its world, then
 * applies the defender's health perk and the attacker's cheats. An owner's place in the list
 * equals its player's index, and GetOwner relies on that. The factory, the session and the effects
 * caster must be in the world before this component, since SetWorld may use all three.
 */
#include "sim/world/world_entity_owners.h"

#include <algorithm>
#include <stdexcept>

#include "model/profile/perks_collection.h"
#include "records/config/combat.h"
#include "sim/battle/setups/world_session.h"
#include "sim/battle/setups/world_setup.h"
#include "sim/combat/effects/effects_factory.h"
#include "sim/combat/effects/entity_effect.h"
#include "sim/combat/effects/entity_effects.h"
#include "sim/world/entity/entity_owner.h"
#include "sim/world/factories/entity_factory.h"

namespace vorn {

void WorldEntityOwners::SetWorld(TileWorld& world) {
  // Comes first because the perk and the cheats reach the world through World().
  TileWorldComponent::SetWorld(world);
  std::vector<WorldPlayerInfo>& players = world.Setup().players;
  // Sorts the setup's own list, so the new order remains there after this call.
  std::ranges::sort(players, {}, &WorldPlayerInfo::index);
  for (WorldPlayerInfo& player : players) {
    // Once sorted, each index must equal the number of owners made so far: 0, 1 passes, 0, 2
    // throws at the 2, and 0, 0 throws at the second 0.
    if (player.index != std::ssize(allOwners_)) {
      throw std::invalid_argument(
          fmt::format("Player index and infos order did not match for index: {}", player.index));
    }
    EntityOwner& owner = *allOwners_.emplace_back(&world.Factory().CreatePlayerEntity(player));
    if (player.index == WorldSetup::DEFENDER_IDX) ApplyHealthPerk(owner);
    if (player.index == WorldSetup::ATTACKER_IDX) ApplyCheats(owner);
  }
}

void WorldEntityOwners::ApplyHealthPerk(EntityOwner& defender) {
  const PerksCollection* perks = defender.PlayerInfo().perks;
  if (!perks) return;
  float& multiplier = defender.maxHealthMultiplier;
  // The perks scale what the owner already has instead of replacing it; a result of exactly 1
  // changes nothing and is not logged.
  multiplier =
      perks->GetMultipliedValue(config::PerkModifierType::DefensiveHpMultiplier, multiplier);
  if (multiplier != 1) {
    World().WorldSession().RecordLog("Def HealthMultiplier:{}", LogNumber(multiplier, 3));
  }
}

void WorldEntityOwners::ApplyCheats(EntityOwner& attacker) {
  const GameFeatures& tunables = World().Tunables();
  WorldSession& session = World().WorldSession();
  if (tunables.GamePlay_WhosYourDaddy) {
    AttachGodModeEffects(attacker.Entity());
    session.RecordLog("CHEAT:GOD");
  }
  // If both switches are set, the stronger one wins. God mode is independent and may come on top.
  if (tunables.GamePlay_PowerOverwhelming) {
    AttachPowerModeEffects(attacker.Entity(), 1000);
    session.RecordLog("CHEAT:POWER");
  } else if (tunables.GamePlay_PowerUnderwhelming) {
    AttachPowerModeEffects(attacker.Entity(), 0.1f);
    session.RecordLog("CHEAT:UNPOWER");
  }
}

EntityOwner* WorldEntityOwners::GetOwner(int32_t index) const {
  // The range test comes first, so a negative or too large index gives null instead of reading
  // past the list.
  return index >= 0 && index < std::ssize(allOwners_) ? allOwners_[index] : nullptr;
}

EntityOwner* WorldEntityOwners::UserOwner() const {
  const WorldPlayerInfo* user = World().Setup().UserPlayer();
  return user ? GetOwner(user->index) : nullptr;
}

int32_t WorldEntityOwners::GetEnemyTroopCount(const EntityOwner& owner) const {
  int32_t count = 0;
  for (const EntityOwner* other : allOwners_) {
    if (owner.IsEnemy(*other)) count += other->TroopCount();
  }
  return count;
}

int64_t WorldEntityOwners::GetEnemyBuildingMana(const EntityOwner& owner) const {
  int64_t mana = 0;
  for (const EntityOwner* other : allOwners_) {
    if (owner.IsEnemy(*other)) mana += other->BuildingsMana();
  }
  return mana;
}

void WorldEntityOwners::AttachGodModeEffects(TileEntity& entity) {
  // Made on first use and shared by later calls. The world owns it, so it is not freed here.
  if (!godModeEffect_) {
    godModeEffect_ = &World().New<config::EffectTemplate>();
    godModeEffect_->dmgReceivingModifier.Ensure().value = 0;
  }
  World().EffectsCaster().SelfCast(entity, godModeEffect_);
}

void WorldEntityOwners::AttachPowerModeEffects(TileEntity& entity, float multiplier) {
  if (!powerModeEffect_) {
    powerModeEffect_ = &World().New<config::EffectTemplate>();
    powerModeEffect_->dmgProductionModifier.Ensure().value = multiplier;
  }
  World().EffectsCaster().SelfCast(entity, powerModeEffect_);
}

}  // namespace vorn
