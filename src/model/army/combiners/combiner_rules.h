// What it takes to unlock, raise and activate a combiner.
#pragma once

#include <cstdint>
#include <optional>

#include "model/requirements/base_predicate.h"
#include "records/config/values.h"
#include "records/forward.h"

namespace vorn {

class Combiner;
class PlayerProfile;

// Troops of all required identities with enough stars, and then the price. `starLevel` is the
// rating that the combiner is to get.
PredicatePtr GetUnlockPredicate(PlayerProfile& player, const config::CombinerIdentity& identity);
PredicatePtr GetRankUpPredicate(PlayerProfile& player, const config::CombinerIdentity& identity,
                                int32_t starLevel);

// What the player's lab asks for an activation; null without such a lab.
const config::CombinerActivationTemplate* FindActivation(const PlayerProfile& player);

struct ActivationCost {
  config::Resource owned;  // shown beside the price
  config::Resource price;
};
// Nothing when the offer has no price. Shortly after an activation the price is another one. A null
// combiner is still to be chosen: then it is the lowest price among those that are ready.
std::optional<ActivationCost> ActivationResources(
    const PlayerProfile& player, const config::CombinerActivationTemplate* activation,
    const Combiner* combiner);

}  // namespace vorn
