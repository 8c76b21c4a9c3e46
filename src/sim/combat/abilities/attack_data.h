// One hit on its way from the attacker's modifiers through the target's to the target's health. It
// lives only as long as that takes.
#pragma once

#include <string_view>

#include "foundation/collections/small_vector.h"
#include "foundation/math/vector3.h"

namespace vorn {

class EntityComponent;
class EntityStatus;
class TileEntity;

struct AttackData {
  AttackData(TileEntity* byAttacker, TileEntity* onTarget, float amount,
             std::string_view damageType, float cameraShake)
      : attacker(byAttacker),
        target(onTarget),
        rawDamage(amount),
        damage(amount),
        type(damageType),
        shake(cameraShake) {}

  void GeneratePosition();
  void ProduceAttack();    // the whole way
  void ReceiveOnTarget();  // its second half

  // Once the target has taken the hit, `status` regains that share of the final damage.
  void AddLifeSteal(const EntityComponent& source, float share, EntityStatus& status) {
    lifeSteals_.push_back({&source, share, &status});
  }

  TileEntity* attacker;  // may be null
  TileEntity* target;
  Vector3 position;  // where it hits
  float rawDamage;
  float damage;  // after the modifiers so far; less than 0 heals
  std::string_view type;
  float shake;
  bool inherited = false;  // the modifiers of a parent entity are at work
  bool combatTextAllowed = true;
  bool reflected = false;
  bool fromCombiner = false;
  bool percentage = false;
  bool blockLifeSteal = false;

 private:
  struct LifeSteal {
    const EntityComponent* source;
    float share;
    EntityStatus* status;
  };

  SmallVector<LifeSteal, 4> lifeSteals_;
};

}  // namespace vorn
