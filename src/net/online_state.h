// One session of play without its screens: the player's rules and worlds, his profile, and the
// client that keeps the server in step with them. Every command gets it as an argument.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "model/context/model_context.h"
#include "model/profile/user_profile.h"
#include "net/client/service_command.h"
#include "net/client_process.h"
#include "net/commands/raids/raid_state.h"
#include "net/online_ports.h"
#include "records/net/user.h"
#include "sim/host/world_host.h"
#include "system/routines/routine_scheduler.h"

namespace vorn {

class LiveConfigHandle;
class VornNetwork;

class OnlineState {
 public:
  // For the server that is selected now. It begins without a profile and shut down: see Login.
  explicit OnlineState(ClientProcess& process);
  ~OnlineState();
  OnlineState(const OnlineState&) = delete;
  OnlineState& operator=(const OnlineState&) = delete;

  // ---- Commands; `build` runs inside the call ----
  // An audit command. What `build` queues in turn goes out after it.
  VornServiceResult Enqueue(ReqRepType type, const BuildRequest& build,
                            CommandHandlers handlers = {});
  // A remote call. What `build` queues in turn goes out before it.
  VornServiceResult Execute(ReqRepType type, const BuildRequest& build,
                            CommandHandlers handlers = {});
  void FlushASAP();

  // ---- What they work with ----
  ModelContext& Context() { return context_; }
  WorldHost& Host() { return host_; }
  const GameData& Data() const { return context_.Data(); }
  LiveConfigHandle& Live() const;
  int64_t NowMs() const { return DateTimeToUnixMs(context_.Now()); }  // the server's [Unix ms]

  bool HasProfile() const { return user_ != nullptr; }
  UserProfile& User() const;  // throws std::logic_error without one

  ClientProcess& Process() const { return process_; }
  DeviceSettings& Settings() const { return process_.settings; }
  ErrorIncidents& Errors() const { return process_.errors; }
  VornNetwork& Network() const { return *network_; }

  bool Mocked() const;  // play without a server
  bool OnlineAndReady() const;

  RaidState raids;

  // ---- Beginning ----
  // An empty one, for the login to fill. A session has only one: throws std::logic_error.
  UserProfile& CreateProfile();
  // Switches the device to mocked play, with the profile that it keeps or a new one.
  void StartPlayingMocked(const config::PrototypeConfig* prototype = nullptr);

  // Set by start-up, when the assets are loaded and when the server has told all.
  bool assetLoginFinished = false;
  bool commsLoginFinished = false;
  // The accounts that the identities of the last login lead to, if they differ.
  std::vector<userservice::LoginConflict> profileConflicts;

  // ---- Running ----
  void Update();       // every frame, before the routines
  void FixedUpdate();  // every fixed step
  void Pause();
  void Resume();
  // Before the window closes: ends when all is confirmed or there is no hope, after 5 s at most.
  FrameRoutine DrainQueue();
  void Stop();  // for good
  bool IsStopped() const { return stopped_; }

  // ---- The program around ----
  OnlinePorts ports;
  Event<const std::string&> upgradeAvailable;  // the link, to be offered outside of a battle
  Event<> aboutToPoll;
  // Something that the player has done doesn't count, and nobody else tells him.
  Event<> stepRefused;
  // For bug reports; they hold no secret.
  Event<const userservice::ReqAllInOneLogin&> loginSent;
  Event<const commands::RespSync&> syncReceived;

 private:
  std::shared_ptr<VornServiceCommand> MakeCommand(VornServiceCommand::Kind kind, ReqRepType type,
                                                  CommandHandlers handlers);
  void DescribeDevice();
  void Listen();
  void KeepMocked(const VornServiceReq& request);
  void TrySave();

  // They end from the last to the first: each may point into those before it.
  ClientProcess& process_;
  ModelContext context_;
  WorldHost host_;
  std::unique_ptr<UserProfile> user_;
  std::unique_ptr<VornNetwork> network_;
  std::vector<Subscription> subscriptions_;
  DelayedCalls::Ticket save_;
  bool isPrototype_ = false;
  bool stopped_ = false;

 public:
  // What runs for the session. An incident stops them all.
  RoutineOwner routines;
};

}  // namespace vorn
