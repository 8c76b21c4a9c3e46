// The way to ask whether a player meets a requirement, and to help where it isn't met:
//
//   if (Requirements::Eval(quest.requirement(), {profile})) ...
//   Requirements::Act(price, {user}, [](RequirementActionResult result) {
//     if (result.success) ...  // now it can be paid
//   });
//
// What isn't there counts as met: a null record or predicate, an empty list.
#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <vector>

#include "model/requirements/base_predicate.h"
#include "records/config/values.h"

namespace vorn {

class ModelContext;

namespace Requirements {

struct EvalResult {
  PredicatePtr predicate;
  bool passed = false;
  RequirementContext context;

  // The remedy, or when it passed the predicate's last question to the player.
  void Act(BasePredicate::Done done) const;
  // Whether it would hold if every price were paid. The player could buy what is missing.
  bool IsCostRelatedRequirementOnly() const;
  std::string GetShortMessage() const;
};

bool Eval(const config::RequirementTemplate* requirement, const RequirementContext& context);
bool Eval(const std::vector<const config::RequirementTemplate*>& requirements,
          const RequirementContext& context);
EvalResult Eval(PredicatePtr predicate, const RequirementContext& context);
// Of the player at this device. Until there is one, it is somebody who has nothing.
bool Eval(const config::RequirementTemplate* requirement, ModelContext& context);

// Whether one more building of the context's target can be placed now, which is a building.
EvalResult EvalBuilding(const RequirementContext& context);

// Whether the player can pay, or what it takes to get there. Nothing is spent on the price itself.
void Act(const config::Resource& cost, const RequirementContext& context, BasePredicate::Done done);
void Act(std::span<const config::Resource> costs, const RequirementContext& context,
         BasePredicate::Done done);
void Act(const config::RequirementTemplate* requirement, std::span<const config::Resource> costs,
         const RequirementContext& context, BasePredicate::Done done);
void Act(const config::BuildingTemplate& building, PlayerProfile& profile, BasePredicate::Done done,
         int32_t resourceMultiplier = 1);

// ---- The requirements of common actions; null when there are none ----
// To place the building or to upgrade to it.
PredicatePtr GetBuildingPredicate(const config::BuildingTemplate& building, PlayerProfile& profile,
                                  bool includeResourceCosts, int32_t resourceMultiplier = 1);
PredicatePtr GetCostsPredicate(std::span<const config::Resource> costs, PlayerProfile& profile,
                               int32_t resourceMultiplier = 1);
// To upgrade a troop to this level.
PredicatePtr GetTroopPredicate(const config::TroopTemplate& troop, PlayerProfile& profile,
                               bool includeResourceCosts, bool includeWorkshop);
// For an offer. `cost` may be null.
PredicatePtr GetCombinedPredicate(
    const std::vector<const config::RequirementTemplate*>& requirements,
    const config::Resource* cost, bool ignorePremiumConfirmation, PlayerProfile& profile);

}  // namespace Requirements
}  // namespace vorn
