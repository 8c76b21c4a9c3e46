/*
 * Tests values of a battle world against the ranges in the requirement records. Each predicate
 * gets its world from GetWorld, reads one value and fails if the world or the value is absent,
 * even where the range would include 0.
 */
#include "model/requirements/world_predicates.h"

#include "model/context/model_context.h"
#include "model/profile/player_profile.h"
#include "model/requirements/ranges.h"
#include "model/requirements/requirement_world.h"
#include "records/config/requirement.h"

namespace vorn {
namespace {

class WorldVariablePredicate : public Predicate<config::WorldVariableRequirement> {
 public:
  using Predicate::Predicate;
  bool Evaluate(const RequirementContext& context) const override {
    const RequirementWorld* world = GetWorld(context);
    return world && IsInRange(Record().range, world->GetVariable(Record().key));
  }
};

class WorldManaPredicate : public Predicate<config::ManaRequirement> {
 public:
  using Predicate::Predicate;
  bool Evaluate(const RequirementContext& context) const override {
    const RequirementWorld* world = GetWorld(context);
    if (!world) return false;
    // An absent value differs from 0 mana, which is a number and can lie in the range.
    const std::optional<int32_t> mana = world->AttackerMana();
    return mana && IsInRange(Record().manaRange, *mana);
  }
};

class WorldTroopPredicate : public Predicate<config::WorldTroopRequirement> {
 public:
  using Predicate::Predicate;
  bool Evaluate(const RequirementContext& context) const override {
    const RequirementWorld* world = GetWorld(context);
    if (!world) return false;
    // Only an explicit False asks for the other side; True and "don't care" both count the
    // attacker's troops.
    const std::optional<int32_t> count =
        world->TroopCount(Record().ownerIsAttacker != config::BooleanOrDontCare::False);
    return count && IsInRange(Record().quantityRequired, *count);
  }
};

}  // namespace

const RequirementWorld* GetWorld(const RequirementContext& context) {
  // The context's own world takes precedence, so a check made for one world isn't answered from
  // another on the screen.
  return context.world ? context.world : context.profile.Context().ports.shownWorld;
}

void RegisterWorldPredicates(const PredicateCache::AddMaker& add) {
  AddPredicate<WorldVariablePredicate>(add);
  AddPredicate<WorldManaPredicate>(add);
  AddPredicate<WorldTroopPredicate>(add);
}

}  // namespace vorn
