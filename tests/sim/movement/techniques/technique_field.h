// A world with one troop, the hero, whose technique a test describes, and things to use it on.
#pragma once

#include <string>

#include "sim/combat/entity_technique.h"
#include "sim/support/health_lost.h"
#include "sim/support/test_world.h"

namespace vorn {

// The technique's field for its kind: Kind("Scout", "returnDistance: 8").
inline std::string Kind(const std::string& kind, const std::string& fields) {
  return " [com.tavrin.vorn.config.technique" + kind + "] { " + fields + " } ";
}

class TechniqueField : public TestWorld {
 public:
  // The fields of the technique "move" and of "blow", the ability that it casts. The hero's
  // ordinary ability does no harm.
  TechniqueField(const std::string& technique, const std::string& blow,
                 const std::string& moreConfig = {})
      : TestWorld(R"(techniques { id: "move" abilityToCast_id: "blow" )" + technique + "}" +
                  R"(abilities { id: "blow" )" + blow + "}" + kCast + moreConfig) {}

  TileEntity& AddHero(Vector2 center, Side side = Side::Attacker) {
    hero_ = &AddTroop("hero", center, side);
    return *hero_;
  }
  // 2 by 2 tiles, with a radius of 1 and 1000 health.
  TileEntity& AddHut(Vector2 center, Side side = Side::Defender) {
    return AddBuilding("hut", center - Vector2{1, 1}, side);
  }
  // A wall on one tile, with 1000 health.
  TileEntity& AddFence(Vector2 tile) { return AddBuilding("fence", tile); }
  // A troop that stands still, with a radius of 0.5 and 1000 health.
  TileEntity& AddPost(Vector2 center, Side side = Side::Defender) {
    return AddTroop("post", center, side);
  }

  EntityTechnique& Technique() const { return *hero_->Technique(); }
  // Its navigation is in place afterwards, and makes its first step in the next tick.
  void Start(Vector2 at) {
    Technique().StartTechnique(at.x, at.y);
    Tick();
  }
  bool TickToItsEnd() {
    return TickUntil([&] { return !Technique().CastInProgress(); }, 400);
  }

 private:
  static constexpr const char* kCast = R"(
    entityCommonTemplates { id: "figure" tags: "troop" physicalRadius: 0.5 }
    troopIdentities { id: "figure" entityCommon_id: "figure" }
    abilities { id: "poke" range { max: 1 } cooldown: 1 }
    entityCombatAbilitiesTemplates { id: "hero" abilities_id: "poke" }
    troopUpgradePaths {
      id: "hero" troopIdentity_id: "figure" speed: 2 combatAbilities_id: "hero" techniques_id: "move"
    }
    troops { id: "hero" troopUpgradePath_id: "hero" base_entity { hp: 1000 } }
    troopUpgradePaths { id: "post" troopIdentity_id: "figure" }
    troops { id: "post" troopUpgradePath_id: "post" base_entity { hp: 1000 } }
    entityCommonTemplates { id: "hut" physicalRadius: 1 }
    buildingUpgradePaths { id: "hut" entityCommon_id: "hut" }
    buildings {
      id: "hut" buildingUpgradePath_id: "hut" width: 2 height: 2 defensiveValue: 1
      base_entity { level: 1 hp: 1000 }
    }
    entityCommonTemplates { id: "fence" tags: "wall" physicalRadius: 0.5 }
    buildingUpgradePaths { id: "fence" entityCommon_id: "fence" }
    buildings {
      id: "fence" buildingUpgradePath_id: "fence" width: 1 height: 1 base_entity { level: 1 hp: 1000 }
    })";

  TileEntity* hero_ = nullptr;
};

}  // namespace vorn
