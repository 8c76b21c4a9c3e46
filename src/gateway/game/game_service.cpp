/*
 * Runs a client's batch against copies of his account and society, and puts them in place of the
 * originals only if the whole batch went through. Apply brings the live config up to date, links
 * the records to the game config and lets ApplyAll play the requests one by one through
 * Operations; news and the live config are then added to the reply. The constructor prepares the
 * gateway's own players, whom other game code finds through FindOwnPlayer.
 */
#include "gateway/game/game_service.h"

#include <fmt/format.h>

#include <algorithm>
#include <span>
#include <utility>

#include "config/game_data.h"
#include "foundation/collections/lists.h"
#include "foundation/logging/logger.h"
#include "gateway/game/battles/unattended_battle.h"
#include "gateway/game/event_points.h"
#include "gateway/game/live_cycles.h"
#include "gateway/game/operations/operations.h"
#include "gateway/game/request_limits.h"
#include "gateway/game/served_player.h"
#include "gateway/game/society/alliances.h"
#include "gateway/game/society/bots.h"
#include "gateway/game/society/catching_up.h"
#include "gateway/game/society/news.h"
#include "model/rewards/user_records.h"
#include "net/client/refusal.h"
#include "net/client/sending_pace.h"
#include "records/record.h"
#include "sim/home/home_base.h"

namespace vorn {
namespace {

using commands::BatchReq;
using commands::BatchResp;

// The rules may send these in the middle of another command, which they then follow in the batch.
// The snapshots of both are of no moment that there is here.
bool MayInterruptAnother(const VornServiceReq& request) {
  return request.type == ReqRepType::PlayerLevelUp || request.type == ReqRepType::UpgradeTroop;
}

bool ChangesStock(const VornServiceReq& request) {
  return !std::ranges::equal(request.preResources, request.postResources,
                             veskel::Equal<config::Resource>);
}

// Differences are only logged: the account keeps its own amounts, and the request stands.
// Resources that the client doesn't list aren't compared.
void CompareStock(ServedPlayer& player, const VornServiceReq& request) {
  for (const config::Resource& claimed : request.postResources) {
    const int32_t kept = player.User().resources.Get(claimed.type);
    if (kept == claimed.amount) continue;
    Logger::WarnCh(
        kGameLog,
        fmt::format("Stocks differ after {} of {}: {} is {} here and {} at the client",
                    Name(request.type), player.Clide(), Name(claimed.type), kept, claimed.amount));
  }
}

BatchResp Refusal(const ServedPlayer& player, const VornServiceReq& request, std::string_view why) {
  BatchResp reply;
  reply.status = commands::RespStatus::SERVER_ERROR;
  reply.errorMessage = fmt::format("{}: {}", Name(request.type), why);
  Logger::WarnCh(kGameLog, "Refused a batch of", player.Clide(), reply.errorMessage);
  return reply;
}

BatchResp ApplyAll(ServedPlayer& player, std::span<const VornServiceReq> requests, int64_t nowMs) {
  // What has interrupted its last command may be in the next one. A true difference will last.
  const bool isFull = requests.size() >= SendingPace(player.Data().Globals()).batchSize;
  BatchResp reply;
  // The span shrinks from the front, so the search for interrupting requests below sees the
  // current request and those still to come, not those already applied.
  for (; !requests.empty(); requests = requests.subspan(1)) {
    const VornServiceReq& request = requests.front();
    player.nowMs = IsPartOfLogin(request) ? nowMs : request.timestamp;
    try {
      if (request.type == ReqRepType::Sync) FinishUnattended(player);
      CatchUp(player);
      reply.responses.push_back(Operations::All().Apply(player, request));
    } catch (const std::exception& error) {
      // One exception ends the whole batch, and the responses gathered so far are dropped with it.
      // A request that an operation merely declines gets its own response, and the loop goes on.
      return Refusal(player, request, error.what());
    }
    // The client takes back what he had paid for one that is refused.
    if (!isFull && ChangesStock(request) && !WasRefused(reply.responses.back()) &&
        std::ranges::none_of(requests, MayInterruptAnother)) {
      CompareStock(player, request);
    }
  }
  reply.status = commands::RespStatus::OK;
  reply.serverTime = nowMs;
  return reply;
}

// What has its set place keeps it, and so does what the config lacks.
void MirrorBase(config::VillageLayout& base, const GameData& data, const gateway::Neighbour& like) {
  if (data.canvasLayouts.empty()) return;
  const config::CanvasLayoutConfig& ground = data.canvasLayouts.front();
  for (config::LayoutEntity& entity : base.entities) {
    const config::BuildingTemplate* building = data.GetBuildingById(entity.entityId);
    if (!building || Find(ground.setBuildingPositions, [&](const auto& set) {
          return set.upgradePath_id == building->buildingUpgradePath_id;
        })) {
      continue;
    }
    // The position is that of the building's near edge, so its width has to come off too. On
    // ground 40 wide, a building 3 wide at x = 5 moves to 40 - 3 - 5 = 32, which swaps the gaps on
    // its two sides.
    if (like.mirrorsX) entity.x = ground.width - building->width - entity.x;
    if (like.mirrorsY) entity.y = ground.height - building->height - entity.y;
  }
}

// Those who have no client: an opponent as he is, a neighbour with the base of one.
std::vector<model::PlayerTO> ListOwnPlayers(const GameData& data, const gateway::GatewayData& own) {
  std::vector<model::PlayerTO> players;
  for (const gateway::Opponent& opponent : own.opponents) players.push_back(*opponent.player);
  for (const gateway::Neighbour& neighbour : own.neighbours) {
    const auto* like = Find(own.opponents, [&](const gateway::Opponent& opponent) {
      return opponent.player->profile->clide == neighbour.livesLike;
    });
    // `like` leads into own.opponents, not into the list being filled, so it stays valid when that
    // list grows. A neighbour who is like no known opponent starts as an empty player, without a
    // base to mirror.
    model::PlayerTO& player = players.emplace_back(like ? *like->player : model::PlayerTO());
    player.profile = neighbour.profile;
    player.profile.Ensure();
    if (player.villageLayout) MirrorBase(*player.villageLayout, data, neighbour);
  }
  return players;
}

}  // namespace

bool IsPartOfLogin(const VornServiceReq& request) {
  return request.type == ReqRepType::Sync || request.type == ReqRepType::PreSync ||
         request.type == ReqRepType::GetCMS;
}

GameService::GameService(const GameData& data, gateway::GatewayData own,
                         liveconfig::LiveConfig live, GameServicePorts ports)
    : data_(data), own_(std::move(own)), writtenLive_(std::move(live)), ports_(std::move(ports)) {
  // The order matters: ListOwnPlayers reads each opponent's player and profile without checking,
  // so they must exist first, and the loop over alliance members needs ownPlayers_ filled to find
  // anybody.
  for (gateway::Opponent& opponent : own_.opponents) opponent.player.Ensure().profile.Ensure();
  veskel::Link(own_, data_.Root());
  ownPlayers_ = ListOwnPlayers(data_, own_);
  for (gateway::AllianceRecord& alliance : own_.alliances) {
    for (model::AllianceMemberTO& member : alliance.members) {
      if (const model::PlayerTO* player = FindOwnPlayer(member.clide)) {
        UpdateMember(member, *player);
      }
    }
  }
}

gateway::Account GameService::NewAccount(const std::string& clide) const {
  ModelContext context(data_);
  context.now = ports_.now;
  WorldHost host(context);
  InstallHomeBases(host);
  UserProfile user(context);
  context.user = &user;
  // The account is built as a live model and then written out as a record. The context must know
  // the user, and the home bases must be installed, before loading creates the new profile.
  user.Load(/*canCreateNew=*/true);
  user.clide = clide;
  user.registrationTime = DateTimeToUnixMs(context.Now());
  user.profileExtra.stonesHarvestTime = user.registrationTime;
  user.profileExtra.allianceRaidTokenHarvestTime = user.registrationTime;
  user.Records().lastPollTime = user.registrationTime;  // what was said before is the past to him
  return {.player = user.PopulateToTO()};
}

gateway::Society GameService::NewSociety() const {
  // Clients pass over news from before all time.
  return {.lastNewsTime = DateTimeToUnixMs(ports_.now()), .alliances = own_.alliances};
}

const model::PlayerTO* GameService::FindOwnPlayer(std::string_view clide) const {
  return Find(ownPlayers_, [=](const auto& each) { return each.profile->clide == clide; });
}

BatchResp GameService::Apply(gateway::Account& account, gateway::Society& society, BatchReq batch) {
  gateway::Account changed = account;
  gateway::Society around = society;
  // This comes before the linking so that whatever it adds to the society is linked as well. It
  // works on the copy, so a refused batch leaves the caller's society unchanged.
  AdvanceLive(around);
  changed.player.Ensure().profile.Ensure();
  veskel::Link(changed, data_.Root());
  veskel::Link(around, data_.Root());
  const int64_t nowMs = DateTimeToUnixMs(ports_.now());
  LimitRequests(data_, nowMs, batch);
  veskel::Link(batch, data_.Root());

  ServedPlayer player(*this, changed, around);
  player.language = batch.language;
  TranslateAllianceWords(player);
  TakeAcknowledgement(player, batch);
  BatchResp reply = ApplyAll(player, batch.requests, nowMs);
  // Leaves before the copies are moved back, so even the requests that had succeeded before the
  // failure leave no trace in the account.
  if (reply.status != commands::RespStatus::OK) return reply;
  if (std::ranges::none_of(batch.requests, IsPartOfLogin)) {
    AddNews(player, batch, reply);
    // What he did before his connection was lost may come much later.
    const int64_t lastDeed = batch.requests.empty() ? 0 : batch.requests.back().timestamp;
    // The earlier of the two times counts. A last deed at 1000 that arrives at 5000 gives 1000,
    // while a client whose clock says 9000 gets 5000. An empty batch, or one without a time,
    // counts as now.
    player.Store().profile->previousOnlineTime = lastDeed > 0 ? std::min(lastDeed, nowMs) : nowMs;
  }
  player.Store();
  if (batch.cmsLiveConfigVersion != live_.version) reply.liveConfig = LiveConfigFor(player);
  // `player` works on these two copies, so everything that needs him, the live config included,
  // must be done before they are moved away.
  account = std::move(changed);
  society = std::move(around);
  return reply;
}

void GameService::Give(gateway::Account& account, gateway::Society& society,
                       RewardList rewards) const {
  // Unlike Apply, this changes the caller's account and society in place. The clock has to be set
  // by hand, as there is no request to take it from.
  veskel::Link(account, data_.Root());
  ServedPlayer player(*this, account, society);
  player.nowMs = DateTimeToUnixMs(ports_.now());
  Grant(player, rewards, {config::RewardSourceType::Admin, {}});
  player.Store();
}

void GameService::AdvanceLive(gateway::Society& society) {
  const int64_t now = DateTimeToUnixMs(ports_.now());
  // Each round is worked out anew from writtenLive_, which stays as published, so a newly
  // published config takes effect here. A society without a start time counts from now. The result
  // is a fresh record and has to be linked again.
  live_ = vorn::AdvanceLive(society.live.Ensure(), writtenLive_, DataOf({}).version,
                            society.liveSince > 0 ? society.liveSince : now, now);
  veskel::Link(live_, data_.Root());
}

const GameData& GameService::DataOf(const std::string& version) const {
  const GameData* found = ports_.findGameConfig(version);
  // An unknown version falls back to the newest, and if there is none either, to the service's own
  // data. For an empty version the second search would only repeat the first.
  if (!found && !version.empty()) found = ports_.findGameConfig({});
  return found ? *found : data_;
}

}  // namespace vorn
