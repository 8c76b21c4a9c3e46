/*
 * Runs the dialog in which the player picks, fills and confirms a squad before a battle. Setup
 * takes the presentation and hooks up the events, and must come before SetUpShuttleTroops, which
 * ties the places to the stage. Tapping, clearing and paging raise the presentation's changed
 * event and come back through Refresh, while rest times, expiry and the confirm button are looked
 * at in every frame. Confirming checks for obstacles, may ask a question, saves the squad and then
 * reports through the shared answer; going back saves as well.
 */
#include "screens/battle/setup/battle_setup_troop_selector.h"

#include <algorithm>

#include "config/entities/names.h"
#include "config/entities/same_record.h"
#include "config/entities/troop_progress.h"
#include "config/entities/troops.h"
#include "content/sound/sound.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "foundation/text/number_text.h"
#include "model/army/combiners/combiner_rules.h"
#include "model/army/combiners/player_combiners.h"
#include "model/army/power_cores/player_power_cores.h"
#include "model/army/squads/player_squads.h"
#include "model/army/troops/player_troops.h"
#include "model/army/troops/power_level.h"
#include "model/profile/player_env.h"
#include "model/profile/player_faction.h"
#include "model/profile/user_rooster_data.h"
#include "platform/analytics/game_state_events.h"
#include "records/config/entity.h"
#include "screens/army/combiners/activate_combiner_selector_dialog.h"
#include "screens/army/troops/selector/troop_selector_dialog.h"
#include "screens/battle/selection/battle_choice.h"
#include "screens/battle/setup/battle_setup_confirm_legal.h"
#include "screens/battle/setup/battle_setup_handle_3d_troop_select.h"
#include "screens/battle/setup/battle_setup_pay_to_skip.h"
#include "screens/battle/setup/battle_setup_presentation.h"
#include "screens/battle/setup/shuttle_widget.h"
#include "screens/battle/setup/squad_unlock_panel.h"
#include "screens/shared/portraits/load_portrait.h"
#include "screens/shared/showcase/troop_select_view.h"
#include "session/session.h"
#include "sim/battle/setups/world_setup.h"
#include "sim/world/tile_world.h"
#include "ui/costs/multi_cost_button.h"
#include "ui/counters/countdown.h"
#include "ui/counters/number_ticker_label.h"
#include "ui/dialogs/basic_dialog.h"
#include "ui/symbols/faction_specific_component.h"
#include "view/travel/scene_transitions.h"

namespace vorn {

void BattleSetupTroopSelector::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Require("shuttleWidget", shuttleWidget_);
  settings.Require("squadSelect", squadSelect_);
  settings.Require("squadNumberLabel", squadNumberLabel_);
  settings.Require("footer", footer_);
  settings.Require("hint", hint_);
  settings.Require("currentSquadPowerValue", currentSquadPowerValue_);
  settings.Require("desiredSquadPower", desiredSquadPower_);
  settings.Require("desiredSquadPowerValue", desiredSquadPowerValue_);
  settings.Require("confirmButton", confirmButton_);
  settings.Require("confirmKey", confirmKey_);
  settings.Require("battleKey", battleKey_);
  settings.Require("payToSkipPanel", payToSkipPanel_);
  settings.Require("payToSkip", payToSkip_);
  settings.Require("factionUnavailable", factionUnavailable_);
  settings.Require("squadUnlockPanel", squadUnlockPanel_);
  settings.Require("squadUnlockConfirmation", squadUnlockConfirmation_);
  settings.Require("combinerPanel", combinerPanel_);
  settings.Require("raidTime", raidTime_);
  settings.Require("raidBattleCountdown", raidBattleCountdown_);
  settings.Require("baseLocked", baseLocked_);
  settings.Require("combinerActive", combinerActive_);
  settings.Require("combinerUnavailable", combinerUnavailable_);
  settings.Require("combinerPortrait", combinerPortrait_);
  settings.Require("combinerInactive", combinerInactive_);
  settings.Require("tournamentNote", tournamentNote_);
  settings.Action("StageTapped", this, &BattleSetupTroopSelector::StageTapped);
  settings.Action("ConfirmSelectionIfLegal", this,
                  &BattleSetupTroopSelector::ConfirmSelectionIfLegal);
  settings.Action("PayToSkipClicked", this, &BattleSetupTroopSelector::PayToSkipClicked);
  settings.Action("ClearSquad", this, &BattleSetupTroopSelector::ClearSquad);
  settings.Action("NextSquadClicked", this, &BattleSetupTroopSelector::NextSquadClicked);
  settings.Action("PreviousSquadClicked", this, &BattleSetupTroopSelector::PreviousSquadClicked);
  settings.Action("OnClickSelectCombiner", this, &BattleSetupTroopSelector::OnClickSelectCombiner);
}

void BattleSetupTroopSelector::Setup(
    const std::shared_ptr<BattleSetupTroopSelectorPresentation>& presentation) {
  presentation_ = presentation;
  presentation_->shuttleWidget = shuttleWidget_;
  // The answer is captured by its own shared pointer, so whoever opened the dialog can read it
  // after the dialog and presentation are gone.
  closed.Add(*this, [answer = presentation->answer] { answer->closed = true; });

  const auto& cost = presentation_->costToBattle;
  confirmButton_->SetText(Lang::Tran(cost ? battleKey_ : confirmKey_));
  confirmButton_->SetupCost(cost ? &*cost : nullptr);
  const int32_t desired = presentation_->question.recommendedPower;
  desiredSquadPower_->SetActive(desired > 0);
  desiredSquadPowerValue_->SetText(AddCommasToNumber(desired));
  if (desired > 0) currentSquadPowerValue_->SetDesiredValue(desired);

  if (!presentation_->question.isOnLadder) tournamentNote_->SetActive(false);

  // Without an expiry neither countdown event is listened to, so the answer isn't marked expired
  // here. finished and overdue both set the same flag, which blocks confirming and hides the
  // button in the next frame.
  if (const auto& expiry = presentation_->question.expiry) {
    raidTime_->SetActive(true);
    raidBattleCountdown_->SetTargetTime(*expiry);
    const auto expire = [this] { presentation_->answer->expired = true; };
    Listen(raidBattleCountdown_->finished, expire);
    Listen(raidBattleCountdown_->overdue, expire);
  }

  ReportTroopsAvailable();
  PlayerSquads& squads = User().Squads();
  const bool hasNewSquad = squads.HasNewSquadSlot();
  if (hasNewSquad) {
    squads.UpdateSquadCount();
    squadUnlockConfirmation_->Refresh();
  }
  squadUnlockConfirmation_->Object().SetActive(hasNewSquad);
  presentation_->SetSquadFaction(GetSquadFaction(User()));

  Listen(presentation_->changed, [this] { Refresh(); });
  Listen(combinerActive_->finished, [this] { ShowCombiner(); });
  Listen(User().Combiners().activated, [this] { ShowCombiner(); });
  const auto follow = [this](auto&&...) { FollowTroops(); };
  // TakeBack runs before FollowTroops, so a troop put back on a pad is included in the refresh
  // that follows.
  Listen(User().Troops().upgradeFinished, [this](int32_t slot, const OwnedTroop& troop) {
    if (slot >= 0) TakeBack(*GetTemplate(Data(), troop.get()));
    FollowTroops();
  });
  Listen(User().Troops().techniqueLevelUpgraded, follow);
  Listen(User().PowerCores().assignedToTroop, follow);
  Listen(User().PowerCores().coreLevelChanged, follow);
  Refresh();
  Service<Sound>().SwitchMusic(Music::TroopSelect);
}

// Strongest first; the sort is stable, so troops of equal power keep their order: 300, 500, 300
// becomes 500, 300, 300 with the two 300s as they were. The count is kept for OnDestroyed to
// compare.
void BattleSetupTroopSelector::ReportTroopsAvailable() {
  TroopList troops = User().Troops().GetTroopsUnlockedAcrossAllFactions();
  std::ranges::stable_sort(troops, std::ranges::greater(), [](const config::TroopTemplate* troop) {
    return GetTroopPower(User(), troop);
  });
  GameStateEvents::ReportTroopsAvailable(troops);
  numTroopsAvailable_ = static_cast<int32_t>(troops.size());
}

void BattleSetupTroopSelector::SetUpShuttleTroops() {
  TroopShuttle* squad = User().Squads().GetActiveShuttle();
  if (!squad) return;  // without a hangar there are no places
  // This may change the squad, so it comes before the places are set up from it.
  User().Squads().MaybeEmptyOrFillShuttle(*squad);
  std::vector<Troop3DContainer*> pads;
  // SetUp comes before the containers are fetched, since it is told how many places there are.
  // With no stage the list of pads stays empty and the widget is still set up.
  if (BattleSetupTroopSelectView* stage = BattleSetupTroopSelectView::Instance()) {
    stage->SetUp(squad->GetNumberSlots());
    pads = stage->GetActiveTroopContainers();
  }
  Listen(shuttleWidget_->tapped, [this](ShuttleTroopSlot& slot) {
    BattleSetupHandle3DTroopSelect::Handle3DTroopTap(presentation_, slot);
  });
  shuttleWidget_->Setup(*squad, pads);
  shuttleWidget_->ExplainEmptyPlaces();
  shuttleWidget_->SetFaction(presentation_->SquadFaction());
  currentSquadPowerValue_->SetValue(presentation_->GetSquadPower(), Animated::kNo);
}

// From the list the player can also fetch a troop out of the workshop.
void BattleSetupTroopSelector::TakeBack(const config::TroopTemplate& troop) {
  // Puts a troop back on the pads if the stored active squad has it, it is of the squad's faction
  // and the locked page isn't showing. Membership is read from the stored squad, since the pads
  // may no longer show the troop.
  const TroopShuttle* squad = User().Squads().GetActiveShuttle();
  const bool isMember = squad && squad->Find(&troop);
  const bool fits = SameRecord(GetTroopFaction(&troop), presentation_->SquadFaction());
  if (presentation_->OnLockedScreen() || !isMember || !fits) return;
  ShuttleTroopSlot* place = nullptr;
  for (ShuttleTroopSlot* slot : shuttleWidget_->TroopSlots()) {
    const config::TroopTemplate* present = slot->TroopTemplate();
    // Compared by upgrade path, because the level may differ from the one on the pad. The loop
    // goes on after the first free place: if place 1 is free and place 2 holds the troop, nothing
    // is done.
    if (present && present->troopUpgradePath_id == troop.troopUpgradePath_id) return;
    if (!present && !place) place = slot;
  }
  // No changed event here: the caller goes on to FollowTroops, which refreshes.
  if (place) place->SetTroop(&troop);
}

// A reward may have come that raises a troop, whose former level can't fight any more. And from the
// list the player reaches each troop's power core and technique.
void BattleSetupTroopSelector::FollowTroops() {
  for (ShuttleTroopSlot* slot : shuttleWidget_->TroopSlots()) {
    if (!slot->HasTroop()) continue;
    slot->SetTroop(
        User().Troops().GetTemplateByUpgradePath(slot->TroopTemplate()->troopUpgradePath()));
    // Needed even if the template is the same, as a core or technique can change without it.
    slot->Refresh();
  }
  Refresh();
}

// ---- What the player does ----

void BattleSetupTroopSelector::StageTapped() {
  if (auto* stage = BattleSetupTroopSelectView::Instance()) stage->HandleTap();
}

std::optional<std::string> BattleSetupTroopSelector::FindObstacle() const {
  // The squad passed on holds a span of this list, not a copy, so the vector has to live until the
  // call returns.
  const std::vector<const config::TroopTemplate*> troops = shuttleWidget_->GetBattleTroops();
  return BattleSetupConfirmLegal::FindObstacle(
      User(), {.troops = troops,
               .numSlots = static_cast<int32_t>(shuttleWidget_->TroopSlots().size()),
               .faction = presentation_->SquadFaction()});
}

// Who rests may be awake before the player has read it all.
void BattleSetupTroopSelector::ConfirmSelectionIfLegal() {
  if (presentation_->OnLockedScreen() || presentation_->answer->expired) return;
  if (const auto obstacle = FindObstacle()) {
    auto* dialog = BasicDialog::Show(*obstacle, {{Lang::Tran("button-ok", "OK")}});
    if (!dialog) return;
    // The check can be repeated while the box is open, so its text follows the state. It yields no
    // text once the obstacle is gone or this dialog is; the handle covers the second case.
    return dialog->FollowBody(
        [self = Handle(this)] { return self ? self->FindObstacle() : std::nullopt; });
  }
  const auto& confirmation = presentation_->question.confirmation;
  // A missing function and one that returns nothing mean the same: there is nothing to ask, so go
  // ahead.
  const std::optional<std::string> question = confirmation ? confirmation() : std::nullopt;
  if (!question) return ConfirmSelection();
  const auto confirm = [self = Handle(this)] {
    if (self) self->ConfirmSelection();
  };
  auto* dialog = BasicDialog::Show({.body = *question,
                                    .title = Lang::Tran("are-you-sure", "ARE YOU SURE?"),
                                    .buttons = {{Lang::Tran("confirm", "Confirm"), confirm},
                                                {Lang::Tran("cancel", "Cancel"), {}}}});
  if (dialog) dialog->FollowBody(confirmation);
}

void BattleSetupTroopSelector::ConfirmSelection() {
  // Checked again, because the dialog may have been closed or the battle have expired while the
  // question was open.
  if (IsClosed() || presentation_->answer->expired) return;
  // The save comes before the answer and onConfirm, so both find the squad stored.
  presentation_->SaveAndUpdateBattleSetups();
  presentation_->answer->confirmed = true;
  const auto& onConfirm = presentation_->question.onConfirm;
  // With a handler set, closing is left to it; without one the dialog closes itself.
  onConfirm ? onConfirm() : Close();
}

void BattleSetupTroopSelector::PayToSkipClicked() {
  BattleSetupPayToSkip::Clicked(*shuttleWidget_);
}

void BattleSetupTroopSelector::ClearSquad() {
  // The box may outlive the dialog, so the presentation is held and its widget handle checked.
  // This empties the pads only; the stored squad changes when the player pages or leaves.
  const auto clear = [presentation = presentation_] {
    if (!presentation->shuttleWidget) return;
    for (ShuttleTroopSlot* slot : presentation->shuttleWidget->TroopSlots()) {
      slot->SetTroop(nullptr);
    }
    presentation->changed.Raise();
  };
  BasicDialog::Show({.body = Lang::Tran("confirm-clear-squad",
                                        "Are you sure you want to clear all bots from this squad?"),
                     .title = Lang::Tran("are-you-sure"),
                     .buttons = {{Lang::Tran("confirm", "Confirm"), clear},
                                 {Lang::Tran("cancel", "Cancel"), {}}}});
}

void BattleSetupTroopSelector::NextSquadClicked() {
  presentation_->IterateSquad(/*next=*/true);
}

void BattleSetupTroopSelector::PreviousSquadClicked() {
  presentation_->IterateSquad(/*next=*/false);
}

void BattleSetupTroopSelector::OnClickSelectCombiner() {
  if (const config::CombinerActivationTemplate* activation = FindActivation(User())) {
    ActivateCombinerSelectorDialog::Show(*activation);
  }
}

// Who scouts a base goes on looking around. Else the travel also ends this dialog, and those that
// led here: behind them may be the field of the last battle.
void BattleSetupTroopSelector::BackClicked() {
  presentation_->answer->confirmed = false;
  // Leaving without a battle still keeps the changes made to the squad.
  presentation_->SaveAndUpdateBattleSetups();
  const TileWorld* world = PrimaryWorld();
  if (world && world->Setup().GetWorldType() == config::WorldType::VisitWorldType) return Close();
  Scenes().GoToHomeWorld();
}

// ---- What it shows ----

void BattleSetupTroopSelector::Refresh() {
  shuttleWidget_->ExplainEmptyPlaces();
  ShowSquadDetails();
  ShowCombiner();
}

void BattleSetupTroopSelector::ShowSquadDetails() {
  const bool locked = presentation_->OnLockedScreen();
  footer_->SetActive(!locked);
  hint_->SetActive(!locked);  // there are no pads to tap
  squadUnlockPanel_->Object().SetActive(locked);
  SetUpFactionVisuals(Object(), presentation_->SquadFaction());
  currentSquadPowerValue_->SetValue(presentation_->GetSquadPower(), Animated::kYes);

  const int32_t count = User().Squads().GetSquadCount();
  squadSelect_->SetActive(count > 1);
  // The index counts from 0, the label from 1: index 0 of 3 squads reads Squad 1/3.
  const std::string current = std::to_string(User().Squads().GetActiveSquadIndex() + 1);
  squadNumberLabel_->SetText(
      locked ? Lang::Tran("squad-unlock-next-progress", "New Squad Slot Progress")
             : Lang::Tran("squad-number", {{"current", current}, {"total", std::to_string(count)}},
                          "Squad [current]/[total]"));
}

// It goes with troops of the player's own faction only. With others the first that could be
// activated is told to stay, too.
void BattleSetupTroopSelector::ShowCombiner() {
  PlayerCombiners& combiners = User().Combiners();
  const bool isOurs = SameRecord(presentation_->SquadFaction(), User().Faction().Faction());
  const bool canActivate =
      presentation_->question.showCombiner && combiners.CanBeActivated() && FindActivation(User());
  combinerInactive_->SetActive(canActivate && isOurs);
  const Combiner* combiner =
      presentation_->question.showCombiner ? combiners.ActiveCombiner() : nullptr;
  if (canActivate && !isOurs) combiner = combiners.FirstCombiner();
  // Read before the panel is switched, since the portrait and faction look are loaded only when it
  // goes from hidden to shown, not at each refresh.
  const bool wasShown = combinerPanel_->IsActive();
  combinerPanel_->SetActive(combiner != nullptr);
  if (!combiner) return;
  if (!wasShown) {
    LoadPortraitInto(combinerPortrait_, PortraitOf(&combiner->IdentityTemplate()));
    SetUpFactionVisuals(*combinerPanel_, combiner->IdentityTemplate().faction());
  }
  // A combiner joins if it is ready and the squad is of the player's faction. With a squad of
  // another faction joins is false, and the unavailable sign shows in place of the active one.
  const bool joins = combiner->ReadyToUse() && isOurs;
  combinerActive_->Object().SetActive(joins);
  combinerUnavailable_->SetActive(!joins);
  combinerActive_->AddReplacement("combiner",
                                  GetName(GetQueryEnv(User()), combiner->LevelTemplate()));
  combinerActive_->SetTargetTime(User().Combiners().ActivatedUntil());
}

void BattleSetupTroopSelector::OnFrame() {
  BaseDialog::OnFrame();
  // Frames can come before Setup has given the presentation, and ShowReturnTimes needs it.
  if (presentation_) ShowReturnTimes();
}

// Runs in each frame because rests run down without raising changed. A squad of the wrong faction
// or an expired battle hides both the confirm button and the skip panel; the matching sign tells
// which it is.
void BattleSetupTroopSelector::ShowReturnTimes() {
  const bool otherFaction = presentation_->DifferentFactions();
  const bool expired = presentation_->answer->expired;
  const bool blocked = otherFaction || expired;
  const std::optional<int32_t> cost = BattleSetupPayToSkip::GetReturnTimeCost(*shuttleWidget_);
  confirmButton_->Object().SetActive(!blocked);
  factionUnavailable_->SetActive(otherFaction);
  baseLocked_->SetActive(expired);
  if (expired) raidTime_->SetActive(false);
  // cost is tested for being there, not for its amount, so a cost of 0 still shows the panel, with
  // the button set to Free.
  payToSkipPanel_->SetActive(cost && !blocked);
  // The exchange stores the new cost in each frame, and the button is set up only when it differs:
  // 12, 12, 11 sets it for the first 12 and for 11. After a frame with no cost the next one counts
  // as new.
  if (std::exchange(lastCost_, cost) == cost || !cost) return;
  using enum MultiCostButton::ButtonUse;
  payToSkip_->SetupCost({config::ResourceType::Premium, *cost},
                        *cost > 0 ? Skip : Free);  // the last seconds are free
}

void BattleSetupTroopSelector::OnDestroyed() {
  BaseDialog::OnDestroyed();
  TroopSelectorDialog::KillCachedDialog();
  // The profile may be gone by now, and the count is unset if Setup never ran.
  if (!Session::HasProfile() || !numTroopsAvailable_) return;
  // The count is written only if it still holds at closing: 12 at opening and 13 now leaves the
  // stored count and view time alone.
  if (std::ssize(User().Troops().GetTroopsAvailableForBattle()) != *numTroopsAvailable_) return;
  User().RoosterData().SetCountAndCurrentTime(RoosterType::TroopsAvailableCount,
                                              *numTroopsAvailable_, RoosterType::TroopsViewTime);
}

REGISTER_COMPONENT(BattleSetupTroopSelector);

}  // namespace vorn
