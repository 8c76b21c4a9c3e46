/*
 * Hands out parsed configs by URL from a list kept in order of use. One mutex guards the list and
 * the set of downloads under way, but is let go during the download itself, so that other URLs can
 * be served meanwhile.
 */
#include "sim/battle/validation/config_cache.h"

#include <algorithm>
#include <exception>
#include <stdexcept>

#include "config/game_data.h"
#include "records/bounded_read.h"
#include "sim/battle/validation/validator_exception.h"

namespace vorn {

std::shared_ptr<const GameData> ConfigCache::GetConfigFromUrl(const std::string& url) {
  std::unique_lock lock(mutex_);
  // If the download that it waited for failed, or its config wasn't kept, a waiting thread finds
  // no entry and downloads for itself.
  downloaded_.wait(lock, [&] { return !underWay_.contains(url); });
  const auto known = std::find_if(entries_.begin(), entries_.end(),
                                  [&](const Entry& entry) { return entry.url == url; });
  if (known != entries_.end()) {
    entries_.splice(entries_.begin(), entries_, known);
    log_("Cached config version {}", known->data->version);
    return known->data;
  }

  underWay_.insert(url);
  const auto end = [&] {
    lock.lock();
    underWay_.erase(url);
    downloaded_.notify_all();
  };
  lock.unlock();
  Entry entry;
  try {
    entry = DownloadConfig(url);
  } catch (...) {
    end();
    throw;
  }
  end();
  // The lock is held again since end(), so a woken thread can't look before the entry is in.
  Keep(entry);
  log_("Downloaded and cached config version {}", entry.data->version);
  return entry.data;
}

void ConfigCache::Keep(Entry entry) {
  bytes_ += entry.bytes;
  entries_.push_front(std::move(entry));
  // A ninth entry pushes out the last one. A config that alone exceeds the byte limit pushes out
  // everything, itself included, yet the caller still gets it, because Keep was given a copy.
  while (entries_.size() > kCapacity || bytes_ > limits_.maxCachedConfigBytes) {
    bytes_ -= entries_.back().bytes;
    entries_.pop_back();
  }
}

ConfigCache::Entry ConfigCache::DownloadConfig(const std::string& url) const {
  const auto refusal = [&](ValidatorStatus status, const std::exception& cause) {
    return ValidatorException(
        status, fmt::format("Unable to download GameConfig from {:.300}: {}", url, cause.what()));
  };
  try {
    log_("Fetching config from {}", url);
    const std::string bytes = HttpGet(url, download_);
    log_("Deserializing config");
    config::GameConfig config;
    const size_t memory = veskel::ReadWithin(config, bytes, limits_.maxDecodedBytes);
    Entry entry{url, std::make_shared<const GameData>(std::move(config)), memory + url.size()};
    log_("Deserialized config");
    return entry;
  } catch (const std::length_error& cause) {
    std::throw_with_nested(refusal(ValidatorStatus::OverLimit, cause));
  } catch (const std::exception& cause) {
    std::throw_with_nested(refusal(ValidatorStatus::ConfigUnavailable, cause));
  }
}

}  // namespace vorn
