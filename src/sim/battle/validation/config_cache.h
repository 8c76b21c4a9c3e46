// The game configs that requests name by URL. Each is fetched once, and then shared by all threads.
#pragma once

#include <cstddef>
#include <list>
#include <memory>
#include <mutex>
#include <string>
#include <utility>

#include "sim/battle/validation/system_log.h"
#include "system/network/http_get.h"

namespace vorn {

class GameData;

class ConfigCache {
 public:
  // Requests may name any number of URLs; the config that was used longest ago makes room.
  static constexpr size_t kCapacity = 8;

  ConfigCache(HttpLimits limits, SystemLog log) : limits_(limits), log_(std::move(log)) {}

  // Shared because it may leave the cache while a battle is played by it. Others wait during a
  // download. Throws ValidatorException.
  std::shared_ptr<const GameData> GetConfigFromUrl(const std::string& url);

 private:
  struct Entry {
    std::string url;
    std::shared_ptr<const GameData> data;
  };

  std::unique_ptr<GameData> DownloadConfig(const std::string& url) const;

  const HttpLimits limits_;
  const SystemLog log_;
  std::mutex mutex_;          // guards what follows
  std::list<Entry> entries_;  // the one used last comes first
};

}  // namespace vorn
