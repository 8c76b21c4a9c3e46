// The config databases that a client can fetch, each under its type and version. The newest of a
// type is the one to have; older ones stay for whoever was told of them.
#pragma once

#include <map>
#include <mutex>
#include <optional>
#include <string>
#include <string_view>

#include "records/net/envelope.h"

namespace vorn {

// Any thread may call.
class PublishedConfigs {
 public:
  static constexpr std::string_view kBasePath = "/config";

  // Under the version that it names.
  void Publish(const config::GameConfig& game);
  void Publish(const langconfig::LangConfig& lang);
  void Publish(const liveconfig::LiveConfig& live);
  void Publish(const newsconfig::NewsConfig& news);
  void Publish(const assetbundlesconfig::AssetBundlesConfig& bundles);

  // The gzip file at that path of the content server.
  std::optional<std::string> FindFile(const std::string& path) const;
  // The same file, for a client that could not download it. Empty for an unknown version.
  commands::RespGetCMS Get(const commands::ReqGetCMS& request) const;

  // Only those that differ from the batch's: the client downloads all that are named.
  void NameNewVersions(const commands::BatchReq& batch, commands::RespSync& sync) const;

 private:
  using ConfigType = commands::ReqGetCMS::CMSType;

  void Add(ConfigType type, const std::string& version, std::string_view bytes);

  mutable std::mutex mutex_;
  std::map<ConfigType, std::string> newest_;
  std::map<std::string, std::string> files_;
};

}  // namespace vorn
