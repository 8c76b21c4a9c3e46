// The aiming of a technique: the battle slows down, and the unit's range and all that it could hit
// are marked. The technique buttons drive it. While it exists, troops whose technique is
// ready are marked, too.
#pragma once

#include <vector>

#include "engine/templates/object_template.h"
#include "foundation/math/color.h"
#include "foundation/math/vector2.h"
#include "screens/battle/hud/techniques/technique_aim.h"

namespace vorn {

class TechniqueTapController : public Component {
 public:
  // Null, or the same two again, ends the aiming. Gives the unit that is selected then.
  TileEntity* SetSelectedUnit(TileEntity* unit, const config::TechniqueTemplate* technique);
  TileEntity* GetSelectedUnit() const { return unit_; }
  const config::TechniqueTemplate* GetSelectedTechniqueTemplate() const { return technique_; }
  bool IsAiming(const TileEntity* unit, const config::TechniqueTemplate* technique) const {
    return unit_ && unit == unit_ && technique == technique_;
  }

  void SetTechniqueDeployableState(TechniqueDeployabilityState state);  // tints the range
  bool IsValidTargetAt(Vector2 groundPoint) const;  // whether a tap there confirms the technique

  // The target whose arrowhead is seen at that pixel; null for none.
  const TileEntity* FindTargetByMark(Vector2 pixel) const;

  void Declare(Settings& settings) override;

 private:
  void OnCreated() override;
  void OnFirstFrame() override;
  void OnLateFrame() override;
  void OnDestroyed() override;

  void SlowTime(bool slow) const;
  void RefreshSelectedOverlays();
  void MarkTargets();
  void RemoveOverlaysFromSelected();

  Handle<const ObjectTemplate> readyMark_, troopOverlay_, buildingOverlay_;
  Handle<const ObjectTemplate> troopRadiusOverlay_;  // of radius 1, with a MaterialTinter
  Color availableTint_ = kWhite, notAvailableTint_{1, 0, 0, 1};
  std::vector<Handle<SceneObject>> hideWhileActive_, showWhileActive_;

  TileEntity* unit_ = nullptr;
  const config::TechniqueTemplate* technique_ = nullptr;
  Handle<SceneObject> ring_, range_;
  std::vector<Handle<SceneObject>> targetMarks_;  // those beyond the targets are hidden
};

}  // namespace vorn
