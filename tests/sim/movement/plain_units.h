// Troops and buildings with round numbers, for tests of how things move and whom they aim at.
#pragma once

#include <fmt/core.h>
#include <gtest/gtest.h>

#include <string>
#include <string_view>

#include "sim/movement/entity_navigation.h"
#include "sim/support/test_world.h"

namespace vorn {

// Each text replaces the default for its record.
struct PlainTroop {
  std::string_view ability =
      "range { max: 0.5 } castTime: 0.2 postCastTime: 0.3 damage { min: 10 max: 10 }";
  std::string_view common = "physicalRadius: 0.25";
  std::string_view line = "speed: 2";
  std::string_view identity = "";
  std::string_view level = "";

  // The troop, its ability and all between have this id.
  std::string Named(std::string_view id) const {
    return fmt::format(
        R"(abilities {{ id: "{0}" {1} }}
           entityCommonTemplates {{ id: "{0}" {2} }}
           entityCombatAbilitiesTemplates {{ id: "{0}" abilities_id: "{0}" }}
           troopUpgradePaths {{ id: "{0}" troopIdentity_id: "{0}" combatAbilities_id: "{0}"
                                abilitiesVsEnemyTroops_id: "{0}" {3} }}
           troopIdentities {{ id: "{0}" entityCommon_id: "{0}" {4} }}
           troops {{ id: "{0}" troopUpgradePath_id: "{0}" base_entity {{ hp: 1000 }} {5} }})",
        id, ability, common, line, identity, level);
  }
};

// Of one tile, with 100 health.
struct PlainBuilding {
  std::string_view common = "";
  float threat = 1;
  std::string_view ability = "";  // none

  std::string Named(std::string_view id) const {
    return fmt::format(
        R"(abilities {{ id: "{0}" {1} }}
           entityCommonTemplates {{ id: "{0}" physicalRadius: 0.5 {2} }}
           entityCombatAbilitiesTemplates {{ id: "{0}" abilities_id: "{0}" }}
           buildingUpgradePaths {{ id: "{0}" entityCommon_id: "{0}" }}
           buildings {{ id: "{0}" buildingUpgradePath_id: "{0}" width: 1 height: 1
                        defensiveValue: {3} combatAbilities_id: "{4}" base_entity {{ hp: 100 }} }})",
        id, ability, common, threat, ability.empty() ? "" : id);
  }
};

// "walker", "post" and the wall "brick".
inline std::string PlainUnits() {
  return PlainTroop().Named("walker") + PlainBuilding().Named("post") +
         PlainBuilding{.common = R"(tags: "wall" threat: 3)", .threat = 0}.Named("brick");
}

inline testing::AssertionResult IsNear(Vector3 actual, Vector3 expected, float tolerance = 1e-4f) {
  if (Distance(actual, expected) <= tolerance) return testing::AssertionSuccess();
  return testing::AssertionFailure()
         << "it is " << actual.x << ", " << actual.y << ", " << actual.z;
}

}  // namespace vorn
