#include "sim/battle/validation/config_cache.h"

#include <algorithm>
#include <exception>

#include "config/game_data.h"
#include "sim/battle/validation/validator_exception.h"

namespace vorn {

std::shared_ptr<const GameData> ConfigCache::GetConfigFromUrl(const std::string& url) {
  const std::lock_guard lock(mutex_);
  const auto known = std::find_if(entries_.begin(), entries_.end(),
                                  [&](const Entry& entry) { return entry.url == url; });
  if (known != entries_.end()) {
    entries_.splice(entries_.begin(), entries_, known);
    log_("Cached config version {}", known->data->version);
    return known->data;
  }

  std::shared_ptr<const GameData> data = DownloadConfig(url);
  entries_.push_front({url, data});
  if (entries_.size() > kCapacity) entries_.pop_back();
  log_("Downloaded and cached config version {}", data->version);
  return data;
}

std::unique_ptr<GameData> ConfigCache::DownloadConfig(const std::string& url) const {
  try {
    log_("Fetching config from {}", url);
    const std::string bytes = HttpGet(url, limits_);
    log_("Deserializing config");
    std::unique_ptr<GameData> data = GameData::FromBytes(bytes);
    log_("Deserialized config");
    return data;
  } catch (const std::exception& cause) {
    std::throw_with_nested(ValidatorException(
        ValidatorStatus::ConfigUnavailable,
        fmt::format("Unable to download GameConfig from {:.300}: {}", url, cause.what())));
  }
}

}  // namespace vorn
