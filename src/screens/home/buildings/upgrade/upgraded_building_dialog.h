// Celebrates a finished construction or upgrade, with the old level beside the new one. The info
// template of a building's type names the dialog; subclasses add what has changed for that type.
#pragma once

#include <cstdint>
#include <string>

#include "records/forward.h"
#include "ui/dialogs/base_dialog.h"

namespace vorn {

class EntityBuilding;
class Label;
class PortraitPanelSymbol;
class TileEntity;

class UpgradedBuildingDialog : public BaseDialog {
 public:
  static UpgradedBuildingDialog* ShowForBuilding(const EntityBuilding& building);  // may be null

  void Close() override;
  void CloseFromEscKey() override;  // the first one hurries its opening clip

  void Declare(Settings& settings) override;

 protected:
  struct Upgrade {
    const TileEntity& entity;
    const config::BuildingTemplate& reached;
    const config::BuildingTemplate* previous;  // null for a first build
  };
  virtual void Populate(const Upgrade& /*upgrade*/) {}

  // Shows `from`, and counts to `to` when the opening clip reaches its marker 1.
  void PrepareCount(float from, float to, int decimalPlaces = 0);

 private:
  void ShowHeadings(const Upgrade& upgrade);
  void ShowPortraits(const Upgrade& upgrade);
  void OnAnimationMarker(int32_t marker);
  void ShowUpdatedValue();

  Handle<Label> subTitleLabel_, updatedValueLabel_;
  Handle<SceneObject> before_;  // all that is about the previous level
  Handle<PortraitPanelSymbol> oldBuildingPortrait_, newBuildingPortrait_;

  float updatedValue_ = 0, finalValue_ = 0;
  int decimalPlaces_ = 0;
};

}  // namespace vorn
