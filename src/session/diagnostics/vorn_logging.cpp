/*
 * Passes log entries from whichever thread writes them to one of two remote loggers, which decide
 * by a shared strategy what is sent. A global relay stands between the log and the loggers,
 * because the log needs a handler before the loggers exist and after they are gone. Init builds
 * both loggers, has them serviced in each frame's input phase, and then points the relay at one of
 * them. The functions that add fields describe the build, player, time, device and network, and
 * have to cope with a session or config that isn't there yet.
 */
#include "session/diagnostics/vorn_logging.h"

#include <atomic>
#include <thread>

#include "engine/drawing/drawing.h"
#include "foundation/collections/lists.h"
#include "foundation/time/device_clock.h"
#include "foundation/time/server_time.h"
#include "net/client/vorn_network.h"
#include "session/client.h"
#include "session/diagnostics/device_description.h"
#include "session/session.h"
#include "system/remote_log/date_text.h"
#include "system/remote_log/logstash_logger.h"

namespace vorn {
namespace {

// Forwards entries to a target that can be swapped while other threads are logging. Without a
// target the entries are dropped.
class LogRelay : public ILogHandler {
 public:
  void HandleLog(int64_t entryIndex, const LogEntry& entry) override {
    // The count must rise before the target is read. SetTarget does the reverse, storing first and
    // then reading the count, so a thread is either counted there or already sees the new target.
    ++calls_;
    if (ILogHandler* target = target_) target->HandleLog(entryIndex, entry);
    --calls_;
  }
  // When it returns, no thread is in the former target any more.
  void SetTarget(ILogHandler* target) {
    // Must not be called from inside a target's HandleLog: that call would be counted itself, and
    // the wait would not end.
    target_ = target;
    while (calls_ > 0) std::this_thread::yield();
  }

 private:
  std::atomic<ILogHandler*> target_ = nullptr;
  std::atomic<int> calls_ = 0;
};
LogRelay theRelay;

// Discards what it gets, so that both loggers can exist and be called in the same way when the app
// config names no host.
struct NoCollector : ILogstashSender {
  void Send(std::string_view, LogFields) override {}
};

// Keeps back the errors that are known to mean nothing.
class QuibLogstashSenderStrategy : public DefaultSenderStrategy {
 public:
  // Without the debug setting, entries below or above Error pass as soon as the default strategy
  // agrees. With it, every level goes through the text checks, but the config's list of ignored
  // codes is not applied.
  bool ShouldSendLog(const LogstashLoggerSettings& settings, const LogEntry& entry) override {
    if (!DefaultSenderStrategy::ShouldSendLog(settings, entry)) return false;
    const bool debugging = Client::Instance().settings.debugLogLevel.Get();
    if (entry.level != LogLevel::Error && !debugging) return true;

    const std::string_view text = entry.message.View();
    const auto holds = [text](std::string_view part) { return text.find(part) != text.npos; };
    const bool offScreen = entry.errorCode >= 990'000'002 && holds("out of view frustum");
    // Such errors are looked up under one shared code: 990000005 with the frustum text counts as
    // 98, so a single 98 in the config's list holds back the whole group.
    const int32_t code = offScreen ? 98 : entry.errorCode;
    if (text.starts_with("Stale touch detected") || holds("invalid seek position")) return false;
    if (!debugging && IsIgnoredErrorCode(code)) return false;
    // Reached only by entries that will be sent, so a held back error doesn't replace the code
    // that LastErrorCode reports.
    lastErrorCode = code;
    return true;
  }

  int32_t lastErrorCode = 0;

 private:
  // Asking a handle without data would load it, and that logs.
  static bool IsIgnoredErrorCode(int32_t code) {
    return Config::Instance().gameHandle.HasData() &&
           Contains(Config::Globals().ignoredErrorCodes, code);
  }
};

void AddVersionFields(LogFields& fields) {
  Client& client = Client::Instance();
  const std::string& environment = client.app.Selected().name;
  fields["environment"] = environment.empty() ? "unknown" : environment;
  // A config that has not been loaded leaves its field out, since asking it for data here could
  // start a load.
  const auto add = [&](const char* name, auto& handle) {
    if (handle.HasData()) fields[name] = handle.Data().version;
  };
  add("cmsVersion", client.config.gameHandle);
  add("langVersion", client.config.langHandle);
  add("assetbundlesVersion", client.config.assetBundlesHandle);
  fields["clientVersion"] = client.app.appVersion;
}

void AddPlayerFields(LogFields& fields) {
  fields["sessionStatus"] = Session::HasProfile() ? "has profile"
                            : Session::Find()     ? "no profile"
                                                  : "no session";
  // User() throws without a player, so the fields below need this return.
  if (!Session::HasProfile()) return;
  fields["clide"] = User().clide;
  fields["name"] = User().Name();
  fields["castleLevel"] = std::to_string(User().CastleLevel());
  for (const config::Resource& stored : User().resources.List()) {
    fields["resource" + std::string(Name(stored.type))] = std::to_string(stored.amount);
  }
}

void AddTimeAndDeviceFields(LogFields& fields) {
  fields["clientDate"] = LocalDateText(DeviceClock::Now());
  fields["clientUtcDate"] = UtcDateText(DeviceClock::Now());
  fields["clientServerTime"] = UtcDateText(ServerTime::Instance().GetCurrentTime());
  fields["clientServerTimeOffset"] = std::to_string(ServerTime::Instance().ServerTimeMsOffset());

  const DeviceDescription device = DeviceDescription::Read();
  fields["deviceType"] = device.type;
  fields["deviceModel"] = device.model;
  fields["deviceName"] = device.name;
  fields["deviceOS"] = device.os;
  fields["devicePlatform"] = device.platform;
  fields["processorType"] = device.processorType;
  fields["graphicsDeviceName"] = device.graphicsName;
  fields["graphicsDeviceVendor"] = device.graphicsVendor;
  fields["systemMemorySize"] = std::to_string(device.memoryMb);
}

}  // namespace

// The order of the members matters, as they are destroyed from the last to the first: the frame
// subscription goes before the loggers it calls, and the loggers go before the strategy and
// settings they were made with.
struct VornLogging::Loggers {
  QuibLogstashSenderStrategy strategy;
  LogstashLoggerSettings debugSettings, releaseSettings;
  std::optional<LogstashLogger> debug, release;
  Subscription onFrame;
};

VornLogging::VornLogging() {
  Service<Drawing>();  // records ask these two, so they must end after this one
  Session::Find();
}

VornLogging::~VornLogging() {
  // Has to happen before loggers_ is destroyed, which follows this body. SetTarget waits until no
  // thread is still inside a logger.
  if (loggers_) theRelay.SetTarget(nullptr);
}

ILogHandler& VornLogging::Relay() {
  return theRelay;
}

void VornLogging::Init() {
  if (loggers_) return;
  Client& client = Client::Instance();
  Loggers& made = *(loggers_ = std::make_unique<Loggers>());
  made.strategy.SetChannelMinSendLevel(std::string(LogChannels::Health), LogLevel::Log);

  LogstashLoggerSettings &release = made.releaseSettings, &debug = made.debugSettings;
  release.host = client.app.logstashServerHostname;
  release.port = release.host == "localhost" ? localCollectorPort : release.tlsPort;
  release.autoExtractExtraParameters = true;
  release.extraFieldsPopulator = [this](LogFields& fields) { AddLogstashExtraFields(fields); };
  // Copied at this point on purpose of order: the settings above hold for both loggers, those
  // below for one. The history length is set after the copy, so the debug logger keeps its
  // default.
  debug = release;
  debug.collaterConfig.reset();
  debug.minErrorLevel = LogLevel::Info;
  debug.logSendInterval = {};
  release.logHistoryLength = 100;

  // The first is the Instance, which takes the records that are sent directly.
  if (release.host.empty()) {
    made.debug.emplace(debug, made.strategy, std::make_unique<NoCollector>());
    made.release.emplace(release, made.strategy, std::make_unique<NoCollector>());
  } else {
    const Folder spool = client.machine.persistentData.Below("LogstashSender");
    made.debug.emplace(debug, made.strategy, std::make_unique<StreamingLogstashSender>(debug));
    made.release.emplace(release, made.strategy, std::make_unique<LogstashSender>(release, spool));
  }
  // The callback dereferences both optionals, so it is subscribed after both are filled. It may
  // keep a reference to the loggers because the subscription is stored among them.
  made.onFrame = Scene::Current().phases.input.Subscribe([&made] {
    made.debug->Service();
    made.release->Service();
  });
  // Comes last, because from here on other threads may enter the logger. The setting is read once
  // for this choice; changing it later alters what the strategy lets through, but not which logger
  // gets the entries.
  theRelay.SetTarget(client.settings.debugLogLevel.Get() ? &*made.debug : &*made.release);
}

void VornLogging::SetLastBattleId(const std::string& battleId) {
  if (!battleId.empty()) lastBattleId_ = battleId;
}

int32_t VornLogging::LastErrorCode() const {
  return loggers_ ? loggers_->strategy.lastErrorCode : 0;
}

void VornLogging::AddLogstashExtraFields(LogFields& fields) const {
  AddVersionFields(fields);
  AddPlayerFields(fields);
  AddTimeAndDeviceFields(fields);
  // Entries can be logged while there is no session, so its parts are added only if one is found.
  Session* session = Session::Find();
  if (session) fields["clientContext"] = session->Context().GetContextTrackingString();
  if (!lastBattleId_.empty()) fields["lastBattleId"] = lastBattleId_;
  if (session) {
    session->Online().Network().AddLogFields(fields);
  } else {
    fields["networkStatus"] = "Error: no session";
  }
}

}  // namespace vorn
