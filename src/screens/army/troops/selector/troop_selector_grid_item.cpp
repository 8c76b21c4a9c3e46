/*
 * Works out one state for a troop's cell and derives from it both what the cell shows and what a
 * tap does. Setup stores the troop, the parameters and the callback, then calls Refresh, which
 * asks FindState and switches the parts of the cell to match. Refresh runs again when the cell is
 * enabled or its countdown ends. A tap asks FindState anew, then selects the troop, opens a dialog
 * about what stands in the way, or does nothing.
 */
#include "screens/army/troops/selector/troop_selector_grid_item.h"

#include <utility>

#include "config/entities/entity_common.h"
#include "config/entities/troop_progress.h"
#include "config/game_data.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "model/army/power_cores/player_power_cores.h"
#include "model/army/troops/player_troops.h"
#include "model/army/troops/return_times.h"
#include "model/army/troops/troop_state.h"
#include "screens/army/power_cores/power_core_indicator.h"
#include "screens/army/troops/page/troop_info_dialog.h"
#include "screens/army/troops/page/troop_locked_dialog.h"
#include "screens/army/troops/waiting/skip_troop_return_time_dialog.h"
#include "screens/army/troops/waiting/skip_troop_upgrade_dialog.h"
#include "screens/shared/portraits/portrait_panel_symbol.h"
#include "session/session.h"
#include "ui/buttons/button_symbol.h"
#include "ui/counters/countdown.h"
#include "ui/counters/limited_time_banner.h"
#include "ui/labels/populate_util.h"

namespace vorn {

using SceneObjectUtils::SetActiveIfExists;

namespace {

// Goes by the upgrade path, so a template of any level leads to the player's own troop.
OwnedTroop FindOwned(const config::TroopTemplate& troop) {
  return User().Troops().GetTroopLevelByUpgradePathId(troop.troopUpgradePath_id);
}

}  // namespace

void TroopSelectorGridItem::Declare(Settings& settings) {
  Component::Declare(settings);
  // Only the button is required. The other parts are optional, so that different cell templates
  // can share this component, and they are checked before use.
  settings.Require("button", button_);
  settings.Add("portrait", portrait_);
  settings.Add("selectedRooster", selectedRooster_);
  settings.Add("lockedRooster", lockedRooster_);
  settings.Add("lockedDetails", lockedDetails_);
  settings.Add("unlockedDetails", unlockedDetails_);
  settings.Add("unselectableDetails", unselectableDetails_);
  settings.Add("troopInfo", troopInfo_);
  settings.Add("owned", owned_);
  settings.Add("countdown", countdown_);
  settings.Add("resting", resting_);
  settings.Add("researchComplete", researchComplete_);
  settings.Add("atMaxLevel", atMaxLevel_);
  settings.Add("needsResearch", needsResearch_);
  settings.Add("powerCore", powerCore_);
  settings.Add("countdownLimitedTime", countdownLimitedTime_);
  settings.Action("TroopInfoButton", this, &TroopSelectorGridItem::TroopInfoButton);
}

void TroopSelectorGridItem::OnCreated() {
  button_->AddOnClick(*this, [this] { Tapped(); });
  // When the wait is over the state may change without a tap, for instance from resting to free.
  if (countdown_) Listen(countdown_->finished, [this] { Refresh(); });
  if (countdownLimitedTime_) {
    Listen(countdownLimitedTime_->finished,
           [] { User().PowerCores().RefreshPowerCoresTimeLimited(); });
  }
}

// He may be back from a dialog in which he paid for the wait.
void TroopSelectorGridItem::OnEnabled() {
  // Enabling can come before Setup, when there is nothing to show yet, and the refresh reads the
  // player's data, which needs a profile.
  if (isSetUp_ && Session::HasProfile()) Refresh();
}

void TroopSelectorGridItem::Setup(const config::TroopTemplate* troop, const Parameters& parameters,
                                  OnSelected onSelected) {
  troop_ = troop;
  parameters_ = parameters;
  onSelected_ = std::move(onSelected);
  isSetUp_ = true;
  Refresh();
}

// The first match wins, so the order is the rule: a troop that is both in the squad and in the
// workshop counts as unselectable, and a tap on it opens no dialog.
TroopSelectorGridItem::State TroopSelectorGridItem::FindState() const {
  if (parameters_.forDisplayOnly) return State::kShown;
  // The cell for no troop can always be chosen. Past this line `troop_` is not null, which the
  // other states rely on.
  if (!troop_) return State::kFree;
  const OwnedTroop owned = FindOwned(*troop_);
  // Has to stay ahead of the workshop check, which reads through `owned`.
  if (IsLocked(Data(), owned.get())) return State::kMissing;
  if (parameters_.keptOutBy) return State::kUnselectable;
  // A start time other than 0 means that an upgrade is under way or waits to be collected; both
  // keep the troop out unless research is ignored.
  if (owned->upgradeStageStartTime != 0 && !parameters_.ignoreResearch) return State::kUpgrading;
  const bool rests = parameters_.lockUnavailableForBattle &&
                     !CanTroopBeUsed(User().Troops(), troop_->troopUpgradePath());
  return rests ? State::kResting : State::kFree;
}

// ---- What it shows ----

void TroopSelectorGridItem::Refresh() {
  const State state = FindState();
  const bool isShown = state == State::kShown;
  // Covers whatever keeps him from choosing the troop, not just lacking it. A resting troop gets
  // the locked frame, yet keeps its unlocked details, because those depend on `isMissing`.
  const bool isLocked = state != State::kFree && !isShown;
  const bool isMissing = state == State::kMissing;
  // In what a crystal holds he stands as he would come out of it.
  const auto power = isShown && troop_ ? std::optional(GetTroopPower(troop_, 1)) : std::nullopt;
  if (portrait_ && troop_) portrait_->SetTemplate(*troop_, isLocked, power);
  SetActiveIfExists(selectedRooster_, parameters_.isSelected && !isShown);
  SetActiveIfExists(owned_, isShown && parameters_.markOwned && troop_ &&
                                !IsLocked(Data(), FindOwned(*troop_).get()));
  SetActiveIfExists(lockedRooster_, isLocked);
  SetActiveIfExists(lockedDetails_, isMissing);
  SetActiveIfExists(unlockedDetails_, !isMissing);
  SetActiveIfExists(unselectableDetails_, state == State::kUnselectable);
  // Called in this state alone, which guarantees both a troop and a `keptOutBy` to compare.
  if (state == State::kUnselectable) ShowWhoKeepsItOut();
  SetActiveIfExists(troopInfo_, !isShown);
  ShowWait(state);

  ShowUpgrades(parameters_.useUpgradeRooster && troop_ &&
               (state == State::kFree || state == State::kUnselectable));
  ShowPowerCore();

  const bool explains = isMissing || state == State::kUpgrading || state == State::kResting;
  // A troop that is missing or has to wait answers a tap even without a callback, since the tap
  // opens a dialog. A free one needs somebody to tell.
  button_->SetClickable(explains || (state == State::kFree && onSelected_));
}

// There may be another one of the same name.
void TroopSelectorGridItem::ShowWhoKeepsItOut() {
  // The same upgrade path means this very troop is in the squad, at whatever level; otherwise the
  // text names the one that is listed here.
  const bool isIn = parameters_.keptOutBy->troopUpgradePath_id == troop_->troopUpgradePath_id;
  PopulateUtil::Populate(
      unselectableDetails_,
      isIn ? Lang::Tran("troop-in-squad")
           : Lang::Tran("troop-like-in-squad", {{"troop", Lang::Tran(GetName(troop_))}},
                        "One [troop] is in the squad already"));
}

void TroopSelectorGridItem::ShowWait(State state) {
  const DateTime now = Online().Context().Now();
  // Starting from now means no wait, so the other states show no countdown. An upgrade that ends
  // at 10:00 shows the countdown at 9:55, and at 10:05 the mark for finished research instead.
  DateTime end = now;
  if (state == State::kResting) end = EndTimeForTroop(User().Troops(), *troop_);
  if (state == State::kUpgrading) end = GetUpgradingFinishTime(Data(), FindOwned(*troop_).get());
  SetActiveIfExists(countdown_, end > now);
  if (countdown_ && end > now) countdown_->SetTargetTime(end);
  SetActiveIfExists(resting_, state == State::kResting);
  SetActiveIfExists(researchComplete_, state == State::kUpgrading && end <= now);
}

void TroopSelectorGridItem::ShowUpgrades(bool shown) {
  bool isAtMax = false, canImprove = false;
  if (shown) {
    const OwnedTroop owned = FindOwned(*troop_);
    const TroopState state = GetTroopState(Online().Context(), owned.get());
    isAtMax = IsTroopAtMaxLevelCap(Data(), *troop_);
    canImprove =
        (!isAtMax && IsReadyForWorkshop(Data(), owned.get())) ||
        (parameters_.marksTechniques && HasState(state, TroopState::TechniqueUpgradeAvailable));
  }
  SetActiveIfExists(needsResearch_, canImprove);
  // The two marks exclude each other. A troop at its highest level that can still gain a technique
  // shows the upgrade mark, not the one for the maximum.
  SetActiveIfExists(atMaxLevel_, isAtMax && !canImprove);
}

void TroopSelectorGridItem::ShowPowerCore() {
  const auto core =
      parameters_.forDisplayOnly ? nullptr : User().PowerCores().FindPowerCoreAssignedTroop(troop_);
  SetActiveIfExists(powerCore_, core != nullptr);
  if (powerCore_ && core) powerCore_->Setup(*core);

  if (!countdownLimitedTime_) return;
  // Reads what ShowWait has just set, so Refresh must call that first. While the wait counts down,
  // the banner gets no core and the two timers don't compete.
  const bool isWaiting = countdown_ && countdown_->Object().IsActive();
  countdownLimitedTime_->SetTimerIfRequired(isWaiting ? nullptr : core.get());
}

// ---- What a tap does ----

void TroopSelectorGridItem::Tapped() {
  // Asked again instead of remembered, since time may have passed or the player's troops may have
  // changed since the last refresh.
  switch (FindState()) {
    case State::kFree:
      return Select();
    case State::kResting:
      // The dialog may answer after this cell is gone, so the callback holds a handle and checks
      // it. It then selects directly, without asking for the state again.
      SkipTroopReturnTimeDialog::Show(*troop_, [cell = Handle(this)] {
        if (cell) cell->Select();
      });
      return;
    case State::kUpgrading:
      SkipTroopUpgradeDialog::Show(*troop_);
      return;
    case State::kMissing:
      TroopLockedDialog::Show(*troop_, TroopLockedDialog::Reason::kMissingInAction);
      return;
    case State::kShown:
    case State::kUnselectable:
      return;
  }
}

// Whoever is told may fill the cell anew.
void TroopSelectorGridItem::Select() {
  // The copy keeps the callback alive while it runs, even if a new Setup replaces `onSelected_`
  // meanwhile. Without a callback nothing happens.
  if (const OnSelected onSelected = onSelected_) onSelected(troop_);
}

void TroopSelectorGridItem::TroopInfoButton() {
  if (troop_) TroopInfoDialog::Show(*troop_, parameters_.allTroops);
}

REGISTER_COMPONENT(TroopSelectorGridItem);

}  // namespace vorn
