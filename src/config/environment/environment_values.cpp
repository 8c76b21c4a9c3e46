/*
 * Scores how closely a config entry fits the running client.
 */
#include "config/environment/environment_values.h"

namespace vorn {

int MatchesEnv(std::string_view serverEnv, std::string_view clientEnv,
               config::DevicePlatform platform, std::string_view envGroup, AppConfig& app) {
  // Selected comes before Environment because it may replace an unknown server name.
  const auto& selected = app.Selected();
  int score = 1;
  const auto fits = [&score](std::string_view wanted, std::string_view actual) {
    // Empty wishes fit without a point: naming only the server and Android gives 1 + 1 + 1 = 3.
    if (wanted == actual) ++score;
    return wanted == actual || wanted.empty();
  };
  if (!fits(serverEnv, app.Environment()) || !fits(envGroup, selected.group) ||
      !fits(clientEnv, app.defaultEnvironment)) {
    return 0;
  }
  switch (platform) {
    case config::DevicePlatform::UnknownPlatform:
      return score;
    case config::DevicePlatform::Android:
      return score + 1;
    default:
      return 0;
  }
}

}  // namespace vorn
