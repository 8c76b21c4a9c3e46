#include "model/army/power_cores/power_core.h"

#include <gtest/gtest.h>

#include <sstream>

#include "config/game_data.h"
#include "model/context/model_context.h"
#include "records/config/combat.h"
#include "records/config/entity.h"

namespace vorn {
namespace {

using config::ResourceType;

config::PowerCoreLevel& AddLevel(config::PowerCoreTemplate& core, int32_t level, int32_t xpRequired,
                                 ResourceType currency = ResourceType::NA, int32_t cost = 0) {
  config::PowerCoreLevel& added = core.upgradeLevels.emplace_back();
  added.level = level;
  added.xpRequired = xpRequired;
  if (cost > 0) {
    added.costs.emplace_back().type = currency;
    added.costs.back().amount = cost;
  }
  return added;
}

TEST(PowerCore, PaysForTheShareOfEachLevelThatItGains) {
  config::GameConfig game;
  config::PowerCoreTemplate& kind = game.powerCores.emplace_back();
  kind.id = "core";
  AddLevel(kind, 1, 0);
  AddLevel(kind, 2, 50, ResourceType::Gold, 100);
  AddLevel(kind, 3, 100, ResourceType::Gold, 1000);
  AddLevel(kind, 4, 200, ResourceType::Gold, 2000);
  AddLevel(kind, 5, 0, ResourceType::Premium, 7);  // comes with the level before
  const GameData data(std::move(game));

  struct Case {
    int32_t level, xp, added;
    std::string_view expected;  // level and experience afterwards, costs
  };
  const Case cases[] = {
      {2, 0, 0, "2+0 Gold:0"},
      {2, 0, 40, "2+40 Gold:400"},
      {2, 0, 100, "3+0 Gold:1000"},
      {2, 60, 40, "3+0 Gold:400"},
      {2, 60, 140, "3+100 Gold:1400"},
      {2, 130, 10, "3+40 Gold:400"},  // more than the level takes, since it was made cheaper
      {1, 0, 5000, "5+0 Gold:3100 Premium:7"},
      {5, 0, 100, "0+0"},  // nothing to reach
      {9, 0, 100, "0+0"},
  };
  for (const Case& each : cases) {
    model::PowerCoreLevelTO record;
    record.powerCoreTemplateId = "core";
    record.powerCoreLevel = each.level;
    record.currentXp = each.xp;
    PowerCore core(data, record);
    const PowerCore::XPGain gain = core.GetCostsToAddXP(each.added);
    std::ostringstream result;
    result << gain.newLevel << '+' << gain.newXP;
    for (const config::Resource& cost : gain.costs) {
      result << ' ' << Name(cost.type) << ':' << cost.amount;
    }
    EXPECT_EQ(result.str(), each.expected) << each.level << "+" << each.xp << "+" << each.added;

    core.AddXP(each.added);
    EXPECT_EQ(core.LevelTO().powerCoreLevel, gain.newLevel > 0 ? gain.newLevel : each.level);
    EXPECT_EQ(core.LevelTO().currentXp, gain.newLevel > 0 ? gain.newXP : each.xp);
  }
}

TEST(PowerCore, GivesItsCarrierEffectsOfItsOwn) {
  config::GameConfig game;
  config::EffectTemplate& burning = game.effects.emplace_back();
  burning.id = "burning";
  burning.effectTime.Ensure().min = 2;
  burning.tickingEffect.Ensure().damage.Ensure().max = 10;
  config::PowerCoreTemplate& kind = game.powerCores.emplace_back();
  kind.id = "core";
  AddLevel(kind, 1, 0).additionalPassiveEffects_id = {"burning", "no-effect"};
  config::PowerCoreLevel& stronger = AddLevel(kind, 2, 100);
  stronger.additionalPassiveEffectDurationMultiplier = 1.5;
  stronger.additionalPassiveEffectDamageMultiplier = 3;
  const GameData data(std::move(game));

  PowerCore core(data, "core", 1);
  const PowerCore twin(data, "core", 1);
  ASSERT_EQ(core.PassiveEffects().size(), 1u);
  const config::EffectTemplate* first = core.PassiveEffects()[0];
  EXPECT_EQ(first, core.PassiveEffects()[0]);
  EXPECT_NE(first, twin.PassiveEffects()[0]);
  EXPECT_EQ(first->effectTime->min, 2);

  core.AddXP(100);
  ASSERT_EQ(core.PassiveEffects().size(), 1u);
  const config::EffectTemplate* second = core.PassiveEffects()[0];
  EXPECT_EQ(second->effectTime->min, 3);
  EXPECT_EQ(second->tickingEffect->damage->max, 30);
  EXPECT_EQ(first->tickingEffect->damage->max, 10);  // may still be at work

  EXPECT_TRUE(PowerCore(data, "core", 7).PassiveEffects().empty());
  EXPECT_TRUE(PowerCore(data, "no-core", 1).PassiveEffects().empty());
}

TEST(PowerCore, ExpiresSomeTimeAfterItWasFirstCarried) {
  config::GameConfig game;
  for (const auto& [id, time] : {std::pair("brief", 60), std::pair("lasting", 0)}) {
    game.powerCores.emplace_back().id = id;
    game.powerCores.back().expiryTimeInSecs = time;
  }
  const GameData data(std::move(game));
  ModelContext context(data);
  DateTime now = UnixSecondsToDateTime(1'700'000'000);
  context.now = [&] { return now; };
  PowerCore brief(data, "brief", 1);
  PowerCore lasting(data, "lasting", 1);

  brief.StartExpiryTime(context);
  EXPECT_EQ(brief.LevelTO().expirationTime, 0);  // cores don't expire in this game yet
  context.clientFeatures.DebugForceFeatureEnabled(ClientFeatureType::PowerCoresTimeLimited, true);
  for (PowerCore* core : {&brief, &lasting}) core->StartExpiryTime(context);
  now += std::chrono::seconds(60);
  brief.StartExpiryTime(context);
  EXPECT_FALSE(brief.HasLimitedTimeExpired(context));
  now += TimeSpan(1);
  EXPECT_TRUE(brief.HasLimitedTimeExpired(context));
  EXPECT_FALSE(lasting.HasLimitedTimeExpired(context));
}

}  // namespace
}  // namespace vorn
