/*
 * Keeps one entry for each environment name and hands out its network configuration by reference,
 * so changes made by callers stay in it. NetworkConfig rebuilds an entry when the selected
 * environment differs from the one it was made from. Retry settings come from the game config,
 * laid over an entry when it is built and over all of them again when that config changes.
 */
#include "net/client_process.h"

#include "config/access/config.h"
#include "config/environment/app_config.h"
#include "config/settings/device_settings.h"
#include "net/client/sending_pace.h"
#include "net/transport/qv_network.h"
#include "records/record.h"
#include "system/machine.h"

namespace vorn {

ClientProcess::ClientProcess(Machine& onMachine, AppConfig& ofApp, Config& withConfig,
                             DeviceSettings& withSettings, const GameFeatures& withTunables)
    : machine(onMachine),
      app(ofApp),
      config(withConfig),
      settings(withSettings),
      tunables(withTunables),
      device(machine.identity, settings),
      authSettings(ScopedPrefs(machine.identity, &app)),
      errors(machine.routines),
      makeTransport([this](NetworkConfiguration& configuration) {
        return std::make_unique<QVNetwork>(configuration, machine.routines);
      }),
      onGameConfigChanged_(config.gameHandle.configChanged.Subscribe([this] {
        // Servers that aren't selected are brought up to date too, since NetworkConfig leaves an
        // unchanged entry as it finds it.
        for (auto& [name, server] : servers_) ApplyGameConfig(server.configuration);
      })) {}

NetworkConfiguration& ClientProcess::NetworkConfig() {
  const appconfig::EnvironmentConfigProto& selected = app.Selected();
  // A map doesn't move its entries, so references handed out earlier stay good when another server
  // is added.
  Server& server = servers_[selected.name];
  // It is new, or a developer has given it another address.
  if (!veskel::Equal(server.environment, selected)) {
    server.environment = selected;
    // This replaces the whole configuration, retry values included, so the game config must be
    // applied again afterwards.
    server.configuration = {
        .host = selected.host, .port = selected.port, .useSsl = selected.useSSL};
    if (!selected.trustStore.empty()) {
      server.configuration.trustStore = machine.persistentData.PathOf("") / selected.trustStore;
    }
    ApplyGameConfig(server.configuration);
  }
  return server.configuration;
}

void ClientProcess::ApplyGameConfig(NetworkConfiguration& configuration) const {
  const GameData& data = config.gameHandle.Data();
  // Without globals the configuration keeps the values it has until the config next changes.
  if (!data.globals) return;
  const SendingPace pace(*data.globals);
  configuration.retryCount = pace.retryCount;
  configuration.retryWaitTime = pace.retryWaitTime;
}

}  // namespace vorn
