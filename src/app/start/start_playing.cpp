/*
 * Starts either the online login or mocked play as a guarded routine of the session's online
 * state. Both first refuse a session that has a profile. The online way leaves the work to a
 * LoginSequence; the mocked way creates the player locally, loads the start-up bundles and travels
 * to a world or a prototype's battle.
 */
#include "app/start/start_playing.h"

#include "app/app.h"
#include "app/login/content_tasks.h"
#include "content/bundles/bundle_loader.h"
#include "content/device/vorn_device.h"
#include "content/sound/player_sounds.h"
#include "content/sound/sound.h"
#include "foundation/logging/logger.h"
#include "net/commands/battle/offline_attack.h"
#include "platform/reminders/local_reminders.h"
#include "screens/home/self_battle.h"
#include "session/client.h"
#include "session/session.h"
#include "sim/world/tile_world.h"

namespace vorn {
namespace {

// When this gives true, the lock has been moved into the restart, and the caller must leave
// without using it.
bool RefuseSecondLogin(Session& session, Transition::Lock& transitionLock) {
  constexpr int32_t kAlreadyLoggedIn = 54;
  if (!session.Online().HasProfile()) return false;
  Logger::Error(kAlreadyLoggedIn, "Session was already logged in.");
  Service<App>().Restart(std::move(transitionLock));
  return true;
}

// Does by hand what the online login spreads over its tasks. The names must be set before
// StartLoad, and the session keeps the task while this routine polls it once a frame.
FrameRoutine LoadStartUpBundles(Session& session) {
  BundleLoader& bundles = Service<BundleLoader>();
  bundles.BeginLogin();
  bundles.SyncApplied();  // no newer manifest will come
  bundles.InitializeBundleStates();
  auto& task = session.Keep<BundleLoadingTask>(session);
  task.bundleNames = GetStartUpBundleNames();
  const Subscription onProgress =
      task.progressUpdated.Subscribe([&task] { Transition::SetProgress(task.Progress()); });
  task.StartLoad();
  while (!task.IsFinished()) co_await NextFrame();
}

// The profile comes first, as the later steps work for that player, and the faction's sounds wait
// for the bundles. The prototype is held as a bare pointer across frames, so it must outlive the
// routine.
FrameRoutine MockedTask(Session& session, const config::PrototypeConfig* prototype,
                        Transition::Lock curtain) {
  session.Online().StartPlayingMocked(prototype);
  session.Get<LocalReminders>()->Invalidate();
  Service<VornDevice>().UpdateUsingConfig();
  co_await LoadStartUpBundles(session);
  Service<Sound>().LoadUISFX();
  session.Sounds().LoadFactionSounds();

  std::unique_ptr<TileWorld> battle = RestoreOfflineAttack(session.Online());
  // A prototype takes precedence over a restored attack.
  const RoutineHandle travel =
      prototype ? GoToSelfBattle(prototype) : GoToFirstWorld(std::move(battle));
  curtain.Release();
  // Waiting here makes the returned handle end with the arrival, on which callers such as
  // OfflineLogin build.
  co_await travel;
}

}  // namespace

RoutineHandle StartPlayingOnline(Session& session, LoginOptions options,
                                 Transition::Lock transitionLock) {
  Logger::Info("Start playing online", Client::Instance().app.Environment());
  if (RefuseSecondLogin(session, transitionLock)) return {};
  OnlineState& online = session.Online();
  // The session keeps the sequence because its routine goes on using the members long after this
  // function has returned.
  LoginSequence& login = session.Keep<LoginSequence>(session, options);
  return online.routines.Start(
      online.Errors().Guard("The login", login.LoginTask(std::move(transitionLock))));
}

RoutineHandle StartPlayingMocked(Session& session, const config::PrototypeConfig* prototype) {
  // Shown before the check, so that a refusal has a curtain to hand to the restart.
  Transition::Lock curtain = Transition::Show(TransitionType::Vorn);
  if (RefuseSecondLogin(session, curtain)) return {};
  OnlineState& online = session.Online();
  return online.routines.Start(
      online.Errors().Guard("Mocked play", MockedTask(session, prototype, std::move(curtain))));
}

}  // namespace vorn
