/*
 * Carries the process through its life around the sessions. The constructor hooks the App to the
 * scene's pause and input, to the error incidents and to the Application's callbacks, and these
 * lead into Pause, Resume and the restarts. A restart stops the session, passes through a blank
 * scene and loads the main one, over several frames and below a curtain. Its routine belongs to
 * the App and not to the session, or stopping the session would end it halfway. Once Quit has set
 * quitting_, no restart begins any more.
 */
#include "app/app.h"

#include <algorithm>

#include "content/device/vorn_device.h"
#include "content/loading/resource_loader.h"
#include "content/sound/sound.h"
#include "engine/assets/assets.h"
#include "engine/templates/object_template.h"
#include "engine/window/frame_pacer.h"
#include "foundation/logging/logger.h"
#include "foundation/time/device_clock.h"
#include "platform/analytics/analytics.h"
#include "platform/application.h"
#include "platform/attribution/attribution.h"
#include "screens/player/start/start_dialogs.h"
#include "screens/shop/store/vorn_iap.h"
#include "session/client.h"
#include "session/diagnostics/app_crash_detection.h"
#include "session/diagnostics/fps_recorder.h"
#include "session/diagnostics/vorn_logging.h"
#include "session/session.h"
#include "ui/dialogs/root_ui.h"
#include "view/travel/world_transition.h"
#include "view/world/world_view.h"

namespace vorn {
namespace {

constexpr int32_t kMinSecondsBeforeRestart = 10;
constexpr int kHurryBehindCurtain = 16;

}  // namespace

App::App() : routines_(Scene::Current().Routines()) {
  // Each subscription is stored in the App, as the handlers use this.
  const auto on = [this](auto& event, auto handler) {
    subscriptions_.push_back(event.Subscribe(std::move(handler)));
  };
  ErrorIncidents& errors = Client::Instance().process.errors;
  on(errors.restartComing, [] { Service<ResourceLoader>().Clean(); });
  on(errors.restartDue, [this] { Restart(); });
  on(Client::Instance().urlNotOpened, ShowUnopenedAddress);
  on(Scene::Current().pauseChanged, [this](bool paused) { paused ? Pause() : Resume(); });
  // Set anew in every input phase, so the factor falls back to 1 by itself once the curtain is no
  // longer fully down.
  on(Scene::Current().phases.input, [] {
    const bool loading = Transition::State() == TransitionState::FadedIn;
    Service<FrameHurry>().factor = loading ? kHurryBehindCurtain : 1;
  });

  Application& application = Service<Application>();
  application.restart = [this] { Restart(); };
  application.restartWithTransition = [this] { RestartWithTransition(); };
}

void App::EnsureInit() {
  // The flag is set before the work, so a call made during the initialisation returns at once too.
  if (std::exchange(initialised_, true)) return;
  Client& client = Client::Instance();
  Service<VornLogging>().Init();
  AppCrashDetection& crashes = Service<AppCrashDetection>();
  crashes.InitAndDetect();
  subscriptions_.push_back(RootUI::Instance().dialogOpened.Subscribe(
      [&crashes](QVBaseDialog& dialog) { crashes.MarkAppScreen("dlg" + dialog.Object().name); }));
  SceneObject& recorder = SceneObject::Create("FpsRecorder");
  // A restart loads scenes but does not come through here again, so the recorder would be lost for
  // good with the first one.
  recorder.survivesSceneLoads = true;
  recorder.Add<FpsRecorder>();

  client.settings.lastLaunchedAppVersion.Set(client.appEdition);
  client.settings.Save();
  Service<VornIAP>().Initialise();
  Service<VornDevice>().UpdateDeviceDetails();
  Service<Attribution>().Init();
  Logger::Info("App Initialised... Version", client.app.appVersion);
  client.settings.UpdateCulture();
}

// ---- Restart ----

void App::Restart(Transition::Lock transition) {
  if (!quitting_) routines_.Start(RestartTask(std::move(transition)));
}

void App::RestartWithTransition() {
  Session* session = Session::Find();
  // Without a running session that is online there is nobody to send the queue to, and the restart
  // begins at once.
  if (session && !session->IsStopped() && session->Online().OnlineAndReady()) {
    session->Start(RestartOnceDrained());  // there, so that it ends with any other restart
  } else {
    Restart(Transition::Show(TransitionType::Vorn));
  }
}

FrameRoutine App::RestartOnceDrained() {
  // The lock is taken before the wait and then handed on, so the curtain does not lift between the
  // draining and the restart.
  Transition::Lock curtain = Transition::Show(TransitionType::Vorn);
  co_await Online().DrainQueue();
  Restart(std::move(curtain));
}

// The parameter lives in the routine's frame and so holds the curtain while the routine waits.
FrameRoutine App::RestartTask([[maybe_unused]] Transition::Lock transition) {
  co_await NextFrame();
  Logger::Info("App Restart");
  // The session stops first, while the view and the scene it may work on are still there.
  if (Session* session = Session::Find()) session->Stop();
  WorldView::DestroyCurrent();
  LoadScene(kBlankScene);

  co_await NextFrame();
  co_await NextFrame();
  RootUI::RemoveElements();
  Service<Sound>().StopMusic();
  Service<Sound>().RemoveAllDynamicAudio();

  co_await NextFrame();
  LoadScene(kMainScene);
  // Frees the locks of others as well, so no curtain from before the restart stays down over the
  // new start.
  Transition::ReleaseAllLocks();
}

void App::LoadScene(std::string_view name) {
  Scene::Current().Load(Service<Assets>().Load<ObjectTemplate>(name));
}

// ---- Pause and resume ----

void App::Pause() {
  // Becomes true again just in a Resume that goes on with its session. After a restart, or without
  // a session, it stays false.
  Service<Application>().resumeWithoutRestartHasOccurred = false;
  pausedTime_ = DeviceClock::Now();
  if (Session* session = Session::Find()) session->Pause();
  Service<AppCrashDetection>().MarkAppPaused();
  Client::Instance().settings.Save();
}

void App::Resume() {
  Service<AppCrashDetection>().MarkAppResumed();
  Session* session = Session::Find();
  if (!session) return;
  const TimeSpan slept = DeviceClock::Now() - pausedTime_;
  // The config can raise the limit but not lower it below ten seconds: with 5 it is 10, so a sleep
  // of 8 seconds goes on and one of 11 restarts. With 60, a sleep of 45 goes on.
  const std::chrono::seconds limit(
      std::max(kMinSecondsBeforeRestart, Data().Globals().resumeRestartAfterSecs));
  // A negative sleep means that the device's clock was set back. The true length is then unknown,
  // and it restarts as after a long one.
  if (!quitting_ && (slept < TimeSpan::zero() || slept > limit)) {
    Logger::InfoCh(LogChannels::UI, "Restart app due to sleeping for",
                   std::chrono::duration<double>(slept).count(), "seconds.");
    session->Stop();  // else it would send something, and the server take him for having played on
    return Restart(Transition::Show(TransitionType::Vorn));
  }
  Service<Application>().resumeWithoutRestartHasOccurred = true;
  session->Resume();
  ProcessStartParams();
}

// The activity has to be set before this is called.
void App::ProcessStartParams() {
  for (const auto& [name, value] : activity->TakeStartParams()) {
    Logger::InfoCh(LogChannels::Plugins, "start param", name, value);
    if (name == "reminderAnalytic") {
      TrackEvent(Online().Context(), "game_open_from_local_notif", {{"local_notif_id", value}});
    }
  }
}

// ---- The end ----

RoutineHandle App::Quit() {
  // The order matters: the flag keeps new restarts out, StopAll ends one that is under way, and
  // the task starts last, or it would be stopped with them.
  quitting_ = true;
  routines_.StopAll();
  return routines_.Start(QuitTask());
}

FrameRoutine App::QuitTask() {
  // Should this lead to Resume, quitting_ keeps that from restarting.
  Scene::Current().SetPaused(false);
  if (Session* session = Session::Find(); session && !session->IsStopped()) {
    const RoutineHandle draining = Online().routines.Start(Online().DrainQueue());
    // The queue may have been empty, and then there is nothing to wait for.
    if (draining.IsRunning()) co_await draining;
  }
  Service<Analytics>().sdks.ForEachSdk(&AnalyticsSdk::ApplicationQuit);
  // Looked up again, as the session may have gone during the wait.
  if (Session* session = Session::Find()) session->Stop();
  Service<AppCrashDetection>().MarkAppEnded();
  Client::Instance().settings.Save();
}

}  // namespace vorn
