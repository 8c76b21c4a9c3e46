// Tells of the shuttles that leave and reach the home base, for whoever sends its troops to wave
// or to get out. No other world has one.
#pragma once

#include "foundation/collections/event.h"
#include "sim/world/tile_world_component.h"

namespace vorn {

class ShuttleNavigation;

class ShuttleTraffic : public TileWorldComponent {
 public:
  Event<ShuttleNavigation&> launched;  // only the first of those that leave together
  Event<ShuttleNavigation&> arriving;  // it is about to begin its flight home
  Event<ShuttleNavigation&> landed;
};

}  // namespace vorn
