/*
 * Lets the player pick a troop from a grid, for several callers that differ in their
 * TroopGridParams. The openers lead to Setup, which stores the params and the callback and then
 * chooses a faction's tab; a change of tab runs through SetFaction and Populate to ListTroops, and
 * FillItem dresses each item. Changes to troops or power cores only set refreshDue_, which OnFrame
 * turns into a new list. A choice comes back through HandleTroopSelected, which leaves the dialog
 * open or answers once. The battle selector reuses one dialog, held in cachedDialog, which Close
 * stashes instead of ending.
 */
#include "screens/army/troops/selector/troop_selector_dialog.h"

#include <algorithm>
#include <array>
#include <iterator>
#include <utility>

#include "config/entities/same_record.h"
#include "config/entities/techniques.h"
#include "config/entities/troop_progress.h"
#include "config/entities/troops.h"
#include "config/game_data.h"
#include "config/settings/device_settings.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "model/army/power_cores/player_power_cores.h"
#include "model/army/power_cores/power_core.h"
#include "model/army/power_cores/power_core_rules.h"
#include "model/army/troops/player_troops.h"
#include "model/army/troops/troop_sorting.h"
#include "model/profile/player_faction.h"
#include "model/profile/player_info.h"
#include "model/profile/user_rooster_data.h"
#include "model/requirements/requirement_context.h"
#include "model/shop/shop_badges.h"
#include "records/config/ui.h"
#include "screens/army/crystals/crystal_shop.h"
#include "screens/army/troops/outposts/outpost_troop_selector_dialog.h"
#include "screens/army/troops/page/character_detail_dialog.h"
#include "screens/army/troops/selector/missing_troops.h"
#include "screens/army/troops/selector/troop_selector_grid.h"
#include "screens/army/troops/selector/troop_selector_grid_item.h"
#include "session/session.h"
#include "ui/buttons/button_symbol.h"
#include "ui/dialogs/dialog_symbol.h"
#include "ui/labels/populate_util.h"
#include "ui/symbols/faction_specific_component.h"
#include "ui/symbols/rooster_symbol.h"
#include "ui/tabs/qv_tabbed_ui.h"

namespace vorn {

using SceneObjectUtils::SetActiveIfExists;

namespace {

// It waits for the next place of the squad, and ends with the scene if nobody ends it before.
Handle<TroopSelectorDialog> cachedDialog;

// The user's own, then the other.
std::array<const config::FactionConfig*, 2> GetFactionsOfTabs() {
  // The index is the number of the tab: OnCreated uses it to turn a tab into a faction, and
  // SetUpFactionSelect to label the tabs. Either entry may be null.
  return {GetUserFaction(Online().Context()), GetOppositeFaction(Online().Context())};
}

bool MayHaveTroopsOfBothFactions() {
  const config::FactionConfig* other = GetOppositeFaction(Online().Context());
  // The feature alone is enough, so the other side's tab can appear while the player has none of
  // its troops.
  return other && (User().Troops().HasTroopsOfFaction(other->id) ||
                   Online().Context().IsFeatureEnabled(ClientFeatureType::FactionSelect));
}

bool IsSameLine(const config::TroopTemplate* a, const config::TroopTemplate* b) {
  return a && b && a->troopUpgradePath_id == b->troopUpgradePath_id;
}

// In its weapon and its technique.
bool IsAtItsBest(const config::TroopTemplate* troop) {
  // Both must be at their end: a troop with no further stage but a technique at 4 of 5 fails.
  return !FindNextStage(Data(), *troop) && User().Troops().GetTechniqueLevelForTemplate(troop) >=
                                               GetMaxLevelNumber(GetTechniqueForUpgrading(troop));
}

// Each troop is marked without saving, and one save follows if any was new. ListTroops calls this
// for each list it builds, so a list with nothing new must not cost a save.
void MarkAsViewed(const TroopList& troops) {
  UserRoosterData& roosters = User().RoosterData();
  bool isAnyNew = false;
  for (const config::TroopTemplate* troop : troops) {
    if (roosters.HasTroopBeenViewed(troop->troopUpgradePath_id)) continue;
    roosters.SetTroopViewed(troop->troopUpgradePath_id, /*andSave=*/false);
    isAnyNew = true;
  }
  if (isAnyNew) roosters.SaveRoosters();
}

}  // namespace

// ---- What it is opened for ----

void TroopSelectorDialog::ShowTeamScreen() {
  // Builds its list at each choice instead of keeping one, for the grid stays open and the troops
  // or their order may change meanwhile. Missing troops follow the sorted ones, as in the grid.
  const auto showPage = [](const config::TroopTemplate* troop) {
    const config::FactionConfig* faction = GetTroopFaction(troop);
    TroopList all = SortTroops(User(), User().Troops().GetTroopsUnlocked(faction->id),
                               Online().Settings().troopSortType.Get(), nullptr);
    std::ranges::copy(FindMissingTroops(User(), *faction), std::back_inserter(all));
    CharacterDetailDialog::Show(*troop, all);
  };
  const bool isShown = Show({.dialogDescriptionId = "troopgrid-description",
                             .useUpgradeRooster = true,
                             .ignoreResearch = true,
                             .staysOpen = true,
                             .onGetMore = ShowSpaceBridge},
                            showPage);
  const config::FactionConfig* own = User().Faction().Faction();
  // If the grid can't be shown, the page of the first unlocked troop of the user's own faction
  // opens directly. Without a faction or a troop nothing opens.
  if (isShown || !own) return;
  const TroopList& troops = User().Troops().GetTroopsUnlocked(own->id);
  if (!troops.empty()) showPage(troops.front());
}

TroopSelectorDialog* TroopSelectorDialog::ShowForResearchLab(OnTroopSelected onTroopSelected) {
  // One troop of either faction that falls short is enough for the usual description.
  const bool isDone =
      std::ranges::all_of(User().Troops().GetTroopsUnlockedAcrossAllFactions(), IsAtItsBest);
  return Show({.dialogDescriptionId =
                   isDone ? "troopgrid-researchlab-all-best" : "troopgrid-researchlab-description",
               .useUpgradeRooster = true,
               .marksTechniques = true,
               .staysOpen = true,
               .onGetMore = ShowSpaceBridge},
              std::move(onTroopSelected));
}

TroopSelectorDialog* TroopSelectorDialog::ShowForPowerCores(
    std::shared_ptr<const PowerCore> powerCore, OnTroopSelected onTroopSelected) {
  // The lambda is kept in params_ and runs again for each tab and refresh, long after this
  // function has returned. It therefore holds the shared pointer by value, which keeps the power
  // core alive.
  const auto listTroops = [powerCore](const config::FactionConfig& faction) {
    TroopList troops = User().Troops().GetTroopsUnlocked(faction.id);
    std::erase_if(troops, [&](const config::TroopTemplate* troop) {
      // A troop stays only if it has a slot unlocked and the core accepts it. Both are asked again
      // for each new list, so a troop can join or leave while the dialog is open.
      return !HasPowerCoreSlotsUnlocked(Online().Context(), troop) ||
             !powerCore->IsEligible({.profile = User(), .target = troop});
    });
    return troops;
  };
  return Show({.dialogDescriptionId = "troopgrid-powercore-selecttroop",
               .listTroops = listTroops,
               .showMissingTroops = false,
               .emptyNoteId = "troopgrid-powercore-nobody",
               .showHeaders = false,
               .lockUnavailableForBattle =
                   Online().Context().IsFeatureEnabled(ClientFeatureType::PowerCoreCooldown),
               .staysOpen = true},
              std::move(onTroopSelected));
}

TroopSelectorDialog* TroopSelectorDialog::ShowForTroopOutpost(
    OnTroopSelected onTroopSelected, const config::TroopTemplate* currentTroop, int32_t building) {
  // The building alone decides who is listed, and the choice of faction is switched off below to
  // match.
  const auto listTroops = [building](const config::FactionConfig& /*faction*/) {
    return User().Troops().GetTroopsAvailableForOutpost(building);
  };
  auto* dialog = Show({.dialogDescriptionId = "troopgrid-outpost-description",
                       .allowFactionSelect = false,
                       .listTroops = listTroops,
                       .selectedTroop = currentTroop,
                       .putSelectedTroopAtFront = true},
                      onTroopSelected);
  // Show got a copy of the callback, not the callback itself, because it is needed again here. The
  // caller then receives null, although the other dialog has been given his callback.
  if (!dialog) OutpostTroopSelectorDialog::Show(building, onTroopSelected);
  return dialog;
}

void TroopSelectorDialog::ShowForBattleTroopSelector(
    OnTroopSelected onSelected, const config::TroopTemplate* currentTroop,
    const std::vector<const config::TroopTemplate*>& otherTroops, bool allowFactionSelect,
    const config::FactionConfig* startingFaction) {
  TroopGridParams params{.dialogDescriptionId = "troopgrid-battleselect-description",
                         .allowFactionSelect = allowFactionSelect,
                         .faction = startingFaction,
                         .useUpgradeRooster = true,
                         .lockUnavailableForBattle = true,
                         .showRemoveTroop = true,
                         .cacheDialogue = true,
                         .selectedTroop = currentTroop,
                         .otherTroops = otherTroops};
  // Stays empty if the dialog doesn't load, so the next call tries again.
  if (!cachedDialog) {
    cachedDialog = Show(std::move(params), std::move(onSelected));
    return;
  }
  // The new params go in before the dialog is restored, so that it returns set up for the new
  // place and not for the last one.
  cachedDialog->Setup(std::move(params), std::move(onSelected));
  RootUI::Instance().RestoreDialog(*cachedDialog);
}

void TroopSelectorDialog::KillCachedDialog() {
  // The handle is emptied before the object is destroyed, so the next battle selection loads a new
  // dialog. With nothing cached this does nothing.
  if (TroopSelectorDialog* dialog = std::exchange(cachedDialog, {})) dialog->Object().Destroy();
}

TroopSelectorDialog* TroopSelectorDialog::Show(TroopGridParams params,
                                               OnTroopSelected onTroopSelected) {
  auto* dialog = RootUI::LoadShowDialog<TroopSelectorDialog>(&config::UIConfig::troopGridDialog);
  // Null is passed on to the callers: ShowTeamScreen and ShowForTroopOutpost open something else
  // when they get it.
  if (dialog) dialog->Setup(std::move(params), std::move(onTroopSelected));
  return dialog;
}

void TroopSelectorDialog::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Require("regularGrid", regularGrid_);
  settings.Require("factionSelect", factionSelect_);
  settings.Add("hint", hint_);
  settings.Add("filterButton", filterButton_);
  settings.Add("details", details_);
  settings.Add("combinedPower", combinedPower_);
  settings.Add("emptyNote", emptyNote_);
  settings.Action("FilterPressed", this, &TroopSelectorDialog::FilterPressed);
}

void TroopSelectorDialog::OnCreated() {
  BaseDialog::OnCreated();
  Listen(factionSelect_->tabChanged, [this](int32_t tab) { SetFaction(GetFactionsOfTabs()[tab]); });
  // Several signals may come before the next frame. The flag folds them together, so three of them
  // cost one new list and not three.
  const auto refreshSoon = [this](const auto&...) { refreshDue_ = true; };
  Listen(User().Troops().troopsChanged, refreshSoon);
  Listen(User().Troops().techniqueLevelUpgraded, refreshSoon);
  Listen(User().PowerCores().assignedToTroop, refreshSoon);
  Listen(User().PowerCores().coreLevelChanged, refreshSoon);

  // Without the feature only the button goes; the stored order still applies in ListTroops.
  const bool canSort = Online().Context().IsFeatureEnabled(ClientFeatureType::TroopGridFilter);
  SetActiveIfExists(filterButton_, canSort);
  SetupFilterButtonText();
}

// The list is filled by the tab of a faction, which is chosen at its end.
void TroopSelectorDialog::Setup(TroopGridParams params, OnTroopSelected onTroopSelected) {
  // Both are stored before a tab is chosen, for that can lead to ListTroops and FillItem, which
  // read them.
  params_ = std::move(params);
  onTroopSelected_ = std::move(onTroopSelected);
  PopulateUtil::Tran(hint_, params_.dialogDescriptionId);
  if (!params_.emptyNoteId.empty()) PopulateUtil::Tran(emptyNote_, params_.emptyNoteId);
  SetActiveIfExists(details_, params_.showHeaders);
  User().PowerCores().RefreshPowerCoresTimeLimited();

  SetUpFactionSelect();
  // Comes last, since the grid must hold the troops before it can scroll to one of them.
  if (params_.selectedTroop) regularGrid_->ScrollTo(*params_.selectedTroop, 0);
}

// ---- The factions ----

void TroopSelectorDialog::SetUpFactionSelect() {
  const auto factions = GetFactionsOfTabs();
  factionSelect_->Object().SetActive(params_.allowFactionSelect && MayHaveTroopsOfBothFactions());
  for (int32_t tab = 0; tab < std::ssize(factions); ++tab) {
    if (factions[tab]) factionSelect_->GetTab(tab)->SetText(Lang::Tran(factions[tab]->name));
  }
  // The second tab opens first only if the params name a faction other than the user's own. With
  // no faction named, or no own faction to compare with, it is tab 0.
  const bool isOther = factions[0] && params_.faction && params_.faction->id != factions[0]->id;
  const int32_t first = isOther ? 1 : 0;
  // Only a change of tab leads to SetFaction and a new list. A dialog that already stands on the
  // tab, as a reused one may, has its grid refreshed instead.
  if (factionSelect_->ActiveTabIndex() == first) return regularGrid_->Refresh();
  factionSelect_->SetActiveTab(first);
}

void TroopSelectorDialog::SetFaction(const config::FactionConfig* faction) {
  // Stored before Populate runs, because ListTroops reads it. With null it returns empty sections,
  // so the grid is given an empty list in place of the one before.
  faction_ = faction;
  if (!faction) return Populate();  // with nobody
  if (Frame()) {
    Frame()->SetTitle(Lang::Tran("select-troopgrid-title",
                                 {{"ForcedFaction", Lang::Tran(faction->nameSingular)}},
                                 "Select [ForcedFaction]"));
  }
  SetUpFactionVisuals(Object(), faction);
  Populate();
}

// ---- The order ----

void TroopSelectorDialog::SetupFilterButtonText() {
  if (filterButton_) filterButton_->SetText(GetTran(Online().Settings().troopSortType.Get()));
}

void TroopSelectorDialog::FilterPressed() {
  auto& stored = Online().Settings().troopSortType;
  const auto last = static_cast<int32_t>(TroopSortType::Class_Alphabetical);
  const auto current = static_cast<int32_t>(stored.Get());
  // Goes round: if last were 4, then 3 would become 4, and 4 would become 0. A stored value beyond
  // last is left as it is.
  if (current <= last) stored.Set(static_cast<TroopSortType>((current + 1) % (last + 1)));
  SetupFilterButtonText();
  Populate();
}

// ---- The troops ----

void TroopSelectorDialog::OnFrame() {
  BaseDialog::OnFrame();
  // The flag is cleared before ListTroops runs, so a signal raised during it still counts for the
  // next frame.
  if (std::exchange(refreshDue_, false)) regularGrid_->Replace(ListTroops());
}

void TroopSelectorDialog::Populate() {
  regularGrid_->Show(ListTroops(), [this](TroopSelectorGridItem& item, const auto* troop) {
    FillItem(item, troop);
  });
}

TroopGridSections TroopSelectorDialog::ListTroops() {
  // Set here and not in Setup, so that the number follows each new list, also one without a
  // faction.
  PopulateUtil::Populate(combinedPower_, int64_t{User().Troops().GetCombinedPower()});
  TroopGridSections troops;
  if (!faction_) return troops;
  if (User().Info().HasSwitch("tutorialfinished")) {
    const config::UIConfig& ui = Data().UIConfig();
    // There is one place in front, so the item for getting more wins if both are asked for. Until
    // the switch is set, neither appears.
    if (params_.showRemoveTroop) troops.front = ui.troopGridRemoveItem();
    if (params_.onGetMore) troops.front = ui.troopGridGetMoreItem();
  }
  troops.showHeaders = params_.showHeaders;
  // A caller's own listTroops replaces the unlocked troops of the faction, but its result is
  // sorted like the rest.
  troops.owned = SortTroops(User(),
                            params_.listTroops ? params_.listTroops(*faction_)
                                               : User().Troops().GetTroopsUnlocked(faction_->id),
                            Online().Settings().troopSortType.Get(),
                            params_.putSelectedTroopAtFront ? params_.selectedTroop : nullptr);
  if (params_.showMissingTroops) troops.missing = FindMissingTroops(User(), *faction_);
  troops.isOwnSide = faction_ == User().Faction().Faction();
  // Only the owned ones, so that a missing troop still counts as new when the player gets it.
  MarkAsViewed(troops.owned);
  // Follows the grid's order, owned before missing: with 3 owned and 2 missing, the missing stand
  // at 3 and 4. It must be complete before the grid fills its items, for FillItem hands it to
  // each.
  listed_ = troops.owned;
  std::ranges::copy(troops.missing, std::back_inserter(listed_));
  return troops;
}

void TroopSelectorDialog::FillItem(TroopSelectorGridItem& item,
                                   const config::TroopTemplate* troop) {
  // Without onGetMore a null troop goes on to the ordinary setup below.
  if (!troop && params_.onGetMore) {
    // Holds a Handle and tests it, so that a press does nothing once the dialog is gone.
    item.Setup(nullptr, {}, [dialog = Handle(this)](const auto*) {
      if (dialog) dialog->HandleGetMoreSelected();
    });
    if (auto* badge = item.Object().GetInChildren<RoosterSymbol>()) {
      badge->SetRoosterFormula(
          [] { return ShopConfigUtils::GetRoosterCountForChestShopCategory(User()); });
    }
    return;
  }
  // Compares identities and not templates, so a troop in otherTroops also keeps out other
  // templates of the same identity. The selected troop is matched by its line instead.
  const auto equal = std::ranges::find_if(params_.otherTroops, [troop](const auto* other) {
    return SameRecord(GetTroopIdentity(troop), GetTroopIdentity(other));
  });
  item.Setup(troop,
             {.isSelected = IsSameLine(troop, params_.selectedTroop),
              .keptOutBy = equal == params_.otherTroops.end() ? nullptr : *equal,
              .useUpgradeRooster = params_.useUpgradeRooster,
              .marksTechniques = params_.marksTechniques,
              .lockUnavailableForBattle = params_.lockUnavailableForBattle,
              .ignoreResearch = params_.ignoreResearch,
              .allTroops = listed_},
             onTroopSelected_ ? OnTroopSelected([dialog = Handle(this)](const auto* chosen) {
               if (dialog) dialog->HandleTroopSelected(chosen);
             })
                              : nullptr);
}

// ---- The answer ----

// There is one at most for each opening, unless it stays open. Whoever gets it may open the dialog
// for another place.
void TroopSelectorDialog::HandleTroopSelected(const config::TroopTemplate* troop) {
  if (!onTroopSelected_) return;  // it is closing
  // Calls a copy, because the callback may close the dialog, and Close empties onTroopSelected_
  // while the function would still be running.
  if (params_.staysOpen) return OnTroopSelected(onTroopSelected_)(troop);
  // Taken out before the call, so a second press finds nothing to answer. If the callback runs
  // Setup again, as ShowForBattleTroopSelector does on a cached dialog, the member is filled anew
  // and the dialog stays; otherwise it closes.
  const OnTroopSelected answer = std::exchange(onTroopSelected_, {});
  answer(troop);
  if (!onTroopSelected_) Close();
}

void TroopSelectorDialog::HandleGetMoreSelected() {
  const auto getMore = params_.onGetMore;
  Close();
  getMore(faction_);
}

void TroopSelectorDialog::Close() {
  // Emptied whether the dialog ends or is stashed, which lets go of what the callback holds and
  // stops later choices.
  onTroopSelected_ = {};
  // A cached dialog keeps its object, and cachedDialog still refers to it. Its selection and
  // context are cleared before it is stashed, so that they don't carry over to the next opening.
  if (!params_.cacheDialogue) return BaseDialog::Close();
  ClearSelection();
  RemoveContext();
  RootUI::Instance().StashDialog(*this);
}

REGISTER_COMPONENT(TroopSelectorDialog);

}  // namespace vorn
