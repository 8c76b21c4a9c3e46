// What the client has from its start to its end, whichever session runs: the machine, the config,
// the device's settings, the texts and the scene. A program makes one. No assets are mounted yet.
#pragma once

#include <cassert>
#include <filesystem>
#include <string>

#include "config/access/config.h"
#include "config/environment/app_config.h"
#include "config/features/game_features.h"
#include "config/language/translator.h"
#include "config/settings/device_settings.h"
#include "engine/scene/scene.h"
#include "foundation/collections/event.h"
#include "net/client_process.h"
#include "system/device/url_opener.h"
#include "system/machine.h"

namespace vorn {

class Client {
 public:
  explicit Client(std::filesystem::path dataPath,
                  FrameClock::Now now = std::chrono::steady_clock::now);
  ~Client();
  Client(const Client&) = delete;
  Client& operator=(const Client&) = delete;

  static Client& Instance() {
    assert(instance_);
    return *instance_;
  }

  // They end from the last to the first.
  GameFeatures& tunables = GameFeatures::Instance() = {};  // they begin at their defaults
  Machine machine;
  AppConfig app;
  const std::string appEdition;  // the version, and a digest of the config that came with it
  const bool appVersionChanged;  // since the last start; also at the first
  Config config;
  DeviceSettings settings;
  ClientProcess process;
  Translator translator;
  UrlOpener urlOpener;
  Event<const std::string&> urlNotOpened;

  Scene& GetScene() { return *scene_; }

 private:
  static inline Client* instance_ = nullptr;

  std::optional<Scene> scene_;
  Subscription onNewTexts_, onFrame_;
};

inline const GameFeatures& Tunables() {
  return Client::Instance().tunables;
}

}  // namespace vorn
