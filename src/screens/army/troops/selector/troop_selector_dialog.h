// The one grid of troops, ui/army/troops/selector: the player's team, and whatever asks him for one
// of them.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "model/army/troops/troop_roster.h"
#include "ui/dialogs/base_dialog.h"

namespace vorn {

class ButtonSymbol;
class Label;
class PowerCore;
class QVTabbedUI;
class TroopSelectorGrid;
class TroopSelectorGridItem;
struct TroopGridSections;

// What it is opened for.
struct TroopGridParams {
  std::string dialogDescriptionId;
  bool allowFactionSelect = true;
  const config::FactionConfig* faction = nullptr;  // to begin with; null for the user's own
  // Who of that faction is listed; left out, all that he has. Called again after each change.
  std::function<TroopList(const config::FactionConfig&)> listTroops;
  bool showMissingTroops = true;          // after those
  std::string emptyNoteId;                // says why nobody is listed
  bool showHeaders = true;                // with the power of all his troops
  bool useUpgradeRooster = false;         // cells tell whose level can be raised
  bool marksTechniques = false;           // with that: also whose technique
  bool lockUnavailableForBattle = false;  // who rests has to be woken first
  bool ignoreResearch = false;            // who is in the workshop may be chosen

  // It stays open below what the answer opens, and may answer again.
  bool staysOpen = false;
  // The first cell leads there, with the faction that is listed, in the dialog's place.
  std::function<void(const config::FactionConfig*)> onGetMore;

  // ---- For a place in the squad ----
  bool showRemoveTroop = false;  // the first cell stands for no troop
  bool cacheDialogue = false;    // it hides instead of closing, to be there again at once
  const config::TroopTemplate* selectedTroop = nullptr;
  bool putSelectedTroopAtFront = false;
  std::vector<const config::TroopTemplate*> otherTroops;  // each keeps out all of its identity
};

class TroopSelectorDialog : public BaseDialog {
 public:
  using OnTroopSelected = std::function<void(const config::TroopTemplate*)>;

  // For any other purpose than these below. Null if the config names no dialog.
  static TroopSelectorDialog* Show(TroopGridParams params, OnTroopSelected onTroopSelected);

  static void ShowTeamScreen();

  // ---- These two stay open below what the answer opens; the caller may close them ----
  static TroopSelectorDialog* ShowForResearchLab(OnTroopSelected onTroopSelected);
  static TroopSelectorDialog* ShowForPowerCores(std::shared_ptr<const PowerCore> powerCore,
                                                OnTroopSelected onTroopSelected);

  // `building` is the outpost's number, `currentTroop` its guard, who may be null.
  static TroopSelectorDialog* ShowForTroopOutpost(OnTroopSelected onTroopSelected,
                                                  const config::TroopTemplate* currentTroop,
                                                  int32_t building);

  // For a place in the squad. The answer is null when the place is to be empty; who closes the
  // dialog gives none. It is kept for the next place, until KillCachedDialog.
  static void ShowForBattleTroopSelector(
      OnTroopSelected onSelected, const config::TroopTemplate* currentTroop,
      const std::vector<const config::TroopTemplate*>& otherTroops, bool allowFactionSelect,
      const config::FactionConfig* startingFaction);
  static void KillCachedDialog();

  void Close() override;
  bool IsBlocking() const override { return !params_.staysOpen; }  // then it is a menu

  void Declare(Settings& settings) override;

 private:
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
  void HandleGetMoreSelected();

  Handle<TroopSelectorGrid> regularGrid_;
  Handle<QVTabbedUI> factionSelect_;
  Handle<ButtonSymbol> filterButton_;
  Handle<SceneObject> details_;
  Handle<Label> hint_, combinedPower_, emptyNote_;

  TroopGridParams params_;
  OnTroopSelected onTroopSelected_;                 // empty for the team, of which nobody is chosen
  const config::FactionConfig* faction_ = nullptr;  // the one that is listed
  TroopList listed_;
  bool refreshDue_ = false;
};

}  // namespace vorn
