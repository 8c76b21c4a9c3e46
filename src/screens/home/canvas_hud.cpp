/*
 * Runs the controls over the home base and decides which of them can be used at a time. Signals
 * from the troop selection, the context menu and the edit mode all end in UpdateUIModeView, which
 * works out the visible group afresh instead of keeping a mode of its own. Dialogs switch the
 * whole object off and on, so OnEnabled and OnDisabled come in pairs around them and carry sound
 * and badges with them. Each frame handles taps and the escape key first, and late in the frame
 * takes waiting news from the session's queues. A departure for battle runs on routines of the
 * session, which don't depend on this object being active.
 */
#include "screens/home/canvas_hud.h"

#include <algorithm>

#include "config/game_data.h"
#include "content/sound/sound.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "engine/widgets/widget.h"
#include "foundation/text/lang.h"
#include "model/army/power_cores/player_power_cores.h"
#include "model/contests/kingdom_league_stages.h"
#include "model/contests/user_contests.h"
#include "model/events/points_event_config.h"
#include "model/events/user_event_news.h"
#include "model/profile/faction_sounds.h"
#include "model/shop/shop_badges.h"
#include "platform/attribution/attribution.h"
#include "platform/social/deep_linking.h"
#include "records/config/ui.h"
#include "screens/army/troops/selector/troop_selector_dialog.h"
#include "screens/battle/log/battle_log_dialog.h"
#include "screens/battle/selection/battle_select_dialog.h"
#include "screens/home/buildings/panel/canvas_context_menu.h"
#include "screens/home/canvas_troop_hud.h"
#include "screens/home/edit/building_touch.h"
#include "screens/home/edit/world_editor_ui.h"
#include "screens/home/hub_dialog.h"
#include "screens/home/lost_steps.h"
#include "screens/home/self_battle.h"
#include "screens/player/account/name_player_dialog.h"
#include "screens/player/account/profile_conflict_dialog.h"
#include "screens/player/account/promo_code_error_dialog.h"
#include "screens/player/start/start_dialogs.h"
#include "screens/player/support/contact_us_dialog.h"
#include "screens/shop/shop_dialog.h"
#include "screens/together/alliance/alliance_menu.h"
#include "screens/together/chat/side_bar.h"
#include "screens/together/events/points_event_upcoming_dialog.h"
#include "screens/together/events/prestige_dialog.h"
#include "screens/together/rankings/single_leaderboard_dialog.h"
#include "session/client.h"
#include "session/session.h"
#include "sim/home/edit_mode.h"
#include "sim/home/editor/world_editor.h"
#include "sim/home/home_base.h"
#include "sim/movement/shuttles/shuttle_navigation.h"
#include "sim/world/buildings/entity_building.h"
#include "sim/world/entity/tile_entity.h"
#include "sim/world/tile_world.h"
#include "sim/world/world_entities.h"
#include "ui/dialogs/basic_dialog.h"
#include "ui/dialogs/escape_key.h"
#include "ui/dialogs/root_ui.h"
#include "ui/symbols/rooster_symbol.h"
#include "ui/visibility/hide_on_dialog.h"
#include "view/cameras/iso_camera.h"
#include "view/world/world_view.h"

namespace vorn {
namespace {

constexpr char kAwayFromHomePreset[] = "Not_HomeCanvas";

WorldEditor* HomeEditor() {
  return Session::HasProfile() ? FindWorldEditor(User()) : nullptr;
}

// A group that already has the wanted state is left alone, so repeated calls from UpdateUIModeView
// don't restart its fade. Only showing fades; hiding is immediate. A missing group is skipped.
void ShowGroup(SceneObject* group, bool shown) {
  constexpr float kFadeInSeconds = 0.2f;
  if (!group || group->IsActive() == shown) return;
  group->SetActive(shown);
  if (Widget* widget = group->Get<Widget>(); widget && shown) {
    widget->SetAlpha(0);
    TweenTo(*widget, &Widget::Alpha, &Widget::SetAlpha, 1, kFadeInSeconds);
  }
}

// ---- To a battle ----

bool HasWorkToFinish(const TileWorld& world) {
  bool has = false;
  // Each building overwrites the flag, so the walk has to end at the first match, or a later
  // building would reset it.
  world.Entities().ForEachTargetableBuilding([&has](const EntityBuilding& building) {
    has = building.WorkInProgress() && building.CanFinishWork();
    return !has;
  });
  return has;
}

// Reaches the shuttles of whichever world is primary at the time of the call, and does nothing
// without one.
void SetStateOfShuttles(ShuttleNavigation::State state) {
  const TileWorld* world = PrimaryWorld();
  if (!world) return;
  for (const TileEntity* entity : world->Entities().All()) {
    if (!entity->shuttleTemplate) continue;
    if (auto* shuttle = entity->FindComponent<ShuttleNavigation>()) shuttle->SetState(state);
  }
}

// The world is looked up only after the wait, so no pointer to it is held across the delay.
FrameRoutine BringShuttlesBack(float delaySeconds) {
  co_await Seconds(delaySeconds);
  SetStateOfShuttles(ShuttleNavigation::State::ReturningFromBattle);
}

// The list is taken by value because the routine outlives the call, and the HUD that owns the
// original may be gone when the wait ends.
FrameRoutine ShowAgain(std::vector<Handle<SceneObject>> objects, float delaySeconds) {
  co_await Seconds(delaySeconds);
  SceneObjectUtils::SetAllActive(true, objects);
}

// While the team is shown. Then it comes back, from close by.
void LookAtSpaceShip() {
  IsoCamera* camera = WorldView::Current() ? WorldView::Current()->camera : nullptr;
  const auto& hud = Data().UIConfig().canvasHudConfig;
  if (!camera || !hud || !hud->spaceshipButton || !Tunables().Camera_SpaceShipPanEnabled) return;
  // The spot is noted before the pan, or the way back would be lost.
  const Vector3 before = camera->GetCameraCenterInGround();
  camera->PanToPosition({hud->spaceshipButton->x, hud->spaceshipButton->y});
  // The handle tells whether the camera still exists when the queue gets to this.
  const auto comeBack = [returning = Handle(camera), before] {
    if (!returning) return;
    const float seconds = Tunables().Camera_SpaceShipPanReturnTime;
    // The height is read before the jump to the closest zoom. Read afterwards, it would be the
    // closest zoom itself, and the camera would never rise again.
    const float height = returning->CameraHeight();
    returning->SoftPanToPosition({before.x, before.z}, seconds);
    returning->SetCameraHeight(returning->minZoom);
    returning->AnimateCameraHeight(height, seconds);
  };
  // OnLateFrame serves this queue only while the normal controls are active, so the camera stays
  // at the ship until the player is back at them.
  Session::Instance().Queues().QueueCanvas(comeBack, "ShowSpaceShip");
}

}  // namespace

CanvasHud* CanvasHud::Load() {
  auto* hud = Open<CanvasHud>(&config::UIConfig::canvasHud);
  if (hud) hud->SetVisible(false, /*animated=*/false);
  return hud;
}

CanvasHud* CanvasHud::Find() {
  const WorldView* view = WorldView::Current();
  return view ? dynamic_cast<CanvasHud*>(view->hud.Get()) : nullptr;
}

void CanvasHud::Declare(Settings& settings) {
  BaseHudUi::Declare(settings);
  settings.Require("canvasUI", canvasUI_);
  // A part that is added instead of required may be missing from the template; ShowGroup and
  // RefreshRoosters allow for that.
  settings.Add("editModeUI", editModeUI_);
  settings.Require("troopModeUI", troopModeUI_);
  settings.Require("troopTapHandler", troopTapHandler_);
  settings.Require("contextMenu", contextMenu_);
  settings.Require("buildingTouch", buildingTouch_);
  settings.Add("hiddenByContextMenu", hiddenByContextMenu_);
  settings.Add("hiddenByDeparture", hiddenByDeparture_);
  settings.Add("feedbackButton", feedbackButton_);
  settings.Add("rankingsButton", rankingsButton_);
  settings.Add("battleSelfButton", battleSelfButton_);
  settings.Add("shopRooster", shopRooster_);
  settings.Add("logRooster", logRooster_);
  settings.Add("battleRooster", battleRooster_);
  settings.Add("alliance", alliance_);
  settings.Add("kingdomRooster", kingdomRooster_);
  settings.Action("OpenHub", this, &CanvasHud::OpenHub);
  settings.Action("Rankings", this, &CanvasHud::Rankings);
  settings.Action("FeedbackClicked", this, &CanvasHud::FeedbackClicked);
  settings.Action("ShopClicked", this, &CanvasHud::ShopClicked);
  settings.Action("ShowSpaceShip", this, &CanvasHud::ShowSpaceShip);
  settings.Action("OpenAlliance", this, &CanvasHud::OpenAlliance);
  settings.Action("StartEditModeClicked", this, &CanvasHud::StartEditModeClicked);
  settings.Action("BattleClicked", this, &CanvasHud::BattleClicked);
  settings.Action("BattleLogClicked", this, &CanvasHud::BattleLogClicked);
  settings.Action("BattleSelfClicked", this, &CanvasHud::BattleSelfClicked);
}

// ---- Its life ----

void CanvasHud::OnCreated() {
  BaseHudUi::OnCreated();
  // A handler of its own is needed because a closing dialog may bring back only the HUD of the
  // current, visible world, and an opening one also closes the building's menu.
  Object().Add<HideOnDialog>().customHandler = [this](bool opened) { HandleOnDialogOpen(opened); };
  // A new troop selection must not leave a building's menu open beneath the troop controls.
  Listen(troopTapHandler_->selectionChanged, [this] {
    CloseContext();
    UpdateUIModeView();
  });
  // The listed parts show exactly while the menu is closed. The second call also renews the chat's
  // lock, which depends on the menu.
  Listen(contextMenu_->openStateChanged, [this](bool opened) {
    SceneObjectUtils::SetAllActive(!opened, hiddenByContextMenu_);
    UpdateUIModeView();
  });
  if (WorldEditor* editor = HomeEditor()) {
    Listen(editor->Mode().changed, [this](bool) {
      UpdateUIModeView();
      RefreshRoosters();
    });
  }
  if (Session::HasProfile()) {
    FollowSideBar();
    // It lasts as long as the queue that this comes from is served.
    Listen(User().EventNews().popUpDue, [](const liveconfig::PointsEvent& event) {
      // An event that isn't over yet is an invitation and is skipped once the player has accepted
      // it. One that is over is shown in either case.
      const bool isInvitation = !Online().Context().PointsEvents().IsEventOver(&event);
      if (isInvitation && PointsEventUpcomingDialog::HasAccepted(event)) return;
      PointsEventUpcomingDialog::Show(event, /*shouldOpenNew=*/true);
    });
  }
  if (Session::Find()) {
    SceneObjectUtils::SetActiveIfExists(
        feedbackButton_, Online().Context().IsFeatureEnabled(ClientFeatureType::FeedbackButton));
    SceneObjectUtils::SetActiveIfExists(
        rankingsButton_, Online().Context().IsFeatureEnabled(ClientFeatureType::Leaderboard));
    // This flag works the other way round from the two above: enabled, it hides the button.
    SceneObjectUtils::SetActiveIfExists(
        alliance_, !Online().Context().IsFeatureEnabled(ClientFeatureType::DisableAlliances));
  }
  // The formula is kept for later refreshes, so it tests for the profile itself each time and
  // gives 0 without one.
  if (battleRooster_) {
    battleRooster_->SetRoosterFormula([] {
      return Session::HasProfile() ? User().resources.Get(config::ResourceType::Stones) : 0;
    });
  }
  if (kingdomRooster_) {
    kingdomRooster_->SetRoosterFormula([] {
      return Session::HasProfile() &&
             User().Contests().KingdomLeague().IsKingdomLeagueActiveAndUnseen();
    });
  }
  // The button needs both settings; either one alone leaves it hidden.
  const DeviceSettings& device = Online().Settings();
  SceneObjectUtils::SetActiveIfExists(battleSelfButton_,
                                      device.devLogin.Get() && device.debugAllowed.Get());
  UpdateUIModeView();
}

// Comes round again after a dialog, since HandleOnDialogOpen had switched the object off. That is
// how the badges catch up with what the player did in the dialog.
void CanvasHud::OnEnabled() {
  if (!Session::HasProfile()) return;
  // The preset applies while the player is away from the base, so it is removed here and added
  // again in OnDisabled. The two must stay paired.
  Service<Sound>().RemovePreset(kAwayFromHomePreset);
  Service<Sound>().SwitchMusic(Music::Canvas);
  StartAmbiance(Online().Context());
  RefreshRoosters();
  User().PowerCores().RefreshPowerCoresTimeLimited();
}

void CanvasHud::OnFirstFrame() {
  if (!Session::HasProfile()) return;
  Service<Attribution>().UpdateAttributionIfAvailable();
  Service<DeepLinking>().Check([](RedeemPromoCodeResult refusal) {
    // The answer may come when he is in a battle already.
    Session::Instance().Queues().QueueCanvas([refusal] {
      BasicDialog::Explain(Lang::Tran("promocode-error-title"),
                           Lang::Tran("promo-code-fail-title", "Code not valid"),
                           Lang::Tran(PromoCodeErrorDialog::GetReasonKey(refusal)));
    });
  });
  NamePlayerDialog::QueueIfNameless();
  WorldEditorUI::TellOfLostEdit();
  TellOfLostIdentity();
  TellOfLostSteps();
  if (ProfileConflictDialog::ShouldShowConflicts()) ProfileConflictDialog::Show();
  CheckForPrestigeAndShow();
}

void CanvasHud::OnDisabled() {
  if (!Session::HasProfile()) return;
  Service<Sound>().AddPreset(kAwayFromHomePreset);
  StopAmbiance(Online().Context());
}

void CanvasHud::OnFrame() {
  // Set before the troop HUD reads its taps late in the frame, so a tap made while a menu is open
  // selects no troop.
  troopTapHandler_->readsTaps = !ContextIsOpen();
  SideBar* chat = SideBar::Find();
  const bool chatting = chat && chat->Opened();
  // The escape key is asked for anew each frame, and left alone while the chat is open.
  if (!chatting) AwaitEscape(*this, [this] { HandleEscKey(); });
  // The tap is read first so that it is consumed even while the chat is closed. With the operands
  // swapped, it would go unread in those frames.
  if (tapBesideChat_.Read() && chatting) chat->Close();
}

void CanvasHud::OnLateFrame() {
  if (!Session::Find()) return;
  SessionCallbackQueues& queues = Session::Instance().Queues();
  // Who edits his base or looks at a troop isn't interrupted by what can wait.
  const bool isFree = canvasUI_->IsActive();
  // The first queue is always tried. The canvas queue gets its turn only if the first had nothing
  // and the player is free, so at most one of them yields a piece in a frame.
  if (queues.PopNonBattleQueue() || (isFree && queues.PopCanvasQueue())) SetVisibility(1);
}

// ---- What it shows ----

bool CanvasHud::OkToEnable() const {
  // Having no root UI counts as having no dialog.
  return !RootUI::Find() || !RootUI::Find()->HasDialog();
}

bool CanvasHud::ContextIsOpen() const {
  return contextMenu_->Opened() || contextMenu_->IsSubContextOpen();
}

void CanvasHud::CloseContext() {
  if (!ContextIsOpen()) return;
  // The feature decides only how the menu goes, at once or by its usual closing.
  if (Online().Context().IsFeatureEnabled(ClientFeatureType::CloseContextMenuInstantly)) {
    contextMenu_->CloseInstantly();
  } else {
    contextMenu_->Close();
  }
}

void CanvasHud::HandleOnDialogOpen(bool opened) {
  if (opened && Session::Find()) CloseContext();
  // The order of the tests matters: only after Find has returned this HUD is it certain that there
  // is a current world view to ask.
  Object().SetActive(!opened && Find() == this && WorldView::Current()->Visible());
}

void CanvasHud::UpdateUIModeView() {
  const WorldEditor* editor = HomeEditor();
  // A selected troop takes precedence over editing. If both hold, only the troop controls show,
  // and the edit controls return when the selection ends.
  const bool inspecting = troopTapHandler_->IsTroopSelected();
  const bool editing = editor && editor->Mode().Active();
  ShowGroup(troopModeUI_, inspecting);
  ShowGroup(editModeUI_, editing && !inspecting);
  ShowGroup(canvasUI_, !editing && !inspecting);
  SideBar* chat = SideBar::Find();
  if (!chat) return;
  // The lock is set first, so that the next line reads the chat's state as the lock has left it.
  chat->SetLock(editing || inspecting || contextMenu_->Opened());
  buildingTouch_->selectable = !chat->Opened();
}

// A tap beside the open chat closes it, and selects nothing. While it is locked away, as during an
// edit, one does.
void CanvasHud::FollowSideBar() {
  SideBar* chat = SideBar::EnsureInit();
  if (!chat) return;
  // Keeps building taps in step with the chat between the calls of UpdateUIModeView, which sets
  // the same flag.
  Listen(chat->sideStateChanged, [this](bool opened) { buildingTouch_->selectable = !opened; });
}

void CanvasHud::RefreshRoosters() {
  // The first two badges are handed a count worked out here; the other two work out theirs with
  // the formulas from OnCreated.
  if (shopRooster_) shopRooster_->Refresh(ShopConfigUtils::GetShopRoosterCount(User()));
  if (logRooster_) logRooster_->Refresh(BattleLogDialog::CountNewDefences());
  if (battleRooster_) battleRooster_->Refresh();
  if (kingdomRooster_) kingdomRooster_->Refresh();
}

// ---- What the player does ----

void CanvasHud::HandleEscKey() {
  // Nothing happens behind a dialog or during a journey, so neither can be interrupted by the
  // question whether to quit.
  if (!Session::Find() || !OkToEnable() || Online().ports.travellingOrTransitioning()) return;
  // An open menu uses up the key press, and it takes another to be asked about quitting.
  if (ContextIsOpen()) return contextMenu_->Close();
  AskWhetherToQuit();
}

void CanvasHud::OpenHub() {
  HubDialog::Show();
}

void CanvasHud::Rankings() {
  using enum config::LeaderboardType;
  SingleLeaderboardDialog::Show({PlayerHonour, AllianceRank, AllianceWarsWon});
}

void CanvasHud::FeedbackClicked() {
  ContactUsDialog::Show();
}

void CanvasHud::ShopClicked() {
  ShopDialog::Show();
}

void CanvasHud::ShowSpaceShip() {
  TroopSelectorDialog::ShowTeamScreen();
  LookAtSpaceShip();
}

void CanvasHud::OpenAlliance() {
  GoToAllianceMenu();
}

void CanvasHud::StartEditModeClicked() {
  // The controls aren't switched here: the mode's change signal does that through the listener
  // from OnCreated.
  if (WorldEditor* editor = HomeEditor()) editor->StartEditMode();
}

// The squad takes off, and the choice of a battle opens on its way.
void CanvasHud::BattleClicked() {
  const TileWorld* world = PrimaryWorld();
  const auto& unwrapFirst = Data().Globals().battleBtnNeedsUnwrapAction;
  // If the configuration names an action for it, finished building work comes first: the action
  // runs and no battle is chosen this time. An empty action turns this check off.
  if (world && !unwrapFirst.empty() && HasWorkToFinish(*world)) {
    Session::Instance().Actions().Run(unwrapFirst);
    return;
  }
  const float delay = Online().Context().features.CanvasShuttles_BattleButtonDelay;
  const bool departs = Online().Context().features.CanvasShuttles_BattleDeparture;
  if (departs) SetStateOfShuttles(ShuttleNavigation::State::LeavingForBattle);
  PostSoundEvent(Online().Context(), "battle_button", /*voice=*/true);
  // With a delay of 2 seconds the choice opens after 2, the shuttles turn to returning after 2,
  // and the hidden controls come back after 2.1, just behind the dialog. With a delay of 0 nothing
  // is hidden.
  BattleSelectDialog::ShowAfterDelay(delay);
  if (delay > 0) {
    SceneObjectUtils::SetAllActive(false, hiddenByDeparture_);
    Online().routines.Start(ShowAgain(hiddenByDeparture_, delay + 0.1f));
  }
  // Started even without a delay, since the shuttles would otherwise stay in their leaving state.
  if (departs) Online().routines.Start(BringShuttlesBack(delay));
}

void CanvasHud::BattleLogClicked() {
  BattleLogDialog::Show(/*startWithDefence=*/false);
}

void CanvasHud::BattleSelfClicked() {
  // Hidden at once, so that a second press can't start the journey again.
  battleSelfButton_->SetActive(false);
  GoToSelfBattle(Data().Globals().fightSelfPrototypeConfig());
}

REGISTER_COMPONENT(CanvasHud);

}  // namespace vorn
