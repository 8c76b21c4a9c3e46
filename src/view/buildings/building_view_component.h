// On the root of a building's model. It stands the model on its tiles, shows the sub-view of the
// chosen variant, and follows the building's work, damage and fall. Screens use the model without
// an entity: they send it "PrepareForPortrait" or "PrepareFor3DPortrait" with its record, as a
// `const config::BuildingTemplate*`. That hides its particles, and what has the tag
// "notInPortraits".
#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "records/config/enums.h"
#include "records/forward.h"
#include "view/buildings/building_sub_view_component.h"
#include "view/entities/view_component.h"

namespace vorn {

class BuildingViewComponent : public ViewComponent {
 public:
  BuildingViewComponent();
  ~BuildingViewComponent() override;

  // Null only before the model has been active. It may be hidden.
  BuildingSubViewComponent* ActiveSubView() const { return activeSubView_; }
  bool HasVariants() const { return subViews_.size() > 1; }

  void SetConcealed(bool concealed);  // hides whichever is active, until the release

  void Declare(Settings& settings) override;

 private:
  struct Binding;

  void OnCreated() override;
  void OnInit() override;
  void OnUpdate() override;
  void OnKilled() override;
  void OnRelease() override;
  void OnDestroyed() override { OnRelease(); }

  void Stand();
  void PlaceBaseplate();
  void FollowBattleStart();
  BuildingSubViewComponent* SubViewOfVariant() const;
  void RefreshSubView();
  void PrepareForPortrait(const config::BuildingTemplate* building);

  std::vector<Handle<BuildingSubViewComponent>> subViews_;  // the first is the main one
  int32_t level_ = 1;                                       // until it is given a building
  Handle<BuildingSubViewComponent> activeSubView_;
  bool concealed_ = false;
  std::unique_ptr<Binding> binding_;
};

}  // namespace vorn
