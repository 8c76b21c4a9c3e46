/*
 * Takes a session from the curtain to the first world in two phases of loading tasks. The first
 * connects and syncs; only if that has loaded the player does the second bring bundles, assets,
 * shaders and the world. The tasks run side by side as far as their dependencies allow, while
 * LoginTask polls until they have finished, and their events drive the text and the bar of the
 * curtain. From beginning to end a mark in the device's settings says that a login is under way,
 * so that the next start can tell if one was cut short.
 */
#include "app/login/login_sequence.h"

#include <algorithm>

#include "app/app.h"
#include "app/login/content_tasks.h"
#include "app/login/server_tasks.h"
#include "content/bundles/bundle_loader.h"
#include "content/bundles/get_bundles_visitor.h"
#include "content/device/vorn_device.h"
#include "foundation/collections/lists.h"
#include "foundation/logging/logger.h"
#include "model/profile/player_env.h"
#include "screens/player/start/start_dialogs.h"
#include "session/client.h"
#include "session/session.h"
#include "system/profiling/load_time_profiler.h"
#include "ui/dialogs/basic_dialog.h"
#include "ui/dialogs/offline_utils.h"

namespace vorn {
namespace {

// Of the bar.
constexpr float kTasksOffset = 0.015625f;     // where it begins
// With the offset, finished tasks bring the bar to 0.015625 + 0.96875 = 0.984375.
constexpr float kTasksProportion = 0.96875f;  // what the tasks of a phase add up to
// The share of the first phase, which so reaches at most 0.015625 + 0.96875 * 0.07, or about
// 0.083.
constexpr float kTasksBeforeAssetConfigLoads = 0.07f;

// Besides the ordinary reasons, which have no code, those of servers that are busy or failing.
bool SaysNothingOfConfig(const ErrorIncident& incident) {
  constexpr int32_t kGatewayFailed = 10, kBatchFailed = 11;
  return incident.errorCode == 0 || incident.errorCode == kGatewayFailed ||
         incident.errorCode == kBatchFailed;
}

// [bytes] that are neither cached nor among `excludeBundles`.
int64_t FactionDownloadSize(const QueryEnv& env, const config::FactionConfig& faction,
                            const BundleLoader::Names& excludeBundles) {
  const BundleLoader& bundles = Service<BundleLoader>();
  BundleLoader::Names names;
  GetPreloadAssetBundleNames(env, &faction, names);
  BundleLoader::States states = bundles.AddBundleDependencies(bundles.GetBundleStates(names));
  // Applied after the dependencies are added, so that a dependency which is cached or already in
  // the start-up list isn't counted either.
  std::erase_if(states, [&](const auto& status) {
    return status->IsCached() || Contains(excludeBundles, status->Name());
  });
  return BundleLoader::CalculateTotalSize(states);
}

// Of the player's last faction, or else of the largest.
int64_t EstimateFactionDownloadSize(OnlineState& online,
                                    const BundleLoader::Names& excludeBundles) {
  const QueryEnv env = GetQueryEnv(online.User());
  const config::FactionConfig* last = online.Settings().LastFaction();
  int64_t size = 0;
  for (const config::FactionConfig& faction : Data().factionConfigs) {
    // With a last faction the others are passed over, else the largest size wins. Sizes of 30, 50
    // and 40 give 50 without a last faction, but 30 if it was the first. If no faction matches,
    // the result is 0.
    if (last && last->id != faction.id) continue;
    size = std::max(size, FactionDownloadSize(env, faction, excludeBundles));
  }
  Logger::InfoCh(LogChannels::Loading,
                 "EstimateFactionDownloadSize, lastFaction=", last ? last->id : "none",
                 "totalBundleSize=", size);
  return size;
}

}  // namespace

LoginSequence::LoginSequence(Session& session, LoginOptions options)
    : session_(session),
      options_(options),
      login_(session.Online(), options.overrideTutorialGroup) {}

FrameRoutine LoginSequence::LoginTask(Transition::Lock transition) {
  const auto startTime = SceneClock().SinceStart();
  const LoadTimeRecord timing(options_.isFirstAppLoad ? "login-first" : "login",
                              LoadTimeRecord::kAnalytic);
  Logger::InfoCh(LogChannels::Config, "LoginSequence using environment",
                 Client::Instance().app.Environment());
  session_.Online().Settings().mockedComms.Set(false);
  // The caller may hand over a curtain that is already down; only without one is a new one shown.
  if (!transition.Curtain()) transition = Transition::Show(TransitionType::Vorn);
  Transition::SetText("...");
  Transition::SetProgress(kTasksOffset);

  // Set before anything is loaded, so that a crash at whatever later step leaves it behind.
  MarkUnderWay(true);
  ErrorIncidents& errors = session_.Online().Errors();
  onIncident_ = errors.restartComing.Subscribe([this, &errors] {
    if (SaysNothingOfConfig(*errors.Pending())) MarkUnderWay(false);
  });
  Service<BundleLoader>().BeginLogin();
  // The list that the device has is announced, too, once it is loaded.
  ConfigHandleBase& bundleList = Client::Instance().config.assetBundlesHandle;
  // Subscribed before the tasks start, so that no announcement is missed, and held by this routine
  // until it ends. Only the version that the login names starts the download; an older list from
  // the device is ignored.
  const Subscription onBundleList = bundleList.configChanged.Subscribe([this, &bundleList] {
    if (bundleList.Version() == login_.BundleListVersion()) session_.Start(FetchStartUpBundles());
  });
  AddFirstPhase();
  StartLoadTasks(kTasksBeforeAssetConfigLoads);
  co_await AwaitTasks();
  // There is no player, and so no base to show. Any other failure has been an incident.
  if (login_.Result() != Login::Outcome::Loaded) {
    // Being offline says nothing against the config, so the next start may use it as usual.
    MarkUnderWay(false);
    BasicDialog* dialog = OfflineUtils::ShowOfflineDialog();
    if (dialog) dialog->closed.Add(*dialog, [] { Service<App>().Restart(); });
    co_return;
  }

  // Leaves the mark set, unlike the case above, for this verdict comes from the config.
  if (VornDevice::IsUnsupported(Data())) co_return ShowUnsupportedDeviceDialog();

  AddSecondPhase();
  constexpr float kSecondsAfterConsent = 2;
  if (options_.justAcceptedGDPR) co_await Seconds(kSecondsAfterConsent);
  StartLoadTasks(1);
  // Released only after the new tasks are started, which hold the curtain themselves. The tasks of
  // the first phase have already let go of it, so without this lock it could rise between the
  // phases.
  transition.Release();
  co_await AwaitTasks();
  Finish((SceneClock().SinceStart() - startTime).count());
}

// ---- The tasks ----

template <class Task, class... Args>
Task& LoginSequence::Add(float weightFactor, std::vector<const LoadingTask*> dependencies,
                         Args&... args) {
  auto task = std::make_unique<Task>(session_, args...);
  task->taskWeight *= weightFactor;
  task->dependencies = std::move(dependencies);
  // The reference stays valid while more tasks are added, because the list holds pointers and
  // moves only those when it grows. The dependencies rely on that, too.
  return static_cast<Task&>(*tasks_.emplace_back(std::move(task)));
}

void LoginSequence::AddFirstPhase() {
  const auto& connect = Add<ConnectTask>(2, {}, login_);
  Add<SyncLoadingTask>(2, {&connect}, login_);
}

void LoginSequence::AddSecondPhase() {
  // The subscriptions go before the tasks whose events they listen to. The tasks may be destroyed
  // here because AwaitTasks has seen them finished, so none of their routines still uses them.
  onTasks_.clear();
  tasks_.clear();
  auto& initialBundles = Add<BundleLoadingTask>(1, {});
  auto& sessionLoad = Add<SessionLoadTask>(2, {});
  auto& userBundles = Add<BundleLoadingTask>(1, {&initialBundles});
  const auto& assets = Add<AssetPreloadTask>(1, {&initialBundles});
  const auto& shaders = Add<ShaderWarmupTask>(0.5f, {&assets});
  // The longest chain is start-up bundles, assets, shaders, world. The session loads beside it,
  // and the world waits for both. The user's bundles hold up nothing yet; that is decided at the
  // end of this method.
  Add<WorldLoadingTask>(4, {&sessionLoad, &assets, &shaders}, login_);

  BundleLoader& bundles = Service<BundleLoader>();
  if (bundles.UseAssetBundles()) {
    // The states must be there before the names and sizes below are worked out from them.
    bundles.InitializeBundleStates();
    initialBundles.bundleNames = GetStartUpBundleNames();
    initialBundles.ComputeTaskWeight();
    const int64_t size = EstimateFactionDownloadSize(session_.Online(), initialBundles.bundleNames);
    // Only an estimate, since the names of these bundles aren't known yet. Without asset bundles
    // the default weights stay.
    userBundles.taskWeight = 10 * static_cast<float>(size);
  }

  const bool loadedBefore = session_.Online().Settings().WasPreviousSuccessfulLoadSameVersion();
  const bool cached = bundles.AreRequiredStartupBundlesCached();
  Logger::InfoCh(LogChannels::Loading, "previousLoadSuccess=", loadedBefore,
                 "bundlesAreaCached=", cached);
  // The short way: the user's bundles get no names here, so their task ends at once, and the
  // session needn't wait for it.
  if (loadedBefore && cached) return;
  // Otherwise a chain is put in: presync, user's bundles, session, and so the world. The user's
  // bundles still wait for those of the start as well. It must be complete before StartLoadTasks,
  // since a started task checks its dependencies.
  userBundles.dependencies.push_back(&Add<PresyncTask>(1, {}, userBundles));
  sessionLoad.dependencies.push_back(&userBundles);
}

// A streamed list may come long before the other config databases.
FrameRoutine LoginSequence::FetchStartUpBundles() {
  BundleLoader& bundles = Service<BundleLoader>();
  // If this returns early nothing is lost, for the second phase loads the same bundles by a task
  // of its own.
  if (!bundles.UseAssetBundles() || !bundles.IsStreamingAssetsAllowed()) co_return;
  bundles.SyncApplied();
  bundles.InitializeBundleStates();
  co_await bundles.LoadBundles(GetStartUpBundleNames(), {}, {}, /*preload=*/true);
}

void LoginSequence::StartLoadTasks(float shareOfBar) {
  float sum = 0;
  for (const auto& task : tasks_) sum += task->taskWeight;
  for (const auto& task : tasks_) {
    // Turns weights into shares that add up to kTasksProportion: two tasks of equal weight get
    // 0.484375 each. The sum must not be zero.
    task->taskWeight *= kTasksProportion / sum;
    onTasks_.push_back(task->textUpdated.Subscribe([this] { UpdateTransitionText(); }));
    onTasks_.push_back(task->progressUpdated.Subscribe(
        [this, shareOfBar] { UpdateTransitionProgress(shareOfBar); }));
  }
  // A loop of its own, because a task may raise its events as soon as it starts, and the bar adds
  // up the shares of all tasks. Once an incident is pending no further task starts. One left out
  // never finishes, so AwaitTasks doesn't return and the login goes no further.
  for (const auto& task : tasks_) {
    if (!session_.Online().Errors().Pending()) task->StartLoad();
  }
}

FrameRoutine LoginSequence::AwaitTasks() const {
  while (!std::ranges::all_of(tasks_, &LoadingTask::IsFinished)) co_await NextFrame();
}

// ---- The curtain ----

void LoginSequence::UpdateTransitionText() const {
  // The first in the order of adding wins. If no running task has a text, the old one stays.
  const auto shown = std::ranges::find_if(
      tasks_, [](const auto& task) { return task->IsRunning() && !task->Text().empty(); });
  if (shown != tasks_.end()) Transition::SetText((*shown)->Text());
}

void LoginSequence::UpdateTransitionProgress(float shareOfBar) const {
  float done = 0;
  // With two equal tasks in the first phase, one done and one at 0, this gives 0.484375, and the
  // bar stands at 0.015625 + 0.484375 * 0.07, or about 0.05. As the last step to 1 raises no
  // event, it shows only with the next progress of another task.
  for (const auto& task : tasks_) done += task->Progress() * task->taskWeight;
  Transition::SetProgress(kTasksOffset + done * shareOfBar);
}

void LoginSequence::Finish(double seconds) {
  OnlineState& online = session_.Online();
  Transition::SetProgress(kTasksProportion);
  if (options_.isFirstAppLoad) {
    TrackEvent(online.Context(), "performance.track.boottime",
               {{"prf_timing", AnalyticsFloat(static_cast<float>(seconds))}});
  }
  Service<App>().ProcessStartParams();
  // AddSecondPhase asks for this at the next login, to choose the short way. It comes before
  // MarkUnderWay, which saves the settings.
  online.Settings().MarkSuccessfulLoadVersion();
  // The login is over, so later incidents no longer touch the mark.
  onIncident_.Reset();
  MarkUnderWay(false);
}

// Whatever in the config keeps a player from his home base, the next start of the program does
// without it, unless the login has ended for an ordinary reason.
void LoginSequence::MarkUnderWay(bool underWay) {
  DeviceSettings& settings = session_.Online().Settings();
  settings.loginUnderWay.Set(underWay);
  // Saved at once, for a mark that is only in memory would be lost in the very crash it is meant
  // to tell of.
  settings.Save();
}

}  // namespace vorn
