/*
 * Holds one session together: the model context, the world host, the network client and the ports
 * around them. Commands are made here and handed to the client; in mocked play they are also
 * followed on the device and lead to a delayed save. Changes of config and settings reach the
 * context through subscriptions made at construction. Update drives the client and the delayed
 * calls frame by frame until Stop, which the destructor calls too.
 */
#include "net/online_state.h"

#include <algorithm>
#include <stdexcept>

#include "config/access/config.h"
#include "config/environment/environment_values.h"
#include "config/language/locale_key_map.h"
#include "config/settings/device_settings.h"
#include "foundation/logging/logger.h"
#include "foundation/time/device_clock.h"
#include "foundation/time/server_time.h"
#include "model/chat/chats_manager.h"
#include "model/context/analytics.h"
#include "model/context/make_player_port.h"
#include "model/events/user_event_points.h"
#include "model/offers/user_timelines.h"
#include "model/profile/player_faction.h"
#include "net/actions/online_battle_host.h"
#include "net/actions/online_home_actions.h"
#include "net/actions/online_player_actions.h"
#include "net/client/vorn_network.h"
#include "net/commands/battle/offline_attack.h"
#include "net/commands/home/resource_commands.h"
#include "net/commands/raids/raid_token_commands.h"
#include "net/commands/rewards/mocked_rewards.h"
#include "sim/home/home_base.h"
#include "system/machine.h"

namespace vorn {
namespace {

constexpr double kSecondsUntilSaved = 5;  // what is done meanwhile is written together

// A profile from before the device's clock was set back goes on from its last moment. By how much
// that is ahead of the clock stays, or no time would pass while the game is closed.
void KeepClockLag(ScopedPrefs device) {
  constexpr std::string_view kKey = "OfflineClockLag";
  ServerTime& time = ServerTime::Instance();
  // The profile isn't ahead of the clock, so an older lag no longer applies.
  if (time.ServerTimeMsOffset() <= 0) return device.DeleteKey(kKey);
  // Say the profile was 2 h ahead when it was opened, was saved at once, and the game stayed
  // closed for 1 h. The offset is now 1 h and the stored lag 2 h; taking the larger one makes that
  // hour count.
  const int64_t lag = std::max(time.ServerTimeMsOffset(), device.Get(kKey, int64_t{0}));
  time.SetCurrentTime(DateTimeToUnixMs(DeviceClock::Now()) + lag);
  device.Set(kKey, lag);
  device.Save();
}

}  // namespace

// Members are built in the order of their declaration. The client gets this object when the ports,
// the context and the host exist, but subscriptions_ and routines don't, so its constructor must
// not use those.
OnlineState::OnlineState(ClientProcess& process)
    : process_(process),
      context_(process.config.gameHandle.Data(), process.tunables),
      host_(context_),
      network_(std::make_unique<VornNetwork>(*this)),
      routines(process.machine.routines) {
  DescribeDevice();
  Listen();
  context_.ports.actions = std::make_unique<OnlinePlayerActions>(*this);
  host_.SetHome(std::make_unique<OnlineHomeActions>(*this));
  host_.SetBattle(std::make_unique<OnlineBattleHost>(*this));
  InstallHomeBases(host_);
  process_.config.player = MakePlayerPort(context_);
  // Set by hand once, because the subscription in Listen hears only of later changes.
  context_.SetLive(Live().Data());
}

// The process lives on, and its config holds a player port made from context_. It is cleared
// before context_ goes, but after Stop, so that the last save still finds it.
OnlineState::~OnlineState() {
  Stop();
  process_.config.player = {};
}

void OnlineState::DescribeDevice() {
  AppConfig& app = process_.app;
  DeviceFacts& device = context_.device;
  device.appVersion = app.appVersion;
  device.country = GetLocaleCode(Settings().country.Get());
  device.platform = config::DevicePlatform::Android;
  // Both resolvers refer to the process's AppConfig, which must therefore outlive the session.
  device.resolve = [&app](const auto& entries) { return Resolve(entries, false, app); };
  device.resolveSeconds = [&app](const auto& entries) { return Resolve(entries, 0, app); };
  // The store is opened under the name selected at this moment; selecting another server doesn't
  // move it.
  device.userStore.emplace(process_.machine.persistentData, app.Selected().name);
  context_.skipBuildingRequirements = Settings().skipReqs;
}

void OnlineState::Listen() {
  // The subscriptions end before the client, the profile and the context do, so no handler runs on
  // a member that is already gone.
  const auto on = [this](auto& event, auto handler) {
    subscriptions_.push_back(event.Subscribe(std::move(handler)));
  };
  on(Errors().restartComing, [this] { routines.StopAll(); });
  on(process_.config.gameHandle.configChanged,
     [this] { context_.SetData(process_.config.gameHandle.Data()); });
  on(Live().configChanged, [this] { context_.SetLive(Live().Data()); });
  on(Settings().country.changed,
     [this](const std::string& country) { context_.device.country = GetLocaleCode(country); });
  on(Settings().screenRecordingEnabled.changed, [this](bool enabled) {
    TrackEvent(context_, enabled ? "recording.enable" : "recording.disable");
  });
  // The event tells of changes only, so the present value is copied first.
  context_.Chat().notificationsEnabled = Settings().chatNotificationBubble.Get();
  on(Settings().chatNotificationBubble.changed,
     [this](bool enabled) { context_.Chat().notificationsEnabled = enabled; });
  on(aboutToPoll, [this] {
    if (user_) user_->OnPrePollNotification();
  });
  on(context_.events.userFilled, [this](const model::PlayerTO& player) {
    // Set either way: a player without this level, or without a profile, switches debug logging
    // off again.
    Settings().debugLogLevel.Set(player.profile &&
                                 player.profile->logLevel == model::LogLevel::Log_Debug);
    Settings().SetLastFaction(GetUserFaction(context_));
    if (!Mocked()) context_.Chat().RememberIn(Settings().environmentPrefs);
  });
}

// ---- Commands ----

VornServiceResult OnlineState::Enqueue(ReqRepType type, const BuildRequest& build,
                                       CommandHandlers handlers) {
  const auto command = MakeCommand(VornServiceCommand::Kind::Audit, type, std::move(handlers));
  network_->Enqueue(command, build);
  // `build` has run inside the call above, so the request is filled when it is read here. Execute
  // relies on the same order.
  KeepMocked(command->Req());
  return VornServiceResult(command);
}

VornServiceResult OnlineState::Execute(ReqRepType type, const BuildRequest& build,
                                       CommandHandlers handlers) {
  const auto command = MakeCommand(VornServiceCommand::Kind::RemoteCall, type, std::move(handlers));
  network_->Execute(command, build);
  KeepMocked(command->Req());
  return VornServiceResult(command);
}

std::shared_ptr<VornServiceCommand> OnlineState::MakeCommand(VornServiceCommand::Kind kind,
                                                             ReqRepType type,
                                                             CommandHandlers handlers) {
  // Taken before `handlers` is moved from: the order in which arguments are evaluated isn't fixed,
  // so asking within the call could read a moved-from value. The command becomes the curtain's
  // owner.
  auto curtain = handlers.curtain ? ports.showQuickLoadCurtain() : nullptr;
  return std::make_shared<VornServiceCommand>(kind, type, std::move(handlers), std::move(curtain));
}

void OnlineState::FlushASAP() {
  network_->FlushASAP();
  // A save that is already waiting is brought forward to the next frame. If none waits, nothing
  // has to be written.
  if (save_.IsWaiting()) save_ = context_.delayed.NextFrame([this] { TrySave(); });
}

// In mocked play the device does what the server does otherwise.
void OnlineState::KeepMocked(const VornServiceReq& request) {
  if (!Mocked() || !user_) return;
  // Comes before the check for a waiting save, so that every request is followed, even if it
  // starts no new save.
  FollowOfflineAttack(*user_, request);
  // The delay isn't restarted. Commands at 0, 2 and 4 s are saved together at about 5 s; one at 6
  // s waits until about 11 s.
  if (save_.IsWaiting()) return;
  save_ = context_.delayed.After(kSecondsUntilSaved, [this] { TrySave(); });
}

// ---- What they work with ----

LiveConfigHandle& OnlineState::Live() const {
  return process_.config.liveHandle;
}

UserProfile& OnlineState::User() const {
  if (!user_) throw std::logic_error("The session has no profile yet");
  return *user_;
}

bool OnlineState::Mocked() const {
  return Settings().mockedComms.Get();
}

bool OnlineState::OnlineAndReady() const {
  return network_->IsOnline() && assetLoginFinished && commsLoginFinished;
}

// ---- Beginning ----

UserProfile& OnlineState::CreateProfile() {
  if (user_) throw std::logic_error("Session was already logged in.");
  user_ = std::make_unique<UserProfile>(context_);
  // The context borrows the pointer. user_ is set once and is destroyed before the context.
  context_.user = user_.get();
  return *user_;
}

void OnlineState::StartPlayingMocked(const config::PrototypeConfig* prototype) {
  Logger::InfoCh(LogChannels::Config, "StartPlayingOffline environment",
                 process_.app.Environment());
  Settings().mockedComms.Set(true);
  // Set before the profile is loaded, as TrySave decides by it whether the profile may be written.
  isPrototype_ = prototype != nullptr;
  CreateProfile().Load(/*canCreateNew=*/true, prototype);
  // Must follow Load, since it compares the loaded profile's time with the device's clock.
  KeepClockLag(Settings().environmentPrefs);
  subscriptions_.push_back(GrantWhatIsLeftOut(*user_));
}

// ---- Running ----

void OnlineState::Update() {
  if (stopped_) return;
  network_->Update();
  // Runs the delayed calls, waiting saves among them. Like the client, they go on during a battle.
  context_.delayed.Advance(process_.machine.clock.DeltaTime());
  // Timelines and event points need a filled profile, and they stand still during a battle.
  if (!user_ || !user_->IsFilled() || ports.atBattle()) return;

  user_->Timelines().TickTimelines();
  user_->EventPoints().Update();
}

void OnlineState::FixedUpdate() {
  // A request that fails would end the battle. What has grown back meanwhile is there afterwards.
  if (stopped_ || ports.atBattle()) return;
  HarvestStonesCommand::TryCreateAndEnqueue(*this);
  HarvestRaidTokensCommand::TryCreateAndEnqueue(*this);
}

void OnlineState::Pause() {
  if (!stopped_) context_.delayed.Advance(0);  // what would be queued in a frame that may not come
  // Follows the delayed calls, so that what they changed is saved too.
  TrySave();
  network_->Pause();
}

void OnlineState::Resume() {
  if (!stopped_) network_->Resume();
}

FrameRoutine OnlineState::DrainQueue() {
  context_.delayed.Advance(0);  // the player's switches are queued in the frame after they were set
  const FrameClock& clock = process_.machine.clock;
  // Unscaled time, so that a slowed or halted game doesn't stretch the wait.
  const double deadline = clock.UnscaledTime() + 5;
  while (network_->HasToSend() && network_->IsOnline() && clock.UnscaledTime() < deadline) {
    // Repeated in each frame, for what has been queued since the last one.
    FlushASAP();
    co_await NextFrame();
  }
}

void OnlineState::Stop() {
  // The destructor calls this again after an explicit Stop; the second call does nothing.
  if (std::exchange(stopped_, true)) return;
  network_->StopForDestroy();
  TrySave();
  routines.StopAll();
}

// Online it is the server that keeps the player. A prototype would take his place.
void OnlineState::TrySave() {
  if (user_ && Mocked() && !isPrototype_) user_->Save();
}

}  // namespace vorn
