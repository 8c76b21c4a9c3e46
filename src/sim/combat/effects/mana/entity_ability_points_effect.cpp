/*
 * Each tick feeds the interval timer; when it runs out in a battle with an attacker and a user
 * player, the effect shows its visual and the attacker may gain mana.
 */
#include "sim/combat/effects/mana/entity_ability_points_effect.h"

#include "sim/battle/setups/world_setup.h"
#include "sim/battle/world_attacker_state.h"
#include "sim/combat/effects/entity_effects.h"
#include "sim/world/entity/entity_owner.h"

namespace vorn {

void EntityAbilityPointsEffect::Tick(float deltaTime) {
  if (timer_.Advance(deltaTime, Record().intervalSeconds)) GivePoints();
  EntityEffect::Tick(deltaTime);
}

void EntityAbilityPointsEffect::GivePoints() {
  WorldAttackerState* attacker = World().AttackerState();
  if (!attacker || !World().Setup().UserPlayer()) return;
  Effects().effectDisplayReactiveVfx.Raise(*this);
  // The visual above shows whoever owns the bearer; the mana needs the user as owner.
  if (Owner().IsUserPlayer()) attacker->AddMana(Record().points, &Entity());
}

}  // namespace vorn
