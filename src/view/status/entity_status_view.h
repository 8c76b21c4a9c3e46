// Shows how a unit or a building is doing: its health bar, the effects that lie on it, and the mark
// while the player aims at it.
#pragma once

#include <optional>

#include "sim/world/entity/entity_status.h"
#include "view/entities/view_component.h"
#include "view/status/effect_overlays.h"

namespace vorn {

class EntityHealthBars;
class HealthBar;
class TargetedOverlay;

class EntityStatusView : public ViewComponent {
 private:
  void OnInit() override;
  void OnKilled() override;
  void OnRelease() override { OnKilled(); }

  void CreateHealthBar();
  void UpdateHealth();
  void ShowTargeting(EntityStatus::HighlightMode mode, EntityStatus::HighlightTargeter targeter);
  void HideMark();

  std::optional<EffectOverlays> overlays_;  // while the entity lives and is shown
  Handle<HealthBar> healthBar_;             // from the first wound on
  const EntityHealthBars* bars_ = nullptr;  // of a building that has several
  Handle<TargetedOverlay> mark_;
  EntityStatus::HighlightMode markMode_ = EntityStatus::HighlightMode::None;
};

}  // namespace vorn
