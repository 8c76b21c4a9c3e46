// Keeps a producer pumping, and at home shows what it has made: its record's resourcePrefab, whose
// clip "Fill_up" goes from nothing to a whole harvest, and "Empty" back.
#pragma once

#include <cstdint>
#include <optional>

#include "view/buildings/building_aspect.h"

namespace vorn {

class ResourceHarvestEntity;

class ProductionViewComponent : public BuildingAspect {
  void OnInit() override;
  void OnLateFrame() override;
  void OnRelease() override;

  void UpdatePump();
  void UpdateHeap();
  void ShowHarvest();
  float ShownShare() const;

  ResourceHarvestEntity* harvest_ = nullptr;
  Handle<SceneObject> heap_;
  Handle<ClipPlayer> heapPlayer_;
  std::optional<int32_t> shownAmount_;
};

}  // namespace vorn
