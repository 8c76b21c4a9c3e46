/*
 * Builds the records of a small battle from text: the game's config, a base of two buildings, and
 * a request that replays an attack on it. The three fit together by id, so a troop, building or
 * technique renamed in the config must be renamed in the base and the request too. The recording
 * stops without an end, which a test adds with EndAt at the tick it wants.
 */
#include "sim/support/small_battle.h"

namespace vorn {

// `globals` lands inside the globals block, whose closing brace opens the next literal, so it
// takes bare fields; `more` comes after the last record and takes whole records. A troop finds its
// attack through a chain of ids: t.gun, l.gun, k.gun, a.shot, p.shell. The shot has no damage of
// its own, as the shell carries the 40, so the tower's 300 hp last for eight shells if nothing
// else hits it. The 10 mana at the start cover the 4 that q.strike costs.
config::GameConfig SmallConfig(const std::string& more, const std::string& globals) {
  return FromText<config::GameConfig>("globals { defaultCanvasLayout_id: 'map' " + globals + R"(}
    battleConfig { battleConfigVersion: 1 battleSecondsGiven: 180 startingMana: 10
                   stagedDestructionInterval: 0.3 }
    canvasLayouts { id: "map" width: 40 height: 40
                    landingZones { bounds { min { x: 41 y: 4 } size { x: 2 y: 12 } } } }
    factionConfigs { id: "lum" rivalFaction_id: "vor" }
    factionConfigs { id: "vor" rivalFaction_id: "lum" }
    entityCommonTemplates { id: "c.unit" physicalRadius: 0.4 }
    entityCommonTemplates { id: "c.castle" physicalRadius: 1.4 tags: "castle" }
    entityCommonTemplates { id: "c.tower" physicalRadius: 0.9 }
    entityCombatAbilitiesTemplates { id: "k.mel" abilities_id: "a.hit" }
    entityCombatAbilitiesTemplates { id: "k.gun" abilities_id: "a.shot" }
    entityCombatAbilitiesTemplates { id: "k.tower" abilities_id: "a.bolt" }
    effects { id: "e.burn" effectTime { min: 2 max: 2 } stackKey: "burn" stacks: 1
              tickingEffect { intervalSeconds: 0.5 damage { min: 5 max: 5 } } }
    projectiles { id: "p.shell" speed: 8 payloadDamage { min: 40 max: 40 } }
    abilities { id: "a.hit" range { max: 0.8 } castTime: 0.3 postCastTime: 0.3
                damage { min: 50 max: 60 } effects_id: "e.burn" }
    abilities { id: "a.shot" range { max: 5 } castTime: 0.2 cooldown: 1
                spawnProjectiles_id: "p.shell" }
    abilities { id: "a.bolt" range { max: 6 } cooldown: 1 damage { min: 20 max: 20 } }
    abilities { id: "a.strike" areaRange { max: 2 } damage { min: 120 max: 120 } }
    techniques { id: "q.strike" abilityToCast_id: "a.strike" techniqueCost: 4
                 [com.tavrin.vorn.config.techniqueHealer] { maxNumCasts: 1 } }
    buildingUpgradePaths { id: "u.castle" entityCommon_id: "c.castle" }
    buildingUpgradePaths { id: "u.tower" entityCommon_id: "c.tower" }
    buildings { id: "b.castle" base_entity { hp: 600 level: 1 } type: BuildingType_Castle
                width: 3 height: 3 defensiveValue: 1 mana: 5 xpReward: 30
                buildingUpgradePath_id: "u.castle" }
    buildings { id: "b.tower" base_entity { hp: 300 level: 1 } type: BuildingType_Default
                width: 2 height: 2 defensiveValue: 4 mana: 3 xpReward: 10
                buildingUpgradePath_id: "u.tower" combatAbilities_id: "k.tower" }
    troopIdentities { id: "i.unit" entityCommon_id: "c.unit" faction_id: "lum" }
    troopUpgradePaths { id: "l.mel" speed: 2.5 troopIdentity_id: "i.unit"
                        combatAbilities_id: "k.mel" }
    troopUpgradePaths { id: "l.gun" speed: 2 troopIdentity_id: "i.unit"
                        combatAbilities_id: "k.gun" techniques_id: "q.strike" }
    troops { id: "t.mel" base_entity { hp: 800 level: 1 } troopUpgradePath_id: "l.mel" }
    troops { id: "t.gun" base_entity { hp: 500 level: 1 } troopUpgradePath_id: "l.gun" }
    shuttleTemplates { id: "s1" numSlots: 4 }
  )" + more);
}

// Only entities, without the layout around them, so that it can be put inside any layout block.
// The castle covers x 26 to 29 and the tower x 31 to 33, so they don't overlap.
const std::string kSmallBase = R"(
  entities { type: LayoutEntityType_Building id: 1 entityId: "b.castle" x: 26 y: 8 building {} }
  entities { type: LayoutEntityType_Building id: 2 entityId: "b.tower" x: 31 y: 12 building {} })";

// For the end of the inputs in SmallRequest, whose last one is at tick 100; an earlier tick would
// put the end before the strike.
model::PlayerInputTO EndAt(uint32_t tick) {
  return FromText<model::PlayerInputTO>("type: Type_Ended tickNumber: " + std::to_string(tick));
}

// The inputs stand in the order of their ticks. The strike is the gunner's, since only l.gun lists
// q.strike, and it aims at the tower's position in kSmallBase, {31, 12}. It does 120 damage, less
// than the tower's 300 hp, so shots have to do the rest.
validator::ReqValidateBattle SmallRequest() {
  return FromText<validator::ReqValidateBattle>("villageLayout {" + kSmallBase + R"(}
    battleResult {
      timestamp: 1700000000000 attackerFaction: "lum" defenderFaction: "vor"
      replay {
        troops { troopConfigId: "t.mel" shuttleId: "s1" techniqueLevel: 1 }
        troops { troopConfigId: "t.gun" shuttleId: "s1" techniqueLevel: 1 }
        inputs { type: Type_DeployTroop tickNumber: 40 deployTroop { x: 38 y: 6 troopId: "t.mel" } }
        inputs { type: Type_DeployTroop tickNumber: 45 deployTroop { x: 38 y: 10 troopId: "t.gun" } }
        inputs { type: Type_UnitTechnique tickNumber: 100
                 unitTechnique { troopId: "t.gun" x: 31 y: 12 techniqueId: "q.strike" } }
      }
    })");
}

}  // namespace vorn
