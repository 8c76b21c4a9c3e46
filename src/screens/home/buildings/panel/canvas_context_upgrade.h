// The panel of a building that can be upgraded or removed: what it is, what its next level brings
// and takes, and the button that starts, skips and finishes the job. A template may leave out any
// of its widgets.
#pragma once

#include "records/forward.h"
#include "screens/home/buildings/panel/canvas_context_base.h"

namespace vorn {

class ButtonSymbol;
class CustomTextTooltipAnchor;
class EntityBuilding;
class Label;
class RequirementSymbol;
class StatList;
class UpgradeButton;
class VariantInfo;

class CanvasContextUpgrade : public CanvasContextBase {
 public:
  void Populate(TileEntity& entity) override;
  void Declare(Settings& settings) override;

 protected:
  void OnCreated() override;
  virtual void UpgradeButtonClicked();
  virtual bool ShowsPowerCore(const config::BuildingTemplate& building) const;
  EntityBuilding* Building() const;  // null until it is populated, and once the entity is removed

 private:
  void ShowLevels(const EntityBuilding& building);
  void ShowStats(const EntityBuilding& building);
  void ShowUpgradeTime(const EntityBuilding& building);
  void ShowRequirements(const EntityBuilding& building);

  void StartJob(const EntityBuilding& building);
  void SkipJob(const EntityBuilding& building);
  void SwitchVariantClicked();

  Handle<Label> itemNameLabel_, itemDescLabel_, itemLevelLabel_, nextLevelLabel_, timeToComplete_;
  Handle<SceneObject> nextLevelArrow_;
  Handle<SceneObject> levels_;  // shown while there is a next one; the menu names the present one
  Handle<StatList> stats_;
  Handle<CustomTextTooltipAnchor> statsTooltip_;
  Handle<UpgradeButton> upgradeButton_;
  Handle<RequirementSymbol> requirement_;
  Handle<ButtonSymbol> lockedButton_;    // in the place of the other; it leads to the remedy
  Handle<VariantInfo> variantInfo_;      // shown only for a building that has variants
  Handle<CanvasContextBase> chargable_;  // likewise, charges
  Handle<CanvasContextBase> powerCore_;  // likewise, a slot for a power core
};

}  // namespace vorn
