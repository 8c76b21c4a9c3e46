// A caster that stands still and aims where it is told, and a post of 1000 health to aim at. Both
// are buildings of 2 by 2 with a radius of 1; their outlines are 3 tiles apart.
#pragma once

#include <fmt/core.h>

#include <string>
#include <vector>

#include "sim/combat/abilities/ability_caster.h"
#include "sim/combat/abilities/entity_abilities.h"
#include "sim/movement/entity_navigation.h"
#include "sim/support/test_world.h"
#include "sim/world/entity/entity_position.h"
#include "sim/world/entity/entity_status.h"

namespace vorn {

class FiringRange : public TestWorld {
 public:
  // `ownAbilities` is a list of quoted ids, such as "'a', 'b'".
  explicit FiringRange(std::string_view records, std::string_view ownAbilities = "")
      : TestWorld(fmt::format(R"({}
          entityCombatAbilitiesTemplates {{ id: "caster" abilities_id: [{}] }}
          buildings {{
            id: "caster" width: 2 height: 2 combatAbilities_id: "caster" base_entity {{ hp: 1000 }}
            variants {{ name: "unarmed" }}
          }}
          buildings {{ id: "post" width: 2 height: 2 base_entity {{ hp: 1000 }} }})",
                              records, ownAbilities)) {}

  TileEntity& Caster() {
    if (!caster_) {
      caster_ = &AddBuilding("caster", {10, 10}, Side::Attacker);
      caster_->Add<EntityNavigation>();
    }
    return *caster_;
  }
  TileEntity& Post() {
    if (!post_) post_ = &AddBuilding("post", {15, 10});
    return *post_;
  }
  EntityAbilities& Abilities() { return Caster().Abilities(); }
  const config::AbilityTemplate& Ability(std::string_view id) { return *data->GetAbilityById(id); }

  void Aim() { Caster().Navigation()->SetTargetEntity(&Post()); }
  CastData& AtPost() { return CastData::Create(Caster(), &Post(), Post().CenterPosition()); }
  void Cast(std::string_view id, CastData& cast) {
    World().AbilitiesCaster().Cast(Ability(id), cast);
  }
  void Cast(std::string_view id) { Cast(id, AtPost()); }

  // In which of the next ticks, counted from 1, the post loses health.
  std::vector<int> HitsIn(int ticks) {
    std::vector<int> hits;
    for (int tick = 1; tick <= ticks; ++tick) {
      const float before = Post().Status().Health();
      Tick();
      if (Post().Status().Health() < before) hits.push_back(tick);
    }
    return hits;
  }

 private:
  TileEntity* caster_ = nullptr;
  TileEntity* post_ = nullptr;
};

inline float DamageTo(const TileEntity& entity) {
  return entity.Status().MaxHealth() - entity.Status().Health();
}

}  // namespace vorn
