// What shows that a resource was collected. Both end themselves.
#pragma once

#include <cstdint>

#include "records/config/enums.h"
#include "view/anchors/world_tracking_ui.h"

namespace vorn {

class ResourceAmountSymbol;

// The amount, which rises over the building and fades.
class ResourceFloatingOverlay : public WorldTrackingUI {
 public:
  void AnimateFor(TileEntity& entity, config::ResourceType type, int32_t amount);

  void Declare(Settings& settings) override;

 private:
  Handle<ResourceAmountSymbol> resource_;
};

// The sprites in it become the resource's icon, scatter to where the template has put them, and fly
// to a purse one after the other.
class ResourceFlight : public Component {
 public:
  void Fly(config::ResourceType type, const SceneObject& from, const SceneObject& to);

  void Declare(Settings& settings) override;

 private:
  float scatterSeconds_ = 0.25f, flightSeconds_ = 0.5f, secondsBetween_ = 0.06f;
};

}  // namespace vorn
