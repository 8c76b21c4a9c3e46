// A flag with a unit's portrait that stands over a point of the battlefield: where the unit is
// going to land, or what its technique is aimed at.
#pragma once

#include "engine/scene/component.h"
#include "records/forward.h"
#include "view/troops/technique_hud.h"

namespace vorn {

class UIScalingSprite;

class DeployOverlayUI : public Component, public TechniqueTargetFlag {
 public:
  // Of UIConfig.troopTargetOverlay; null if there is none.
  static DeployOverlayUI* CreateTargetFlag(const config::EntityTemplate& unit);

  void SetUnit(const config::EntityTemplate& unit);        // a troop or a combiner
  void UpdatePosition(Vector3 modelPosition, bool valid);  // faint where it isn't valid
  void Cancelled() { Object().Destroy(); }

  void MoveTo(Vector3 modelPosition) override { UpdatePosition(modelPosition, true); }
  SceneObject& FlagObject() const override { return Object(); }

  void Declare(Settings& settings) override;

 private:
  void OnLateFrame() override;

  Handle<UIScalingSprite> picture_;
  Vector3 worldPosition_;
};

}  // namespace vorn
