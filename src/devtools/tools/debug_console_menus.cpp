/*
 * Fills the console's menu with developers' entries, each a slash-separated path with a closure to
 * run; toggles have a second closure that reads their state back. The constructor only adds
 * entries, and the work is done at a press, when closures that need a service, the session or the
 * world fetch it. Three wrappers guard the actions: one asks for a player, one for a world on the
 * screen, and one hides the console afterwards. Entries made in loops over the config or the
 * bundle manifest follow what these hold when the menu is built.
 */
#include "devtools/tools/debug_console_menus.h"

#include <fmt/format.h>

#include <functional>
#include <string>
#include <utility>

#include "config/access/config.h"
#include "config/features/game_features.h"
#include "content/bundles/bundle_files.h"
#include "content/bundles/bundle_loader.h"
#include "content/device/vorn_device.h"
#include "content/loading/resource_loader.h"
#include "devtools/capture/crash_report_trigger.h"
#include "devtools/capture/screen_recording.h"
#include "devtools/console/kz_console.h"
#include "devtools/performance/performance_monitor.h"
#include "devtools/tools/bundle_routines.h"
#include "devtools/tools/debug_menu_routines.h"
#include "devtools/tools/dialogue_camera_tester.h"
#include "devtools/tools/feature_flags_ui.h"
#include "devtools/tools/previews.h"
#include "devtools/tools/remote_log_tests.h"
#include "devtools/tools/resource_consistency_checker.h"
#include "devtools/tools/scene_inspection.h"
#include "devtools/tools/system_font_test.h"
#include "devtools/tools/troop_spawning.h"
#include "engine/assets/assets.h"
#include "engine/input/input.h"
#include "engine/widgets/widget_system.h"
#include "foundation/logging/logger.h"
#include "foundation/time/server_time.h"
#include "model/army/combiners/player_combiners.h"
#include "model/army/troops/player_troops.h"
#include "model/profile/player_faction.h"
#include "model/profile/player_info.h"
#include "net/commands/session/sync_commands.h"
#include "platform/application.h"
#include "platform/push/push_service.h"
#include "platform/store/store_plugin.h"
#include "screens/army/collections/collections_overview_dialog.h"
#include "screens/army/crystals/crystal_shop.h"
#include "screens/army/troops/page/troop_info_dialog.h"
#include "screens/player/account/name_player_dialog.h"
#include "screens/player/avatars/avatar_dialog.h"
#include "screens/player/sign_in/vorn_social.h"
#include "screens/player/support/contact_us_dialog.h"
#include "screens/player/support/rate_game_dialog.h"
#include "screens/shop/offers/time_limited_bundle_dialog.h"
#include "screens/shop/store/vorn_iap.h"
#include "session/client.h"
#include "session/diagnostics/log_collator.h"
#include "session/session.h"
#include "sim/battle/world_attacker_state.h"
#include "sim/world/tile_world.h"
#include "system/device/device_info.h"
#include "system/logging/engine_log.h"
#include "system/profiling/load_time_profiler.h"
#include "ui/prompts/prompts_manager.h"
#include "view/cameras/iso_camera.h"
#include "view/troops/troop_sub_view_component.h"
#include "view/world/world_view.h"

namespace vorn {
namespace {

using Action = std::function<void()>;

constexpr char kNobodyAsks[] = "It is stored for builds that ask for it. This one doesn't.";

// Hides the console only after the action has returned. The nesting matters:
// WhenPlaying(ThenHide(f)) leaves the console open if there is no player, while
// ThenHide(WhenPlaying(f)) would hide it right after the warning.
Action ThenHide(Action action) {
  return [action = std::move(action)] {
    action();
    KzConsole::Hide();
  };
}

// For what needs a player.
Action WhenPlaying(Action action) {
  // The profile is looked for at each press and not when the entry is made, so the menu can be
  // built before there is a player.
  return [action = std::move(action)] {
    Session::HasProfile() ? action() : Logger::Warn("There is no player yet.");
  };
}

// For what needs a world on the screen.
Action InWorld(std::function<void(WorldView&)> action) {
  return [action = std::move(action)] {
    WorldView* view = WorldView::Current();
    // A view may be there without a world, so both are checked. Actions passed to InWorld can
    // therefore use view.World() without asking again, as the one for mana does.
    view && view->World() ? action(*view) : Logger::Warn("No world is shown.");
  };
}

// Returns a reference, so what callers set is changed in the client's own settings.
DeviceSettings& DeviceStore() {
  return Client::Instance().settings;
}

// Adds a toggle for a stored setting. It takes a pointer to a member and not a reference to the
// setting, so each press and each reading goes through DeviceStore() again. The remark is kept as
// a view and must outlive the menu, as the constant above does.
void AddSetting(KzCustomMenu& menu, std::string_view path,
                StoredSetting<bool> DeviceSettings::*setting, std::string_view remark = {}) {
  menu.AddToggle(
      path,
      [setting, remark] {
        (DeviceStore().*setting).Set(!(DeviceStore().*setting).Get());
        // Logged at every press, whether the setting has gone on or off.
        if (!remark.empty()) Logger::Info(remark);
      },
      [setting] { return (DeviceStore().*setting).Get(); });
}

// Points the tester's camera at a shot of the config. The id is looked up at the press, so a shot
// that is no longer in the config gives a warning.
void ShowShot(const std::string& id) {
  const config::DialogCameraConfig* shot = Data().GetDialogCameraConfigById(id);
  if (!shot) return Logger::Warn("The config has no shot", id);
  DialogueCameraTester& tester = DialogueCameraTester::Instance();
  // Set before the log line below, which reads the position and rotation back from the tester and
  // not from the config.
  tester.SetCameraConfig(shot);
  Logger::InfoCh(LogChannels::Config, "The camera is at", *tester.GetCameraPosition(), "turned by",
                 *tester.GetCameraRotation());
}

// For flags that live only in memory. Both closures keep a reference, so the flag must outlive the
// menu: one caller passes a static member, the other a field of the bundle loader service. Nothing
// is written to the device settings, unlike in AddSetting.
void AddFlag(KzCustomMenu& menu, std::string_view path, bool& flag) {
  menu.AddToggle(
      path, [&flag] { flag = !flag; }, [&flag] { return flag; });
}

}  // namespace

// Some of these steps read the config, the client's folders or the bundle manifest to make their
// entries, so these have to be available by now. What is added to them later gets no entry, since
// the steps run only here.
DebugConsoleMenus::DebugConsoleMenus(KzCustomMenu& menu) : menu_(menu) {
  AddReports();
  AddTests();
  AddTutorial();
  AddPlayer();
  AddCrashes();
  AddRecording();
  AddCheats();
  AddGraphics();
  AddServices();
  AddFolders();
  AddOffers();
  AddTroops();
  AddBundles();
  AddCanvasEffects();
  AddClientFeatures();
}

void DebugConsoleMenus::AddReports() {
  menu_.AddButton("Performance/ResourceCache/Info", [] {
    const HashedObjectCache& cache = Service<ResourceLoader>().Cache();
    Logger::Info(
        fmt::format("ResourceLoader Cache hits: {}, estimated saving: {}s, estimated cost: {}",
                    cache.HitCount(), cache.EstimatedSaving(), cache.EstimatedCost()));
  });
  // The settings store what Toggle returns, but the mark asks whether the current scene holds a
  // monitor. It so shows what is there now, even if the stored value says otherwise.
  menu_.AddToggle(
      "Performance/Overlay",
      [] { DeviceStore().showPerformance.Set(PerformanceMonitor::Toggle()); },
      [] { return Scene::Current().Find<PerformanceMonitor>() != nullptr; });
  menu_.AddButton("Performance/Load Times", [] {
    Logger::Info(LoadTimeProfiler::Instance().GetLoadTimesReport(/*tabbed=*/false));
  });
  menu_.AddButton("Performance/Report", [] {
    const std::string report = Service<LogCollator>().GetCollatedLogs();
    // The whole report goes to the clipboard, and the log gets only its size.
    Service<Input>().clipboard.write(report);
    Logger::Info("The diagnostic report is in the clipboard:", report.size(), "bytes");
  });
  menu_.AddButton("Logout", ThenHide([] {
                    // Set and saved before the restart, so that the next start can find it.
                    DeviceStore().devLogin.Set(true);
                    DeviceStore().Save();
                    Service<Application>().restart();
                  }));
  menu_.AddButton("Info", LogEnvironment);
  menu_.AddButton("FeatureFlags", ThenHide([] { FeatureFlagsUI::Create(); }));
  menu_.AddButton("Replay/Export To Email", MailReplay);
  menu_.AddButton("Replay/Validate", ValidateBattle);
  menu_.AddButton("Replay/Result", WhenPlaying(ShowBattleResult));
}

void DebugConsoleMenus::AddTests() {
  AddFlag(menu_, "test/TroopComp D", TroopSubViewComponent::debugComponents);
  menu_.AddButton("test/ReplayHint", [] {
    DeviceStore().hasSeenReplayTapHint.Set(false);
    Logger::Info("The hint of replays counts as not seen.");
  });
  menu_.AddButton("test/Dialogue", WhenPlaying(ThenHide(PlayTestDialogue)));
  menu_.AddButton("test/Add Toast", WhenPlaying(AddTestToast));
  menu_.AddButton("test/Remove Toasts", WhenPlaying(RemoveToasts));
  menu_.AddButton("test/Debug Messages", WhenPlaying(ShowDebugMessages));
  menu_.AddButton("test/Stone Used", WhenPlaying(ThenHide(ShowStoneUsed)));
  menu_.AddButton("test/Tooltips", WhenPlaying(ThenHide(ShowTooltips)));
  menu_.AddButton("test/TestFont", ThenHide([] { SystemFontTest::Show(); }));
  menu_.AddButton("test/BattleAnim", WhenPlaying(ThenHide(TestBattleAnimations)));
  menu_.AddButton("test/Consistency", WhenPlaying(ResourceConsistencyChecker::RunCheck));
  // The check and its results are separate entries. Only the check asks for a player; the results
  // can be printed without one.
  menu_.AddButton("test/Consist Result", ResourceConsistencyChecker::PrintConsistencyResults);
  menu_.AddButton("test/DumpTextures", InWorld(LogTextures));
  menu_.AddButton("test/B_Crash1", WhenPlaying(ThenHide([] { ShowSpaceBridge(); })));
  menu_.AddButton("test/B_Crash2", WhenPlaying([] { PreloadSpaceBridge(); }));
  menu_.AddButton("test/Hide UI", ThenHide(ToggleInterface));
  menu_.AddButton("test/Print Hierarchy", LogHierarchy);
  menu_.AddButton("test/PauseWorld", InWorld([](WorldView& view) {
                    view.debugPaused = !view.debugPaused;
                    // Hidden here and not through ThenHide, which takes actions without a view.
                    // Wrapped around InWorld, it would also hide the console when there is no
                    // world to pause.
                    KzConsole::Hide();
                  }));
  menu_.AddButton("test/Logstash", [] { SendLogstashTest(); });
  menu_.AddButton("test/Logstash UTF-8", SendLogstashUtf8Tests);
  menu_.AddButton("test/Logstash x100", SendManyLogstashTests);
  menu_.AddButton("test/Logstash >2MB", SendLargeLogstashTest);
  menu_.AddButton("test/Send Massive Chat", WhenPlaying(SendMassiveChat));
  menu_.AddButton("test/Conflict Dialog", WhenPlaying(ThenHide(ShowTestConflict)));
  menu_.AddButton("test/Memory/Fill 16mb Mem", AddJunk16MbMem);
  menu_.AddButton("test/Memory/Fill 256mb Mem", [] {
    // Sixteen calls of the 16 MB step make up the 256 MB that the entry promises.
    for (int i = 0; i < 16; ++i) AddJunk16MbMem();
  });
  menu_.AddButton("test/DrawCalls", [] {
    Logger::Info("Draw calls of the interface:", Service<WidgetSystem>().LastFrame().drawCalls);
  });
  menu_.AddButton("test/low LOD", [] {
    VornDevice& device = Service<VornDevice>();
    // The three values change together on the shared device service, so whoever asks it afterwards
    // sees a weak device. Nothing is written to the settings, and a second press changes nothing
    // more.
    device.isLowMemory = device.isLowPerformance = true;
    device.generalLOD = ELODLevel::Low;
    Logger::Info("Set IsLowMemory, IsLowPerformance, Low LOD");
  });
  menu_.AddButton("test/UnloadUnusedAssets", [] {
    Service<ResourceLoader>().CleanCache();
    Logger::Info("Forgot what was loaded. Assets last as long as their bundles.");
  });
  menu_.AddButton("test/ResetCombiner", WhenPlaying([] { User().Combiners().ResetForDebug(); }));
}

void DebugConsoleMenus::AddTutorial() {
  menu_.AddButton("Tutorial/Skip TutorialOnce",
                  WhenPlaying([] { Session::Instance().SkipTutorial(); }));
  // The mark shows skipTutorial as it is stored, so it is on when the tutorial is to be skipped.
  AddSetting(menu_, "Tutorial/ToggleTutorial", &DeviceSettings::skipTutorial);
  menu_.AddButton("Tutorial/EnableGDPRCheck", [] {
    DeviceStore().gdprDialogCompleted.Set(false);
    Logger::Info("The next start asks for consent.");
  });
}

void DebugConsoleMenus::AddPlayer() {
  menu_.AddToggle(
      "dev/TileLogger",
      [] {
        DeviceStore().tileLogger.Set(!DeviceStore().tileLogger.Get());
        // A session is enough here, with or without a profile. Its host gets the value just
        // stored, so the two agree; without a session only the setting changes.
        if (Session::Find()) Online().Host().trace = DeviceStore().tileLogger.Get();
        Logger::Info("It counts for the next world.");
      },
      [] { return DeviceStore().tileLogger.Get(); });
  menu_.AddButton("dev/ScoutSelf", WhenPlaying(ThenHide(ScoutSelf)));
  menu_.AddButton("dev/RateGame", WhenPlaying(RateGameDialog::QueuePrompt));
  AddSetting(menu_, "dev/Debug Timelines", &DeviceSettings::debugTimelines, kNobodyAsks);
  menu_.AddButton("dev/Name", WhenPlaying(ThenHide([] { NamePlayerDialog::Show(); })));
  menu_.AddButton("dev/Avatar", WhenPlaying(ChooseRandomAvatar));
  menu_.AddButton("dev/TroopInfo", WhenPlaying(ThenHide([] {
                    // If FirstTroop finds none, no dialog opens, but the console is hidden all the
                    // same.
                    if (const auto* troop = FirstTroop()) TroopInfoDialog::Show(*troop);
                  })));
  menu_.AddButton("dev/turn off prompts", WhenPlaying([] {
                    // Does nothing while there is no manager. The flag is only ever set here, so a
                    // second press doesn't turn the prompts on again.
                    if (PromptsManager* prompts = PromptsManager::Find()) {
                      prompts->turnOffPrompts = true;
                    }
                  }));
  menu_.AddButton("dev/ClearSwitches", WhenPlaying([] {
                    // Cleared before the event is raised, so that its listeners find the switches
                    // already empty.
                    User().profileExtra.switches.clear();
                    User().Info().switchesChanged.Raise();
                  }));
  menu_.AddButton("dev/Canvas View Info",
                  InWorld([](const WorldView& view) { view.ShowWorldViewInfo(); }));
  menu_.AddButton("dev/PowerLevels", WhenPlaying([] {
                    const PlayerTroops& troops = User().Troops();
                    Logger::LogCh(LogChannels::TileWorld, "Defensive Power",
                                  troops.DefensivePower());
                    Logger::LogCh(LogChannels::TileWorld, "Troop Power", troops.GetCombinedPower(),
                                  "of the strongest squad", troops.GetMaxSquadPower());
                  }));
  menu_.AddButton("dev/Forget Rating", WhenPlaying([] { User().ClearRateGame(); }));
  menu_.AddButton("dev/RestartWithTransition",
                  [] { Service<Application>().restartWithTransition(); });
  menu_.AddButton("dev/Push/Register Push",
                  WhenPlaying([] { RegisterForPush(Session::Instance()); }));
  // Needs neither a player nor a world, so this entry can be used before either is there.
  menu_.AddButton("dev/Battle Self", ThenHide([] {
                    Scene::Current().Load(Service<Assets>().Load<ObjectTemplate>("scenes/offline"));
                  }));
  menu_.AddButton("dev/CountryCode", [] {
    Logger::InfoCh(LogChannels::Analytics, "CountryCode",
                   SyncCommand::GetCountryCode2LetterIso3166(DeviceStore(), SystemLocale()));
  });
  menu_.AddButton("dev/Clear prefs", ClearPreferences);
  menu_.AddButton("dev/Promo", WhenPlaying(RedeemFailingPromoCode));
  menu_.AddButton("dev/collections",
                  WhenPlaying(ThenHide([] { CollectionsOverviewDialog::Show(); })));
  menu_.AddButton("dev/Gains", WhenPlaying(ThenHide(ShowLatestGains)));
  menu_.AddButton("dev/contactus", WhenPlaying(ThenHide(ContactUsDialog::Show)));
}

void DebugConsoleMenus::AddCrashes() {
  menu_.AddButton("crash/CrashApp", CrashReportTrigger::CrashApp);
  menu_.AddButton("crash/Out of Range", [] {
    Logger::Log("Force crash");
    const std::vector<int32_t> one(1);
    // The vector has one element, so index 100 is out of range and at() throws std::out_of_range.
    // With [] the behaviour would be undefined, and a crash not certain.
    Logger::Log(one.at(100));
  });
  menu_.AddButton("crash/Integrity", [] {
    // Nothing is unpacked here. The same error line is written to the engine log twenty times, so
    // whatever watches that log sees a run of failures and not a single one.
    for (int i = 0; i < 20; ++i) {
      WriteEngineLog(EngineLogType::Error,
                     "Inflate Error: invalid stored block lengths (file zip crc32 : 00000000)");
    }
  });
  menu_.AddButton("crash/Storage", [] { WriteEngineLog(EngineLogType::Error, "IOException"); });
  menu_.AddButton("crash/NativeAlert",
                  [] { Logger::Warn("This platform has no crash hook of its own."); });
}

void DebugConsoleMenus::AddRecording() {
  // The view itself isn't needed: InWorld serves as the guard, so that a recording starts only
  // with a world on the screen. Stopping, previewing and discarding have no such guard and still
  // work after the world has gone.
  menu_.AddButton("Record/Record", InWorld([](WorldView&) { ScreenRecording::Start(); }));
  menu_.AddButton("Record/Record (+MIC)", InWorld([](WorldView&) {
                    Logger::Warn("There is no microphone: the recording has no sound.");
                    ScreenRecording::Start();
                  }));
  menu_.AddButton("Record/Stop Record", ScreenRecording::Stop);
  menu_.AddButton("Record/Stop And Prev", [] {
    ScreenRecording::Stop();
    ScreenRecording::ShowPreview();
  });
  menu_.AddButton("Record/Preview Record", ScreenRecording::ShowPreview);
  menu_.AddButton("Record/Discard Record", ScreenRecording::Discard);
  // Adds an entry that logs a yes or no, worked out at the press. The answer is a plain function
  // pointer, so static functions and lambdas without captures fit. The name is kept as a view,
  // which is why callers pass literals.
  const auto addAnswer = [this](std::string_view name, bool (*answer)()) {
    // The entry keeps the name and the answer but not this, because StartDebugConsole makes the
    // menus as a temporary that is gone before a press.
    menu_.AddButton("Record/" + std::string(name), [name, answer] {
      Logger::InfoCh(LogChannels::ScreenRecording, name, answer());
    });
  };
  addAnswer("Can Record", ScreenRecording::IsPossible);
  addAnswer("Platform Support", ScreenRecording::HasEncoder);
  addAnswer("User Enabled", [] { return DeviceStore().screenRecordingEnabled.Get(); });
  addAnswer("Feature Flag",
            [] { return Config::IsFeatureEnabled(ClientFeatureType::ScreenRecordingEnabled); });
  addAnswer("Block By Tut", [] { return false; });  // no tutorial minds it
  addAnswer("Is Recording", ScreenRecording::IsRunning);
  addAnswer("Has Recording", ScreenRecording::HasRecording);
  menu_.AddButton("Record/Output Last Error", [] {
    Logger::InfoCh(LogChannels::ScreenRecording, "Last error:", ScreenRecording::LastError());
  });
}

void DebugConsoleMenus::AddCheats() {
  menu_.AddButton("hack/Hack Time - 2m", [] { ServerTime::Instance().AddDebugMinutes(-2); });
  menu_.AddButton("hack/Hack Time + 2m", [] { ServerTime::Instance().AddDebugMinutes(2); });
  AddSetting(menu_, "hack/Debug Shop", &DeviceSettings::debugShop, kNobodyAsks);
  // A session takes these two over when it begins, so the one that runs is told as well.
  menu_.AddToggle(
      "hack/Debug Troops",
      [] {
        DeviceStore().debugTroops = !DeviceStore().debugTroops;
        // The troops belong to the player, so a profile is needed here, and a session without one
        // isn't enough.
        if (Session::HasProfile()) User().Troops().SetDebugTroops(DeviceStore().debugTroops);
      },
      [] { return DeviceStore().debugTroops; });
  menu_.AddToggle(
      "hack/Skip Reqs",
      [] {
        DeviceStore().skipReqs = !DeviceStore().skipReqs;
        // The requirements hang on the session's context and not on the player, so this asks for a
        // session alone.
        if (Session::Find()) {
          Online().Context().skipBuildingRequirements = DeviceStore().skipReqs;
        }
      },
      [] { return DeviceStore().skipReqs; });
  menu_.AddButton("hack/Add Mana", InWorld([](WorldView& view) {
                    auto* attacker = view.World()->AttackerState();
                    // Each press asks for 5 more mana. A world that isn't a battle has no attacker
                    // state, and the pointer is then null.
                    attacker ? attacker->AddMana(5, nullptr) : Logger::Warn("This is no battle.");
                  }));
  menu_.AddButton("hack/Make Me Rich", WhenPlaying(MakeMeRich));
}

void DebugConsoleMenus::AddGraphics() {
  menu_.AddButton("gfx/ToggleCanvas", WhenPlaying([] {
                    const auto* faction = GetOppositeFaction(Online().Context());
                    // The faction may be null. It is passed on as it is, and the log then says
                    // "none".
                    User().Faction().SetFaction(faction);
                    Logger::Info("Swapped faction to " + (faction ? faction->id : "none") +
                                 " -- stop and play again to see the canvas change.");
                  }));
  menu_.AddButton("gfx/Debug Cam", [] {
    // Asks for the camera and not for a world view, as the camera is all that is read.
    const IsoCamera* camera = IsoCamera::Current();
    if (!camera) return Logger::Warn("No world is shown.");
    Logger::LogCh(LogChannels::Config, "pan", camera->GetCurrentPan(), "height",
                  camera->CameraHeight());
  });
  menu_.AddButton("gfx/Dialogue Cam/None", DialogueCameraTester::Cleanup);
  for (const config::DialogCameraConfig& shot : Data().dialogCameraConfig) {
    // The closure copies the id and not a pointer to the shot, so it doesn't depend on the
    // config's list staying as it was when the menu was built. ShowShot finds the shot again.
    menu_.AddButton("gfx/Dialogue Cam/" + shot.id,
                    InWorld([id = shot.id](WorldView&) { ShowShot(id); }));
  }
  menu_.AddButton("gfx/Destroy Shadows", DestroyShadows);
  menu_.AddButton("gfx/ResPool",
                  [] { Logger::Info(Service<ResourceLoader>().Pool().GetDebugReportString()); });
  // Gives gfx/Quality0, gfx/Quality1 and gfx/Quality2. The level is captured by value, so each
  // entry keeps its own.
  for (int32_t level = 0; level <= 2; ++level) {
    menu_.AddButton(fmt::format("gfx/Quality{}", level), [level] { SetQuality(level); });
  }
  menu_.AddButton("gfx/Batching/Check Batching", InWorld(CheckBatching));
  menu_.AddButton("gfx/Batching/Force Batching", InWorld(ForceBatching));
  menu_.AddButton("gfx/Toggle Rocks", InWorld(ToggleRocks));
  menu_.AddButton("gfx/Toggle Reflection Probe",
                  [] { Logger::Info("There are no reflection probes."); });
}

void DebugConsoleMenus::AddServices() {
  menu_.AddButton("push/Forget Push", WhenPlaying([] { User().ClearPushNotification(); }));
  menu_.AddButton("IAP/Restore Purchases", [] { Service<VornIAP>().QueryInventory(); });
  menu_.AddButton("IAP/Refresh Purchases", [] {
    StorePlugin* store = StorePlugin::Find();
    store ? store->RefreshReceipt() : Logger::Warn("There is no store.");
  });
  // Each pair gives a login and a logout entry. The name is used up in the paths at once, while
  // the service is copied into the closures, because the list is gone after the loop.
  for (const auto& [name, service] : {std::pair("GooglePlay", SocialService::GooglePlay),
                                      std::pair("Facebook", SocialService::Facebook)}) {
    menu_.AddButton(fmt::format("login/{} Login", name), WhenPlaying(ThenHide([where = service] {
                      Service<VornSocial>().InGameLogin(where, {});
                    })));
    menu_.AddButton(
        fmt::format("login/{} Logout", name),
        WhenPlaying(ThenHide([where = service] { VornSocial::InGameLogout(where); })));
  }
  menu_.AddButton("Server/New Account", StartNewAccount);
}

void DebugConsoleMenus::AddFolders() {
  const Machine& machine = Client::Instance().machine;
  // The paths are worked out now and copied into the entries, since this array ends with the
  // function. What lies in a folder is read only at the press. TempCache is the folder that
  // "bundles/Clear Cache" empties.
  const std::pair<std::string, std::filesystem::path> folders[] = {
      {"Data", machine.packagedResources.PathOf("")},
      {"Persistent", machine.persistentData.PathOf("")},
      {"Streaming", machine.packagedResources.PathOf("assets")},
      {"TempCache", machine.persistentData.PathOf(BundleFiles::kFolder)}};
  for (const auto& [name, path] : folders) {
    menu_.AddButton("dev/Directories/Contents/" + name,
                    [title = name, folder = path] { LogFolder(title, folder); });
  }
}

void DebugConsoleMenus::AddOffers() {
  for (const config::InAppPurchaseBundle& bundle : Data().inAppPurchaseBundles) {
    // Keeps the id and looks the offer up again at the press. If it has gone from the config by
    // then, no preview opens and the console is still hidden.
    menu_.AddButton("dev/Offers/" + bundle.id, WhenPlaying(ThenHide([id = bundle.id] {
                      const auto* found = Data().GetInAppPurchaseBundleById(id);
                      if (found) TimeLimitedBundleDialog::ShowPreview(*found);
                    })));
  }
}

void DebugConsoleMenus::AddTroops() {
  for (const config::TroopIdentityTemplate& identity : Data().troopIdentities) {
    const config::TroopUpgradePath* line = FirstLineOf(identity);
    // An identity without an upgrade line has nothing to spawn, so it gets no entry.
    if (!line) continue;
    std::string name = line->id;
    // "a-mote" becomes "a/mote" and is listed as hack/Spawn/Troop/a/mote. Only the dash after the
    // first letter is replaced, and other names stay directly under Troop. The change is made on a
    // copy, so SpawnTroop still gets the id as the config has it.
    if (name.starts_with("a-") || name.starts_with("d-")) name[1] = '/';  // a folder for each side
    menu_.AddButton("hack/Spawn/Troop/" + name,
                    InWorld([id = line->id](WorldView& view) { SpawnTroop(view, id); }));
  }
  menu_.AddButton("hack/Spawn/All Troops", InWorld(SpawnAllTroops));
}

void DebugConsoleMenus::AddBundles() {
  menu_.AddButton("bundles/Clear Cache", ClearBundleCache);
  AddFlag(menu_, "bundles/DISABLE STREAMING (for session)",
          Service<BundleLoader>().isStreamingDisabled);
  menu_.AddButton("bundles/Load all", WhenPlaying(LoadAllBundles));
  const AssetBundlesDescription* manifest = Service<BundleLoader>().UseAssetBundles()
                                                ? Service<BundleLoader>().BundlesDescription()
                                                : nullptr;
  // Without a manifest only the entries for single bundles are left out; the three above are there
  // in any case.
  if (!manifest) return;
  for (const auto& bundle : manifest->Bundles()) {
    // The path is shortened but the closure keeps the full id: "troop_lum.assetbundle" is listed
    // as bundles/Load/troop/lum and loaded under its own name. Bundles for another level of detail
    // are listed too, and LoadOneBundle turns them down with a warning.
    menu_.AddButton("bundles/Load/" + MenuPathOfBundle(bundle.id),
                    WhenPlaying([id = bundle.id] { LoadOneBundle(id); }));
  }
}

void DebugConsoleMenus::AddCanvasEffects() {
  for (const std::string_view effect : kCanvasEffects) {
    // The path gets its own string, but the closure keeps a view into kCanvasEffects, so those
    // names must last as long as the menu.
    menu_.AddButton("dev/canvas/" + std::string(effect),
                    InWorld([effect](WorldView& view) { StartCanvasEffect(view, effect); }));
  }
}

// What such a change does to a running game nobody has thought of: a restart shows it whole.
void DebugConsoleMenus::AddClientFeatures() {
  // Relies on the features counting up from 0 without gaps, with Count at the end. A feature added
  // before Count gets its toggle here without further work, as long as Name knows it.
  for (size_t i = 0; i < static_cast<size_t>(ClientFeatureType::Count); ++i) {
    const auto feature = static_cast<ClientFeatureType>(i);
    menu_.AddToggle(
        "features/" + std::string(Name(feature)),
        [feature] {
          // Starts from the state now in force, wherever it comes from, so the first press already
          // changes something. A second press forces the former value and doesn't lift the
          // override.
          const bool isOn = Config::IsFeatureEnabled(feature);
          Config::Instance().clientFeatures.DebugForceFeatureEnabled(feature, !isOn);
        },
        [feature] { return Config::IsFeatureEnabled(feature); });
  }
}

}  // namespace vorn
