// Whether the player is rearranging the home base, and what he has put aside meanwhile. The editor
// keeps it up to date; those who live on the base only get out of the way. No other world has one.
#pragma once

#include <utility>
#include <vector>

#include "foundation/collections/event.h"
#include "records/config/entity.h"
#include "sim/world/tile_world_component.h"

namespace vorn {

class EditMode : public TileWorldComponent {
 public:
  bool Active() const { return active_; }
  void SetActive(bool active) {
    if (std::exchange(active_, active) != active) changed.Raise(active);
  }
  Event<bool> changed;
  Event<> movingChanged;  // buildings were picked up or put down

  // The buildings that are off the grid for now, in the order in which they were taken.
  const std::vector<config::LayoutEntity>& InventoryItems() const { return inventoryItems_; }
  void SetInventoryItems(std::vector<config::LayoutEntity> items) {
    inventoryItems_ = std::move(items);
    inventoryChanged.Raise();
  }
  Event<> inventoryChanged;

 private:
  bool active_ = false;
  std::vector<config::LayoutEntity> inventoryItems_;
};

}  // namespace vorn
