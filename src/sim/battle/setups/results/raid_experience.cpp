/*
 * Adds up the experience that a raid base pays. For each building with a reward, BuildingXp gets
 * the health before the battle and the entity if it still stands, and pays the whole reward for a
 * fall or a share for each health bar. It carries bar counts from one building to the next, so a
 * single instance has to see the base in layout order. CalculateRemainingXp makes a separate sum
 * over the buildings staged for destruction, which the final sum can subtract.
 */
#include "sim/battle/setups/results/raid_experience.h"

#include <algorithm>

#include "config/game_data.h"
#include "foundation/math/rounding.h"
#include "sim/battle/battle_director.h"
#include "sim/battle/setups/results/building_health.h"
#include "sim/battle/setups/world_setup.h"
#include "sim/world/buildings/stores/entity_health_bars.h"
#include "sim/world/world_entities.h"

namespace vorn {
namespace {

bool GivesXp(const config::BuildingTemplate* building) {
  return building && building->xpReward > 0 && building->hp > 0;
}

int32_t DestroyedHealthBars(const TileEntity& entity) {
  const auto* bars = entity.FindComponent<EntityHealthBars>();
  return bars ? bars->DestroyedHealthBars() : 0;
}

// Goes through the buildings in the order of the layout. One that is too weak for bars of its own
// is counted with those of the last one that had some, as the server expects.
class BuildingXp {
 public:
  explicit BuildingXp(const TileWorld& world)
      : healthPerBar_(world.Data().Globals().raidGlobalHPDisplayDivisor),
        payPerBar_(world.IsFeatureEnabled(ClientFeatureType::GiveXpPerHeatlhBar)) {}

  // `survivor` is null for a building that fell.
  int64_t Next(const config::BuildingTemplate& building, float startingHealth,
               const TileEntity* survivor) {
    // Whole bars only: 2500 hp at 1000 per bar makes 2. A building of exactly 1000 keeps the count
    // of an earlier one. This comes before the early returns, so a building that pays nothing
    // still sets the count for those after it.
    if (building.hp > healthPerBar_) {
      maxHealthBars_ = healthPerBar_ > 0 ? building.hp / healthPerBar_ : 1;
    }
    // What had already fallen before this battle pays nothing.
    if (!(startingHealth > 0)) return 0;
    // The count is 0 until the first building with bars of its own, and the division below must
    // not see that 0. Here a fall pays in full and a survivor nothing.
    if (maxHealthBars_ == 0 || !payPerBar_) return survivor ? 0 : building.xpReward;

    CountStartHealthBars(building, startingHealth);
    // The division drops the remainder: a reward of 100 over 3 bars pays 33 each, so 99 for all of
    // them.
    const int64_t perBar = building.xpReward / maxHealthBars_;
    return survivor ? AwardForSurvivor(building, *survivor, perBar)
                    : AwardForDestroyed(building, perBar);
  }

 private:
  void CountStartHealthBars(const config::BuildingTemplate& building, float health) {
    const auto hp = static_cast<float>(building.hp);
    const auto divisor = static_cast<float>(healthPerBar_);
    // Returning here leaves the start count of an earlier building in place.
    if (!building.multipleHealthBars || hp <= divisor) return;
    const int32_t count = divisor > 0 ? TruncateToInt(hp / divisor) : 1;
    const float perBar = hp / static_cast<float>(count);
    startHealthBars_ = 1;
    for (int32_t i = 0; i < count && perBar < health; ++i) {
      ++startHealthBars_;
      // The extra point affects health just above a border. With bars of 1000, a health of 2001
      // leaves 1000 after the first step, which is not above a bar, so 2 bars are counted.
      health -= perBar + 1;
    }
  }

  int64_t AwardForDestroyed(const config::BuildingTemplate& building, int64_t perBar) const {
    const int64_t bars = building.multipleHealthBars ? std::max<int64_t>(startHealthBars_, 1) : 1;
    Logger::LogCh(LogChannels::Troops, "Destroyed Building", GetName(&building), "had healthbars",
                  bars, "and gave this much xp", perBar);
    return perBar * bars;
  }

  static int64_t AwardForSurvivor(const config::BuildingTemplate& building,
                                  const TileEntity& survivor, int64_t perBar) {
    const int32_t bars = DestroyedHealthBars(survivor);
    if (bars <= 0) return 0;
    Logger::LogCh(LogChannels::Troops, "Survived Building", GetName(&building), "got", bars,
                  "health bars destroyed, and gave this much xp", perBar);
    return perBar * bars;
  }

  const int64_t healthPerBar_;
  const bool payPerBar_;
  int64_t maxHealthBars_ = 0;
  int64_t startHealthBars_ = 0;
};

}  // namespace

int32_t CalculateRaidXp(const TileWorld& world, bool attackerWon, int32_t remainingXp) {
  BuildingXp buildingXp(world);
  int64_t xp = 0;
  for (const config::LayoutEntity& to : world.Setup().layout.entities) {
    const config::BuildingTemplate* building = world.Data().GetBuildingById(to.entityId);
    if (to.type != config::LayoutEntityType::Building || !GivesXp(building)) continue;
    const commands::BuildingHealthTO* before = FindBuildingHealth(world.Setup(), to.id);
    const TileEntity* entity = world.Entities().GetEntityById(to.id);
    // After a win each building counts as fallen, even one whose entity still stands.
    const bool survived = entity && !entity->IsRemoved() && !attackerWon;
    // A building without a record passes 0 as its health and so pays nothing.
    xp += buildingXp.Next(*building, before ? before->health : 0, survived ? entity : nullptr);
  }
  if (remainingXp > 0 &&
      world.IsFeatureEnabled(ClientFeatureType::RemoveXpForNotDestroyedRaidBuildings)) {
    Logger::LogCh(LogChannels::Troops, "Remaining xp is", remainingXp);
    xp -= remainingXp;
  }
  Logger::LogCh(LogChannels::Troops, "Total xp from buildings:", xp);
  return TruncateToInt(static_cast<double>(xp));
}

int32_t CalculateRemainingXp(const TileWorld& world) {
  int64_t xp = 0;
  // Needs a world with a battle director, and has to run while the buildings are still staged.
  for (const TileEntity* entity : world.BattleDirector()->EntitiesStagedForDestruction()) {
    const config::BuildingTemplate* building = entity->TemplateAsBuilding();
    // One broken bar is enough to leave a building out; otherwise its whole reward is added, not a
    // share.
    if (GivesXp(building) && DestroyedHealthBars(*entity) == 0) xp += building->xpReward;
  }
  Logger::LogCh(LogChannels::Troops, "Remaining buildings XP:", xp);
  return TruncateToInt(static_cast<double>(xp));
}

}  // namespace vorn
