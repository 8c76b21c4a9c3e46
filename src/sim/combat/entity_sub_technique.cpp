/*
 * Keeps the count of uses and the cooldown of one technique, and answers from them whether it can
 * be used now.
 */
#include "sim/combat/entity_sub_technique.h"

#include <algorithm>

#include "foundation/math/rounding.h"
#include "records/config/combat.h"

namespace vorn {

int32_t EntitySubTechnique::GetTechniqueCost() const {
  // In 64 bits, as the product could overflow. A cost of 3 with 1 added is 5 after two uses.
  return Saturate(technique_->techniqueCost +
                  int64_t{numTimesTechniqueDone} * technique_->addedCost);
}

bool EntitySubTechnique::HasUsesRemaining() const {
  // A maximum below 1 means no limit.
  return technique_->maxNumUses < 1 || numTimesTechniqueDone < technique_->maxNumUses;
}

bool EntitySubTechnique::CanDoTechnique(int32_t manaAvailable) const {
  return HasUsesRemaining() && manaAvailable >= GetTechniqueCost() && cooldownLeft_ <= 0;
}

void EntitySubTechnique::TrySetCooldown(float seconds) {
  if (cooldownLeft_ < seconds) cooldownLeft_ = totalCooldown_ = seconds;
}

void EntitySubTechnique::UpdateCooldown(float deltaTime) {
  cooldownLeft_ = std::max(0.0f, cooldownLeft_ - deltaTime);
}

float EntitySubTechnique::GetCooldownPercent() const {
  return totalCooldown_ > 0 ? cooldownLeft_ / totalCooldown_ : 0;
}

}  // namespace vorn
