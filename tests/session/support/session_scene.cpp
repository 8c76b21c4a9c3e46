#include "session/support/session_scene.h"

#include <algorithm>

namespace vorn {

SessionScene::SessionScene(const SessionOptions& options,
                           const std::function<void(Session&)>& connect) {
  ChangeDemoConfig(client.config, options.moreConfig, options.editConfig);
  session = &PlayMocked(options.faction, connect);
  onTracked_ = Online().Context().events.analytics.Subscribe(
      [this](const std::string& name, const AnalyticsParameters& parameters) {
        tracked.push_back({name, parameters});
      });
}

bool SessionScene::Logged(std::string_view part) const {
  return std::ranges::any_of(
      log.Lines(), [part](const std::string& line) { return line.find(part) != line.npos; });
}

}  // namespace vorn
