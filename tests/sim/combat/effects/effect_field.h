// A field on which nothing happens but what a test does: its dummies have 1000 health and an
// ability that they never use. The abilities "hurt-N" take N from anyone, so a loss of health tells
// which of them were cast.
#pragma once

#include <gtest/gtest.h>

#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "model/profile/user_profile.h"
#include "sim/combat/abilities/ability_caster.h"
#include "sim/combat/abilities/entity_abilities.h"
#include "sim/combat/effects/effects_factory.h"
#include "sim/combat/effects/entity_effects.h"
#include "sim/movement/entity_navigation.h"
#include "sim/support/health_lost.h"
#include "sim/support/test_world.h"
#include "sim/world/entity/entity_position.h"
#include "sim/world/entity/entity_status.h"

namespace vorn {

// A test drives the field by placing dummies, putting effects on them and measuring attacks. Calls
// that shape the world, such as SignIn, come before the first dummy is placed.
class EffectField : public TestWorld {
 public:
  // kConfig is a static constant, so it can be read here while the base is still being built. The
  // records of the test follow it and may refer to its ids.
  explicit EffectField(std::string_view moreConfig)
      : TestWorld(kConfig + std::string(moreConfig)) {}

  // Auto-casting is off because "unused" reaches 60 and deals at least 1, so dummies left to
  // themselves could spoil the exact sums of the tests.
  TileEntity& Dummy(Vector2 center, Side side = Side::Attacker, std::string_view id = "dummy") {
    TileEntity& dummy = AddTroop(id, center, side);
    dummy.Abilities().canAutoCast = false;
    return dummy;
  }

  // The bearer is its own producer here, so a "strong-dummy" would lengthen what it bears by its
  // own 1.5.
  EntityEffectList Put(std::string_view effectId, TileEntity& bearer) {
    return Put(effectId, bearer, bearer);
  }
  // Gives one entry for each component that was added, and an empty list when the bearer refused
  // the effect or an existing stack took it in.
  EntityEffectList Put(std::string_view effectId, TileEntity& bearer, TileEntity& producer,
                       const config::CastModifier* modifier = nullptr) {
    const config::EffectTemplate* effect = data->GetEffectById(effectId);
    // A misspelt id has to throw, since an empty list would look just like a refusal.
    if (!effect) throw std::invalid_argument("The config has no such effect.");
    CastData& cast = CastData::Create(producer, &bearer, bearer.CenterPosition());
    // Only the pointer is passed on, and an effect can hand it out again through Modifier(), so
    // the modifier has to live as long as it may be read.
    cast.modifier = modifier;
    return World().EffectsCaster().Add(cast, effect);
  }

  // Gives the health that the target lost.
  float Attack(TileEntity& attacker, TileEntity& target, float amount, std::string_view type = {}) {
    // The difference of two health readings also counts what the attack set off, such as a
    // triggered "hurt-1". It is negative for a heal, and a heal at full health shows nothing.
    const float before = target.Status().Health();
    World().AbilitiesCaster().DoDamage(CastData::Create(attacker, &target, target.CenterPosition()),
                                       {.amount = amount, .type = type});
    return before - target.Status().Health();
  }

  // Before the world is built: the user plays that side.
  void SignIn(Side side) {
    // The profile is built from the context, which then points back to it. Profile and player get
    // the same clide.
    context.user = &user_.emplace(context);
    user_->clide = "user";
    Setup()
        .players[side == Side::Attacker ? WorldSetup::ATTACKER_IDX : WorldSetup::DEFENDER_IDX]
        .clide = "user";
  }

  // Ends them all.
  void Lift(const EntityEffectList& effects) {
    // Remove only marks an effect; the tick that follows takes it off the bearer.
    for (EntityEffect* effect : effects) effect->Remove();
    Tick();
  }

 private:
  // Tests count on these numbers: health of 1000, a range of 60, and for "strong-dummy" double
  // damage and 1.5 times the duration. The "hurt" abilities list Self among their targets so that
  // an effect can cast them on its own bearer.
  static constexpr const char* kConfig = R"(
    abilities { id: "unused" range { max: 60 } damage { min: 1 } }
    abilities {
      id: "hurt-1" damage { min: 1 }
      targets: [AbilityTargets_Enemy, AbilityTargets_Friendly, AbilityTargets_Self]
    }
    abilities {
      id: "hurt-10" damage { min: 10 }
      targets: [AbilityTargets_Enemy, AbilityTargets_Friendly, AbilityTargets_Self]
    }
    abilities {
      id: "hurt-100" damage { min: 100 }
      targets: [AbilityTargets_Enemy, AbilityTargets_Friendly, AbilityTargets_Self]
    }
    abilities { id: "blast-50" areaRange { max: 3 } damage { min: 50 } }
    entityCombatAbilitiesTemplates { id: "dummy" abilities_id: "unused" }
    entityCommonTemplates { id: "dummy" tags: ["troop", "ground"] physicalRadius: 0.5 }
    troopIdentities { id: "dummy" entityCommon_id: "dummy" }
    troopUpgradePaths {
      id: "dummy" troopIdentity_id: "dummy" combatAbilities_id: "dummy"
      abilitiesVsEnemyTroops_id: "unused" speed: 0.00001  # it has a navigation, but gets nowhere
    }
    troops { id: "dummy" troopUpgradePath_id: "dummy" base_entity { hp: 1000 } }
    troops {
      id: "strong-dummy" troopUpgradePath_id: "dummy"
      base_entity { hp: 1000 damageMultiplier: 2 durationMultiplier: 1.5 }
    }
  )";

  // Empty until SignIn, because the profile needs the context of the base; context.user then
  // points into it.
  std::optional<UserProfile> user_;
};

using Ids = std::vector<std::string_view>;
// The ids come in the order of the list, so comparing them checks that order too. An effect with
// two components shows up twice.
inline Ids EffectsOn(const TileEntity& entity) {
  Ids ids;
  for (const EntityEffect* effect : entity.Effects().List()) ids.push_back(effect->TemplateId());
  return ids;
}

}  // namespace vorn
