/*
 * Runs the overlay of a replay: it names the two sides, lists the deployed units and steers the
 * camera. The setup of the world decides what is shown, with separate cases for an attack on the
 * user and for recording a video. Taps on the unit list arrive as events and choose the entity to
 * follow, while each frame checks that it can still be followed. The camera either replays the
 * attacker's view, follows a unit or is left to the player, and trackCamera must be kept in step
 * with that.
 */
#include "screens/battle/replay/replay_hud.h"

#include "config/game_data.h"
#include "content/sound/sound.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "model/alliance/alliance.h"
#include "model/chat/replay_sharing.h"
#include "model/context/analytics.h"
#include "model/profile/player_name.h"
#include "records/config/ui.h"
#include "screens/battle/replay/attack_details.h"
#include "screens/battle/replay/share_replay.h"
#include "screens/battle/replay/troops_deployed.h"
#include "session/client.h"
#include "session/session.h"
#include "sim/battle/inputs/input_processor.h"
#include "sim/battle/setups/replays/replay_world_setup.h"
#include "sim/host/world_host.h"
#include "sim/host/world_presenter.h"
#include "sim/world/entity/tile_entity.h"
#include "ui/buttons/button_symbol.h"
#include "ui/dialogs/escape_key.h"
#include "ui/labels/populate_util.h"
#include "ui/symbols/faction_specific_component.h"
#include "view/cameras/iso_camera.h"
#include "view/travel/scene_transitions.h"
#include "view/world/world_view.h"

namespace vorn {
namespace {

std::string AllianceNameOf(const WorldPlayerInfo& player) {
  return player.alliance ? player.alliance->Name() : std::string();
}

}  // namespace

ReplayHud* ReplayHud::Show() {
  return Open<ReplayHud>(&config::UIConfig::replayHud);
}

void ReplayHud::Declare(Settings& settings) {
  BaseBattleHud::Declare(settings);
  settings.Add("attackerLabel", attackerLabel_);
  settings.Add("attackerAllianceLabel", attackerAllianceLabel_);
  settings.Add("attackerFaction", attackerFaction_);
  settings.Add("defenderLabel", defenderLabel_);
  settings.Add("defenderAllianceLabel", defenderAllianceLabel_);
  settings.Add("defenderFaction", defenderFaction_);
  settings.Add("attackDetails", attackDetails_);
  settings.Add("hideOnAttackReplay", hideOnAttackReplay_);
  settings.Add("showWhileRecording", showWhileRecording_);
  settings.Add("hideWhileRecording", hideWhileRecording_);
  settings.Add("shareButton", shareButton_);
  settings.Add("skipButton", skipButton_);
  settings.Require("troopsDeployed", troopsDeployed_);
  settings.Add("clickExplanation", clickExplanation_);
  settings.Action("ShareButtonClicked", this, &ReplayHud::ShareButtonClicked);
  settings.Action("RetreatBattle", this, &ReplayHud::RetreatBattle);
  settings.Action("Skip", this, &ReplayHud::Skip);
}

// Casts to a reference, so a world whose setup isn't a replay's throws std::bad_cast instead of
// giving null.
const ReplayWorldSetup& ReplayHud::Setup() const {
  return dynamic_cast<const ReplayWorldSetup&>(World().Setup());
}

void ReplayHud::SetUpHud() {
  BaseBattleHud::SetUpHud();
  const bool isDefence = Setup().isUserAttackedReplay;
  SceneObjectUtils::SetAllActive(!isDefence, hideOnAttackReplay_);
  SceneObjectUtils::SetActiveIfExists(attackDetails_, isDefence);
  // Filled only for an attack on the user; in other replays the panel is switched off above.
  if (isDefence && attackDetails_) attackDetails_->Populate(Setup());
  if (skipButton_) skipButton_->Object().SetActive(isDefence);
  PopulateAttacker();
  PopulateDefender();
  troopsDeployed_->Populate(Setup().Result());
  Listen(troopsDeployed_->entryClicked,
         [this](TroopDeployed& entry) { HandleEntryClicked(entry); });
  SetUpControls();
  // The replay starts with the attacker's recorded view. Dragging the camera or following a unit
  // turns this off.
  World().InputProcessor().trackCamera = true;
  TrackEvent(Online().Context(), "app.view", {{"app_funnel_page", "battle_replay"}});
  Service<Sound>().SwitchMusic(Music::Battle);
}

void ReplayHud::OnFrame() {
  BaseBattleHud::OnFrame();
  // Escape skips in the same case in which SetUpHud shows the skip button.
  if (Setup().isUserAttackedReplay) AwaitEscape(*this, [this] { Skip(); });
  // Who looks elsewhere isn't drawn back to where the attacker looked.
  const WorldView* view = WorldView::Current();
  if (view && view->camera && view->camera->IsDragging()) {
    World().InputProcessor().trackCamera = false;
  }
  // All that follows serves the tapping of entries, so without the feature they aren't refreshed
  // and the hint doesn't appear.
  if (!World().IsFeatureEnabled(ClientFeatureType::ClickableReplayButtons)) return;
  // Letting go of the unit also sets trackCamera again, so the view returns to the attacker's.
  if (selectedEntityForCamera_ && !selectedEntityForCamera_->CanCameraFollow()) {
    SetSelectedEntityForCamera(nullptr);
  }
  bool canFollow = false;
  // There is no early exit once a unit is found, because each entry has to refresh its own mark.
  for (TroopDeployed* entry : troopsDeployed_->Entries()) {
    entry->RefreshForEntity(Director());
    canFollow = canFollow || entry->FindUnit(Director());
  }
  // Kept out of recordings, so that the hint isn't part of the video. IsActive stops it from being
  // started again while it shows.
  if (canFollow && !Setup().recordScreen && clickExplanation_ && !clickExplanation_->IsActive()) {
    clickExplanation_->SetActive(true);
    Client::Instance().settings.hasSeenReplayTapHint.Set(true);
  }
}

// ---- The two sides ----

void ReplayHud::PopulateAttacker() {
  const WorldPlayerInfo& attacker = Setup().players[WorldSetup::ATTACKER_IDX];
  PopulateUtil::Populate(attackerLabel_, ShownName(attacker.name));
  PopulateUtil::Activate(attackerAllianceLabel_, AllianceNameOf(attacker));
  if (!attackerFaction_) return;
  // The first troop in the attack decides the faction; the player's own counts only if there are
  // no troops.
  const std::vector<const config::TroopTemplate*> troops = Setup().GetOffensiveTroops();
  const Factions faction =
      troops.empty() ? ResolveFaction(attacker.faction) : ResolveFaction(troops.front());
  // Just two looks are used here: Lumarch stays as it is, and any other faction is shown as
  // Vorthane.
  attackerFaction_->SetForFaction(faction == Factions::Lumarch ? faction : Factions::Vorthane);
}

// Without a faction of his own he is shown as the enemy of the attacker's.
void ReplayHud::PopulateDefender() {
  const WorldPlayerInfo& defender = Setup().players[WorldSetup::DEFENDER_IDX];
  const bool isRaid = Setup().GetBattleType() == config::BattleType::BTAllianceRaid;
  PopulateUtil::Populate(defenderLabel_, ShownName(defender.name));
  // In a raid the defender's alliance is left blank, even if the setup has one.
  PopulateUtil::Activate(defenderAllianceLabel_, isRaid ? std::string() : AllianceNameOf(defender));
  if (!defenderFaction_) return;
  if (defender.faction) return defenderFaction_->SetForFaction(ResolveFaction(defender.faction));
  const WorldPlayerInfo& attacker = Setup().players[WorldSetup::ATTACKER_IDX];
  // The faction of the attacker's alliance goes before his own. A Lumarch attacker gives a
  // Vorthane defender; any other gives a Lumarch one.
  const Factions enemy = ResolveFaction(
      attacker.alliance ? attacker.alliance->info.GetFactionConfig(Data()) : attacker.faction);
  defenderFaction_->SetForFaction(enemy == Factions::Lumarch ? Factions::Vorthane
                                                             : Factions::Lumarch);
}

// ---- The controls ----

void ReplayHud::SetUpControls() {
  const bool recording = Setup().recordScreen;
  SceneObjectUtils::SetAllActive(recording, showWhileRecording_);
  SceneObjectUtils::SetAllActive(!recording, hideWhileRecording_);
  // Sharing needs three things: no recording under way, a setup that permits it, and a user who
  // may share this battle.
  SceneObjectUtils::SetActiveIfExists(shareButton_, !recording && Setup().CanShareReplay() &&
                                                        CanShareReplay(User(), Setup().Result()));
}

void ReplayHud::ShareButtonClicked() {
  // The callback holds the button's handle and not the HUD, since the player may leave the replay
  // before the message is finished. A cancelled or failed share leaves the button for another try.
  StartShareReplay(Setup().Result(), [button = shareButton_](bool shared) {
    if (shared && button) button->Object().SetActive(false);
  });
}

void ReplayHud::HandleEntryClicked(const TroopDeployed& entry) {
  const TileEntity* unit = entry.FindUnit(Director());
  // An entry whose unit isn't on the field does nothing. Tapping the followed unit again passes
  // null and ends the following; tapping another moves straight over to that one.
  if (unit) SetSelectedEntityForCamera(unit == selectedEntityForCamera_ ? nullptr : unit);
}

void ReplayHud::SetSelectedEntityForCamera(const TileEntity* unit) {
  // The recorded view and the following would both move the camera, so one is on only while the
  // other is off.
  World().InputProcessor().trackCamera = !unit;
  const WorldView* view = WorldView::Current();
  if (view && view->camera) {
    view->camera->StartFollowingEntityForCanvasZoom(unit);
  } else {
    // Without a camera nothing can be followed, so no unit is remembered and no entry is marked
    // below.
    unit = nullptr;
  }
  selectedEntityForCamera_ = unit;
  // Entries are matched by template, as they stand for a kind of troop and not for one entity.
  troopsDeployed_->SetSelected(unit ? &unit->Template() : nullptr);
}

// ---- The end ----

std::string ReplayHud::GetExitText() const {
  return Lang::Tran("question-exit-replay", "Exit Replay?");
}

std::string ReplayHud::GetExitButtonText() const {
  return Lang::Tran("button-exit-replay", "Exit");
}

void ReplayHud::RetreatBattle() {
  // Comes first, while the world and its presenter are still there; either way out below may end
  // them.
  World().Host().Presenter().StopScreenRecording();
  // A copy: it may end the world, and with that the setup.
  if (const std::function<void()> leave = Setup().cancelledReplayOverride) {
    // Paused so that the battle doesn't play on while the callback takes the player elsewhere.
    World().SetPaused(true);
    leave();
  } else {
    Scenes().GoToHomeOrLastAttack();
  }
}

void ReplayHud::Skip() {
  // Escape gets here as well as the button, so the button's state guards both. Once it is
  // disabled, a second press can't start leaving twice.
  if (!skipButton_ || !skipButton_->IsClickable()) return;
  skipButton_->Disable();
  RetreatBattle();
}

void ReplayHud::ShowPostBattleScreen() {
  // The base class does its part before this HUD closes itself.
  BaseBattleHud::ShowPostBattleScreen();
  Close();
}

REGISTER_COMPONENT(ReplayHud);

}  // namespace vorn
