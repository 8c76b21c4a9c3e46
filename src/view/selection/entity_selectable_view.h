// Shows that a building is selected: a bounce, a ring, the circles of its range, the marker of one
// that is being bought, and a puff where it is put down. Disabled, it shows no ranges.
#pragma once

#include <optional>

#include "engine/scene/scene_object.h"
#include "records/forward.h"
#include "view/entities/view_component.h"
#include "view/world/tile_view_utils.h"

namespace vorn {

class RangeRadiusView;
class WorldEditor;

class EntitySelectableView : public ViewComponent {
 public:
  SceneObject* Ring() const { return ring_; }          // null unless it is selected
  RangeRadiusView* Ranges() const { return ranges_; }  // null unless they are shown

 private:
  void OnInit() override;
  void OnRelease() override;
  void OnFixedStep() override;
  void OnLateFrame() override;

  void ShowSelected();
  void ShowDeselected();
  void ShowPlacementMarker();
  void SetShownAsImmovable(bool immovable);
  void ShowLanding();
  bool WantsRanges() const;
  void HideRanges();
  bool IsEditing() const;

  WorldEditor* editor_ = nullptr;  // only at home
  Handle<SceneObject> ring_, placementMarker_;
  Handle<RangeRadiusView> ranges_;
  const config::AbilityTemplate* rangesOf_ = nullptr;
  bool shownAsImmovable_ = false;
  std::optional<double> movingSince_;  // [s] of game time
  TileViewUtils::Bounce bounce_;
};

}  // namespace vorn
