/*
 * Begins a session and ties the upper layers to it. The helpers hang listeners on the session's
 * events, fill the ports through which lower layers put their questions, and BeginConnectedSession
 * calls them in a fixed order before it hands the session out. Much of the work is done only
 * later, when an event is raised or a port is asked. What the lambdas capture must therefore last
 * that long: they hold the session or its parts, services, or values that they copy or share.
 */
#include "app/connect_session.h"

#include <memory>
#include <string>
#include <utility>

#include "app/app.h"
#include "app/client_home_actions.h"
#include "app/client_player_ui.h"
#include "app/client_presenter.h"
#include "app/connect_contests.h"
#include "content/bundles/bundle_loader.h"
#include "devtools/start_debug_console.h"
#include "engine/widgets/touch/touch_router.h"
#include "model/army/troops/player_troops.h"
#include "platform/analytics/analytics.h"
#include "platform/reminders/local_reminders.h"
#include "screens/army/crystals/missed_prizes.h"
#include "screens/army/power_cores/power_core_building_overlay.h"
#include "screens/battle/hud/battle_hud.h"
#include "screens/battle/hud/combat_text/combat_text_overlays.h"
#include "screens/battle/hud/scouting/mana_target_overlay.h"
#include "screens/battle/selection/start_battle.h"
#include "screens/home/buildings/overlays/connect_building_overlays.h"
#include "screens/home/buildings/upgrade/upgraded_building_dialog.h"
#include "screens/home/news_toasts.h"
#include "screens/player/sign_in/vorn_social.h"
#include "screens/player/start/start_dialogs.h"
#include "screens/scripts/connect_scripts.h"
#include "screens/shared/portraits/connect_portraits.h"
#include "screens/shop/store/vorn_iap.h"
#include "screens/shop/store_direction.h"
#include "screens/together/alliance/notices/membership_notices.h"
#include "screens/together/chat/side_bar.h"
#include "session/callback_queues.h"
#include "session/client.h"
#include "session/diagnostics/app_crash_detection.h"
#include "session/diagnostics/log_collator.h"
#include "session/session.h"
#include "ui/connect_ui.h"
#include "ui/dialogs/basic_dialog.h"
#include "ui/dialogs/root_ui.h"
#include "view/highlights/world_highlights.h"

namespace vorn {
namespace {

void ConnectOnlineState(Session& session) {
  OnlineState& online = session.Online();
  online.ports.isStreamingAssetsAllowed = [] {
    return Service<BundleLoader>().IsStreamingAssetsAllowed();
  };
  online.ports.showUpgradedBuilding = UpgradedBuildingDialog::ShowForBuilding;
  online.ports.startCampaign = StartCampaignBattle;
  session.Listen(online.upgradeAvailable, [&session](const std::string& url) {
    // The url is copied into the queued call, because the offer is shown when the queue gets to
    // it, and the event's argument may be gone by then.
    session.Queues().QueueNonBattle([url] { ShowUpgradeOffer(url); });
  });
  session.Listen(online.Context().events.userFilled, [&online](const model::PlayerTO&) {
    online.User().Troops().SetDebugTroops(online.Settings().debugTroops);
  });
}

// He then counts for a member of the test group that gets none. Not before he is there, for without
// a group of his own he couldn't draw a faction; and only for this session.
void LeaveOutTutorial(Session& session) {
  // A reference to the client's own value, which outlives the session. Both listeners below write
  // to it, so what the first one changes has to be put back by the second.
  int32_t& group = Client::Instance().tunables.Features_OverrideTutorialGroup;
  session.Listen(session.updating, [&group] {
    if (Session::HasProfile()) group = 1;
  });
  // `before` is copied here, ahead of the first update, and so holds the value from before this
  // session. Without putting it back, the next session would begin with group 1.
  session.Listen(session.stopped, [&group, before = group] { group = before; });
}

// Who reads or writes in the chat is no more to be disturbed than in a dialog. Who has opened one
// by a tap beside it has left it, and waits for what he bought or did there.
void KeepNewsFromChat(Session& session) {
  // Shared by the listener and the port, which both outlive this call. True means that the chat is
  // still open, but the player has turned to something else.
  const auto hasLeft = std::make_shared<bool>(false);
  session.Listen(RootUI::Instance().firstDialogOpened, [hasLeft] {
    const RoutedTouch* tap = Service<TouchRouter>().Current();
    // A dialog that opens without a current tap leaves the flag as it was. A tap on nothing, or on
    // an object outside the side bar, sets it; a tap inside the bar clears it. So a dialog opened
    // from a button beside the chat counts as leaving, one opened from a chat message doesn't.
    if (tap) *hasLeft = !tap->pressed || !tap->pressed->GetInParents<SideBar>();
  });
  session.ports.isChatting = [hasLeft] {
    const SideBar* chat = SideBar::Find();  // which hides from dialogs
    const SceneObject* touched = Service<TouchRouter>().Selected();
    const bool isBack = touched && touched->GetInParents<SideBar>();
    // The flag is cleared only when somebody asks: if the chat is missing or closed, or if the
    // selected object lies in it again. This has to come before the answer, which reads the flag.
    if (!chat || !chat->Opened() || isBack) *hasLeft = false;
    // An open chat that is inactive in the scene, as when a dialog hides it, doesn't count as
    // chatting.
    return chat && chat->Opened() && !*hasLeft && chat->Object().IsActiveInHierarchy();
  };
}

void TellOfChangedTunables(Session& session) {
  std::string& changes = Service<App>().changedTunables;
  if (changes.empty()) return;
  // The text is taken out when the dialog is shown, not when it is queued. From then on it is
  // empty, so a later session in the same run returns above and doesn't tell it again.
  session.Queues().QueueCanvas([&changes] { BasicDialog::Show(std::exchange(changes, {})); });
}

void ConnectDiagnostics(Session& session) {
  session.Online().Host().trace = session.Online().Settings().tileLogger.Get();
  LogCollator& collator = Service<LogCollator>();
  // `collator` is itself a reference to the service, so capturing it by reference stays valid
  // after this function has returned.
  session.Listen(session.Online().loginSent,
                 [&](const auto& login) { collator.SetLogInInfo(login); });
  session.Listen(session.Online().syncReceived, [&](const auto& sync) { collator.SetSync(sync); });
  session.Listen(session.Online().syncReceived, [](const commands::RespSync& sync) {
    // A sync may come without a player, and a player without a profile, so each is tested before
    // the debug flag is read.
    if (sync.player && sync.player->profile && sync.player->profile->debug)
      StartDebugConsole(/*isEditor=*/false);
  });
  session.Listen(session.Context().newContext, [&session](const config::ClientContext*) {
    Service<AppCrashDetection>().MarkAppContext(session.Context().GetContextTrackingString());
  });
}

}  // namespace

// From the lowest layer up: each may rely on those before it, and what it keeps ends before theirs.
Session& BeginConnectedSession() {
  Session& session = Session::Begin();
  ConnectOnlineState(session);
  ConnectDiagnostics(session);
  // The tutorial is played only if the app has one and the device's settings don't skip it; either
  // alone is enough to leave it out.
  const bool hasTutorial =
      Service<App>().hasTutorial && !Client::Instance().settings.skipTutorial.Get();
  if (!hasTutorial) LeaveOutTutorial(session);
  Service<Analytics>().Connect(session);
  session.Keep<LocalReminders>(session);
  ConnectUi(session);
  KeepNewsFromChat(session);
  TellOfChangedTunables(session);
  WorldHighlights::Connect(session);
  ConnectWorldView(session.Online().Host());
  ConnectPortraits(session);
  ConnectBattleHud(session);
  ConnectManaTargetOverlays(session);
  session.Keep<CombatTextOverlays>();
  ConnectBuildingOverlays(session);
  ConnectPowerCoreOverlays(session);
  session.Keep<SceneTransitions>(session);
  session.Online().Context().ports.ui = std::make_unique<ClientPlayerUi>(session);
  // The host takes ownership of the presenter, and below of the home actions.
  session.Online().Host().SetPresenter(std::make_unique<ClientPresenter>());
  session.Online().Host().SetHome(std::make_unique<ClientHomeActions>(session.Online()));
  ConnectNewsToasts(session);
  ConnectMembershipNotices(session);
  ConnectMissedPrizes(session);
  ConnectContests(session);
  session.Keep<StoreDirection>(session);
  ConnectScripts(session);
  Service<VornIAP>().Connect(session);
  Service<VornSocial>().Connect(session);
  return session;
}

}  // namespace vorn
