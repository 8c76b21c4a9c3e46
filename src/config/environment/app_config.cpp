/*
 * Loads the package's record into the base class and keeps the player's choice of server by name.
 * The constructor has to call Refresh first, since the default server, used when the preferences
 * hold none, comes from that record. Selected looks the name up on each call, so the choice
 * outlives a Refresh, but a reference it returned earlier may not.
 */
#include "config/environment/app_config.h"

#include <algorithm>

#include "config/complete_record.h"
#include "foundation/logging/logger.h"
#include "system/files/preferences.h"
#include "system/logging/engine_log.h"

namespace vorn {
namespace {

using appconfig::AppConfigProto;
using appconfig::EnvironmentConfigProto;

constexpr std::string_view kResource = "appConfig";
constexpr std::string_view kPreference = "EnvironmentPrefs.environment";

}  // namespace

AppConfig::AppConfig(const Folder& packagedResources, Preferences& preferences)
    : resources_(packagedResources), preferences_(preferences) {
  Refresh();
  environment_ = preferences_.GetString(kPreference, defaultEnvironment);
  instance_ = this;
}

void AppConfig::Refresh() {
  Logger::InfoCh(LogChannels::Config, "AppConfig: loading from baked Proto");
  const auto bytes = resources_.Read(kResource);
  if (!bytes) {
    Logger::WarnCh(LogChannels::Config, "AppConfig: the application has no", kResource);
    return;
  }
  static_cast<AppConfigProto&>(*this) = CompleteFromBytes<AppConfigProto>(*bytes);

  std::vector<EnvironmentConfigProto> named;
  // The list is emptied first, so Find sees only the servers already accepted and the first of
  // each name stays.
  for (EnvironmentConfigProto& environment : std::exchange(environments, {})) {
    if (environment.name.empty()) continue;
    if (Find(environment.name)) {
      WriteEngineLog(EngineLogType::Error,
                     "EnvConfig for " + environment.name + " already in configs list");
      continue;
    }
    environments.push_back(std::move(environment));
  }
}

void AppConfig::SetEnvironment(std::string_view name) {
  environment_ = name;
  // An empty name holds for this run only; the preferences keep the last one.
  if (name.empty()) return;
  preferences_.SetString(kPreference, name);
  preferences_.Save();
}

const EnvironmentConfigProto& AppConfig::Selected() {
  static const EnvironmentConfigProto none;
  // The second condition avoids saving the default again on every call when the package lacks it.
  if (!Find(environment_) && environment_ != defaultEnvironment) {
    SetEnvironment(defaultEnvironment);
  }
  const EnvironmentConfigProto* selected = Find(environment_);
  return selected ? *selected : none;
}

const EnvironmentConfigProto* AppConfig::Find(std::string_view name) const {
  const auto found = std::find_if(environments.begin(), environments.end(),
                                  [name](const auto& each) { return each.name == name; });
  return found == environments.end() ? nullptr : &*found;
}

}  // namespace vorn
