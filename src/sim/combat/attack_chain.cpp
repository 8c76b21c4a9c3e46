/*
 * Carries an attack on from one target to the next. When a projectile ends, `ContinueFrom` draws a
 * number of branches, searches a target for each and launches a copy of the projectile that joins
 * the same chain. Damage, known targets and the count of tries are therefore common to all
 * branches, and the search passes over just those targets that `AddTarget` was given.
 */
#include "sim/combat/attack_chain.h"

#include <algorithm>

#include "foundation/collections/lists.h"
#include "records/config/combat.h"
#include "sim/combat/abilities/ability_spawns.h"
#include "sim/combat/abilities/cast_data.h"
#include "sim/combat/abilities/entity_abilities.h"
#include "sim/combat/entity_projectile.h"
#include "sim/world/entity/entity_position.h"
#include "sim/world/factories/entity_factory.h"
#include "sim/world/space/tile_map.h"
#include "sim/world/world_entities.h"

namespace vorn {

AttackChain::AttackChain(const config::ProjectileChaining& chaining)
    : chaining_(chaining), damage_(chaining.damage) {}

AttackChain::Hit AttackChain::TakeHit() {
  // With damage 100 and a modifier of 0.5, the first call returns 100 and 0.5 and leaves 50 for
  // the next.
  const Hit hit{damage_, chaining_.damageModifier};
  damage_ *= chaining_.damageModifier;
  return hit;
}

void AttackChain::AddTarget(TileEntity& target) {
  if (!Contains(targets_, &target)) targets_.push_back(&target);
}

uint32_t AttackChain::Remaining() const {
  // Can't wrap below zero, because `ContinueFrom` never adds more to the count than this returns.
  return chaining_.projectileAmount - count_;
}

void AttackChain::ContinueFrom(const TileEntity& projectile) {
  TileEntity* caster = projectile.parentEntity;
  const config::AbilityTemplate* ability = caster ? caster->Abilities().PrimaryAbility() : nullptr;
  if (Remaining() == 0 || !ability) return;

  int32_t branches = 1;
  if (chaining_.branching) {
    branches = projectile.World().Random("AttackChain::ContinueFrom").GetValue(chaining_.branching);
  }
  // A negative draw is raised to 0 before the cast, which would make it huge. With 5 projectiles
  // allowed, 4 counted and 3 branches drawn, one try is left.
  const uint32_t tries = std::min(static_cast<uint32_t>(std::max(branches, 0)), Remaining());
  count_ += tries;
  for (uint32_t i = 0; i < tries; ++i) {
    TileEntity* target = FindNextTarget(*caster, *ability, projectile.CenterPosition());
    if (!target) break;  // nor would the other tries find one
    LaunchNext(projectile, *ability, *target);
  }
}

// The first of a preferred kind that the search meets, else the last of any other.
TileEntity* AttackChain::FindNextTarget(TileEntity& caster, const config::AbilityTemplate& ability,
                                        Vector3 position) const {
  const TargetFilter filter(caster, &ability);
  const SearchRange range{.max = caster.Abilities().GetMaxRange(chaining_.range.get()),
                          .usePhysicalRadius = true,
                          .except = filter.RefusedOwner()};
  TileEntity* found = nullptr;
  caster.World().Tiles().ForEachEntityInRange(position, range, [&](TileEntity& entity, float) {
    if (!filter.Accepts(entity) || Contains(targets_, &entity) || entity.IsWallSlave()) return true;
    // Later entities overwrite this one until a preferred one ends the search.
    found = &entity;
    return !entity.HasAnyOptionalTag(chaining_.preferences);
  });
  return found;
}

void AttackChain::LaunchNext(const TileEntity& projectile, const config::AbilityTemplate& ability,
                             TileEntity& target) {
  TileWorld& world = projectile.World();
  TileEntity& next = world.Factory().Create(projectile.Template(), projectile.Owner(), 0);
  next.Position().SetCenterPosition(projectile.CenterPosition());
  EntityProjectile::Of(next)->JoinChain(*this);
  world.Entities().Add(next);

  // The original caster, which `ContinueFrom` has checked for null, stays the producer, though the
  // flight starts at the ended projectile.
  CastData& castData = CastData::Create(*projectile.parentEntity, &target, target.CenterPosition());
  castData.modifier = projectile.CastingModifier();
  PrepProjectile(ability, next, castData, projectile.CenterPosition());
}

}  // namespace vorn
