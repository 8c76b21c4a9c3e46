/*
 * Names the sources of the five config databases and builds their handles into the one shared
 * Config. Two helpers work beside it: a digest over the packaged files, and the choice of a new
 * player's starting village.
 */
#include "config/access/config.h"

#include "config/features/game_features.h"
#include "foundation/logging/logger.h"
#include "records/net/base_ops.h"
#include "system/digest/md5.h"

namespace vorn {
namespace {

using CMSType = commands::ReqGetCMS::CMSType;

constexpr ConfigSource kGame = {"GameConfig", "gameconfig", uint32_t(CMSType::GameConfig)};
constexpr ConfigSource kLang = {"LangConfig", "langconfig", uint32_t(CMSType::LangConfig)};
constexpr ConfigSource kNews = {"NewsConfig", "NewsConfig", uint32_t(CMSType::NewsConfig)};
constexpr ConfigSource kAssetBundles = {"AssetBundlesConfig", "AssetBundlesConfig",
                                        uint32_t(CMSType::AssetBundlesConfig)};
// Without the cache, this database is neither read from nor saved to the cache folder.
constexpr ConfigSource kLive = {"liveconfig", "liveconfig", uint32_t(CMSType::LiveConfig),
                                /*cached=*/false};

}  // namespace

// The news and live handles take the game handle, and the live one also the flags and the player,
// so those members must be declared before them.
Config::Config(const ConfigFolders& folders, bool dropsCached)
    : clientFeatures([this](const auto& requirement) { return player.passes(requirement); }),
      gameHandle(folders, kGame),
      langHandle(folders, kLang),
      newsHandle(folders, kNews, &gameHandle),
      assetBundlesHandle(folders, kAssetBundles),
      liveHandle(folders, kLive, gameHandle, clientFeatures, player) {
  // Handles prefer a cached file when they load, so the files must go before instance_ lets others
  // ask for data.
  if (dropsCached) {
    for (ConfigHandleBase* handle : std::initializer_list<ConfigHandleBase*>{
             &gameHandle, &langHandle, &newsHandle, &assetBundlesHandle}) {
      handle->DeleteCached();
    }
  }
  instance_ = this;
}

// The order of the sources is part of the digest. A missing file adds nothing.
std::string DigestPackagedConfigs(const Folder& packaged) {
  std::string bytes;
  for (const ConfigSource& source : {kGame, kLang, kNews, kAssetBundles, kLive}) {
    bytes += packaged.Read(source.resource).value_or("");
  }
  return Md5Hex(bytes);
}

std::string GetDefaultVillageId(const GameData& data, const GameFeatures& tunables,
                                bool mockedComms) {
  const auto villageOf = [](auto group) { return "start-" + std::to_string(group) + "-a"; };
  std::string id = villageOf(data.Globals().abTestTrackerTutorialGroup);
  const int32_t group = tunables.Features_OverrideTutorialGroup;
  // The override needs mocked play, a positive group and an existing level: group 3 gives
  // "start-3-a", and if there is no such level the id from the globals stays.
  if (mockedComms && group > 0 && data.GetCampaignLevelById(villageOf(group))) {
    id = villageOf(group);
  }
  Logger::InfoCh(LogChannels::Config, "Starting village: " + id);
  return id;
}

}  // namespace vorn
