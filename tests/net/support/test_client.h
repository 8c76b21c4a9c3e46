// A headless client of the demo game, logged in as a new Lumarch player with a real home base, and
// a scripted server in the place of its transport.
//
//   TestClient client;                        // or ({.moreConfig = "...", .start = Start::Mocked})
//   SomeCommand::CreateAndEnqueue(client.Online(), ...);
//   EXPECT_EQ(client.Last().someBody->cost, 5);
//   client.Answer("someBody { count: 3 }");   // or Flush(), or GoOffline()
//
// The server answers only inside Answer and Flush. An incident is kept, but stops nothing.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "config/access/config.h"
#include "config/environment/app_config.h"
#include "config/settings/device_settings.h"
#include "foundation/logging/captured_log.h"
#include "foundation/time/driven_device_clock.h"
#include "model/context/analytics.h"
#include "net/login.h"
#include "net/online_state.h"
#include "net/support/scripted_server.h"
#include "records/support/text_records.h"
#include "system/files/temporary_folder.h"
#include "system/machine.h"

namespace vorn {

class TileWorld;

enum class Start { LoggedIn, Mocked, LoggedOut };

struct TestClientOptions {
  std::string moreConfig;  // records to add to the demo's, written as in demo/config
  std::function<void(config::GameConfig&)> editConfig;
  std::function<void(model::PlayerTO&)> editPlayer;  // before the server or the device gives it
  Start start = Start::LoggedIn;
};

// Puts the demo's game config to use, with `more` records and as `edit` leaves it.
void ChangeDemoConfig(Config& config, const std::string& more,
                      const std::function<void(config::GameConfig&)>& edit);

struct TrackedEvent {
  std::string name;
  AnalyticsParameters parameters;
};

class TestClient {
 public:
  static constexpr TimeSpan kFrame{50};

  // It begins with an empty queue, and with nothing received or tracked.
  explicit TestClient(TestClientOptions options = {});
  ~TestClient();

  OnlineState& Online() { return *online_; }
  UserProfile& User() { return online_->User(); }
  ModelContext& Context() { return online_->Context(); }
  const GameData& Data() { return online_->Data(); }
  TileWorld& Home();

  // ---- The queue ----
  std::vector<VornServiceReq> Queued() const;  // the oldest first
  std::vector<ReqRepType> QueuedTypes() const;
  const VornServiceReq& Last() const;  // the newest, until it is answered; throws for none
  bool LastIsRemoteCall() const;

  // ---- The server ----
  // Runs frames until all that is queued is answered, and one more for the routines that wait.
  void Flush();
  // The same, with this as the reply to the newest command.
  void Answer(VornServiceResp reply);
  void Answer(std::string_view replyText) { Answer(FromText<VornServiceResp>(replyText)); }
  // Remote calls end offline, now and until `server.reachable` is set again.
  void GoOffline();

  // ---- Time; no world is ticked ----
  void RunFrames(int frames = 1, TimeSpan each = kFrame);
  bool RunUntil(const std::function<bool()>& holds, int maxFrames = 2000);
  void Pass(TimeSpan span) { clock.Advance(span); }  // without a frame

  // ---- Sessions ----
  // Ends the session and makes another, not logged in.
  enum class Ending {
    Restarted,  // by the application itself
    Closed,     // with the program, which begins anew on the same files
    Killed,     // and what it has not kept by then is lost
  };
  void Restart(Ending ending = Ending::Restarted);
  Login::Outcome LogIn();  // None when it was stopped, or didn't end

  // ---- What has happened ----
  std::vector<TrackedEvent> tracked;
  std::vector<AnalyticsParameters> Tracked(std::string_view name) const;
  std::vector<std::string> trackedFB;
  int curtainLocks = 0;  // held now
  bool Logged(std::string_view part) const;
  const std::optional<ErrorIncident>& Incident() const { return process.errors.Pending(); }

  std::chrono::steady_clock::time_point frameTime;
  CapturedLog log;
  DrivenDeviceClock clock;
  ScriptedServer server;
  commands::RespSync sync;  // what the server answers a login with
  GameFeatures tunables;
  TemporaryFolder folder;
  Machine machine;
  AppConfig app;
  Config config;
  DeviceSettings settings;
  ClientProcess process;
  std::unique_ptr<Login> login;  // the last

 private:
  std::unique_ptr<OnlineState> online_;
  std::vector<Subscription> subscriptions_;
};

}  // namespace vorn
