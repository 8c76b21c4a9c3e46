/*
 * Runs the bundle loader against a test gateway, from download through cache to the loaded asset.
 * The fixture publishes bundles by writing their files to the gateway's content folder and their
 * entries to a manifest; Restart bakes that manifest into the resources and starts a new Launch
 * over the same data folder, so the cache and preferences outlive each start. A Launch drives the
 * routines frame by frame and gathers errors, events and progress. Faults added to the gateway
 * break downloads on purpose, and Requested tells which files were really fetched.
 */
#include "content/bundles/bundle_loader.h"

#include <gtest/gtest.h>
#include <signal.h>
#include <sys/resource.h>

#include <latch>
#include <thread>

#include "config/access/config.h"
#include "config/environment/app_config.h"
#include "config/features/game_features.h"
#include "config/settings/device_settings.h"
#include "content/bundles/bundle_archive.h"
#include "content/device/vorn_device.h"
#include "engine/assets/assets.h"
#include "engine/scene/scene.h"
#include "engine/templates/object_template.h"
#include "foundation/logging/captured_log.h"
#include "gateway/support/test_gateway.h"
#include "net/client_process.h"
#include "system/device/device_info.h"
#include "system/machine.h"

namespace vorn {
namespace {

using assetbundlesconfig::Bundle;
using Names = BundleLoader::Names;

// One start of the program on a device, up to the point where the bundles have their states.
struct Launch {
  // The members are built first, in the order they are declared, as each needs those before it.
  // The process is admitted to the gateway and the event port is set before the bundle states are
  // made, so nothing from then on is lost.
  Launch(const Folder& data, const Folder& resources, TestGateway& gateway)
      : machine(data.PathOf(""), resources.PathOf("")) {
    gateway.Admit(process);
    loader.Connect(process);
    loader.ports.trackEvent = [this](const auto& name, const auto&) { events.push_back(name); };
    loader.InitializeBundleStates();
  }

  // Downloads run on other threads, so the test sleeps a millisecond between frames and gives up
  // after 20 seconds of real time. The failed assertion leaves just this function: the test itself
  // goes on and may fail further down.
  void RunUntil(const std::function<bool()>& holds) {
    const auto deadline = std::chrono::steady_clock::now() + std::chrono::seconds(20);
    while (!holds()) {
      ASSERT_LT(std::chrono::steady_clock::now(), deadline);
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
      scene.RunFrame();
    }
  }
  void Finish(const RoutineHandle& routine) {
    RunUntil([&] { return !routine.IsRunning(); });
  }
  RoutineHandle StartLoading(Names names, bool preload = false) {
    const auto onProgress = [this](float total, float, const std::string&) { progress = total; };
    return routines.Start(loader.LoadBundles(std::move(names), onProgress, onError, preload));
  }
  void Load(Names names, bool preload = false) { Finish(StartLoading(std::move(names), preload)); }
  // It returns null if the load ended without an asset. The callback writes to a local variable,
  // which is why the routine is run to its end before returning.
  ResourceLink* LoadAsync(const std::string& id) {
    ResourceLink* link = nullptr;
    Finish(routines.Start(loader.LoadAsync(
        id, [&](ResourceLink& loaded) { link = &loaded; }, {}, onError)));
    return link;
  }
  // The name has to be in the manifest, as the status is dereferenced unchecked.
  AssetBundleStatus& Status(std::string_view name) { return *loader.GetBundleStatus(name); }
  // The code of the error waiting to be shown, or 0 if there is none.
  int32_t Incident() const {
    return process.errors.Pending() ? process.errors.Pending()->errorCode : 0;
  }

  Machine machine;
  AppConfig app{machine.packagedResources, machine.preferences};
  Config config{{machine.persistentData, machine.packagedResources}, false};
  DeviceSettings settings{machine.preferences, app, config};
  GameFeatures tunables;
  ClientProcess process{machine, app, config, settings, tunables};
  Scene scene{machine.clock, machine.routines};
  BundleLoader& loader = Service<BundleLoader>();

  Names errors, events;
  BundleLoader::OnError onError = [this](const std::string& error) { errors.push_back(error); };
  float progress = 0;
  // Declared last and so destroyed first, before the errors and the progress that the callbacks of
  // its routines write to.
  RoutineOwner routines{machine.routines};
};

constexpr char kBase[] = "base.assetbundle";
constexpr char kWar[] = "war.assetbundle";

class BundleLoaderTest : public testing::Test {
 protected:
  BundleLoaderTest() {
    // The machine reads its packaged files from this folder instead of the real one, so the app
    // config has to be copied into it.
    resources.Write("appConfig", PackagedResources().ReadRequired("appConfig"));
    Publish(kBase, {{"pole.xml", "<object/>"}}).preload = true;
    PublishWar("red");
  }

  Bundle& Publish(const std::string& name, const ZipFiles& files) {
    return PublishBytes(name, Zip(files));
  }
  // Publishing a name again replaces its entry and moves it to the end, so the newest is always at
  // back(). The returned reference points into a vector and holds just until the next Publish. A
  // running Launch doesn't notice the change; it takes a Restart or a streamed manifest.
  Bundle& PublishBytes(const std::string& name, const std::string& bytes) {
    std::erase_if(manifest.bundles_Android, [&](const Bundle& old) { return old.id == name; });
    Bundle& bundle = manifest.bundles_Android.emplace_back();
    bundle.id = name;
    bundle.bundleSize = std::ssize(bytes);
    bundle.mavelHash = Md5Hex(bytes);
    bundle.mavelCRC = Crc32(bytes);
    content.Write(PublishedPath("local", bundle), bytes);
    return bundle;
  }
  // It holds the asset "flag", which needs the bundle `base`.
  Bundle& PublishWar(const std::string& colour, const std::string& name = kWar) {
    Bundle& war = Publish(
        name, {{"banner.xml", "<object name='" + colour + "'><use template='pole'/></object>"},
               {BundleArchive::LinkName(name, "flag") + ".xml", "<link resource='banner'/>"}});
    // "forgotten" is listed here but has no link in the archive, for the test of assets that can't
    // be found.
    war.assetGUIDs = {"flag", "forgotten"};
    war.bundleDependencies = {kBase};
    return war;
  }

  Launch& Restart() {
    // The old run has to end before the new one opens the same folders.
    launch.reset();
    resources.Write(AssetBundlesDescription::kBakedFile, veskel::ToBytes(manifest));
    return launch.emplace(data, resources, gateway);
  }
  // Taking the list empties it, so each call gives what was requested since the last one. The
  // names are in the order of the requests, which shows that dependencies come first.
  Names Requested() {
    Names names;
    for (const std::filesystem::path path : gateway->Content().TakeRequested()) {
      names.push_back(path.filename());
    }
    return names;
  }
  Names CachedFiles() const { return data.Below("bundles").Names(); }
  // The colour was written as the object's name, so it tells which edition of the bundle the asset
  // came from.
  static std::string ColourOf(ResourceLink* flag) {
    return dynamic_cast<ObjectTemplate&>(*flag->resource).Instantiate().name;
  }

  CapturedLog log;
  TemporaryFolder data, resources, content;
  assetbundlesconfig::AssetBundlesConfig manifest;
  TestGateway gateway{{.content = content.PathOf("")}};
  std::optional<Launch> launch;
};

TEST_F(BundleLoaderTest, ASecondStartDownloadsNothingAndAfterAChangeOnlyThatBundle) {
  EXPECT_FALSE(Restart().loader.AreRequiredStartupBundlesCached());
  // War is named first, yet base is fetched before it because war depends on it, and although base
  // is named as well it is fetched once. The unknown name leads to no request.
  launch->Load({kWar, kBase, "unknown"});
  EXPECT_EQ(Requested(), (Names{kBase, kWar}));
  EXPECT_EQ(ColourOf(launch->loader.LoadImmediate("flag")), "red");
  EXPECT_FLOAT_EQ(launch->progress, 1);

  EXPECT_TRUE(Restart().loader.AreRequiredStartupBundlesCached());
  EXPECT_EQ(launch->loader.GetSizeToDownload({kWar}), 0);
  launch->Load({kWar});
  EXPECT_EQ(Requested(), Names());
  EXPECT_EQ(ColourOf(launch->loader.LoadImmediate("flag")), "red");
  // The stored version outlasts the restart unchanged and goes up by one when a changed bundle is
  // fetched, from 2 to 3 below.
  EXPECT_EQ(launch->machine.preferences.GetInt("war.assetbundle_VERSION"), 2);

  const int64_t size = PublishWar("blue").bundleSize;
  // Base is still in the cache and adds nothing to the size.
  EXPECT_EQ(Restart().loader.GetSizeToDownload({kWar}), size);
  launch->Load({kWar});
  EXPECT_EQ(Requested(), Names{kWar});
  EXPECT_EQ(ColourOf(launch->loader.LoadImmediate("flag")), "blue");
  EXPECT_EQ(launch->machine.preferences.GetInt("war.assetbundle_VERSION"), 3);
  EXPECT_EQ(launch->errors, Names());
}

TEST_F(BundleLoaderTest, AFailedDownloadIsTriedAgain) {
  using enum DownloadFault;
  for (const DownloadFault fault : {NotFound, Damaged, Cut}) {
    std::filesystem::remove_all(data.PathOf("bundles"));
    // Two faults leave the third attempt to succeed. Each failed one leaves an error and an
    // "incomplete" event, but no incident.
    gateway->Content().faults.Add(kBase, fault, /*times=*/2);
    Restart().Load({kBase});
    EXPECT_TRUE(launch->Status(kBase).IsLoaded());
    EXPECT_EQ(launch->errors.size(), 2u);
    EXPECT_EQ(launch->events,
              (Names{"assetbundle.start", "assetbundle.incomplete", "assetbundle.start",
                     "assetbundle.incomplete", "assetbundle.start", "assetbundle.end"}));
    EXPECT_EQ(launch->Incident(), 0);
  }
}

TEST_F(BundleLoaderTest, AServerInTroubleIsWaitedFor) {
  // These are as many failures as there are attempts. It still loads, so errors of the server
  // don't use the attempts up.
  gateway->Content().faults.Add(kBase, DownloadFault::ServerError,
                                AssetBundleStatus::kLoadAttempts);
  Restart().Load({kBase});
  EXPECT_TRUE(launch->Status(kBase).IsLoaded());
  EXPECT_EQ(launch->Incident(), 0);
}

TEST_F(BundleLoaderTest, ADownloadGoesOnWhereItWasBrokenOffUnlessThePartsDontFit) {
  const std::string path = PublishedPath("local", manifest.bundles_Android[0]);
  const std::string sound = content.ReadRequired(path);
  for (const bool fits : {true, false}) {
    std::filesystem::remove_all(data.PathOf("bundles"));
    Restart();
    gateway->Content().faults.Add(kBase, DownloadFault::Cut);
    // The faults are used in order: first the break, then damage to the part that follows. The
    // halves then don't fit, and a third attempt has to fetch the whole file.
    if (!fits) gateway->Content().faults.Add(kBase, DownloadFault::Damaged);
    // The first half doesn't come again, or that would be noticed.
    const Subscription onError = launch->Status(kBase).error.Subscribe([&](const auto&) {
      // No error has been noted yet when the first failure is signalled, so the first byte is
      // spoiled then: a download from the start would fail its checksum, one that goes on
      // succeeds. At the second failure the sound byte is put back for the fresh download.
      content.Write(path, (launch->errors.empty() ? "X" : sound.substr(0, 1)) + sound.substr(1));
    });
    launch->Load({kBase});
    EXPECT_TRUE(launch->Status(kBase).IsLoaded());
    EXPECT_EQ(launch->errors.size(), fits ? 1u : 2u);
    content.Write(path, sound);
  }
}

// Files can't grow while it lives.
class FullDisk {
 public:
  // The signal is already ignored here, since the member's initializer runs before this body.
  // Otherwise the first write past the limit would kill the process instead of failing.
  FullDisk() {
    ::getrlimit(RLIMIT_FSIZE, &usual_);
    // Even an empty zip takes 22 bytes, so no archive fits. The hard limit is left alone, because
    // a process without privileges couldn't raise it again.
    const rlimit small{20, usual_.rlim_max};
    ::setrlimit(RLIMIT_FSIZE, &small);
  }
  ~FullDisk() {
    ::setrlimit(RLIMIT_FSIZE, &usual_);
    ::signal(SIGXFSZ, handler_);
  }

 private:
  rlimit usual_;
  sighandler_t handler_ = ::signal(SIGXFSZ, SIG_IGN);
};

TEST_F(BundleLoaderTest, ABundleThatStaysBadIsAnIncidentAndNeverGetsIntoTheCache) {
  const ZipFiles sound = {{"a.xml", "<object/>"}};
  // The published path is worked out anew from the changed entry and the sound file is written
  // there, so that the checksum is all that is wrong.
  Publish("wrong", sound).mavelCRC += 1;
  content.Write(PublishedPath("local", manifest.bundles_Android.back()), Zip(sound));
  // Five MiB are served where the manifest promises a tiny archive, so the download has to stop at
  // the size it was told.
  content.Write(PublishedPath("local", Publish("huge", sound)), std::string(5 << 20, 'x'));
  PublishBytes("text", "no archive");
  // The name inside the archive leads out of the bundle's folder, to where the preferences would
  // be.
  Publish("hostile", {{"../../Preferences.json", "{}"}});
  Publish("full", sound);

  const std::pair<std::string, std::string> cases[] = {{"wrong", "CRC mismatch"},
                                                       {"huge", "Larger than"},
                                                       {"text", "Not a zip"},
                                                       {"hostile", "Bad name"},
                                                       {"full", "File too large"}};
  for (const auto& [name, reason] : cases) {
    Restart();
    {
      std::optional<FullDisk> disk;
      // The limit covers the load alone; Restart has to write files longer than 20 bytes itself.
      if (name == "full") disk.emplace();
      launch->Load({name});
    }
    // Three failed attempts, then the closing message that the bundle isn't there.
    ASSERT_EQ(launch->errors.size(), 4u) << name;
    EXPECT_NE(launch->errors[0].find(reason), std::string::npos) << launch->errors[0];
    EXPECT_EQ(launch->errors[3], "LoadBundle Bundle " + name + " not downloaded");
    EXPECT_EQ(launch->Incident(), 31);
    EXPECT_FALSE(launch->Status(name).IsLoading());
    EXPECT_FALSE(launch->machine.preferences.HasKey(name + "_VERSION"));
    // Neither a rejected file nor a partial one may stay behind.
    EXPECT_EQ(CachedFiles(), Names());
  }
}

TEST_F(BundleLoaderTest, AStartAfterAKillOrWithADamagedCacheDownloadsAnew) {
  gateway->Content().faults.Add(kBase, DownloadFault::Stall);
  Restart().StartLoading({kBase});
  // The download stalls part of the way, and the Restart below ends the run in the middle of it.
  launch->RunUntil([&] { return launch->progress > 0.4f; });
  // It looks like a temporary file whose writer was killed. The next start clears it away.
  data.Write("bundles/0123-2.zip.Ab3xYz", "half written");
  EXPECT_FALSE(Restart().Status(kBase).IsCached());
  EXPECT_EQ(CachedFiles(), Names());

  launch->Load({kBase});
  // The file keeps its name and its stored version, so the damage shows when it is opened. The
  // loader then fetches it again without reporting an error.
  data.Write("bundles/" + CachedFiles().at(0), "rotten");
  Restart().Load({kBase});
  EXPECT_TRUE(launch->Status(kBase).IsLoaded());
  EXPECT_EQ(launch->errors, Names());
  Restart().Load({kBase});
  // One request was stalled, one came after the kill and one after the damage. The last start was
  // served from the cache.
  EXPECT_EQ(Requested(), (Names{kBase, kBase, kBase}));
}

// Then the cache loses what nobody needs any more, and no more than that: all of it wouldn't do.
TEST_F(BundleLoaderTest, WithoutRoomItIsAnIncident) {
  Restart().Load({kBase, kWar});
  PublishWar("blue");
  Bundle& vast = Publish("vast.assetbundle", {});
  // No disk has this much room, and adding anything to the number would overflow it.
  vast.bundleSize = std::numeric_limits<int64_t>::max();
  EXPECT_EQ(Restart().Incident(), 0);  // he may never need it
  vast.preload = true;
  EXPECT_EQ(Restart().Incident(), 82);
  EXPECT_TRUE(launch->Status(kBase).IsCached());
  // The red war bundle is no longer in the manifest and was deleted to make room; base is still
  // needed and stays.
  EXPECT_EQ(CachedFiles().size(), 1u);
}

// As when somebody else fills the disk while he plays.
TEST_F(BundleLoaderTest, OneThatFindsNoRoomLeavesTheOthers) {
  constexpr int64_t kLarge = 400 << 20;  // which the cache still holds
  Restart().Load({kBase});
  std::filesystem::resize_file(data.PathOf("bundles/" + CachedFiles().at(0)), kLarge);
  // The manifest has to agree with the enlarged file, so that it still counts as the cached
  // bundle.
  manifest.bundles_Android[0].bundleSize = kLarge;
  const int64_t room = GetAvailableDiskSpaceBytes(data.PathOf(""));
  // Twice this size is more than the free room by three quarters of kLarge. Giving up base would
  // therefore free enough, and the test shows that this isn't done.
  Publish("another", {}).bundleSize = (room + kLarge * 3 / 4) / 2;
  Restart().Load({"another"});
  EXPECT_EQ(launch->Incident(), 82);
  EXPECT_TRUE(launch->Status(kBase).IsCached());
}

TEST_F(BundleLoaderTest, APreloadOnlyFillsTheCacheUnlessSomebodyWantsTheBundleMeanwhile) {
  Restart().Load({kBase}, /*preload=*/true);
  EXPECT_TRUE(launch->Status(kBase).IsCached());
  EXPECT_FALSE(launch->Status(kBase).IsLoaded());
  // What is cached needs no work, so the routine is over as soon as it starts.
  EXPECT_FALSE(Restart().StartLoading({kBase}, /*preload=*/true).IsRunning());

  const RoutineHandle preload = launch->StartLoading({kWar}, /*preload=*/true);
  const RoutineHandle wanted = launch->routines.Start(launch->loader.LoadBundle(kWar));
  preload.Stop();  // which leaves the download running
  launch->Finish(wanted);
  EXPECT_TRUE(launch->Status(kWar).IsLoaded());
  // The preload and the load that joined it shared one download of war.
  EXPECT_EQ(Requested(), (Names{kBase, kWar}));
  EXPECT_EQ(launch->errors, Names());
}

TEST_F(BundleLoaderTest, APreloadThatFailsHarmsNobody) {
  // Every attempt of the preload fails. It must leave no incident, and the load that follows must
  // have its own attempts.
  gateway->Content().faults.Add(kWar, DownloadFault::Damaged, AssetBundleStatus::kLoadAttempts);
  Restart().Load({kWar}, /*preload=*/true);
  EXPECT_EQ(launch->Incident(), 0);
  launch->Load({kWar});
  EXPECT_TRUE(launch->Status(kWar).IsLoaded());
}

// A waiter must not hang when the loader is stopped: it ends with an error, and the loader can be
// used again afterwards.
TEST_F(BundleLoaderTest, StoppingTheLoaderEndsEveryWait) {
  gateway->Content().faults.Add(kBase, DownloadFault::Stall);
  const RoutineHandle waiter = Restart().StartLoading({kBase});
  launch->RunUntil([&] { return launch->progress > 0; });
  launch->loader.StopLoaderRoutine();
  launch->Finish(waiter);
  EXPECT_EQ(launch->errors, Names{"LoadBundle Bundle base.assetbundle not downloaded"});

  launch->Load({kBase});
  EXPECT_TRUE(launch->Status(kBase).IsLoaded());
}

TEST_F(BundleLoaderTest, WhileTheWorkersAreBusyFramesGoOnAndNothingIsFetchedOrUnpacked) {
  Restart().Load({kBase});
  // Empties the list, so that the check below sees requests of the new run alone.
  Requested();
  Restart();
  // Shared, because each blocked task needs it until it has woken up.
  const auto gate = std::make_shared<std::latch>(1);
  for (int i = 0; i < 50; ++i) {  // more than there are
    launch->machine.downloads.Post([gate] { gate->wait(); });
  }
  const RoutineHandle cached = launch->routines.Start(launch->loader.LoadBundle(kBase));
  const RoutineHandle remote = launch->routines.Start(launch->loader.LoadBundle(kWar));
  // Thirty frames pass while the workers are held up. Base is in the cache and still doesn't load,
  // so unpacking waits for a worker too and isn't done in the frame.
  launch->RunUntil([&] { return launch->machine.clock.FrameNumber() == 30; });
  EXPECT_FALSE(launch->Status(kBase).IsLoaded());
  EXPECT_EQ(Requested(), Names());

  gate->count_down();
  launch->Finish(cached);
  launch->Finish(remote);
  EXPECT_TRUE(launch->Status(kBase).IsLoaded() && launch->Status(kWar).IsLoaded());
}

// Second needs first, and first needs base. With sizes 100 and 300 the first ends at 100 / 400 =
// 0.25 of the total; without sizes both count the same. Base isn't reported at all, being a
// dependency of a dependency.
TEST_F(BundleLoaderTest, ProgressIsSharedBySizeAndOnlyDirectDependenciesAreLoaded) {
  const struct {
    int64_t first, second;
    float between;
  } cases[] = {{100, 300, 0.25f}, {0, 0, 0.5f}};
  for (const auto& [first, second, between] : cases) {
    Publish("first", {}).bundleSize = first;
    manifest.bundles_Android.back().bundleDependencies = {kBase};
    Publish("second", {}).bundleSize = second;
    manifest.bundles_Android.back().bundleDependencies = {"first"};
    std::map<std::string, float> last;
    const auto onProgress = [&](float total, float, const std::string& name) {
      // Later reports overwrite earlier ones, so the map ends with the total at which each bundle
      // was last reported.
      last[name] = total;
    };
    Restart();
    launch->Finish(launch->routines.Start(launch->loader.LoadBundles({"second"}, onProgress)));
    EXPECT_EQ(last, (std::map<std::string, float>{{"first", between}, {"second", 1}}));
  }
}

TEST_F(BundleLoaderTest, AnAssetComesWithItsBundlesOrWithAnError) {
  // The immediate way doesn't fetch anything: with war not loaded it gives null and logs which
  // bundle it would need.
  EXPECT_EQ(Restart().loader.LoadImmediate("flag"), nullptr);
  EXPECT_NE(log.Lines().back().find("no bundles loaded: war.assetbundle"), std::string::npos);
  // A handle, unlike a plain pointer, becomes null when its resource is unloaded, which is checked
  // below.
  const Handle<ResourceLink> flag = launch->LoadAsync("flag");
  EXPECT_EQ(ColourOf(flag), "red");

  EXPECT_EQ(launch->LoadAsync("unknown"), nullptr);
  EXPECT_EQ(launch->LoadAsync("forgotten"), nullptr);
  EXPECT_EQ(launch->loader.LoadImmediate("forgotten"), nullptr);
  // One error for each of the two asynchronous loads; the immediate one adds none.
  ASSERT_EQ(launch->errors.size(), 2u);
  EXPECT_EQ(launch->errors[0], "No such bundle for unknown NO CANDIDATES");
  EXPECT_TRUE(launch->errors[1].starts_with("Error loading asset forgotten"));

  launch->loader.UnloadImmediateBundles();
  EXPECT_EQ(flag, nullptr);
  // The mark keeps base loaded through UnloadAllBundles.
  launch->Status(kBase).dontUnload = true;
  launch->loader.UnloadAllBundles();
  EXPECT_TRUE(launch->Status(kBase).IsLoaded());
}

TEST_F(BundleLoaderTest, TheVariantIsALoadedOneOrElseTheDevices) {
  const std::string low = "war-lod.assetbundle.low", high = "war-lod.assetbundle.high";
  // Takes out the plain war bundle, which was published last, so that the flag is found in the two
  // variants alone.
  manifest.bundles_Android.pop_back();
  PublishWar("grey", low).preload = true;
  PublishWar("gold", high).preload = true;
  BundleLoader& loader = Restart().loader;
  EXPECT_EQ(loader.GetAssetBundleNames("flag"), (Names{low, high}));
  // Both variants are marked for preloading, but just the one that suits the device is named.
  EXPECT_EQ(loader.GetPreloadBundleNames(), (Names{kBase, high}));
  EXPECT_EQ(loader.GetLodCorrectBundleName(low), high);

  VornDevice& device = Service<VornDevice>();
  device.isLowPerformance = true;
  EXPECT_EQ(loader.GetLodCorrectBundleName(high), low);
  EXPECT_EQ(loader.GetBundleStatus("war-lod.assetbundle")->Name(), low);
  EXPECT_EQ(loader.GetLodCorrectBundleName(kBase), kBase);
  // Low performance changes the bundle names above but not this match, which follows generalLOD.
  EXPECT_EQ(loader.GetBestMatchAssetBundleName("flag"), high);
  device.generalLOD = ELODLevel::Low;
  EXPECT_EQ(loader.GetBestMatchAssetBundleName("flag"), low);
  launch->Load({high});
  // The device now asks for low, but high is already loaded and is used.
  EXPECT_EQ(ColourOf(launch->LoadAsync("flag")), "gold");

  // With bundles switched off no asset counts as bundled, and a load ends as soon as it starts.
  launch->app.assetBundles = false;
  EXPECT_FALSE(loader.IsInAssetBundle("flag"));
  EXPECT_FALSE(loader.AreRequiredStartupBundlesCached());
  EXPECT_FALSE(launch->StartLoading({low}).IsRunning());
}

TEST_F(BundleLoaderTest, AStreamedManifestComesWithEachSyncAndReplacesWhatHasChanged) {
  BundleLoader& loader = Restart().loader;
  launch->config.clientFeatures.DebugForceFeatureEnabled(ClientFeatureType::StreamingAssetBundles,
                                                         true);
  // The first round starts from the packaged manifest and the second after a streamed one. Base
  // stays the same in both, while war changes its colour.
  for (const std::string colour : {"green", "blue"}) {
    loader.BeginLogin();
    // Beginning a login drops the bundle states, so assets can't be found until they are made
    // again.
    EXPECT_FALSE(loader.IsInAssetBundle("flag"));
    loader.InitializeBundleStates();
    EXPECT_EQ(loader.HaveBundleNamed(kWar), colour == "green") << "by the packaged manifest";

    PublishWar(colour);
    launch->config.assetBundlesHandle.Set(manifest);
    // The manifest has to be set before the sync is announced, and the states are rebuilt from it
    // after that.
    loader.SyncApplied();
    loader.InitializeBundleStates();
    // In the second round base is still loaded from the first, as its entry hasn't changed.
    EXPECT_EQ(launch->Status(kBase).IsLoaded(), colour == "blue");
    EXPECT_EQ(ColourOf(launch->LoadAsync("flag")), colour);
  }
  // Base was fetched once and war once for each colour.
  EXPECT_EQ(Requested(), (Names{kBase, kWar, kWar}));

  loader.ResetLoadedBundles();
  loader.UnloadAllBundles();
  EXPECT_EQ(Service<Assets>().LoadedCount(), 0u);
}

// This one uses the resources packaged with the program and the gateway's own content instead of
// the fixture's bundles.
TEST(DemoBundles, AllComeFromTheGatewayAndHoldWhatTheManifestSays) {
  const CapturedLog log;
  const TemporaryFolder data;
  TestGateway gateway;
  Launch launch(data, PackagedResources(), gateway);
  Service<Assets>().Mount(std::make_unique<AssetFolder>(PackagedResources().Below("assets")));
  EXPECT_NE(Service<Assets>().Find("ui/root"), nullptr);
  // The castle isn't among the packaged assets, so finding it below proves that it came from a
  // bundle.
  EXPECT_EQ(Service<Assets>().Find("models/buildings/lumarch/castle"), nullptr);
  ASSERT_TRUE(launch.loader.IsInAssetBundle("lum-castle"));

  for (const Bundle& bundle : launch.loader.BundlesDescription()->Bundles()) {
    launch.Load({bundle.id});
    for (const std::string& id : bundle.assetGUIDs) EXPECT_TRUE(launch.LoadAsync(id)) << id;
    // Unloading after each bundle makes the next one bring its own dependencies instead of using
    // those left over.
    launch.loader.UnloadAllBundles();
  }
  EXPECT_EQ(launch.errors, Names());
}

}  // namespace
}  // namespace vorn
