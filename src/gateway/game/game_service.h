// The game as its server plays it: applies a client's requests to his account, by the same rules as
// the client, and answers them. It knows no connection, no ticket and no storage.
#pragma once

#include <functional>
#include <string>
#include <string_view>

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
  // Shows every stored player, for visits, names and leaderboards. Called from inside Apply.
  std::function<void(const std::function<void(const model::PlayerTO&)>&)> forEachPlayer =
      [](const auto&) {};
  // Answers GetCMS; without it the response has no body.
  std::function<commands::RespGetCMS(const commands::ReqGetCMS&)> getConfig;
  // Whether a store that the server trusts has signed that record of a payment.
  std::function<bool(const std::string& record, const std::string& signature)> isSignedByStore =
      [](const auto&, const auto&) { return false; };
};

// One call at a time, from any thread.
class GameService {
 public:
  // `data` outlives the service. `own` and `live` are the resources "gatewaydata" and "liveconfig",
  // as they were read.
  GameService(const GameData& data, gateway::GatewayData own, liveconfig::LiveConfig live,
              GameServicePorts ports);

  gateway::Account NewAccount(const std::string& clide) const;

  // With the status OK the reply has a response for each request, and the account is to be stored
  // before the reply is sent. With any other it says why, and the account is as it was. Neither the
  // account nor the batch need be linked. The versions of the other databases, in a reply to Sync,
  // are left to the caller.
  commands::BatchResp Apply(gateway::Account& account, commands::BatchReq batch) const;

  // As an operator would. He hears of them with the reply to his next batch.
  void Give(gateway::Account& account, RewardList rewards) const;

  // Its offers and events begin now. It goes to each client with the reply to his next batch.
  void PublishLive(liveconfig::LiveConfig live);

  const GameData& Data() const { return data_; }
  const gateway::GatewayData& Own() const { return own_; }
  const liveconfig::LiveConfig& Live() const { return live_; }
  const GameServicePorts& Ports() const { return ports_; }

 private:
  const GameData& data_;
  gateway::GatewayData own_;
  liveconfig::LiveConfig live_;
  GameServicePorts ports_;
};

}  // namespace vorn
