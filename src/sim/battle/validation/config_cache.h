// The game configs that requests name by URL. Each is fetched once, and then shared by all threads.
#pragma once

#include <condition_variable>
#include <cstddef>
#include <list>
#include <memory>
#include <mutex>
#include <set>
#include <string>
#include <utility>

#include "sim/battle/validation/system_log.h"
#include "sim/battle/validation/validation_limits.h"
#include "system/network/http_get.h"

namespace vorn {

class GameData;

class ConfigCache {
 public:
  // Requests may name any number of URLs. Beyond so many, or beyond the limit on their bytes, the
  // config that was used longest ago makes room.
  static constexpr size_t kCapacity = 8;

  ConfigCache(const ValidationLimits& limits, HttpLimits download, SystemLog log)
      : limits_(limits), download_(download), log_(std::move(log)) {}

  // Shared because it may leave the cache while a battle is played by it. During a download those
  // wait who want the same one. Throws ValidatorException.
  std::shared_ptr<const GameData> GetConfigFromUrl(const std::string& url);

 private:
  struct Entry {
    std::string url;
    std::shared_ptr<const GameData> data;
    size_t bytes = 0;  // of memory
  };

  Entry DownloadConfig(const std::string& url) const;
  void Keep(Entry entry);

  const ValidationLimits limits_;
  const HttpLimits download_;
  const SystemLog log_;
  std::mutex mutex_;  // guards what follows
  std::condition_variable downloaded_;
  std::set<std::string> underWay_;  // the URLs of downloads
  std::list<Entry> entries_;        // the one used last comes first
  size_t bytes_ = 0;                // of them all
};

}  // namespace vorn
