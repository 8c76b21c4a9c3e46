// The one grid of troops, ui/troops/selector: the player's team, and whatever asks him for one of
// them.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "model/army/troops/troop_roster.h"
#include "ui/dialogs/base_dialog.h"

namespace vorn {

class ButtonSymbol;
class Label;
class QVTabbedUI;
class TroopSelectorGrid;
class TroopSelectorGridItem;
struct TroopGridSections;

// What it is opened for.
struct TroopGridParams {
  std::string dialogDescriptionId;
  bool allowFactionSelect = true;
  const config::FactionConfig* faction = nullptr;  // to begin with; null for the user's own
  bool showDetails = false;                        // the power of all his troops
  bool useUpgradeRooster = false;                  // cells tell whose level can be raised

  // ---- For a place in the squad ----
  bool showRemoveTroop = false;  // the first cell stands for no troop
  bool cacheDialogue = false;    // it hides instead of closing, to be there again at once
  const config::TroopTemplate* selectedTroop = nullptr;
  std::vector<const config::TroopIdentityTemplate*> unselectableIdentities;
};

class TroopSelectorDialog : public BaseDialog {
 public:
  static void ShowTeamScreen();

  // For a place in the squad. The answer is null when the place is to be empty. The dialog is kept
  // for the next place, until KillCachedDialog.
  static void ShowForBattleTroopSelector(
      std::function<void(const config::TroopTemplate*)> onSelected,
      const config::TroopTemplate* currentTroop,
      const std::vector<const config::TroopTemplate*>& otherTroops, bool allowFactionSelect,
      const config::FactionConfig* startingFaction);
  static void KillCachedDialog();

  void Close() override;

  void Declare(Settings& settings) override;

 private:
  using OnTroopSelected = std::function<void(const config::TroopTemplate*)>;

  static TroopSelectorDialog* Show(TroopGridParams params, OnTroopSelected onTroopSelected);
  void Setup(TroopGridParams params, OnTroopSelected onTroopSelected);

  void OnCreated() override;
  void OnFrame() override;

  void SetUpFactionSelect();
  void SetFaction(const config::FactionConfig* faction);
  void FilterPressed();
  void SetupFilterButtonText();

  void Populate();
  TroopGridSections ListTroops();
  void FillItem(TroopSelectorGridItem& item, const config::TroopTemplate* troop);
  void HandleTroopSelected(const config::TroopTemplate* troop);
  void CloseAfterSelected();

  Handle<TroopSelectorGrid> regularGrid_;
  Handle<QVTabbedUI> factionSelect_;
  Handle<ButtonSymbol> filterButton_;
  Handle<SceneObject> details_;
  Handle<Label> combinedPower_;

  TroopGridParams params_;
  OnTroopSelected onTroopSelected_;                 // empty for the team, of which nobody is chosen
  const config::FactionConfig* faction_ = nullptr;  // the one that is listed
  bool refreshDue_ = false;
};

}  // namespace vorn
