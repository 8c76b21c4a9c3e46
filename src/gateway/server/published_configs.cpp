#include "gateway/server/published_configs.h"

#include <fmt/format.h>

#include "records/record.h"
#include "system/compression/gzip.h"

namespace vorn {
namespace {

std::string ConfigPath(commands::ReqGetCMS::CMSType type, std::string_view version) {
  return fmt::format("{}/{}/active/{}.gz", PublishedConfigs::kBasePath, Name(type), version);
}

}  // namespace

void PublishedConfigs::Publish(const config::GameConfig& game) {
  Add(ConfigType::GameConfig, game.version, veskel::ToBytes(game));
}

void PublishedConfigs::Publish(const langconfig::LangConfig& lang) {
  Add(ConfigType::LangConfig, lang.version, veskel::ToBytes(lang));
}

void PublishedConfigs::Publish(const liveconfig::LiveConfig& live) {
  Add(ConfigType::LiveConfig, live.version, veskel::ToBytes(live));
}

void PublishedConfigs::Publish(const newsconfig::NewsConfig& news) {
  Add(ConfigType::NewsConfig, news.version, veskel::ToBytes(news));
}

void PublishedConfigs::Publish(const assetbundlesconfig::AssetBundlesConfig& bundles) {
  Add(ConfigType::AssetBundlesConfig, bundles.version, veskel::ToBytes(bundles));
}

void PublishedConfigs::Add(ConfigType type, const std::string& version, std::string_view bytes) {
  const std::lock_guard lock(mutex_);
  files_[ConfigPath(type, version)] = Gzip(bytes);
  newest_[type] = version;
}

std::optional<std::string> PublishedConfigs::FindFile(const std::string& path) const {
  const std::lock_guard lock(mutex_);
  const auto file = files_.find(path);
  return file == files_.end() ? std::nullopt : std::optional(file->second);
}

commands::RespGetCMS PublishedConfigs::Get(const commands::ReqGetCMS& request) const {
  commands::RespGetCMS reply;
  std::string file = FindFile(ConfigPath(request.configType, request.version)).value_or("");
  switch (request.configType) {
    case ConfigType::GameConfig:
      reply.gameConfigCompressedBytes = std::move(file);
      break;
    case ConfigType::LangConfig:
      reply.langConfigCompressedBytes = std::move(file);
      break;
    case ConfigType::LiveConfig:
      reply.liveConfigCompressedBytes = std::move(file);
      break;
    case ConfigType::NewsConfig:
      reply.newsConfigCompressedBytes = std::move(file);
      break;
    case ConfigType::AssetBundlesConfig:
      reply.assetBundlesConfigCompressedBytes = std::move(file);
      break;
  }
  return reply;
}

void PublishedConfigs::NameNewVersions(const commands::BatchReq& batch,
                                       commands::RespSync& sync) const {
  const std::lock_guard lock(mutex_);
  const auto unless = [&](const std::string& had, ConfigType type) {
    return newest_.at(type) == had ? std::string() : newest_.at(type);
  };
  sync.gameConfigVersion = unless(batch.cmsVersion, ConfigType::GameConfig);
  sync.langConfigVersion = unless(batch.cmsLangVersion, ConfigType::LangConfig);
  sync.newsConfigVersion = unless(batch.cmsNewsVersion, ConfigType::NewsConfig);
  sync.assetBundlesConfigVersion =
      unless(batch.cmsAssetBundlesVersion, ConfigType::AssetBundlesConfig);
}

}  // namespace vorn
