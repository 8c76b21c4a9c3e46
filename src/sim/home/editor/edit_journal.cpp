/*
 * Remembers by id the corner at which a building stood when the edit first touched it, and the
 * corner last reported. NoteStart has to run before the building moves, since it reads the present
 * corner. CountMoved and TakeMoves compare these corners with where the buildings stand now.
 * Revert and RevertIn both go back to the start, one in the living world and the other in a list
 * of layout records. Only `reported` advances with a report, so moves that were sent can still be
 * taken back.
 */
#include "sim/home/editor/edit_journal.h"

#include <fmt/core.h>

#include <algorithm>
#include <utility>

#include "foundation/collections/lists.h"
#include "records/net/model.h"
#include "sim/world/buildings/entity_selectable.h"
#include "sim/world/entity/entity_position.h"
#include "sim/world/space/placement.h"
#include "sim/world/world_entities.h"

namespace vorn {
namespace {

Vector2 Corner(const TileEntity& building) {
  return ToVector2(building.Position().TopLeft());
}

}  // namespace

void EditJournal::NoteStart(const TileEntity& building) {
  Note(building, /*newcomer=*/false);
}

void EditJournal::NoteNewcomer(const TileEntity& building) {
  Note(building, /*newcomer=*/true);
}

void EditJournal::Note(const TileEntity& building, bool newcomer) {
  if (building.Selectable()->placeholder) return;
  // The first entry wins. A second drag doesn't overwrite the start, and a newcomer that is
  // dragged later stays a newcomer.
  if (Find(entries_, [&](const Entry& entry) { return entry.id == building.Id(); })) return;
  const Vector2 corner = Corner(building);
  entries_.push_back({building.Id(), corner, corner, newcomer});
}

// Null stands for two cases: the building is at `corner`, or it doesn't stand in the world at all,
// as while it is in the inventory.
TileEntity* EditJournal::FindIfAwayFrom(Vector2 corner, const Entry& entry) const {
  TileEntity* building = world_.Entities().FindStandingBuilding(entry.id);
  return building && Corner(*building) != corner ? building : nullptr;
}

int32_t EditJournal::CountMoved() const {
  int32_t count = 0;
  // Compares with the start, not with what was reported, so a building that was dragged away and
  // back counts no more.
  for (const Entry& entry : entries_) count += FindIfAwayFrom(entry.start, entry) != nullptr;
  return count;
}

std::vector<model::MoveBuildingTO> EditJournal::TakeMoves() {
  std::vector<model::MoveBuildingTO> moves;
  for (Entry& entry : entries_) {
    const TileEntity* building = FindIfAwayFrom(entry.reported, entry);
    if (!building) continue;
    const Vector2 corner = Corner(*building);
    Logger::InfoCh(LogChannels::TileWorld, "Moved", *building, "=>", entry.reported, "to", corner);
    moves.push_back({.id = building->Uid(),
                     .previousX = entry.reported.x,
                     .previousY = entry.reported.y,
                     .newX = corner.x,
                     .newY = corner.y});
    // The next move begins here. If a building started at (10, 10), was reported at (12, 10) and
    // is then reverted, the next call yields a move from (12, 10) to (10, 10).
    entry.reported = corner;
  }
  return moves;
}

void EditJournal::Revert() {
  std::vector<std::pair<TileEntity*, Entry>> lifted;
  for (const Entry& entry : entries_) {
    TileEntity* building = world_.Entities().FindStandingBuilding(entry.id);
    if (!building) continue;
    // All give up their tiles before any is put down. Of two buildings that have changed places,
    // the first to return would otherwise find the other on its start.
    building->Position().GiveUpTiles();
    lifted.emplace_back(building, entry);
  }

  std::vector<TileEntity*> homeless;
  for (const auto& [building, entry] : lifted) {
    // A newcomer has no start to return to, so its search begins where it is now.
    if (!entry.newcomer) building->Position().SetTopLeftPosition(ToVector3(entry.start));
    if (entry.newcomer || !building->Selectable()->IsValid()) {
      homeless.push_back(building);
    } else {
      building->Selectable()->FinishMoving();
    }
  }

  // These wait until the others hold their tiles again, or one of them might settle on the start
  // of a building that has yet to return.
  for (TileEntity* building : homeless) {
    if (!MoveToNearestFreePlace(*building)) {
      const EntityPosition& position = building->Position();
      Logger::ErrorCh(LogChannels::TileWorld, 20, "Unable to find new space for newly bought item",
                      *building, fmt::format("{}x{}", position.TileWidth(), position.TileHeight()));
    }
    building->Selectable()->FinishMoving();
  }
}

size_t EditJournal::RevertIn(std::vector<config::LayoutEntity>& entities) const {
  const auto entryOf = [this](const config::LayoutEntity& entity) {
    // The two ids differ in type; cmp_equal compares their values without a conversion that could
    // change a sign.
    return Find(entries_, [&](const Entry& each) { return std::cmp_equal(each.id, entity.id); });
  };
  for (config::LayoutEntity& entity : entities) {
    const Entry* entry = entryOf(entity);
    if (!entry || entry->newcomer) continue;
    entity.x = entry->start.x;
    entity.y = entry->start.y;
  }
  // Both groups keep their order. From A, N, B with N a newcomer comes A, B, N, and the result is
  // 2. What has no entry counts among the first group.
  const auto newcomers = std::stable_partition(entities.begin(), entities.end(),
                                               [&](const config::LayoutEntity& entity) {
                                                 const Entry* entry = entryOf(entity);
                                                 return !entry || !entry->newcomer;
                                               });
  return static_cast<size_t>(newcomers - entities.begin());
}

}  // namespace vorn
