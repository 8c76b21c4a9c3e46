#include "gateway/server/game_host.h"

#include <algorithm>

#include <utility>

#include "config/game_data.h"
#include "gateway/game/society/alliances.h"
#include "gateway/server/account_store.h"
#include "gateway/server/pace.h"
#include "gateway/server/published_configs.h"
#include "gateway/server/server_log.h"
#include "records/config/bundles.h"
#include "records/config/lang.h"
#include "records/config/news.h"
#include "records/record.h"
#include "system/digest/signing_key.h"

namespace vorn {
namespace {

using commands::RespStatus;

template <class Record>
Record ReadResource(const Folder& resources, std::string_view name) {
  return veskel::FromBytes<Record>(resources.ReadRequired(name));
}

// Pictures that it names by their path alone are on the content server. A client that has seen them
// elsewhere, such as on another port, is to fetch the news again.
newsconfig::NewsConfig LocatePictures(newsconfig::NewsConfig news, const std::string& contentUrl) {
  const auto locate = [&](std::string& url) {
    if (url.starts_with('/')) url = contentUrl + url;
  };
  for (newsconfig::NewsFeedStory& story : news.stories) {
    for (newsconfig::NewsFeedStoryItem& item : story.items) {
      locate(item.storyImageUrl);
      locate(item.thumbnailImageUrl);
    }
  }
  news.version += "-" + contentUrl.substr(contentUrl.rfind(':') + 1);
  return news;
}

}  // namespace

GameHost::GameHost(const Folder& resources, Folder storeKeys, AccountStore& accounts,
                   PublishedConfigs& configs, const std::string& contentUrl,
                   std::function<DateTime()> now, int32_t pace)
    : storeKeys_(std::move(storeKeys)),
      accounts_(accounts),
      configs_(configs),
      configBaseUrl_(contentUrl + std::string(PublishedConfigs::kBasePath)),
      now_(std::move(now)),
      own_(ReadResource<gateway::GatewayData>(resources, "gatewaydata")),
      live_(ReadResource<liveconfig::LiveConfig>(resources, "liveconfig")) {
  auto game = ReadResource<config::GameConfig>(resources, "gameconfig");
  Hasten(game, pace);
  Hasten(live_, pace);
  configs_.Publish(game);
  configs_.Publish(ReadResource<langconfig::LangConfig>(resources, "langconfig"));
  configs_.Publish(
      LocatePictures(ReadResource<newsconfig::NewsConfig>(resources, "NewsConfig"), contentUrl));
  configs_.Publish(
      ReadResource<assetbundlesconfig::AssetBundlesConfig>(resources, "AssetBundlesConfig"));
  const std::optional<gateway::Society> society = accounts_.LoadSociety();
  if (society && society->liveSince > 0) liveSince_ = UnixMsToDateTime(society->liveSince);
  UseGameConfig(std::move(game));
  liveSince_ = game_->LiveSince();
}

GameHost::~GameHost() = default;

void GameHost::UseGameConfig(config::GameConfig game) {
  auto data = std::make_unique<GameData>(std::move(game));
  game_.reset();
  data_ = std::move(data);
  game_.emplace(
      *data_, own_, live_,
      GameServicePorts{.now = now_,
                       .forEachAccount = [this](const auto& visit) { accounts_.ForEach(visit); },
                       .getConfig = [this](const auto& request) { return configs_.Get(request); },
                       .isSignedByStore = std::bind_front(&GameHost::IsSignedByStore, this)},
      liveSince_);
  configs_.Publish(game_->Live());
}

// Read each time: a store may have its first run while the gateway is serving.
bool GameHost::IsSignedByStore(const std::string& record, const std::string& signature) const {
  return std::ranges::any_of(storeKeys_.Names(), [&](const std::string& key) {
    return IsSignedBy(key, record, signature);
  });
}

std::string GameHost::PublishLive(liveconfig::LiveConfig live) {
  live_ = std::move(live);
  game_->PublishLive(live_);
  liveSince_ = game_->LiveSince();
  configs_.Publish(game_->Live());
  return game_->Live().version;
}

std::string GameHost::Answer(const commands::BatchReq& batch, const std::string& tokenId) {
  std::optional<StoredAccount> stored = accounts_.Load(batch.authenticationTicket);
  if (!stored) {
    return accounts_.WasReplaced(batch.authenticationTicket)
               ? Refusal(RespStatus::PLAYING_ON_ANOTHER_DEVICE, "The account has logged in again")
               : Refusal(RespStatus::NOT_AUTHORIZED, "The batch has no valid ticket");
  }
  const LastBatch& last = stored->lastBatch;
  if (batch.id <= last.id) {
    if (batch.id == last.id && tokenId == last.tokenId && !last.reply.empty()) return last.reply;
    // It has lain in a connection that the client gave up, and has been sent again since.
    return Refusal(RespStatus::SERVER_ERROR, "The batch is older than the last one");
  }

  gateway::Account account =
      stored->account ? std::move(*stored->account) : game_->NewAccount(stored->clide);
  gateway::Society society = LoadSociety();
  const commands::BatchResp reply = Apply(account, society, batch);
  const LastBatch applied{batch.id, tokenId, veskel::ToBytes(reply)};
  if (reply.status == RespStatus::OK) accounts_.Save(stored->clide, account, society, &applied);
  return applied.reply;
}

bool GameHost::Give(const std::string& clide, RewardList rewards) {
  std::optional<gateway::Account> account = accounts_.Find(clide);
  if (!account) return false;
  gateway::Society society = LoadSociety();
  game_->Give(*account, society, rewards);
  accounts_.Save(clide, *account, society);
  return true;
}

void GameHost::LetAct(const std::string& clide, commands::VornServiceReq request) {
  gateway::Society society = LoadSociety();
  society.plans.push_back(
      {.time = DateTimeToUnixMs(now_()), .clide = clide, .request = std::move(request)});
  accounts_.Save(society);
}

std::optional<model::PlayerTO> GameHost::FindPlayer(const std::string& clide) const {
  std::optional<gateway::Account> account = accounts_.Find(clide);
  if (!account) return std::nullopt;
  gateway::Society society = LoadSociety();
  ShowMembership(society, *account->player);
  return std::move(*account->player);
}

gateway::Society GameHost::LoadSociety() const {
  std::optional<gateway::Society> stored = accounts_.LoadSociety();
  return stored ? std::move(*stored) : game_->NewSociety();
}

commands::BatchResp GameHost::Apply(gateway::Account& account, gateway::Society& society,
                                    const commands::BatchReq& batch) {
  const std::string liveVersion = game_->Live().version;
  commands::BatchResp reply = game_->Apply(account, society, batch);
  if (game_->Live().version != liveVersion) configs_.Publish(game_->Live());
  for (commands::VornServiceResp& response : reply.responses) {
    if (!response.respSync) continue;
    response.respSync->configBaseUrl = configBaseUrl_;
    configs_.NameNewVersions(batch, *response.respSync);
  }
  return reply;
}

std::string GameHost::Refusal(RespStatus status, std::string why) {
  Logger::WarnCh(kServerLog, why);
  commands::BatchResp reply;
  reply.status = status;
  reply.errorMessage = std::move(why);
  return veskel::ToBytes(reply);
}

}  // namespace vorn
