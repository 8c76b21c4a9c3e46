/*
 * Judges requirements without a player: a ConstantRequirement gives its own value, others count as
 * met.
 */
#include "config/access/player_port.h"

#include "records/config/requirement.h"

namespace vorn {

bool IsMetByNobody(const config::RequirementTemplate& requirement) {
  const auto* constant = veskel::As<config::ConstantRequirement>(&requirement);
  return !constant || constant->value;
}

}  // namespace vorn
