// The views of the buildings at home that show something of the player's own.
#pragma once

#include "engine/scene/scene_object.h"
#include "records/forward.h"
#include "view/entities/view_component.h"

namespace vorn {

// Shows the config's spaceBridgeReadyPrefab while the player has crystals to open.
class SpaceBridgeViewComponent : public ViewComponent {
  void OnInit() override;
  void Refresh();

  Handle<SceneObject> readyEffect_;
};

// Shows the labBuildingPrefab of the player's combiner while that is activated.
class CombinerLabViewComponent : public ViewComponent {
  void OnUpdate() override;

  const config::CombinerLevelTemplate* combiner_ = nullptr;  // that was last active
  Handle<SceneObject> hologram_;
};

}  // namespace vorn
