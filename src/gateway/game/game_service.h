// The game as its server plays it: applies a client's requests to his account, by the same rules as
// the client, and answers them. It knows no connection, no ticket and no storage.
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "foundation/time/date_time.h"
#include "gateway/game/grants.h"
#include "records/config/live.h"
#include "records/gateway/game.h"
#include "records/net/envelope.h"

namespace vorn {

class GameData;

// What the service asks of the server around it.
struct GameServicePorts {
  std::function<DateTime()> now;
  // Shows a copy of every account, for visits, names, leaderboards and replays. Called from inside
  // Apply.
  std::function<void(const std::function<void(gateway::Account&)>&)> forEachAccount =
      [](const auto&) {};
  // Answers GetCMS; without it that is declined.
  std::function<commands::RespGetCMS(const commands::ReqGetCMS&)> getConfig;
  // The game config of that version, for as long as the service lives; null for an unknown one. The
  // empty version is the newest. Without it there is only the service's own.
  std::function<const GameData*(const std::string& version)> findGameConfig = [](const auto&) {
    return nullptr;
  };
  // Whether a store that the server trusts has signed that record of a payment.
  std::function<bool(const std::string& record, const std::string& signature)> isSignedByStore =
      [](const auto&, const auto&) { return false; };
};

// Whether it may come from a client that is still loading: he hasn't set his clock yet, and has no
// player to tell news to.
bool IsPartOfLogin(const commands::VornServiceReq& request);

// By one version of the game config. One call at a time, from any thread.
class GameService {
 public:
  // `data` outlives the service. `own` and `live` are the resources "gatewaydata" and "liveconfig",
  // as they were read.
  GameService(const GameData& data, gateway::GatewayData own, liveconfig::LiveConfig live,
              GameServicePorts ports);

  gateway::Account NewAccount(const std::string& clide) const;
  gateway::Society NewSociety() const;

  // With the status OK the reply has a response for each request, and account and society are to be
  // stored together before the reply is sent. With any other it says why, and both are as they
  // were. Nothing of it need be linked. The versions of the other databases, in a reply to Sync,
  // are left to the caller.
  commands::BatchResp Apply(gateway::Account& account, gateway::Society& society,
                            commands::BatchReq batch);

  // As an operator would. He hears of them with the reply to his next batch.
  void Give(gateway::Account& account, gateway::Society& society, RewardList rewards) const;

  // It takes the place of the last one, as it was written too. What it makes of offers and events
  // goes to each client with the reply to his next batch, as does each of its later rounds.
  void PublishLive(liveconfig::LiveConfig live) { writtenLive_ = std::move(live); }
  // Brings it up to now. So does each batch.
  void AdvanceLive(gateway::Society& society);

  const GameData& Data() const { return data_; }
  // What has begun with that version ends by it. The newest in the place of one that is unknown.
  const GameData& DataOf(const std::string& version) const;
  const gateway::GatewayData& Own() const { return own_; }
  const liveconfig::LiveConfig& Live() const { return live_; }  // since it was last advanced
  const GameServicePorts& Ports() const { return ports_; }

  // Who lives here without a client: the opponents, the weakest first, and their neighbours.
  const std::vector<model::PlayerTO>& OwnPlayers() const { return ownPlayers_; }
  const model::PlayerTO* FindOwnPlayer(std::string_view clide) const;  // null for anybody else

 private:
  const GameData& data_;
  gateway::GatewayData own_;
  std::vector<model::PlayerTO> ownPlayers_;
  liveconfig::LiveConfig writtenLive_;
  liveconfig::LiveConfig live_;
  GameServicePorts ports_;
};

}  // namespace vorn
