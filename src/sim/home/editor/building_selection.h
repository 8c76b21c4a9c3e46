// The selected buildings of the home base, in or out of edit mode. The first is the anchor.
#pragma once

#include <span>
#include <vector>

#include "foundation/collections/event.h"

namespace vorn {

class TileEntity;

class BuildingSelection {
 public:
  // In the order in which they were selected. Handlers of any event may change it.
  const std::vector<TileEntity*>& Selections() const { return selections_; }
  TileEntity* Only() const { return selections_.size() == 1 ? selections_.front() : nullptr; }
  bool IsSelected(const TileEntity* entity) const;
  Event<> changed;

  // This one and no other, healed if it is hurt; null clears the selection. False, and the others
  // stay, when it is selected already or is no building.
  bool Select(TileEntity* entity);
  bool AddSelection(TileEntity* entity);
  void RemoveSelection(TileEntity* entity);
  void ClearSelection();
  // Those that stay keep their order. It always tells of a change.
  void SetSelections(std::span<TileEntity* const> entities);

  // A removed building leaves the selection; one that was upgraded makes way for its successor.
  void DropRemoved();

 private:
  friend class WorldEditor;  // selects a wall line piece by piece, and tells once

  bool CanAddToSelection(const TileEntity* entity) const;
  bool Append(TileEntity* entity);
  bool Drop(TileEntity* entity);
  void DropAll();
  void MakeAnchor(TileEntity& selected);

  std::vector<TileEntity*> selections_;
};

}  // namespace vorn
