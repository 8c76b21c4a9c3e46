// What the application package says about itself, and which of its servers the player is on.
#pragma once

#include <cassert>
#include <string>
#include <string_view>

#include "records/config/app.h"
#include "system/files/folder.h"

namespace vorn {

class Preferences;

// The fields are the package's own. The servers in `environments` all have different names; a
// developer may change their addresses until the next Refresh. Main thread only.
class AppConfig : public appconfig::AppConfigProto {
 public:
  // Throws veskel::WireError for a damaged package. The preferences remember the server.
  AppConfig(const Folder& packagedResources, Preferences& preferences);
  ~AppConfig() { instance_ = nullptr; }
  AppConfig(const AppConfig&) = delete;
  AppConfig& operator=(const AppConfig&) = delete;

  // The one that the program made at its start.
  static AppConfig& Instance() {
    assert(instance_);
    return *instance_;
  }

  // Reads the package again.
  void Refresh();

  // What this platform calls itself to the servers.
  const std::string& DeviceType() const { return deviceTypeAndroid; }

  // The name of the player's server. It may be unknown to the package until Selected() is asked.
  const std::string& Environment() const { return environment_; }
  void SetEnvironment(std::string_view name);

  // The player's server. An unknown one gives way to the default, for good; if the package lacks
  // that too, the answer is an empty record.
  const appconfig::EnvironmentConfigProto& Selected();

 private:
  const appconfig::EnvironmentConfigProto* Find(std::string_view name) const;

  static inline AppConfig* instance_ = nullptr;

  const Folder resources_;
  Preferences& preferences_;
  std::string environment_;
};

}  // namespace vorn
