// All of combat at once: two squads and a base of the demo game fight it out, with techniques,
// boosts, power cores and a combiner, and without a referee.
#include <fmt/format.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <set>
#include <string>
#include <vector>

#include "model/army/power_cores/power_core.h"
#include "records/config/entity.h"
#include "records/config/meta.h"
#include "records/record.h"
#include "sim/battle/setups/world_session.h"
#include "sim/battle/world_attacker_state.h"
#include "sim/combat/abilities/cast_data.h"
#include "sim/combat/battle_boosts.h"
#include "sim/combat/effects/entity_effects.h"
#include "sim/combat/entity_technique.h"
#include "sim/support/test_world.h"
#include "sim/world/buildings/entity_power_core.h"
#include "sim/world/entity/entity_owner.h"
#include "sim/world/tile_task.h"
#include "sim/world/world_entities.h"

namespace vorn {
namespace {

// `powerCore` stays null for whoever carries none; Equip() then does nothing.
struct Placed {
  const char* id;
  Vector2 at;
  const char* powerCore = nullptr;
};

constexpr Placed kBase[] = {
    {"vault-1", {6, 13}},  // keeps the courier standing within reach of the next
    {"mortar-1", {9, 7}},
    {"mortar-1", {12, 8}},
    {"mine-1", {15, 22}},
    {"sleeper-1", {18, 16}},
    {"bolt-tower-2", {19, 21}, "keystone"},
    {"arc-coil-2", {19, 25}, "spyglass"},
    {"chill-lamp-1", {22, 19}},
    {"relay-1", {23, 22}},
    {"flak-nest-1", {22, 25}},
    {"mana-well-1", {26, 26}},
    {"mortar-1", {26, 21}},
    {"castle-2", {30, 21}},
};
constexpr Placed kGarrison[] = {
    {"vor-marauder-1", {17, 22}}, {"vor-cinder-1", {18, 24}}, {"vor-shade-1", {18, 20}},
    {"vor-stitcher-1", {21, 23}}, {"vor-corvid-1", {10, 23}}, {"vor-broodwright-1", {22, 28}},
};
constexpr Placed kAttackers[] = {
    {"lum-vanguard-2", {8, 22}, "second-chance"},
    {"lum-prism-1", {8, 24}, "red-thirst"},
    {"lum-courier-2", {7, 17}, "mentor"},
    {"lum-rampart-1", {7, 23}},
    {"lum-kestrel-1", {6, 26}},
    {"lum-mender-2", {5, 22}},
    {"lum-lampwright-1", {5, 24}},
};

class DemoFight : public TestWorld {
 public:
  // The subscription has to come before the first entity is added, or Watch() would miss the base
  // and both squads. It captures `this`, so a fight must stay where it was constructed.
  DemoFight() {
    features.Battle_DefendersStartWithTechnique = false;  // the script says when
    World().Add<WorldAttackerState>();
    onAdded_ = World().Entities().added.Subscribe([this](TileEntity& entity) { Watch(entity); });
    for (const Placed& it : kBase) Equip(AddBuilding(it.id, it.at), it);
    for (const Placed& it : kGarrison) Equip(AddTroop(it.id, it.at, Side::Defender), it);
    for (const Placed& it : kAttackers) Equip(AddTroop(it.id, it.at), it);
  }

  // False if both sides still stand after five minutes.
  bool FightItOut() {
    // The script runs as a task of the attacker's entity, beside the fight and in the same ticks.
    World().TaskRunner().Start(World().OffensiveOwner()->Entity(), Script());
    return TickUntil(
        [&] {
          // The attackers are already placed by the constructor; otherwise a troop count of 0
          // would end the fight at once.
          return World().OffensiveOwner()->TroopCount() == 0 ||
                 World().Entities().FindCastle()->IsRemoved();
        },
        3000);
  }

  std::set<std::string> projectilesSeen;
  // May hold a null pointer, since an effect can be made in code without a template. The templates
  // belong to the world's data, so the pointers are good as long as the fight exists.
  std::set<const config::EffectTemplate*> effectsSeen;

 private:
  // The waits add up: after the two techniques at the start, things happen at 5, 12 and 16. Each
  // technique needs its troop still alive at that moment, so changes to the placements or to the
  // balance of the game can upset the script.
  TickRoutine Script() {
    UseTechnique("vor-shade-1", {10, 24});
    UseTechnique("lum-vanguard-2", {17, 22});
    co_yield 5.0f;
    UseTechnique("lum-courier-2", {18, 22});
    co_yield 7.0f;
    UseTechnique("lum-mender-2", {14, 22});
    Boost("lullaby", {18, 23});
    co_yield 4.0f;
    Boost("blackout", {23, 22});
    Boost("false-dawn", {16, 27});
    Add(data->GetCombinerLevelTemplateById("lum-zenith-2-1"), {12, 22}, Side::Attacker);
  }

  void Equip(TileEntity& entity, const Placed& placed) {
    if (!placed.powerCore) return;
    const auto core = std::make_shared<PowerCore>(*data, placed.powerCore, 1);
    entity.AddComponent(*EntityPowerCore::CreateComponentFromPowerCore(entity, core));
  }

  // Effects an entity already bears when it is added raise no further event and are read from its
  // list; later ones arrive through the subscription. Projectiles are entities too, so they are
  // noticed here as they appear.
  void Watch(TileEntity& entity) {
    if (entity.TemplateAsProjectile()) projectilesSeen.insert(entity.TemplateAsProjectile()->id);
    for (const EntityEffect* passive : entity.Effects().List()) {
      effectsSeen.insert(passive->EffectTemplate());
    }
    watching_.push_back(entity.Effects().effectAdded.Subscribe(
        [this](EntityEffect& effect) { effectsSeen.insert(effect.EffectTemplate()); }));
  }

  void UseTechnique(std::string_view troopId, Vector2 at) {
    const auto& all = World().Entities().All();
    const auto troop = std::find_if(all.begin(), all.end(), [&](const TileEntity* entity) {
      return entity->TemplateAsTroop() && entity->TemplateAsTroop()->id == troopId;
    });
    // ASSERT_NE returns from this function alone, and the script carries on. It could not stand in
    // Script() itself, because a coroutine may not contain a plain return.
    ASSERT_NE(troop, all.end()) << troopId << " has fallen already";
    (*troop)->Technique()->StartTechnique(at.x, at.y);
  }

  // The attacker's own entity is both producer and target of the cast; the place comes from `at`.
  void Boost(std::string_view id, Vector2 at) {
    TileEntity& caster = World().OffensiveOwner()->Entity();
    CastBattleBoost(CastData::Create(caster, &caster, ToVector3(at)), *data->GetBoostById(id));
  }

  Subscription onAdded_;
  std::vector<Subscription> watching_;
};

// Each is a record within EffectTemplate.
std::vector<std::string_view> KindsOfEffects() {
  std::vector<std::string_view> kinds;
  for (const veskel::Field& field : config::EffectTemplate::kType.fields) {
    // Tells the kinds from the template's other fields by form and number: records numbered from
    // 100 on. A new kind numbered that way is demanded by the test without any change here.
    const bool isKind = field.form == veskel::Form::Record && field.number >= 100;
    if (isKind && field.name != "bombRunnerEffect") kinds.push_back(field.name);  // does nothing
  }
  return kinds;
}

TEST(DemoFight, EveryKindOfEffectAndEveryProjectileComesIntoPlay) {
  DemoFight fight;
  EXPECT_TRUE(fight.FightItOut());

  for (const config::ProjectileTemplate& projectile : fight.data->projectiles) {
    EXPECT_TRUE(fight.projectilesSeen.contains(projectile.id)) << projectile.id;
  }
  // One long text of all templates seen. The set is ordered by address, so the order of the text
  // may differ between runs, which does not matter to a search.
  std::string seen;
  for (const config::EffectTemplate* effect : fight.effectsSeen) {
    if (effect) seen += veskel::ToJson(*effect);
  }
  for (const std::string_view kind : KindsOfEffects()) {
    // The quotes make the whole name match: "sleep" in quotes is not found within
    // "sleepingGuardEffect".
    EXPECT_NE(seen.find(fmt::format("\"{}\"", kind)), seen.npos) << kind;
  }
}

TEST(DemoFight, GoesTheSameWayEachTime) {
  // Both worlds exist before either fights, so state shared between them could show up as a
  // difference. The results of FightItOut() are not needed: even a fight that ran out of time must
  // do so identically.
  DemoFight first, second;
  first.FightItOut();
  second.FightItOut();
  EXPECT_EQ(first.World().TickNumber(), second.World().TickNumber());
  EXPECT_EQ(first.World().WorldSession().GetDebugLog(),
            second.World().WorldSession().GetDebugLog());
}

// Its text promises up to four towers.
TEST(DemoBoosts, ABlackoutReachesFourTowersAndNoMore) {
  for (const char* base : {"kiln-yard", "ring-keep", "toll-bridge", "raid-harbour"}) {
    TestWorld field;
    for (const auto& entity : field.data->GetCampaignLevelById(base)->layout->entities) {
      // A layout also names entities that are not buildings; those are left out.
      if (field.data->GetBuildingById(entity.entityId)) {
        field.AddBuilding(entity.entityId, {entity.x, entity.y});
      }
    }
    TileEntity& caster = field.World().OffensiveOwner()->Entity();
    size_t most = 0;
    // Tries 44 by 44 whole-tile points, 1936 for each base, and keeps the largest number of
    // targets found.
    for (float x = 0; x < 44; ++x) {
      for (float y = 0; y < 44; ++y) {
        CastData cast;
        cast.producer = cast.target = &caster;
        cast.targetPosition = {x, y, 0};
        const config::BattleBoost& blackout = *field.data->GetBoostById("blackout");
        most = std::max(most, FindEligibleBoostTargets(cast, blackout).size());
      }
    }
    // Equality checks both sides of the promise: no point yields a fifth tower, and every base has
    // at least one point that yields four.
    EXPECT_EQ(most, 4u) << base;
  }
}

}  // namespace
}  // namespace vorn
