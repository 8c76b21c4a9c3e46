/*
 * Runs the choice of a faction in two dialogs. The first prepares a details panel and a button for
 * each faction that isn't the raids' one; a click opens the second, which receives the faction and
 * the first dialog through Setup. Joining enqueues a command, closes both and goes to the home
 * world. While the second is open, isUnderDetails_ makes the first bypass the base's queue
 * handling, so that it stays visible until the second has transitioned in.
 */
#include "screens/scripts/faction_dialogs.h"

#include <string>
#include <utility>

#include "config/entities/factions.h"
#include "config/game_data.h"
#include "content/sound/sound.h"
#include "engine/templates/settings.h"
#include "foundation/logging/logger.h"
#include "foundation/text/lang.h"
#include "foundation/text/letter_case.h"
#include "model/profile/player_faction.h"
#include "model/profile/user_profile.h"
#include "net/commands/profile/faction_commands.h"
#include "screens/scripts/faction_details.h"
#include "session/session.h"
#include "ui/buttons/button_symbol.h"
#include "view/travel/scene_transitions.h"

namespace vorn {
namespace {

constexpr int32_t kTooFewButtonsError = 60;

void PlayWelcome(const config::FactionConfig& faction) {
  // Lowered first, so that "JA" counts as well as "ja".
  const bool isJapanese = ToLower(std::string(Lang::CurrentLanguage())) == "ja";
  Service<Sound>().PostPrefixed(faction.audioPrefix, isJapanese ? "welcome_ja" : "welcome");
}

}  // namespace

// ---- All of them ----

void FactionSelectDialog::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Require("detailsDialog", detailsDialog_);
  settings.Require("factionDetails", factionDetails_);
  settings.Require("factionButtons", factionButtons_);
}

void FactionSelectDialog::OnEnabled() {
  BaseDialog::OnEnabled();
  Service<Sound>().SwitchMusic(Music::BattleSelect);
}

void FactionSelectDialog::OnFirstFrame() {
  BaseDialog::OnFirstFrame();
  size_t slot = 0;
  for (const auto& faction : Data().factionConfigs) {
    // Counted before the raid faction is skipped, so that slots stay those of the config: with the
    // raids at 1, the faction after them still uses slot 2.
    const size_t i = slot++;
    if (IsRaidFaction(&faction)) continue;
    if (i < factionDetails_.size()) factionDetails_[i]->Setup(faction);
    if (i >= factionButtons_.size()) {
      Logger::Error(kTooFewButtonsError, "Not enough faction buttons");
      continue;
    }
    // `faction` refers to the record in the config, not to a variable of the loop, so the click
    // may use it later.
    factionButtons_[i]->ResetOnClick(*this, [this, &faction] { SelectFaction(faction); });
  }
  // Comes after the clicks are bound and moves only the objects, so each button keeps its faction.
  if (Online().Context().IsFeatureEnabled(ClientFeatureType::SwapFactionSelect)) SwapTwoButtons();
}

void FactionSelectDialog::SwapTwoButtons() {
  if (factionButtons_.size() != 2) return;
  SceneObject& first = factionButtons_[0]->Object();
  SceneObject& second = factionButtons_[1]->Object();
  const Vector3 place = first.LocalPosition();
  first.SetLocalPosition(second.LocalPosition());
  second.SetLocalPosition(place);
}

void FactionSelectDialog::SelectFaction(const config::FactionConfig& faction) {
  // Set before the opening, so that MovedToDialogQueue finds it even if it is called during that.
  isUnderDetails_ = true;
  auto* details = OpenSubDialog<FactionDetailsDialog>(detailsDialog_);
  if (details) {
    details->Setup(faction, *this);
  } else {
    // Nothing lies on top, so the next move to the queue is again the base's business.
    isUnderDetails_ = false;
  }
}

void FactionSelectDialog::MovedToDialogQueue() {
  if (!isUnderDetails_) return BaseDialog::MovedToDialogQueue();
  // The object stays active here; FactionDetailsDialog::OnTransitionedIn hides it.
  RemoveContext();
}

void FactionSelectDialog::MovedDialogToTop() {
  // Reading the flag also clears it, so a return from another dialog goes to the base.
  if (!std::exchange(isUnderDetails_, false)) return BaseDialog::MovedDialogToTop();
  Object().SetActive(true);
  ApplyContext();
}

REGISTER_COMPONENT(FactionSelectDialog);

// ---- One of them ----

void FactionDetailsDialog::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Require("details", details_);
  settings.Require("joinButton", joinButton_);
  settings.Action("JoinClicked", this, &FactionDetailsDialog::JoinClicked);
}

void FactionDetailsDialog::Setup(const config::FactionConfig& faction,
                                 FactionSelectDialog& parent) {
  // Kept as a pointer for JoinClicked, so the record must outlive the dialog, and Setup must come
  // before a click.
  faction_ = &faction;
  parent_ = &parent;
  details_->Setup(faction);
  joinButton_->SetText(Lang::Tran(faction.joinButtonText));
  PlayWelcome(faction);
}

void FactionDetailsDialog::OnTransitionedIn() {
  if (parent_) parent_->Object().SetActive(false);
}

// Who has a faction already, such as one that he was given, keeps it or changes sides.
void FactionDetailsDialog::JoinClicked() {
  if (User().Faction().HasFaction()) {
    ConfirmFactionCommand::CreateAndEnqueue(Online(), *faction_);
    Online().Context().events.factionSoundsWanted.Raise();
  } else {
    SelectFactionCommand::CreateAndEnqueue(Online(), *faction_);
  }
  // The parent goes first: closed after this one, it could be brought to the top and shown once
  // more.
  if (parent_) parent_->Close();
  Close();
  Scenes().GoToHomeWorld();
}

REGISTER_COMPONENT(FactionDetailsDialog);

}  // namespace vorn
