// Buildings that produce a resource. At home it piles up by the server's clock until the player
// collects it with a tap.
#pragma once

#include <cstdint>

#include "foundation/time/date_time.h"
#include "records/config/enums.h"
#include "sim/world/entity/entity_component.h"
#include "sim/world/entity/entity_interactable.h"

namespace vorn {

// Marks such a building for its view, in every kind of world.
class ProductionEntity : public EntityComponent {};

class ResourceHarvestEntity : public EntityComponent, public EntityInteractable {
 public:
  void PopulateFromLayoutTO(const config::LayoutEntity& to) override;
  void PopulateToLayoutTO(config::LayoutEntity& to) const override;
  bool PressedOnCanvasView() override;

  config::ResourceType ResourceType() const;
  float ResourcePerSecond() const;
  int32_t ResourceCap() const;  // of one harvest

  bool HasProducedEnoughForHarvesting() const;
  bool ResourceCapReached() const;  // the owner's stores are full
  bool CanHarvest() const { return HasProducedEnoughForHarvesting() && !ResourceCapReached(); }
  int32_t RoomInStores() const;
  int32_t GetResourceAmountForTime(DateTime time, bool showLogging = false) const;
  TimeSpan GetTimeFor(int32_t amount) const;  // in which it produces so much

  DateTime LastHarvestTime() const { return lastHarvestTime_; }
  // What it has produced up to that time is gone. Whoever calls it credits the amount.
  void Harvest(DateTime time, int32_t amount);
  Event<ResourceHarvestEntity&, int32_t> onHarvest;

 private:
  float BonusShare() const;

  DateTime lastHarvestTime_;
};

}  // namespace vorn
