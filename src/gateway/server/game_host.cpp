/*
 * Turns a batch into a stored and encoded reply, played by the game config that the batch names.
 * Answer loads the account and the society, Apply runs the chosen edition on both, and one save
 * puts them down together with the reply, from which a repeat is then answered. Editions are built
 * when first needed, from the folder of game configs, and stay for the host's life. The society
 * has no copy here between calls: whoever needs it loads it and saves it again. newest_ must be
 * set before any of this, and the constructor sees to it.
 */
#include "gateway/server/game_host.h"

#include <fmt/format.h>

#include <algorithm>
#include <iterator>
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
  // Only a bare path gets the prefix: "/a.png" becomes the content URL followed by "/a.png", while
  // a full URL or an empty one stays as it is.
  const auto locate = [&](std::string& url) {
    if (url.starts_with('/')) url = contentUrl + url;
  };
  for (newsconfig::NewsFeedStory& story : news.stories) {
    for (newsconfig::NewsFeedStoryItem& item : story.items) {
      locate(item.storyImageUrl);
      locate(item.thumbnailImageUrl);
    }
  }
  // The port is what follows the last colon, so a URL ending in ":8443" turns version "7" into
  // "7-8443". Without a colon rfind gives npos, npos + 1 wraps to 0, and the whole URL is
  // appended.
  news.version += "-" + contentUrl.substr(contentUrl.rfind(':') + 1);
  return news;
}

}  // namespace

struct GameHost::Edition {
  Edition(config::GameConfig config, const gateway::GatewayData& own,
          const liveconfig::LiveConfig& live, GameServicePorts ports)
      : data(std::move(config)), game(data, own, live, std::move(ports)) {}

  // Must stay above `game`, whose constructor reads it: members are initialised in the order of
  // their declaration.
  const GameData data;
  GameService game;
};

GameHost::GameHost(const Folder& resources, Folder storeKeys, Folder gameConfigs,
                   AccountStore& accounts, PublishedConfigs& configs, const std::string& contentUrl,
                   std::function<DateTime()> now, int32_t pace)
    : storeKeys_(std::move(storeKeys)),
      gameConfigs_(std::move(gameConfigs)),
      accounts_(accounts),
      configs_(configs),
      configBaseUrl_(contentUrl + std::string(PublishedConfigs::kBasePath)),
      now_(std::move(now)),
      own_(ReadResource<gateway::GatewayData>(resources, "gatewaydata")),
      live_(ReadResource<liveconfig::LiveConfig>(resources, "liveconfig")) {
  auto game = ReadResource<config::GameConfig>(resources, "gameconfig");
  // Both are hastened before anything is published or an edition is built, so that clients see the
  // same config that the game is played by.
  Hasten(game, pace);
  Hasten(live_, pace);
  configs_.Publish(game);
  configs_.Publish(ReadResource<langconfig::LangConfig>(resources, "langconfig"));
  configs_.Publish(
      LocatePictures(ReadResource<newsconfig::NewsConfig>(resources, "NewsConfig"), contentUrl));
  configs_.Publish(
      ReadResource<assetbundlesconfig::AssetBundlesConfig>(resources, "AssetBundlesConfig"));
  // Sets newest_, which AdvanceLive dereferences, so the two can't change places.
  UseGameConfig(game);
  AdvanceLive();
}

// Defined here because destroying the editions needs the complete type, which the header only
// declares.
GameHost::~GameHost() = default;

// ---- The configs ----

void GameHost::UseGameConfig(const config::GameConfig& game) {
  constexpr size_t kKept = 20;
  // Written first, because FindEdition builds the edition from this file, and because the society
  // mustn't name a version that can't be read after a restart.
  gameConfigs_.WriteDurably(game.version, veskel::ToBytes(game));
  newest_ = FindEdition(game.version);
  gateway::Society society = LoadSociety();
  auto& uses = society.gameConfigs;
  // A restart with the same config keeps the entry and its old time, so the day of grace for the
  // config before it doesn't begin anew.
  if (!uses.empty() && uses.back().version == game.version) return;
  // A config that comes back moves to the end with a new time: A, B and then A again leave B, A.
  // Each version thus stands here once, which the search in ChooseEdition relies on.
  std::erase_if(uses, [&](const auto& each) { return each.version == game.version; });
  uses.push_back({game.version, DateTimeToUnixMs(now_())});
  if (uses.size() > kKept) uses.erase(uses.begin());
  accounts_.Save(society);
}

GameHost::Edition* GameHost::FindEdition(const std::string& version) {
  // An empty version stands for the newest. The pointers given here stay good, since no entry is
  // ever taken out of editions_.
  if (version.empty()) return newest_;
  if (const auto known = editions_.find(version); known != editions_.end()) {
    return known->second.get();
  }
  const std::optional<std::string> bytes = gameConfigs_.Read(version);
  if (!bytes) return nullptr;
  // The callbacks hold `this`, which owns the edition and so outlives it. findGameConfig leads
  // back into FindEdition, and may build a further edition while a game is asking.
  GameServicePorts ports{.now = now_,
                         .forEachAccount = [this](const auto& visit) { accounts_.ForEach(visit); },
                         .getConfig = [this](const auto& request) { return configs_.Get(request); },
                         .findGameConfig =
                             [this](const std::string& other) {
                               const Edition* found = FindEdition(other);
                               return found ? &found->data : nullptr;
                             },
                         .isSignedByStore = std::bind_front(&GameHost::IsSignedByStore, this)};
  auto edition = std::make_unique<Edition>(veskel::FromBytes<config::GameConfig>(*bytes), own_,
                                           live_, std::move(ports));
  return (editions_[version] = std::move(edition)).get();
}

// A client keeps its config until its next login. But whoever never logs in again mustn't buy at
// the old prices for ever.
GameHost::Edition& GameHost::ChooseEdition(const gateway::Society& society,
                                           const commands::BatchReq& batch) {
  constexpr TimeSpan kStillCounts = std::chrono::days(1);
  const auto& uses = society.gameConfigs;
  const auto use = std::ranges::find(uses, batch.cmsVersion, &gateway::GameConfigUse::version);
  // The limit counts from the start of the next config, not of the newest. If B follows A on
  // Tuesday at 10:00, a batch that names A is judged by A until Wednesday at 10:00, and then by
  // the newest, even if that is C by now. The first two tests must come first, as std::next(use)
  // may be read only when there is a next entry.
  if (use == uses.end() || std::next(use) == uses.end() ||
      now_() >= UnixMsToDateTime(std::next(use)->since) + kStillCounts ||
      std::ranges::any_of(batch.requests, IsPartOfLogin)) {
    return *newest_;
  }
  Edition* edition = FindEdition(use->version);
  return edition ? *edition : *newest_;
}

std::string GameHost::PublishLive(liveconfig::LiveConfig live) {
  // Set before the loop, since editions that are built later take their live config from here.
  live_ = std::move(live);
  for (const auto& [version, edition] : editions_) edition->game.PublishLive(live_);
  AdvanceLive();
  // Read after AdvanceLive, so that it is the version of what was published there.
  return newest_->game.Live().version;
}

void GameHost::AdvanceLive() {
  gateway::Society society = LoadSociety();
  newest_->game.AdvanceLive(society);
  // Stored before it is published: if the save throws, no client has been shown a state that the
  // store doesn't have.
  accounts_.Save(society);
  configs_.Publish(newest_->game.Live());
}

std::string GameHost::DescribeLive() const {
  const gateway::Society society = LoadSociety();
  const auto dayOf = [&](const gateway::LiveRound& round) {
    // Counted from 1: at the start the quotient is 0, which is day 1, and 48 hours later it is day
    // 3.
    return (now_() - UnixMsToDateTime(round.start)) / std::chrono::days(1) + 1;
  };
  return fmt::format("Of demo/live.txtpb it is day {} for offers and day {} for events.",
                     dayOf(*society.live->offers), dayOf(*society.live->events));
}

// ---- Batches ----

// Read each time: a store may have its first run while the gateway is serving.
bool GameHost::IsSignedByStore(const std::string& record, const std::string& signature) const {
  // With no key in the folder no receipt counts, as any_of is false for an empty range.
  return std::ranges::any_of(storeKeys_.Names(), [&](const std::string& key) {
    return IsSignedBy(key, record, signature);
  });
}

std::string GameHost::Answer(const commands::BatchReq& batch, const std::string& tokenId) {
  std::optional<StoredAccount> stored = accounts_.Load(batch.authenticationTicket);
  if (!stored) {
    return accounts_.WasReplaced(batch.authenticationTicket)
               ? Refusal(RespStatus::PLAYING_ON_ANOTHER_DEVICE, "The account has logged in again")
               : Refusal(RespStatus::NOT_AUTHORIZED, "The batch has no valid ticket");
  }
  const LastBatch& last = stored->lastBatch;
  // Must come before the check of the id, which would refuse a repeat. If the last batch had id 7
  // and token T, then 7 with T gets the stored reply, 7 with another token or 6 is refused, and 8
  // is applied. An empty reply means that there is none to repeat.
  if (tokenId == last.tokenId && !last.reply.empty()) return last.reply;
  if (batch.id <= last.id) {
    // It has lain in a connection that the client gave up, and has been sent again since.
    return Refusal(RespStatus::SERVER_ERROR, "The batch is older than the last one");
  }

  // A first batch makes the account, which is stored only if that batch succeeds.
  gateway::Account account =
      stored->account ? std::move(*stored->account) : newest_->game.NewAccount(stored->clide);
  gateway::Society society = LoadSociety();
  const commands::BatchResp reply = Apply(account, society, batch);
  // Never goes back, even when the clock does.
  society.servedTime = std::max(society.servedTime, DateTimeToUnixMs(now_()));
  const LastBatch applied{batch.id, tokenId, veskel::ToBytes(reply)};
  // Account, society and reply go into one save: were the reply stored apart, a failure in between
  // could have a repeat applied twice. After any other status nothing is saved, so the changes to
  // both copies are dropped and the same id may come again.
  if (reply.status == RespStatus::OK) accounts_.Save(stored->clide, account, society, &applied);
  return applied.reply;
}

bool GameHost::Give(const std::string& clide, RewardList rewards) {
  std::optional<gateway::Account> account = accounts_.Find(clide);
  if (!account) return false;
  gateway::Society society = LoadSociety();
  // By the newest game, whatever config the player's client has, since there is no batch to choose
  // by.
  newest_->game.Give(*account, society, rewards);
  accounts_.Save(clide, *account, society);
  return true;
}

void GameHost::LetAct(const std::string& clide, commands::VornServiceReq request) {
  gateway::Society society = LoadSociety();
  // Only queued: the request lies in the stored society, with the time at which it was asked for.
  society.plans.push_back(
      {.time = DateTimeToUnixMs(now_()), .clide = clide, .request = std::move(request)});
  accounts_.Save(society);
}

std::optional<model::PlayerTO> GameHost::FindPlayer(const std::string& clide) const {
  std::optional<gateway::Account> account = accounts_.Find(clide);
  if (!account) return std::nullopt;
  gateway::Society society = LoadSociety();
  // Fills in the loaded copy alone, which is given away and not saved.
  ShowMembership(society, *account->player);
  return std::move(*account->player);
}

gateway::Society GameHost::LoadSociety() const {
  std::optional<gateway::Society> stored = accounts_.LoadSociety();
  // A new society comes from the newest game, so newest_ must be set by now. It isn't stored until
  // a caller saves it.
  return stored ? std::move(*stored) : newest_->game.NewSociety();
}

commands::BatchResp GameHost::Apply(gateway::Account& account, gateway::Society& society,
                                    const commands::BatchReq& batch) {
  GameService& game = ChooseEdition(society, batch).game;
  commands::BatchResp reply = game.Apply(account, society, batch);
  // Taken from the game that has answered, which may be an older edition than the newest.
  if (reply.liveConfig) configs_.Publish(game.Live());
  for (commands::VornServiceResp& response : reply.responses) {
    if (!response.respSync) continue;
    // The game isn't given this URL, so each sync gets it here, before the reply is encoded and
    // stored. A repeat therefore carries it too.
    response.respSync->configBaseUrl = configBaseUrl_;
    configs_.NameNewVersions(batch, *response.respSync);
  }
  return reply;
}

std::string GameHost::Refusal(RespStatus status, std::string why) {
  // Logged before `why` is moved into the reply.
  Logger::WarnCh(kServerLog, why);
  commands::BatchResp reply;
  reply.status = status;
  reply.errorMessage = std::move(why);
  return veskel::ToBytes(reply);
}

}  // namespace vorn
