// What the client keeps from one session to the next, for as long as the program runs. It holds no
// pointer into a session.
#pragma once

#include <cstdint>
#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <string>

#include "config/settings/unique_device.h"
#include "foundation/time/date_time.h"
#include "net/client/auth_settings.h"
#include "net/client/error_incidents.h"
#include "net/transport/network.h"
#include "net/transport/network_configuration.h"
#include "records/config/app.h"

namespace vorn {

class AppConfig;
class Config;
class DeviceSettings;
struct GameFeatures;
struct Machine;

class ClientProcess {
 public:
  // All of them outlive it.
  ClientProcess(Machine& onMachine, AppConfig& ofApp, Config& withConfig,
                DeviceSettings& withSettings, const GameFeatures& withTunables);

  Machine& machine;
  AppConfig& app;
  Config& config;
  DeviceSettings& settings;
  const GameFeatures& tunables;

  UniqueDevice device;
  AuthSettings authSettings;
  ErrorIncidents errors;

  // That of the selected server, or of the one to which that has redirected the client.
  NetworkConfiguration& NetworkConfig();
  // Tests put a transport of their own here.
  std::function<std::unique_ptr<INetwork>(NetworkConfiguration&)> makeTransport;

  // For each server, what sessions have left to tell it. It is the UnsentSteps' alone.
  std::map<std::string, std::deque<NetworkCall>> unsent;

  int32_t lastBatchId = 0;
  int32_t nextUserRequestId = 0;
  int64_t lastResponseTimeMs = 0;  // how long a batch took, until the next one has told the server
  DateTime nextUpgradeOfferTime = kMinDateTime;

 private:
  struct Server {
    appconfig::EnvironmentConfigProto environment;  // what the next was made from
    NetworkConfiguration configuration;
  };

  void ApplyGameConfig(NetworkConfiguration& configuration) const;

  std::map<std::string, Server> servers_;
  Subscription onGameConfigChanged_;
};

}  // namespace vorn
