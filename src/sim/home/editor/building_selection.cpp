/*
 * Holds the list of selected buildings in step with the flag that each building keeps of being
 * selected. Append and Drop change both and raise nothing, so the public methods can combine
 * several steps and raise `changed` once, when the list is complete. Whoever calls the private
 * methods directly has to raise it himself.
 */
#include "sim/home/editor/building_selection.h"

#include <algorithm>

#include "foundation/collections/lists.h"
#include "sim/world/buildings/entity_building.h"
#include "sim/world/buildings/entity_selectable.h"
#include "sim/world/entity/entity_status.h"

namespace vorn {
namespace {

// The first test leaves out what has practically no maximum health. At a ratio of 0.94 health is
// set to the maximum, at 0.96 it stays.
void HealIfHurt(EntityStatus& status) {
  if (status.MaxHealth() > 0.1f && status.HealthRatio() < 0.95f) {
    status.SetHealth(status.MaxHealth());
  }
}

}  // namespace

bool BuildingSelection::IsSelected(const TileEntity* entity) const {
  return Contains(selections_, entity);
}

bool BuildingSelection::Select(TileEntity* entity) {
  if (!entity) {
    ClearSelection();
    return false;
  }
  // Comes before the test below, so a building that is selected already is healed as well.
  HealIfHurt(entity->Status());
  if (!CanAddToSelection(entity)) return false;
  DropAll();
  return AddSelection(entity);
}

bool BuildingSelection::AddSelection(TileEntity* entity) {
  if (!Append(entity)) return false;
  changed.Raise();
  return true;
}

void BuildingSelection::RemoveSelection(TileEntity* entity) {
  if (Drop(entity)) changed.Raise();
}

void BuildingSelection::ClearSelection() {
  if (selections_.empty()) return;
  DropAll();
  changed.Raise();
}

void BuildingSelection::SetSelections(std::span<TileEntity* const> entities) {
  for (TileEntity* entity : entities) Append(entity);
  // Goes over a copy, for Drop erases from the list. With A, B, C selected and C, D, A given, the
  // result is A, C, D.
  for (TileEntity* selected : std::vector(selections_)) {
    if (!Contains(entities, selected)) Drop(selected);
  }
  changed.Raise();
}

void BuildingSelection::DropRemoved() {
  if (std::ranges::none_of(selections_, &TileEntity::IsRemoved)) return;
  for (TileEntity* entity : std::vector(selections_.rbegin(), selections_.rend())) {
    if (!entity->IsRemoved()) continue;
    // Unselects the old entity first. The loop then follows the chain of upgrades past successors
    // that are removed themselves, until one stands or there is none.
    Drop(entity);
    while (entity && entity->IsRemoved()) entity = entity->Building()->ReplacedBy();
    // Refuses null and one that is selected already, so a building without a successor just
    // leaves.
    Append(entity);
  }
  changed.Raise();
}

// ---- Without an event ----

bool BuildingSelection::CanAddToSelection(const TileEntity* entity) const {
  return entity && entity->Selectable() && !IsSelected(entity);
}

bool BuildingSelection::Append(TileEntity* entity) {
  if (!CanAddToSelection(entity)) return false;
  selections_.push_back(entity);
  entity->Selectable()->SetSelected(true);
  return true;
}

bool BuildingSelection::Drop(TileEntity* entity) {
  if (!RemoveFirst(selections_, entity)) return false;
  entity->Selectable()->SetSelected(false);
  return true;
}

void BuildingSelection::DropAll() {
  while (!selections_.empty()) Drop(selections_.front());
}

// `selected` has to be in the list, or `place + 1` would lie beyond its end. The others keep their
// order: A, B, C, D with C gives C, A, B, D.
void BuildingSelection::MakeAnchor(TileEntity& selected) {
  const auto place = std::ranges::find(selections_, &selected);
  std::rotate(selections_.begin(), place, place + 1);
}

}  // namespace vorn
