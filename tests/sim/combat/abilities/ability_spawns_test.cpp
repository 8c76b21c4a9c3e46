/*
 * Casts an ability that spawns troops, buildings, a combiner or projectiles, and looks at what
 * appears, where, and with what it is equipped. Summoner builds the config around the fields of a
 * single ability and gathers the spawns by listening to the cast's producer while the cast runs.
 * The positions all follow from the caster's centre at (11, 11) and the post's at (16, 11), five
 * tiles apart along x.
 */
#include "sim/combat/abilities/ability_spawns.h"

#include <gtest/gtest.h>

#include "config/operations/entity_levels.h"
#include "records/support/text_records.h"
#include "sim/combat/abilities/firing_range.h"
#include "sim/combat/entity_minion.h"
#include "sim/combat/entity_projectile.h"
#include "sim/world/buildings/troop_assignable_building.h"

namespace vorn {
namespace {

// The ability "a" has the given fields.
struct Summoner : FiringRange {
  // The first text goes through fmt, so its braces are doubled. The second is appended as it is
  // and has plain ones.
  explicit Summoner(std::string_view fields)
      : FiringRange(fmt::format("abilities {{ id: 'a' {} }}", fields) + R"(
          effects { id: "reach" rangeModifierEffect { multiplyValue: 3 } }
          projectiles { id: "dart" speed: 1 }
          entityCommonTemplates { id: "imp" tags: "ejected" }
          troopIdentities { id: "imp" entityCommon_id: "imp" }
          troopUpgradePaths { id: "imp" troopIdentity_id: "imp" speed: 1 }
          troops { id: "imp" troopUpgradePath_id: "imp" base_entity { hp: 10 } })") {}

  std::vector<TileEntity*> Spawns(CastData& cast) {
    std::vector<TileEntity*> spawns;
    // Listens only for the length of this call, so a spawn that came in a later tick would be
    // missing. It is declared after `spawns`, which it refers to, and so ends before it.
    const Subscription watching = cast.producer->onSpawnedEntity.Subscribe(
        [&](TileEntity& spawn) { spawns.push_back(&spawn); });
    Cast("a", cast);
    return spawns;
  }
  // Puts a space after each id, the last one too, which is why the expected texts end with a
  // space.
  std::string SpawnedIds(CastData& cast) {
    std::string ids;
    for (const TileEntity* spawn : Spawns(cast))
      ids += fmt::format("{} ", GetId(&spawn->Template()));
    return ids;
  }
  const config::CastModifier* Modifier(std::string_view text) {
    // Made in the world's own memory because casts and projectiles hold on to the bare pointer
    // after this returns. Link then connects the ids in the text with the records of the config.
    auto& modifier = World().New<config::CastModifier>(FromText<config::CastModifier>(text));
    veskel::Link(modifier, data->Root());
    return &modifier;
  }
};

// Two tiles towards the post is x = 13, and nine would pass it, so the spawn stops at 16. The
// lateral distance moves it to y = 10. On the target the distance is counted onward from the post:
// 16 + 2 = 18.
TEST(AbilitySpawns, ThePlaceLiesTowardsTheTargetOrIsDrawn) {
  const struct {
    const char* fields;
    std::optional<Vector3> place;
  } cases[] = {
      {"spawnDistance: 2", Vector3{13, 11, 0}},
      {"spawnDistance: 9", Vector3{16, 11, 0}},
      {"spawnDistance: 2 spawnLateralDistance: 1", Vector3{13, 10, 0}},
      {"spawnDistance: 2 tags: AbilityTag_SpawnOnTarget", Vector3{18, 11, 0}},
      {"spawnDistance: 2 tags: AbilityTag_SpawnAnyDir", {}},
  };
  for (const auto& one : cases) {
    Summoner summoner(one.fields);
    summoner.Aim();
    // A second generator in the same state foretells the draws. The braces of Vector3 fix the
    // order, x before y, which parentheses would not.
    TileRandom twin;
    twin.SetState(summoner.World().Random("Test::Peek").GetState());
    const auto drawn = [&] { return 11 + twin.Range(-2.0f, 2.0f); };
    const Vector3 expected = one.place ? *one.place : Vector3{drawn(), drawn(), 0};
    EXPECT_EQ(GenerateSpawnPosition(summoner.AtPost(), summoner.Ability("a")), expected);
    // Equal states afterwards mean that a fixed place draws nothing and a free one exactly twice.
    EXPECT_EQ(summoner.World().Random("Test::Peek").GetState(), twin.GetState()) << one.fields;
  }
}

// The building comes first, then troops, combiner and projectiles, whatever their order in the
// text. Unknown ids are passed over. Records of the other faction are exchanged for their
// counterparts, so vor-marauder-1 appears as lum-vanguard-1. The modifier replaces building and
// troops and leaves the rest, and a chance of 0 prevents none of it.
TEST(AbilitySpawns, TheyComeInTheirOrderInTheCastersFactionEvenIfTheCastMisses) {
  const struct {
    const char* modifier;
    const char* spawns;
  } cases[] = {
      {"", "post lum-vanguard-1 lum-zenith-2-1 dart "},
      {"overrideSpawnTroops_id: ['imp', 'imp'] overrideSpawnBuilding_id: 'mine-1'",
       "mine-1 imp imp lum-zenith-2-1 dart "},
  };
  for (const auto& one : cases) {
    Summoner summoner(R"(chance: 0 spawnDistance: 3 spawnProjectiles_id: ["dart", "unknown"]
        spawnCombiner_id: "vor-nadir-2-1" spawnTroops_id: ["unknown", "vor-marauder-1"]
        spawnBuilding_id: "post")");
    CastData& cast = summoner.AtPost();
    cast.modifier = summoner.Modifier(one.modifier);
    EXPECT_EQ(summoner.SpawnedIds(cast), one.spawns);
  }
}

TEST(AbilitySpawns, ATroopGetsTheCastersSideTargetAndPace) {
  Summoner summoner("spawnTroops_id: 'imp' spawnDistance: 1 spawnedTroopEffects_id: 'reach'");
  summoner.features.Minion_Distance = 3;
  summoner.Aim();
  // An unusual rate, so that a spawn which kept its default would be noticed.
  summoner.Caster().tickRate = 0.5f;
  const TileEntity& imp = *summoner.Spawns(summoner.AtPost()).at(0);
  EXPECT_EQ(&imp.Owner(), &summoner.Caster().Owner());
  EXPECT_EQ(imp.TargetEntity(), &summoner.Post());
  EXPECT_EQ(imp.tickRate, 0.5f);
  EXPECT_EQ(imp.Abilities().rangeMultiplier, 3);
  // As one that is ejected, it is thrown from there towards the target.
  EXPECT_EQ(imp.FindComponent<EntityMinion>()->Origin(), (Vector3{12, 11, 0}));
  EXPECT_EQ(imp.CenterPosition(), (Vector3{14, 11, 0}));
}

// Despite the field's name the spawns keep a multiplier of 1, and it is the post that gets
// "reach". It shows 3 there, the effect applied a single time, although two things were spawned.
TEST(AbilitySpawns, AModifiersPassiveEffectsGoToTheCastsTargetButNotForABuilding) {
  Summoner summoner("spawnBuilding_id: 'post' spawnTroops_id: 'imp' spawnDistance: 3");
  CastData& cast = summoner.AtPost();
  cast.modifier = summoner.Modifier("troopSpawnPassiveEffects_id: 'reach'");
  for (const TileEntity* spawn : summoner.Spawns(cast)) {
    EXPECT_EQ(spawn->Abilities().rangeMultiplier, 1);
  }
  EXPECT_EQ(summoner.Post().Abilities().rangeMultiplier, 3);
}

TEST(AbilitySpawns, AnOutpostSendsOutItsTroop) {
  Summoner summoner("spawnSpecial: true");
  TileEntity& building = summoner.AddBuilding("outpost-1", {20, 20});
  auto& outpost = *building.FindComponent<TroopAssignableBuilding>();
  EXPECT_EQ(summoner.SpawnedIds(CastData::CreateSelfCast(building)), "");
  // A cast without an assigned troop must not mark the outpost as used, or the second cast would
  // send out nobody.
  EXPECT_FALSE(outpost.TroopSpawned());

  outpost.SetAssignedTroop(summoner.data->GetTroopById("imp"));
  EXPECT_EQ(summoner.SpawnedIds(CastData::CreateSelfCast(building)), "imp ");
  EXPECT_TRUE(outpost.TroopSpawned());
}

// The height goes into z, and one tile from the caster gives (12, 11, 2). The dart carries the
// cast's modifier itself, not a copy, so the modifier must live as long as the dart does.
TEST(AbilitySpawns, ProjectilesBelongToTheirCasterAndMayDistractTheirTarget) {
  Summoner summoner(R"(spawnProjectiles_id: ["dart", "dart"] spawnDistance: 1 projectileHeight: 2
      tags: AbilityTag_DistractsTarget)");
  summoner.Aim();
  CastData& cast = summoner.AtPost();
  cast.modifier = summoner.Modifier("damageMultiplier: 2");
  const TileEntity& dart = *summoner.Spawns(cast).at(1);
  EXPECT_EQ(dart.parentEntity, &summoner.Caster());
  EXPECT_EQ(dart.TargetEntity(), &summoner.Post());
  EXPECT_EQ(dart.CastingModifier(), cast.modifier);
  EXPECT_EQ(EntityProjectile::Of(dart)->shotCount, 2);
  EXPECT_EQ(EntityProjectile::Of(dart)->SpawnPosition(), (Vector3{12, 11, 2}));
  // The post had no part in the cast but as its target; the tag turns it against the caster.
  EXPECT_EQ(summoner.Post().TargetEntity(), &summoner.Caster());
}

}  // namespace
}  // namespace vorn
