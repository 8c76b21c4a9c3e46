// A client's config over two empty folders, as on a fresh device.
#pragma once

#include "config/access/config.h"
#include "records/record.h"
#include "system/files/temporary_folder.h"

namespace vorn {

struct ConfigFixture {
  TemporaryFolder cache;
  TemporaryFolder packaged;

  Config Start(bool appVersionChanged = false) {
    return Config({cache, packaged}, appVersionChanged);
  }
};

inline config::GameConfig GameVersion(std::string version) {
  config::GameConfig config;
  config.version = std::move(version);
  return config;
}

}  // namespace vorn
