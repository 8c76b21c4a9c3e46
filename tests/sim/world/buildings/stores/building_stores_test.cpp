// What buildings hold and give: harvests, loot and mana.
#include <gtest/gtest.h>

#include "model/profile/player_perks.h"
#include "model/profile/user_profile.h"
#include "sim/battle/mana_aware_world_component.h"
#include "sim/battle/setups/world_session.h"
#include "sim/support/test_world.h"
#include "sim/world/buildings/entity_building.h"
#include "sim/world/buildings/stores/entity_health_bars.h"
#include "sim/world/buildings/stores/entity_resource_storage.h"
#include "sim/world/buildings/stores/resource_harvest_entity.h"
#include "sim/world/entity/entity_owner.h"
#include "sim/world/entity/entity_status.h"

namespace vorn {
namespace {

using namespace std::chrono_literals;
using config::ResourceType;

// A gold well that holds up to 100, owned by a user whose stores take 150. The user is also the
// defender's profile, which is set before the well is added.
struct Well : TestWorld {
  // The text goes through fmt, so its own braces are doubled and the single pair takes the rate.
  explicit Well(float perSecond)
      : TestWorld(fmt::format(R"(
          perks {{
            id: "thumbs" [com.tavrin.vorn.config.valueModifierPerk] {{
              perkType: PerkModifierType_HarvestGoldBonus value: 0.25 }} }}
          buildings {{
            id: "well" width: 2 height: 2 base_entity {{ hp: 100 }} productionResourceCap: 100
            productionResource: ResourceType_Gold productionResourcePerSec: {} }})",
                              perSecond)) {
    Setup().players[WorldSetup::DEFENDER_IDX].profile = &user;
    user.resources.capOf = [](ResourceType) { return 150; };
    well = &AddBuilding("well", {20, 20}).Add<ResourceHarvestEntity>();
  }

  UserProfile user{context};
  ResourceHarvestEntity* well;
};

// Amounts are cut down to whole units: 71 s at 0.5 gives 35.5, so 35. The perk adds a quarter
// before the cap applies: 99 s give 49.5, then 61.875, so 61, while 199 s would give 124 and stop
// at 100. In the last case 5 a second comes to 8,500,000,000, more than an int32_t can hold, so
// the cap has to act before the conversion.
TEST(ResourceHarvestEntity, AHarvestCountsWholeSecondsUpToItsCap) {
  const struct {
    float perSecond;
    TimeSpan since;
    bool withPerk, ready;
    int32_t amount;
  } cases[] = {
      {0.5f, 70s, false, false, 35},        {0.5f, 71s, false, true, 35},
      {0.01f, 99s, false, false, 0},        {0.5f, 99'900ms, false, true, 49},
      {0.5f, 99s, true, true, 61},          {0.5f, 199s, true, true, 100},
      {5, 1'700'000'000s, true, true, 100},  // the first of all
  };
  for (const auto& one : cases) {
    Well home(one.perSecond);
    home.context.user = &home.user;
    // The perk is added in every case; the answer given here decides whether its bonus counts.
    home.context.device.resolve = [&](const auto&) { return one.withPerk; };
    home.user.Perks().Add(home.data->GetPerkById("thumbs"));
    // Setting the last harvest back in time stands for the waiting.
    home.well->Harvest(home.now - one.since, 0);
    EXPECT_EQ(home.well->CanHarvest(), one.ready) << one.since.count();
    EXPECT_EQ(home.well->GetResourceAmountForTime(home.now), one.amount) << one.since.count();
  }
}

// Rate 1 with a cap of 100 fills the well within an hour. The first harvest brings 100, the one an
// hour later finds room for only 50 of the store's 150, and the last finds none and is refused.
TEST(ResourceHarvestEntity, ATapCollectsUnlessTheBuildingWorksOrTheStoresAreFull) {
  Well home(1);
  home.well->Entity().Building()->StartBuilding();
  EXPECT_FALSE(home.well->PressedOnCanvasView());
  home.well->Entity().Building()->FinishWork();
  EXPECT_TRUE(home.well->PressedOnCanvasView());
  // No time has passed since the tap before, so there is nothing to collect.
  EXPECT_FALSE(home.well->PressedOnCanvasView());
  EXPECT_EQ(home.user.resources.Get(ResourceType::Gold), 100);

  config::LayoutEntity to;
  home.well->PopulateToLayoutTO(to);
  EXPECT_EQ(to.building->lastHarvestTime, DateTimeToUnixMs(home.now));

  home.now += 1h;
  EXPECT_TRUE(home.well->PressedOnCanvasView());
  home.now += 1h;
  EXPECT_FALSE(home.well->PressedOnCanvasView());
}

// Does something once, within a tick, where the log takes records.
struct InNextTick : TileWorldComponent {
  explicit InNextTick(std::function<void()> toDo) : deed(std::move(toDo)) {}
  void Tick(float) override {
    // The deed is swapped for an empty one before it runs, so later ticks do nothing although the
    // component stays in the world.
    std::exchange(deed, [] {})();
  }
  std::function<void()> deed;
};

// Shares are taken from what is left, not from the first amount: 0.1 of 95 is 9.5, rounded up to
// 10, then 0.2 of the remaining 85 is 17, which makes 27 of 95 in the log. The last 68 complete
// it.
TEST(EntityResourceStorage, LootIsRoundedUpLoggedByThirdsAndNeverMoreThanThereIs) {
  TestWorld field;
  auto& storage = *field.AddBuilding("castle-1", {20, 20}).FindComponent<EntityResourceStorage>();
  EntityOwner& attacker = *field.World().OffensiveOwner();
  std::vector<int32_t> gains;
  const Subscription watching =
      attacker.resourceGained.Subscribe([&](ResourceType, int32_t gain) { gains.push_back(gain); });
  const auto steal = [&](float share) {
    const size_t before = field.World().WorldSession().GetDebugLog().size();
    // The lambda refers to this call's own variables, so the tick that runs it has to follow
    // before steal returns.
    field.World().Add<InNextTick>([&] { storage.TransferResourcePercent(share, attacker); });
    field.Tick();
    const std::string line = field.World().WorldSession().GetDebugLog().substr(before);
    // Cuts off what the session appends from " @" on; an empty line stays empty.
    return line.substr(0, line.find(" @"));
  };

  storage.resources.Set(ResourceType::Gold, 95);
  // Ten of 95 is too little for a line in the log, though the attacker still gets the gold, as the
  // gains show.
  EXPECT_EQ(steal(0.1f), "");
  EXPECT_EQ(steal(0.2f), fmt::format("G{} 27/95", storage.Entity().Id()));
  EXPECT_EQ(steal(1), fmt::format("G{} 95/95", storage.Entity().Id()));
  EXPECT_EQ(steal(1), "");
  // Above 16,777,216 a float holds only even numbers, so a full share worked out in floats would
  // take 16,777,220. The gain must be held to the amount in store.
  storage.resources.Set(ResourceType::Alloy, 16'777'219);  // as a float it is one more
  steal(1);
  EXPECT_EQ(gains, (std::vector{10, 17, 68, 16'777'219}));
}

// Adds up the mana given off in the world, whoever gives it.
struct ManaCount : TileWorldComponent, ManaAwareWorldComponent {
  void GiveOffMana(TileEntity&, int32_t mana) override { total += mana; }
  void RegisterManaAware(ManaAwareEntity&) override {}
  void UnregisterManaAware(ManaAwareEntity&) override {}
  int32_t total = 0;
};

// Five bars of 10,000 health.
struct Keep : TestWorld {
  explicit Keep(bool manaPerBar)
      : TestWorld(R"(buildings {
      id: "keep" width: 2 height: 2 mana: 10 multipleHealthBars: true multipleHealthMana: 3
      base_entity { hp: 50000 } })") {
    // Features and counter are in place before the keep is added, so its components find them from
    // the start.
    SetFeature(ClientFeatureType::AllianceRaidMultipleHealthBars, true);
    SetFeature(ClientFeatureType::ManaPerHealthBar, manaPerBar);
    mana = &World().Add<ManaCount>();
    keep = &AddBuilding("keep", {20, 20});
  }
  int32_t BarsLost() const {
    return keep->FindComponent<EntityHealthBars>()->DestroyedHealthBars();
  }

  ManaCount* mana;
  TileEntity* keep;
};

// With mana per bar, the 3 for a bar come one hit after it is lost: 40003 loses the first, 40002
// pays for it. The drop from there to 50 passes three bar limits but adds only one lost bar. The
// killing hit brings the total to 9. Without the feature nothing comes until the keep dies, and
// then its full 10.
TEST(ManaStorage, ALostBarGivesManaWithTheNextHit) {
  const struct {
    float health;
    int32_t barsLost, mana;
  } steps[] = {{40004, 0, 0}, {40003, 1, 0}, {40002, 1, 3}, {50, 2, 3}, {0, 2, 9}};
  Keep perBar(true), atTheEnd(false);
  // Bars are counted from the health at the start of the battle, so a tick has to pass before the
  // first hit.
  for (Keep* field : {&perBar, &atTheEnd}) field->Tick();
  for (const auto& step : steps) {
    for (Keep* field : {&perBar, &atTheEnd}) {
      field->keep->Status().SetHealth(step.health);
      EXPECT_EQ(field->BarsLost(), step.barsLost) << step.health;
    }
    EXPECT_EQ(perBar.mana->total, step.mana) << step.health;
    EXPECT_EQ(atTheEnd.mana->total, step.health > 0 ? 0 : 10);
  }
}

// At 25000 two bars are already gone when the first tick comes, and they are not counted. 24000 is
// still within the third bar; 15000 passes 20000 and is the first loss that counts.
TEST(EntityHealthBars, DamageFromBeforeTheBattleIsNobodysMerit) {
  Keep field(true);
  field.keep->Status().SetHealth(25000);
  field.Tick();
  field.keep->Status().SetHealth(24000);
  EXPECT_EQ(field.BarsLost(), 0);
  field.keep->Status().SetHealth(15000);
  EXPECT_EQ(field.BarsLost(), 1);
}

}  // namespace
}  // namespace vorn
