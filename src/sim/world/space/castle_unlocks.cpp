/*
 * Works out what a castle level opens up for the buildings of a base, and counts the buildings of
 * one line. FindBuildingsUnlocked first settles which castle is the target, then runs two passes
 * over each building on sale: how many more may be built, and which level becomes available. Both
 * write into one list that holds a single entry per line. Lines that stand in the base but aren't
 * on sale get only the second pass.
 */
#include "sim/world/space/castle_unlocks.h"

#include <algorithm>

#include "config/entities/building_tags.h"
#include "config/entities/buildings.h"
#include "config/entities/levels.h"
#include "config/game_data.h"
#include "config/operations/entity_levels.h"
#include "foundation/collections/lists.h"
#include "foundation/math/rounding.h"
#include "sim/home/edit_mode.h"
#include "sim/world/buildings/entity_building.h"
#include "sim/world/buildings/entity_selectable.h"
#include "sim/world/entity/entity_owner.h"
#include "sim/world/world_entities.h"

namespace vorn {
namespace {

using Building = config::BuildingTemplate;
using Line = config::BuildingUpgradePath;
using Unlocks = std::vector<BuildingCastleUnlock>;

// Null means there is nothing to compare with, and then no unlocks are reported. A target other
// than 0 is looked up in the line of the current castle, so without that castle there is no target
// either.
const Building* FindTargetCastle(const GameData& data, int32_t currentLevel, int32_t targetLevel) {
  const Building* castle = FindCastle(data, currentLevel);
  if (targetLevel == 0) return FindNextBuildingLevel(data, castle, /*showHidden=*/false);
  const Line* line = castle ? castle->buildingUpgradePath() : nullptr;
  return line ? GetBuildingLevel(data, *line, targetLevel) : nullptr;
}

// Lines are compared by address. Each entry must have its building set, as it is read here without
// a check; both passes see to that when they add one.
BuildingCastleUnlock* FindUnlock(Unlocks& unlocks, const Line& line) {
  return Find(unlocks, [&](const BuildingCastleUnlock& unlock) {
    return unlock.building->buildingUpgradePath() == &line;
  });
}

// The building must have an upgrade path. Going from 2 allowed to 4 gives addCount 2 and isNew
// false; from 0 to 1 gives 1 and true. Several levels of one line on sale still make one entry.
void ProcessCastleUnlockedCount(const Building& building, int32_t fromLevel, int32_t toLevel,
                                Unlocks& unlocks) {
  const Line& line = *building.buildingUpgradePath();
  const int32_t before = GetMaxBuildingCountAtCastle(line, fromLevel);
  const int32_t after = GetMaxBuildingCountAtCastle(line, toLevel);
  if (before < after && !FindUnlock(unlocks, line)) {
    // Subtracted as double, which holds the difference of any two int32_t values exactly, where
    // int32_t itself could overflow.
    const int32_t more = TruncateToInt(static_cast<double>(after) - before);
    unlocks.push_back({.building = &building, .addCount = more, .isNew = before == 0});
  }
}

// Notes the first level of the building's line that asks for just that castle level.
void ProcessCastleUnlockedLevel(const GameData& data, const Building& building, int32_t castleLevel,
                                Unlocks& unlocks) {
  // The castle's own levels are no unlocks of the castle. Only this pass leaves it out.
  if (HasTag(&building, BuildingTags::Castle)) return;
  const Line& line = *building.buildingUpgradePath();
  for (const Building* level = GetBuildingLevel(data, line, 1); level;
       level = FindNextBuildingLevel(data, level, /*showHidden=*/false)) {
    const auto* needed = veskel::As<config::CastleLevelRequirement>(level->requirement());
    // Must match exactly: for a target of 5, a level that asks for castle level 4 is passed over,
    // even when the step starts at 3.
    if (!needed || needed->minCastleLevel != castleLevel) continue;
    // An entry from the count pass is reused and keeps its addCount and isNew, but now points to
    // the level found here instead of the building on sale.
    BuildingCastleUnlock* unlock = FindUnlock(unlocks, line);
    if (!unlock) unlock = &unlocks.emplace_back();
    unlock->building = level;
    unlock->changedLevel = true;
    return;
  }
}

}  // namespace

int32_t CountBuildingsByUpgradePath(const TileWorld& world, std::string_view pathId) {
  int32_t count = 0;
  for (const TileEntity* entity : world.Entities().All()) {
    const Building* building = entity->TemplateAsBuilding();
    const bool isPlaceholder = entity->Selectable() && entity->Selectable()->placeholder;
    // The condition adds 1 or 0. A building that was removed but is still listed counts no more
    // than a placeholder does.
    count += building && !entity->IsRemoved() && !isPlaceholder &&
             building->buildingUpgradePath_id == pathId;
  }
  // Without an edit mode nothing can be put aside, and the count of the standing buildings is
  // final.
  const EditMode* editMode = world.FindComponent<EditMode>();
  if (!editMode) return count;
  for (const config::LayoutEntity& item : editMode->InventoryItems()) {
    const Building* building = world.Data().GetBuildingById(item.entityId);
    const Line* line = building ? building->buildingUpgradePath() : nullptr;
    count += line && line->id == pathId;
  }
  return count;
}

Unlocks FindBuildingsUnlocked(const TileWorld& home, BuildingTemplates onSale, int32_t currentLevel,
                              int32_t targetLevel) {
  const GameData& data = home.Data();
  // With a target of 0 the real level is known only from the castle found, so the passes below use
  // its level and not `targetLevel`.
  const Building* castle = FindTargetCastle(data, currentLevel, targetLevel);
  if (!castle) return {};

  Unlocks unlocks;
  std::vector<const Line*> linesOnSale;
  for (const Building* building : onSale) {
    if (!building->buildingUpgradePath()) continue;
    linesOnSale.push_back(building->buildingUpgradePath());
    // Count before level, so that a line with both gets one entry that carries both.
    ProcessCastleUnlockedCount(*building, currentLevel, castle->level, unlocks);
    ProcessCastleUnlockedLevel(data, *building, castle->level, unlocks);
  }
  home.Entities().ForEachTargetableBuilding([&](const EntityBuilding& standing) {
    const Line* line = standing.Template().buildingUpgradePath();
    // Several standing buildings of one line are harmless: the search starts at level 1 of the
    // line whatever level stands there, so each finds the same level and writes the same entry.
    if (line && !Contains(linesOnSale, line)) {
      ProcessCastleUnlockedLevel(data, standing.Template(), castle->level, unlocks);
    }
    return true;
  });
  return unlocks;
}

Unlocks FindBuildingsUnlocked(const TileWorld& home, BuildingTemplates onSale,
                              int32_t targetLevel) {
  const EntityOwner* owner = home.DefensiveOwner();
  // Without a defending owner there is no castle level to start from, so the list is empty.
  return owner ? FindBuildingsUnlocked(home, onSale, owner->CastleLevel(), targetLevel) : Unlocks{};
}

}  // namespace vorn
