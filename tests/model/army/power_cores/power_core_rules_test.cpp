#include "model/army/power_cores/power_core_rules.h"

#include <gtest/gtest.h>

#include "model/context/demo_player.h"
#include "records/config/combat.h"
#include "records/config/entity.h"
#include "records/record.h"
#include "system/files/packaged_resources.h"

namespace vorn {
namespace {

TEST(PowerCoreLists, ShowTheBestFirst) {
  config::GameConfig config;
  const auto addKind = [&](std::string id, int32_t maxLevel, int32_t tier, int32_t expiryTime) {
    config::PowerCoreTemplate& kind = config.powerCores.emplace_back();
    kind.id = std::move(id);
    kind.upgradeLevels.emplace_back().level = maxLevel;
    kind.powerCoreTier = tier;
    kind.expiryTimeInSecs = expiryTime;
  };
  addKind("low", 2, 9, 0);
  addKind("one", 3, 0, 0);
  addKind("two", 3, 0, 0);
  addKind("brief", 3, 1, 60);
  addKind("brief-and-good", 3, 2, 60);
  const GameData game(std::move(config));
  ModelContext context(game);

  struct Core {
    std::string id, kind;
    int32_t level;
  };
  const auto sort = [&](const std::vector<Core>& cores) {
    PowerCoreList list;
    for (const Core& core : cores) {
      model::PowerCoreLevelTO record;
      record.powerCoreId = core.id;
      record.powerCoreTemplateId = core.kind;
      record.powerCoreLevel = core.level;
      list.push_back(std::make_shared<PowerCore>(game, record));
    }
    SortCoresByLevel(context, list);
    std::string ids;
    for (const auto& core : list) ids += core->Id();
    return ids;
  };
  EXPECT_EQ(
      sort({{"e", "low", 2}, {"d", "two", 1}, {"c", "one", 1}, {"b", "one", 1}, {"a", "two", 2}}),
      "abcde");
  const std::vector<Core> brief = {
      {"a", "brief", 3}, {"b", "brief-and-good", 1}, {"c", "brief", 1}};
  EXPECT_EQ(sort(brief), "acb");
  // Among those that expire only the tier counts.
  context.clientFeatures.DebugForceFeatureEnabled(ClientFeatureType::PowerCoresTimeLimited, true);
  EXPECT_EQ(sort(brief), "bac");
}

TEST(PowerCoreSlots, NeedAnArmouryAndTheTroopsLevel) {
  DemoPlayer player;
  const auto* locked = DemoGame().GetTroopById("lum-beacon-1");
  const auto* unlocked = DemoGame().GetTroopById("lum-beacon-2");
  EXPECT_FALSE(HasPowerCoreSlots(player.context, unlocked));
  for (const config::BuildingTemplate& building : DemoGame().buildings) {
    if (building.type == config::BuildingType::Armoury) player.World().Build(building);
  }
  EXPECT_TRUE(HasPowerCoreSlots(player.context, locked));
  EXPECT_FALSE(HasPowerCoreSlotsUnlocked(player.context, locked));
  EXPECT_TRUE(HasPowerCoreSlotsUnlocked(player.context, unlocked));
}

TEST(PowerCoreFigures, CountWhatTheCoreDoes) {
  auto demo = veskel::FromBytes<config::GameConfig>(PackagedResources().Read("gameconfig").value());
  const auto addEffect = [&](std::string id) -> config::EffectTemplate& {
    config::EffectTemplate& effect = demo.effects.emplace_back();
    effect.id = std::move(id);
    return effect;
  };
  const auto addDamage = [&](std::string id, bool additive, float value) -> auto& {
    config::DamageModifierEffect& modifier =
        addEffect(std::move(id)).dmgProductionModifier.Ensure();
    modifier.additive = additive;
    modifier.value = value;
    return modifier;
  };
  addDamage("test-more", false, 1.5);
  addDamage("test-tech", true, 0.25).damageTypes = {"tech"};
  addDamage("test-towers", false, 100).targetTypes = {"tower"};
  addDamage("test-heal", false, 10).direction = config::DamageModifierDirection::HealOnly;
  addEffect("test-share").bonusHealth.Ensure().value = 0.5;
  config::BonusHealthEffect& bonus = addEffect("test-bonus").bonusHealth.Ensure();
  bonus.value = 50;
  bonus.additive = true;
  addEffect("test-speed").speedEffect.Ensure().walkSpeedMulti = 2;
  addEffect("test-casts").speedEffect.Ensure().castSpeedMulti = 2;
  config::PowerCoreTemplate& kind = demo.powerCores.emplace_back();
  kind.id = "test";
  config::PowerCoreLevel& level = kind.upgradeLevels.emplace_back();
  level.level = 1;
  level.abilityDamageMultiplier = 2;
  level.additionalPassiveEffects_id = {"test-more",  "test-tech",  "test-towers", "test-heal",
                                       "test-share", "test-bonus", "test-speed",  "test-casts"};
  const GameData game(std::move(demo));

  DemoPlayer player(game);
  model::PowerCoreLevelsTO to;
  for (const char* line : {"lum-vanguard", "lum-mender"}) {
    model::PowerCoreLevelTO& core = to.levels.emplace_back();
    core.powerCoreTemplateId = "test";
    core.assignedTroopUpgradePathId = line;
  }
  player.user.PowerCores().PopulateFromPowerCoresTO(to);
  const config::TroopTemplate& fighter = *game.GetTroopById("lum-vanguard-1");
  const auto* technique = game.GetTechniqueById("dawn-charge");
  ASSERT_TRUE(technique);
  EXPECT_EQ(DamageMultiplier(player.context, fighter), fighter.damageMultiplier * 3);
  EXPECT_EQ(DamageMultiplier(player.context, fighter, technique), fighter.damageMultiplier + 0.25f);
  EXPECT_EQ(HealthWithCore(player.context, fighter), static_cast<float>(fighter.hp) * 1.5f + 50);
  EXPECT_EQ(SpeedWithCore(player.context, fighter), fighter.troopUpgradePath()->speed * 2);
  const config::TroopTemplate& healer = *game.GetTroopById("lum-mender-1");
  EXPECT_EQ(DamageMultiplier(player.context, healer), healer.damageMultiplier * 20);
  const config::TroopTemplate& other = *game.GetTroopById("lum-beacon-1");
  EXPECT_EQ(DamageMultiplier(player.context, other), other.damageMultiplier);
}

}  // namespace
}  // namespace vorn
