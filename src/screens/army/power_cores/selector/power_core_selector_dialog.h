// The player's power cores, ui/army/power_cores/selector: he chooses one for a troop or a building,
// looks through a category of the armoury, or picks some to be fused into another.
#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "screens/army/power_cores/selector/power_core_choice.h"
#include "ui/dialogs/base_dialog.h"

namespace vorn {

class BarSymbol;
class FadingNote;
class GenericSelectorGrid;
class Label;
class PowerCorePanel;

class PowerCoreSelectorDialog : public BaseDialog {
 public:
  // Each gives null if the config names no dialog.
  // For a troop, or for the building of that id.
  static PowerCoreSelectorDialog* Show(const config::EntityTemplate& carrier,
                                       int32_t buildingId = 0);
  static PowerCoreSelectorDialog* Show(const PowerCoreCategory& category);

  bool IsBlocking() const override { return false; }
  void CloseFromEscKey() override;  // from fusing back to the choice

  void Declare(Settings& settings) override;

 private:
  static PowerCoreSelectorDialog* Show(PowerCoreChoice choice);

  void OnCreated() override;
  void OnEnabled() override;
  void OnFrame() override;

  void Refresh();
  std::string Title() const;
  std::string Content() const;
  void ShowCores();
  void ShowCollection();
  void ShowChoice();
  void Tap(const std::shared_ptr<PowerCore>& core);

  void ToggleFusion();
  void ActionClicked();
  void InfoClicked();

  Handle<GenericSelectorGrid> grid_;
  Handle<SceneObject> tray_;  // has a place for each core while all of them fit on the screen
  Handle<PowerCorePanel> corePanel_;
  Handle<FadingNote> fusionBanner_;
  Handle<SceneObject> collectionHolder_;  // for a category of which there is one of each kind
  Handle<Label> collectionName_, coreCount_;
  Handle<BarSymbol> collectionBar_;

  std::optional<PowerCoreChoice> choice_;
  std::vector<std::string> shownIds_;  // of the cores in the grid
  Subscription onShownCore_;
  bool coresDirty_ = false;
  bool hasFused_ = false;   // and so is back to choosing
  bool isWaiting_ = false;  // for a troop to have rested
};

}  // namespace vorn
