/*
 * Checks that the questions asked of a generic entity pointer reach the right record for
 * buildings, troops, combiner levels and projectiles. One shared config holds an entity of each
 * kind, and the tests either query it as it is or first break a link, add a description or add
 * variants. Buildings, troops and combiners get their common data through their line or identity,
 * while a projectile has none. Changes must go into the GameConfig before a GameData is made from
 * it, since the queries read the GameData.
 */
#include "config/entities/entity_common.h"

#include <gtest/gtest.h>

#include "config/entities/small_config.h"

namespace vorn {
namespace {

// One entity of each kind, all with something to tell.
config::GameConfig OneOfEachKind() {
  config::GameConfig game;
  for (const char* id : {"tower", "scout", "titan"}) {
    config::EntityCommonTemplate& common = Add(game.entityCommonTemplates, id);
    common.name = "name-" + common.id;
    common.description = "about-" + common.id;
    common.tags = {common.id};
    common.threat = 3;
    // Zero differs from the 1 that is expected where no common record is found, so a configured 0
    // can be told from a missing value.
    common.physicalRadius = 0;
    common.projectileTargetHeight = 2;
    common.soundKey = common.id;
  }
  for (const char* id : {"tower-1", "tower", "scout", "titan", "shell"}) {
    // Each ability list holds one ability with the id of the list, so the id of the first ability
    // tells which list was used.
    const std::string ability = Add(game.abilities, id).id;
    Add(game.entityCombatAbilitiesTemplates, id).abilities_id = {ability};
  }

  config::BuildingUpgradePath& towers = Add(game.buildingUpgradePaths, "tower");
  towers.entityCommon_id = "tower";
  AddBuilding(game, "tower", 1).combatAbilities_id = "tower-1";
  // Level 2 gets no abilities of its own. The list named "tower" exists, yet it must not be picked
  // up through the id of the line.
  AddBuilding(game, "tower", 2);

  config::TroopUpgradePath& scouts = AddTroopLine(game, "scout");
  scouts.combatAbilities_id = "scout";
  scouts.speed = 4;
  AddTroop(game, "scout", 1);

  config::CombinerIdentity& titan = Add(game.combinerIdentities, "titan");
  titan.entityCommon_id = titan.combatAbilities_id = "titan";
  titan.speed = 5;
  Add(game.combinerLevelTemplates, "titan-1").combiner_id = "titan";

  config::ProjectileTemplate& shell = Add(game.projectiles, "shell");
  shell.combatAbilities_id = shell.soundKey = "shell";
  shell.speed = 6;
  // A projectile's own threat is not what GetThreat reports: the table expects 0 for the shell,
  // not 7.
  shell.threat = 7;
  return game;
}

TEST(EntityCommon, IsFoundForEveryKindOfEntity) {
  const GameData data(OneOfEachKind());
  const struct {
    const config::EntityTemplate* entity;
    const char* name;
    const char* sound;
    float threat, radius, targetHeight, speed;
    const char* ability;
  } cases[] = {
      {&data.buildings[0], "name-tower", "tower", 3, 0, 2, 0, "tower-1"},
      {&data.buildings[1], "name-tower", "tower", 3, 0, 2, 0, "none"},  // abilities by level
      {&data.troops[0], "name-scout", "scout", 3, 0, 2, 4, "scout"},
      {&data.combinerLevelTemplates[0], "name-titan", "titan", 3, 0, 2, 5, "titan"},
      {&data.projectiles[0], "", "shell", 0, 1, 1, 6, "shell"},
      {nullptr, "", "", 0, 1, 1, 0, "none"},
  };
  for (const auto& expected : cases) {
    SCOPED_TRACE(expected.name);
    const config::EntityTemplate* entity = expected.entity;
    EXPECT_EQ(GetName(entity), expected.name);
    EXPECT_EQ(GetSoundKey(entity), expected.sound);
    // The expected name doubles as a flag: the entities that have a common record are also the
    // ones tagged with their sound key.
    EXPECT_EQ(HasTag(entity, expected.sound), *expected.name != '\0');
    EXPECT_EQ(GetThreat(entity), expected.threat);
    EXPECT_EQ(GetPhysicalRadius(entity), expected.radius);
    EXPECT_EQ(GetProjectileTargetHeight(entity), expected.targetHeight);
    EXPECT_EQ(GetSpeed(entity), expected.speed);
    const AbilityList abilities = GetAbilities(entity);
    // The list can be empty, as for level 2 of the tower, so it is checked before its first
    // element is read.
    EXPECT_EQ(abilities.empty() ? "none" : IdOf(abilities[0]), expected.ability);
  }
}

TEST(EntityCommon, MissesWhatABrokenLinkLeadsTo) {
  config::GameConfig game = OneOfEachKind();
  game.troops[0].troopUpgradePath_id = "gone";
  game.buildings[0].buildingUpgradePath_id = "gone";
  game.combinerLevelTemplates[0].combiner_id = "gone";
  const GameData data(std::move(game));
  // The casts give the three pointers one common type, without which the braced list could not be
  // deduced.
  for (const config::EntityTemplate* entity :
       {static_cast<const config::EntityTemplate*>(&data.troops[0]),
        static_cast<const config::EntityTemplate*>(&data.buildings[0]),
        static_cast<const config::EntityTemplate*>(&data.combinerLevelTemplates[0])}) {
    EXPECT_EQ(GetCommon(entity), nullptr);
    EXPECT_EQ(GetPhysicalRadius(entity), 1);
    EXPECT_EQ(GetSpeed(entity), 0);
    EXPECT_EQ(GetBaseDmgStat(entity), nullptr);
  }
}

TEST(EntityCommon, PrefersTheDescriptionOfTheLine) {
  config::GameConfig game = OneOfEachKind();
  // The temporary GameData lives until the comparison is done. It is built anew for each line
  // because game changes in between.
  EXPECT_EQ(GetDescription(&GameData(game).troops[0]), "about-scout");
  EXPECT_EQ(GetDescription(&GameData(game).buildings[0]), "about-tower");
  game.troopIdentities[0].description = game.buildingUpgradePaths[0].description = "own";
  EXPECT_EQ(GetDescription(&GameData(game).troops[0]), "own");
  EXPECT_EQ(GetDescription(&GameData(game).buildings[0]), "own");
}

TEST(EntityCommon, AVariantReplacesTheListsOfItsBuilding) {
  config::GameConfig game = OneOfEachKind();
  // A variant that matches by name replaces the building's list even with an empty one, so "Idle"
  // has no abilities. Names are case-sensitive: "frost" matches no variant and leaves the
  // building's own "tower-1".
  game.buildings[0].variants.resize(2);
  game.buildings[0].variants[0].name = "Frost";
  game.buildings[0].variants[0].abilities_id = {"scout"};
  game.buildings[0].variants[1].name = "Idle";
  const GameData data(std::move(game));
  const config::EntityTemplate* tower = &data.buildings[0];
  EXPECT_EQ(IdOf(GetAbilities(tower, "Frost")[0]), "scout");
  EXPECT_TRUE(GetAbilities(tower, "Idle").empty());
  EXPECT_EQ(IdOf(GetAbilities(tower, "frost")[0]), "tower-1");
}

}  // namespace
}  // namespace vorn
