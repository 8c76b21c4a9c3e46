#include "app/game.h"

#include <algorithm>
#include <cstdlib>
#include <string>

#include "app/app.h"
#include "app/login/shader_cache.h"
#include "content/device/vorn_device.h"
#include "content/images/cached_url_image_loader.h"
#include "content/loading/built_in_assets.h"
#include "content/loading/resource_loader.h"
#include "content/sound/sound.h"
#include "devtools/start_debug_console.h"
#include "engine/assets/assets.h"
#include "engine/assets/decoder.h"
#include "platform/application.h"
#include "platform/device/stand_in_activity.h"
#include "platform/social/stand_in_social_sdk.h"
#include "screens/player/sign_in/achievements_dialog.h"
#include "screens/player/sign_in/local_account_dialog.h"
#include "screens/shop/store/store_sheet.h"
#include "session/session.h"
#include "system/logging/mavel_log_handler.h"
#include "ui/connect_ui.h"
#include "view/travel/scene_transitions.h"

namespace vorn {
namespace {

// What a real store and a real sign-in would bring along themselves.
void GiveStandInsTheirScreens() {
  Service<StandInStore>().showSheet = StoreSheet::Show;
  Service<StandInGameServices>().chooseAccount = LocalAccountDialog::Show;
  Service<StandInSocialSdk>().chooseAccount = LocalAccountDialog::Show;
  Service<StandInGameServices>().showAchievements = AchievementsDialog::Show;
}

}  // namespace

Game::Game(const GameOptions& options) : Client(options.data, options.now) {
  MavelLogHandler::Install();
  // A copy from before Load puts in what the preferences hold. Taken later, it would equal the
  // loaded values, and DescribeChanges would find no difference to tell of.
  const GameFeatures packagedTunables = tunables;
  tunables.Load(machine.preferences);
  settings.mockedComms.Set(options.offline);
  // The option can only switch the console on; without it the app's own default stands.
  if (options.console) app.kzConsoleOnByDefault = true;
  if (app.kzConsoleOnByDefault) {
    Service<App>().changedTunables = tunables.DescribeChanges(packagedTunables);
  }
  if (options.server) UseServer(*options.server);
  ConnectContent();
  ConnectCurtainToLoads();
  GiveStandInsTheirScreens();

  auto phone =
      std::make_unique<StandInActivity>(machine.persistentData, app.appVersion, machine.routines);
  // The pointer is taken before the move below, which gives the activity to the App. Phone() only
  // borrows it from there.
  phone_ = phone.get();
  Service<App>().activity = std::move(phone);
  Service<StandInSocialSdk>().appLink = options.link;
  Service<Application>().quit = [this] {
    wantsToQuit_ = true;
    quitWanted.Raise();
  };
}

void Game::UseServer(const ServerAddress& server) {
  const auto environment = std::ranges::find(app.environments, app.defaultEnvironment,
                                             &appconfig::EnvironmentConfigProto::name);
  // The name of the default environment must be among the environments, else the constructor fails
  // with this exception. The entry is changed in place, so whoever looks up the default
  // environment afterwards gets the new server.
  if (environment == app.environments.end()) throw std::runtime_error("The package has no server");
  environment->host = server.host;
  environment->port = server.port;
  environment->assetsRoot = server.assetsRoot;
  if (!server.trustStore.empty()) environment->trustStore = server.trustStore;
}

void Game::ConnectContent() {
  Service<Assets>().Mount(
      std::make_unique<BuiltInAssets>(machine.packagedResources.Below("assets")));
  Service<Decoder>().takesFiles = true;
  Service<CachedURLImageLoader>().Connect(process);
  Service<Sound>().RestoreDeviceSettings(settings);

  BundleLoader& bundles = Service<BundleLoader>();
  bundles.Connect(process);
  // Asked anew at each call, since the loader is connected to the process while sessions and
  // players come and go. Without a profile the answer is null.
  bundles.ports.profile = [] { return Session::HasProfile() ? &User() : nullptr; };
  bundles.ports.trackEvent = [](const std::string& event, const AnalyticsParameters& parameters) {
    // Without a session there is no context to track the event in, so it is dropped.
    if (Session::Find()) TrackEvent(Online().Context(), event, parameters);
  };
}

void Game::KeepShaderCache() const {
  // The folder is created even if the variable is already set; the 0 given to setenv then keeps
  // the value that is there.
  const std::filesystem::path folder = ShaderCacheFolder(machine.persistentData, app.appVersion);
  std::filesystem::create_directories(folder);
  ::setenv("MESA_SHADER_CACHE_DIR", folder.c_str(), /*replace=*/0);
}

void Game::Start() {
  Service<VornDevice>().PreloadInit();  // the first asset already depends on it
  if (app.kzConsoleOnByDefault) StartDebugConsole(/*isEditor=*/true);
  App::LoadScene(App::kMainScene);
}

bool Game::IsAtHome() const {
  // Find() must come first: Instance() and Scenes() are reached only if there is a session.
  return Session::Find() && !Session::Instance().IsStopped() && Scenes().AtHomeLand() &&
         !Scenes().TravellingOrTransitioning();
}

void Game::End(const std::function<void()>& runFrame) {
  // Quit is called once, and its routine advances only with the frames run here. If it has already
  // finished, no frame is run.
  for (const RoutineHandle ending = Service<App>().Quit(); ending.IsRunning();) runFrame();
}

}  // namespace vorn
