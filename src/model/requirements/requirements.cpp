/*
 * Gathers the conditions of an action, such as its requirement record, its prices, the castle
 * level or a free builder, into a list of predicates and joins them with CreateAnd. Eval checks
 * the joined predicate once and keeps it with its outcome and context in an EvalResult. Calling
 * Act on that result then either asks the last question or starts the remedy. Null predicates may
 * enter the lists freely, because CreateAnd leaves them out and a null result counts as passed.
 */
#include "model/requirements/requirements.h"

#include <algorithm>
#include <stdexcept>

#include "config/entities/same_record.h"
#include "config/entities/troops.h"
#include "config/game_data.h"
#include "config/operations/resources.h"
#include "model/context/model_context.h"
#include "model/profile/player_profile.h"
#include "model/profile/user_profile.h"
#include "model/requirements/building_predicates.h"
#include "model/requirements/free_builder_predicate.h"
#include "model/requirements/predicate_cache.h"
#include "model/requirements/predicate_combinator.h"
#include "model/requirements/resource_predicate.h"

namespace vorn::Requirements {
namespace {

using config::Resource;

// Records are turned into predicates by the cache in the profile's context, whereas the prices
// further down get predicates made on the spot.
PredicatePtr Create(const config::RequirementTemplate* requirement, const PlayerProfile& profile) {
  return profile.Context().Predicates().Create(requirement);
}

// What can be bought for premium currency becomes one predicate, so that the player is asked once.
void AddMultiCosts(std::vector<PredicatePtr>& predicates, std::span<const Resource> costs,
                   const PlayerProfile& profile, int32_t multiplier) {
  std::vector<Resource> together;
  for (const Resource& each : costs) {
    if (!HasCost(&each)) continue;
    // Multiplied before any check, so that a shortage is judged by the full price: 100 with a
    // multiplier of 5 is compared as 500.
    const Resource cost = Multiply(each, multiplier);
    // The first cost opens the group. A later one joins only if both it and the first are short
    // and can be bought with premium currency; otherwise it gets a predicate of its own. If wood
    // and then stone are both short and can be bought, one predicate covers the two.
    if (together.empty() || (WouldPurchaseResource(cost, profile) &&
                             WouldPurchaseResource(together.front(), profile))) {
      together.push_back(cost);
    } else {
      predicates.push_back(ResourcePredicate::Create(cost));
    }
  }
  // The group can only be added once all costs have been seen. It must not be empty, as
  // ResourcePredicate::Create takes its first element.
  if (!together.empty()) predicates.push_back(ResourcePredicate::Create(std::move(together)));
}

// The workshop that takes troops of that class so far; null when none is needed.
PredicatePtr GetTroopWorkshopPredicate(const GameData& data, const config::TroopTemplate& troop) {
  const config::TroopClass* troopClass = GetTroopClass(&troop);
  const config::BuildingTemplate* workshop = nullptr;
  for (const config::TroopUpgradeLimit& limit : data.troopUpgradeLimits) {
    // Skips limits for other classes and those that end below the troop's level.
    if (!SameRecord(limit.troopClass(), troopClass) || limit.maxLevel < troop.level) continue;
    // A fitting limit without a workshop means that the troop needs none, whatever the other
    // limits say.
    if (!limit.workshop()) return nullptr;
    // Keeps the lowest workshop that will do. For a troop of level 5 and limits of 4, 6 and 8 at
    // workshop levels 1, 2 and 3, the first is skipped and level 2 wins over 3.
    if (!workshop || limit.workshop()->level < workshop->level) workshop = limit.workshop();
  }
  if (!workshop) return nullptr;
  return CreateBuildingPredicate(workshop->buildingUpgradePath(), workshop->level);
}

}  // namespace

// Relies on the outcome stored by Eval and doesn't check again, so a result that was kept for a
// while may act on an old state. Without a predicate nobody is asked, and `done`, which may be
// empty here, gets the answer at once.
void EvalResult::Act(BasePredicate::Done done) const {
  if (!predicate) {
    if (done) done({.success = passed, .cancelled = !passed});
  } else if (passed) {
    predicate->ActSuccess(context, std::move(done));
  } else {
    predicate->Act(context, std::move(done));
  }
}

bool EvalResult::IsCostRelatedRequirementOnly() const {
  if (!predicate) return passed;
  return predicate->EvaluateWithOverride(
      context, [](const RequirementContext&, const BasePredicate& part) -> std::optional<bool> {
        // Parts that are prices are taken as met, while an empty answer leaves a part to its own
        // check. If only gold is short the result is true; if the castle level is too low as well,
        // it is false.
        if (veskel::As<config::ResourceRequirement>(part.Template())) return true;
        return {};
      });
}

std::string EvalResult::GetShortMessage() const {
  return predicate ? predicate->GetShortMessage(context) : std::string();
}

bool Eval(const config::RequirementTemplate* requirement, const RequirementContext& context) {
  // The predicate is only needed for this one check, so there is no remedy to act on afterwards.
  // Callers who want one need the overload that returns an EvalResult.
  const PredicatePtr predicate = Create(requirement, context.profile);
  return !predicate || predicate->Evaluate(context);
}

bool Eval(const std::vector<const config::RequirementTemplate*>& requirements,
          const RequirementContext& context) {
  // Stops at the first requirement that isn't met.
  return std::all_of(requirements.begin(), requirements.end(),
                     [&](const auto* requirement) { return Eval(requirement, context); });
}

EvalResult Eval(PredicatePtr predicate, const RequirementContext& context) {
  // Must come before the return, which moves the predicate away. The context is copied into the
  // result, but its profile is a reference and its other records are pointers, so these must
  // outlive the result.
  const bool passed = !predicate || predicate->Evaluate(context);
  return {std::move(predicate), passed, context};
}

bool Eval(const config::RequirementTemplate* requirement, ModelContext& context) {
  if (!requirement) return true;
  if (context.user) return Eval(requirement, {*context.user});
  // This profile lives only until the return, which is enough because just a bool leaves the
  // function.
  PlayerProfile nobody(context);
  return Eval(requirement, {nobody});
}

EvalResult EvalBuilding(const RequirementContext& context) {
  const auto* building = veskel::As<config::BuildingTemplate>(context.target);
  if (!building) throw std::invalid_argument("The target is not a building");
  // The castle level is checked here for a building of any level, while GetBuildingPredicate does
  // so only for level 1. A free builder isn't asked for.
  std::vector<PredicatePtr> predicates = {
      CreateCastleLevelPredicateForAnother(*building, context.profile),
      Create(building->requirement(), context.profile)};
  AddMultiCosts(predicates, building->costs, context.profile, 1);
  return Eval(CreateAnd(std::move(predicates)), context);
}

void Act(const Resource& cost, const RequirementContext& context, BasePredicate::Done done) {
  Act(std::span(&cost, 1), context, std::move(done));
}

void Act(std::span<const Resource> costs, const RequirementContext& context,
         BasePredicate::Done done) {
  std::vector<PredicatePtr> predicates;
  // Each price keeps its own predicate here; they aren't grouped as in AddMultiCosts. If no cost
  // is left, the joined predicate is null and success is reported at once.
  for (const Resource& cost : costs) {
    if (HasCost(&cost)) predicates.push_back(ResourcePredicate::Create(cost));
  }
  Eval(CreateAnd(std::move(predicates)), context).Act(std::move(done));
}

void Act(const config::RequirementTemplate* requirement, std::span<const Resource> costs,
         const RequirementContext& context, BasePredicate::Done done) {
  // The requirement stands before the prices in the list.
  std::vector<PredicatePtr> predicates = {Create(requirement, context.profile)};
  AddMultiCosts(predicates, costs, context.profile, 1);
  Eval(CreateAnd(std::move(predicates)), context).Act(std::move(done));
}

void Act(const config::BuildingTemplate& building, PlayerProfile& profile, BasePredicate::Done done,
         int32_t resourceMultiplier) {
  // Stays null when the context skips building requirements. That drops the prices too, and Act
  // then reports success straight away.
  PredicatePtr predicate;
  if (!profile.Context().skipBuildingRequirements) {
    predicate = GetBuildingPredicate(building, profile, true, resourceMultiplier);
  }
  // The building is passed as the target, from which a question about spending can take its name.
  Eval(std::move(predicate), {profile, &building}).Act(std::move(done));
}

PredicatePtr GetBuildingPredicate(const config::BuildingTemplate& building, PlayerProfile& profile,
                                  bool includeResourceCosts, int32_t resourceMultiplier) {
  std::vector<PredicatePtr> predicates = {Create(building.requirement(), profile)};
  // Only level 1 places another building, so upgrades skip this check, and so do obstacles.
  if (building.level == 1 && building.type != config::BuildingType::Obstacle) {
    predicates.push_back(CreateCastleLevelPredicateForAnother(building, profile));
  }
  if (building.requiresBuilder > 0) {
    // The record is made here from the building's own number and moved into the predicate, so
    // nothing refers to this local afterwards.
    config::FreeBuilderRequirement record;
    record.numberOfBuilders = building.requiresBuilder;
    predicates.push_back(MakePredicate<FreeBuilderPredicate>(std::move(record)));
  }
  if (includeResourceCosts) AddMultiCosts(predicates, building.costs, profile, resourceMultiplier);
  return CreateAnd(std::move(predicates));
}

PredicatePtr GetCostsPredicate(std::span<const Resource> costs, PlayerProfile& profile,
                               int32_t resourceMultiplier) {
  std::vector<PredicatePtr> predicates;
  // Costs of nothing are skipped, so a list with only such costs gives null.
  AddMultiCosts(predicates, costs, profile, resourceMultiplier);
  return CreateAnd(std::move(predicates));
}

PredicatePtr GetTroopPredicate(const config::TroopTemplate& troop, PlayerProfile& profile,
                               bool includeResourceCosts, bool includeWorkshop) {
  std::vector<PredicatePtr> predicates;
  if (includeWorkshop) {
    // May push null, when no workshop is needed.
    predicates.push_back(GetTroopWorkshopPredicate(profile.Context().Data(), troop));
  }
  if (includeResourceCosts) {
    for (const Resource& cost : troop.costs) {
      if (cost.amount > 0) predicates.push_back(ResourcePredicate::Create(cost));
    }
  }
  return CreateAnd(std::move(predicates));
}

PredicatePtr GetCombinedPredicate(
    const std::vector<const config::RequirementTemplate*>& requirements, const Resource* cost,
    bool ignorePremiumConfirmation, PlayerProfile& profile) {
  std::vector<PredicatePtr> predicates;
  for (const auto* requirement : requirements) predicates.push_back(Create(requirement, profile));
  // Any cost that is given gets a predicate, even one with an amount of 0. The flag concerns only
  // this price, not the requirements before it.
  if (cost) predicates.push_back(ResourcePredicate::Create(*cost, ignorePremiumConfirmation));
  return CreateAnd(std::move(predicates));
}

}  // namespace vorn::Requirements
