/*
 * Builds the conditions for unlocking and ranking up a combiner, and works out the price of an
 * activation. Both conditions come from one builder, which joins a star requirement for each
 * required identity and a resource condition for each cost with a single And. For activations, the
 * offer comes from the lab among the player's buildings, and ActivationResources then chooses
 * between its normal price and its cooldown price.
 */
#include "model/army/combiners/combiner_rules.h"

#include <memory>
#include <span>

#include "config/entities/combiners.h"
#include "model/army/combiners/combiner.h"
#include "model/army/combiners/player_combiners.h"
#include "model/context/home_world.h"
#include "model/context/model_context.h"
#include "model/profile/player_profile.h"
#include "model/requirements/predicate_cache.h"
#include "model/requirements/predicate_combinator.h"
#include "model/requirements/resource_predicate.h"
#include "records/config/entity.h"
#include "records/config/requirement.h"
#include "records/record.h"

namespace vorn {
namespace {

// That the player has a troop of the identity with at least so many stars.
PredicatePtr CreateTroopPredicate(PlayerProfile& player,
                                  const config::TroopIdentityTemplate* identity, int32_t minStars) {
  // The predicate is made from the requirement's address, so the two are kept in one object.
  // Members are destroyed in reverse order, so the predicate goes before the requirement does.
  struct Made {
    config::TroopRequirement requirement;
    PredicatePtr predicate;
  };
  const auto made = std::make_shared<Made>();
  config::TroopRequirement& requirement = made->requirement;
  veskel::SetReference(requirement.troopIdentityRequired_id, requirement.troopIdentityRequired_,
                       identity);
  requirement.rarityStarRequired.Ensure().min = minStars;
  requirement.rarityStarRequired->max = 9999;
  made->predicate = player.Context().Predicates().Create(&requirement);
  // This pointer leads to the predicate but shares ownership of the whole of Made, so the
  // requirement lives as long as any copy of the result.
  return PredicatePtr(made, made->predicate.get());
}

PredicatePtr CreatePredicate(PlayerProfile& player, const config::CombinerIdentity& identity,
                             int32_t minStars, std::span<const config::Resource> costs) {
  std::vector<PredicatePtr> predicates;
  for (const config::TroopIdentityTemplate* required : identity.requiredTroopIdentities()) {
    predicates.push_back(CreateTroopPredicate(player, required, minStars));
  }
  for (const config::Resource& cost : costs) predicates.push_back(ResourcePredicate::Create(cost));
  return CreateAnd(std::move(predicates));
}

// Of one that is still to be chosen: whether all that are ready are in that time.
bool IsInReactivationTime(const PlayerProfile& player, const Combiner* combiner) {
  if (combiner) return combiner->IsInReactivationTime();
  bool isAnyReady = false;
  for (const Combiner* each : player.Combiners().Combiners()) {
    if (!each->ReadyToUse()) continue;
    // One ready combiner outside the cooldown settles it, as the player can still choose that one
    // at the normal price. With two ready and one of them cooling down the answer is false.
    if (!each->IsInReactivationTime()) return false;
    isAnyReady = true;
  }
  return isAnyReady;
}

}  // namespace

PredicatePtr GetUnlockPredicate(PlayerProfile& player, const config::CombinerIdentity& identity) {
  return CreatePredicate(player, identity, identity.botMinStars, identity.unlockCosts);
}

PredicatePtr GetRankUpPredicate(PlayerProfile& player, const config::CombinerIdentity& identity,
                                int32_t starLevel) {
  const config::CombinerStarLevelTemplate* rank = GetStarLevelTemplate(&identity, starLevel);
  // A star level that the config lacks adds no costs, which leaves just the conditions on the
  // troops.
  return CreatePredicate(player, identity, starLevel,
                         rank ? std::span(rank->costs) : std::span<const config::Resource>());
}

const config::CombinerActivationTemplate* FindActivation(const PlayerProfile& player) {
  if (!player.World()) return nullptr;
  for (const HomeBuilding& each : player.World()->Buildings()) {
    if (each.building->type == config::BuildingType::CombinerLab) {
      // The first lab found decides, even if it has no activation and the result is null.
      return each.building->combinerActivation.get();
    }
  }
  return nullptr;
}

std::optional<ActivationCost> ActivationResources(
    const PlayerProfile& player, const config::CombinerActivationTemplate* activation,
    const Combiner* combiner) {
  // An offer without normal costs yields nothing even if it has a cooldown price. This check is
  // also what makes front() valid below.
  if (!activation || activation->costs.empty()) return {};
  ActivationCost cost;
  cost.owned.type = config::ResourceType::Kelmite;
  cost.owned.amount = player.resources.Get(cost.owned.type);
  const auto& priceInCooldown = activation->costDuringReactivationCooldown;
  const bool isInCooldown = priceInCooldown && IsInReactivationTime(player, combiner);
  cost.price = isInCooldown ? *priceInCooldown : activation->costs.front();
  return cost;
}

}  // namespace vorn
