/*
 * Assembles a whole client around a ScriptedServer and simulated time. The constructor prepares
 * config and player, lets Restart build the OnlineState, and then logs in, plays mocked or stays
 * logged out as the options say. RunFrames drives everything: it advances time, updates the
 * client, then lets the server and the routines take their turn. RunUntil, Flush, Answer and LogIn
 * are built on it, so nothing happens between calls unless frames are run.
 */
#include "net/support/test_client.h"

#include <algorithm>
#include <map>
#include <stdexcept>

#include "model/profile/player_faction.h"
#include "net/client/vorn_network.h"
#include "sim/home/home_base.h"
#include "system/files/packaged_resources.h"
#include "system/logging/engine_log.h"

namespace vorn {
namespace {

class CountedCurtainLock : public CurtainLock {
 public:
  // The pre-increment yields the counter itself, so one expression both counts this lock and binds
  // the reference for the destructor.
  explicit CountedCurtainLock(int& count) : count_(++count) {}
  ~CountedCurtainLock() override { --count_; }

 private:
  int& count_;
};

// Builds the player in a temporary context of its own and returns only the transfer object.
// Harvest times equal the registration time, so no recharge has built up at the start.
model::PlayerTO NewLumarchPlayer(const GameData& data) {
  GameFeatures tunables;
  tunables.Features_OverrideTutorialGroup = 1;  // so that he draws no faction
  ModelContext context(data, tunables);
  WorldHost host(context);
  InstallHomeBases(host);
  UserProfile user(context);
  context.user = &user;
  user.Load(/*canCreateNew=*/true);
  user.clide = ScriptedServer::kClide;
  user.Faction().SetFaction(data.GetFactionConfigById("lumarch"));
  user.registrationTime = DateTimeToUnixMs(context.Now());
  user.profileExtra.stonesHarvestTime = user.registrationTime;
  user.profileExtra.allianceRaidTokenHarvestTime = user.registrationTime;
  return user.PopulateToTO();
}

}  // namespace

TestClient::TestClient(TestClientOptions options)
    : machine(folder.PathOf(""), PackagedResourcesPath(), [this] { return frameTime; }),
      app(machine.packagedResources, machine.identity),
      config({folder.Below("cache"), machine.packagedResources}, /*appVersionChanged=*/false),
      settings(machine.preferences, app, config),
      process(machine, app, config, settings, tunables) {
  SetEngineLogReceiver([](EngineLogType, std::string_view message, std::string_view) {
    Logger::InfoCh("engine", message);
  });
  settings.SetLanguage("en");
  settings.country.Set("gb");
  // Must come before NewLumarchPlayer, which builds the player from this config.
  ChangeDemoConfig(config, options.moreConfig, options.editConfig);
  process.makeTransport = [this](NetworkConfiguration&) { return server.MakeTransport(); };
  process.errors.reasonsToPreventRestartOnErrors = {PreventRestartOnErrorReasons::Editor};

  sync.player = NewLumarchPlayer(config.gameHandle.Data());
  if (options.editPlayer) options.editPlayer(*sync.player);
  // Reads sync afresh for every reply, so a test may change it between logins. A serverTime of 0
  // means the device's time at the moment of the reply.
  server.replies[ReqRepType::Sync] = [this](const VornServiceReq&, VornServiceResp& reply) {
    reply.respSync = sync;
    if (sync.serverTime == 0) reply.respSync->serverTime = DateTimeToUnixMs(DeviceClock::Now());
  };

  Restart();
  if (options.start == Start::LoggedOut) return;
  if (options.start == Start::Mocked) {
    // No Sync reply brings the player in this mode, so he is put on disk before play starts.
    Context().device.userStore->Save(*sync.player, "MyProfile.bytes");
    online_->StartPlayingMocked();
  } else if (LogIn() != Login::Outcome::Loaded) {
    throw std::runtime_error("The test's client could not log in: " + log.Lines().back());
  }
  RunFrames();
  Flush();
  // Tests should see only what they cause themselves. The login's entries in userRequests and
  // headers are kept.
  server.batches.clear();
  tracked.clear();
}

TestClient::~TestClient() {
  // The session goes first, so that engine messages from its teardown still find the receiver.
  online_.reset();
  SetEngineLogReceiver(nullptr);
}

void ChangeDemoConfig(Config& config, const std::string& more,
                      const std::function<void(config::GameConfig&)>& edit) {
  if (more.empty() && !edit) return;
  auto game = veskel::FromBytes<config::GameConfig>(
      TextToBytes(config::GameConfig::kType, more, PackagedResources().ReadRequired("gameconfig")));
  // Applied after the text in more has been parsed, so edit has the last word.
  if (edit) edit(game);
  config.gameHandle.Set(std::move(game));
}

TileWorld& TestClient::Home() {
  return *FindHomeTileWorld(User());
}

// ---- The queue ----

std::vector<VornServiceReq> TestClient::Queued() const {
  std::vector<VornServiceReq> requests;
  for (const auto& command : online_->Network().Queue().Commands()) {
    requests.push_back(command->Req());
  }
  return requests;
}

std::vector<ReqRepType> TestClient::QueuedTypes() const {
  std::vector<ReqRepType> types;
  for (const VornServiceReq& request : Queued()) types.push_back(request.type);
  return types;
}

// The reference leads into a queued command, so copy what is needed before flushing.
const VornServiceReq& TestClient::Last() const {
  const auto& commands = online_->Network().Queue().Commands();
  if (commands.empty()) throw std::runtime_error("Nothing is queued");
  return commands.back()->Req();
}

bool TestClient::LastIsRemoteCall() const {
  const auto& commands = online_->Network().Queue().Commands();
  return !commands.empty() && commands.back()->IsRPC();
}

// ---- The server ----

void TestClient::Flush() {
  const bool wasAnswering = std::exchange(server.answering, true);
  const VornNetwork& network = online_->Network();
  // FlushASAP is repeated before each frame, as commands may be queued meanwhile. A network that
  // has shut down won't drain its queue, so that ends the wait too, except in mocked play.
  // Reaching the frame limit is not reported.
  RunUntil([&] {
    online_->FlushASAP();
    return network.Queue().Count() == 0 ||
           (network.Status() == VornNetworkStatus::Shutdown && !online_->Mocked());
  });
  server.answering = wasAnswering;
  RunFrames();
}

// Gives the reply to the last queued command alone. With three polls queued the counter goes 2, 1,
// 0, and only the third is filled; the earlier two are confirmed without a body, even if a script
// existed for that type. Throws when nothing is queued.
void TestClient::Answer(VornServiceResp reply) {
  const ReqRepType type = Last().type;
  auto ofThatType = std::ranges::count(QueuedTypes(), type);
  const auto script = server.replies;
  server.replies[type] = [&](const VornServiceReq&, VornServiceResp& response) {
    if (--ofThatType == 0) response = reply;
  };
  Flush();
  server.replies = script;
}

void TestClient::GoOffline() {
  server.reachable = false;
  RunFrames(3);
}

// ---- Time ----

void TestClient::RunFrames(int frames, TimeSpan each) {
  for (int i = 0; i < frames; ++i) {
    // Both times move before the client updates, so all parts of a frame see the same moment. The
    // server runs after Update, so a call sent there can be answered within the frame.
    frameTime += each;
    clock.Advance(each);
    machine.clock.NextFrame();
    while (machine.clock.NextFixedStep()) online_->FixedUpdate();
    online_->Update();
    server.RunFrame();
    machine.routines.RunFrame();
    machine.routines.RunEndOfFrame();
  }
}

bool TestClient::RunUntil(const std::function<bool()>& holds, int maxFrames) {
  // The condition is checked before each frame and once more at the end, so it may run again after
  // it has held and must tolerate that. If it holds at the start, no frame passes.
  for (int i = 0; i < maxFrames && !holds(); ++i) RunFrames();
  return holds();
}

// ---- Sessions ----

void TestClient::Restart(Ending ending) {
  // Read before the session is destroyed, because its teardown may write these files. For Killed
  // the old contents are put back, and a file that didn't exist is deleted again.
  std::map<std::string, std::optional<std::string>> kept;
  for (const char* file : {"/UnsentSteps.bytes", "/OfflineProfile.bytes"}) {
    const std::string name = app.Selected().name + file;
    kept[name] = folder.Read(name);
  }
  online_.reset();
  // Only Restarted stays within the same process and keeps what it holds in memory.
  if (ending != Ending::Restarted) {
    process.unsent.clear();
    process.lastBatchId = 0;
  }
  if (ending == Ending::Killed) {
    for (const auto& [name, content] : kept) {
      folder.Delete(name);
      if (content) folder.Write(name, *content);
    }
  }
  // The new session is neither logged in nor playing; the caller does that next. Subscriptions and
  // login belong to one session and are made anew, while tracked events and the server's records
  // carry on.
  online_ = std::make_unique<OnlineState>(process);
  online_->ports.showQuickLoadCurtain = [this] {
    return std::make_unique<CountedCurtainLock>(curtainLocks);
  };
  subscriptions_.clear();
  subscriptions_.push_back(
      Context().events.analytics.Subscribe([this](const auto& name, const auto& parameters) {
        tracked.push_back({name, parameters});
      }));
  subscriptions_.push_back(Context().events.socialAnalytics.Subscribe(
      [this](const std::string& name, const AnalyticsParameters&) { trackedFB.push_back(name); }));
  login = std::make_unique<Login>(*online_);
}

Login::Outcome TestClient::LogIn() {
  // Without this the Sync batch would wait and the login never finish. The former setting returns
  // afterwards, so later batches wait again if they did before.
  const bool wasAnswering = std::exchange(server.answering, true);
  const RoutineHandle running = online_->routines.Start(login->Run());
  RunUntil([&] { return !running.IsRunning(); });
  server.answering = wasAnswering;
  return login->Result();
}

// ---- What has happened ----

std::vector<AnalyticsParameters> TestClient::Tracked(std::string_view name) const {
  std::vector<AnalyticsParameters> found;
  for (const TrackedEvent& event : tracked) {
    if (event.name == name) found.push_back(event.parameters);
  }
  return found;
}

bool TestClient::Logged(std::string_view part) const {
  return std::ranges::any_of(
      log.Lines(), [&](const std::string& line) { return line.find(part) != std::string::npos; });
}

}  // namespace vorn
