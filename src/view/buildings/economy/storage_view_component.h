// Shows how full a store is by the pieces of a pile: the children of its record's resourcePrefab.
#pragma once

#include <cstdint>

#include "engine/scene/scene_object.h"
#include "records/forward.h"
#include "view/entities/view_component.h"

namespace vorn {

class StorageViewComponent : public ViewComponent {
 public:
  static bool NeedsStorageVisuals(const config::BuildingTemplate* building);
  // Shows that share of the pile's children, the first first; none hides the pile itself.
  static void ActivateBasedOnFullness(SceneObject& pile, int32_t amount, int32_t cap);

 private:
  void OnInit() override;
  void OnRelease() override;
  void Show(int32_t amount);

  Handle<SceneObject> pile_;
  bool firstChangeOccurred_ = false;  // that one only hands the store its share of the stock
};

}  // namespace vorn
