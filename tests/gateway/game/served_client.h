// A headless client whose batches go to a real game service, without a connection between them. The
// records pass through their bytes, as they would in a store.
#pragma once

#include <functional>
#include <optional>
#include <set>
#include <stdexcept>
#include <string>
#include <utility>
#include <vector>

#include "foundation/time/device_clock.h"
#include "gateway/game/game_service.h"
#include "gateway/support/next_frame_ui.h"
#include "gateway/support/test_store.h"
#include "net/support/test_client.h"
#include "records/record.h"
#include "system/random/global_random.h"

namespace vorn {

class ServedClient : public TestClient {
 public:
  // A new player, logged in; the seed chooses his faction.
  explicit ServedClient(TestClientOptions options = {}, uint32_t seed = 1,
                        const std::string& moreGatewayData = {})
      : TestClient(LoggedOut(std::move(options))),
        service(config.gameHandle.Data(),
                veskel::FromBytes<gateway::GatewayData>(TextToBytes(
                    gateway::GatewayData::kType, moreGatewayData, Resource("gatewaydata"))),
                veskel::FromBytes<liveconfig::LiveConfig>(Resource("liveconfig")),
                {.now = [] { return DeviceClock::Now(); },
                 .forEachAccount =
                     [this](const auto& visit) {
                       for (gateway::Account each : others) visit(each);
                     },
                 .isSignedByStore = std::bind_front(IsSignedBy, TestStoreKey().PublicKey())}) {
    SeedGlobalRandom(seed);
    account = service.NewAccount(ScriptedServer::kClide);
    society = service.NewSociety();
    server.editResponse = [this](NetworkResponse& response) {
      if (server.headers.back().service != "gameservice") return;
      response.payload = veskel::ToBytes(Serve(account, server.batches.back()));
    };
    LogInAgain();
  }

  void LogInAgain() {
    if (LogInAnew(*this) != Login::Outcome::Loaded) throw std::runtime_error(log.Lines().back());
  }

  // His next requests are judged by that, as after a login. What has begun knows the former one.
  void PublishGameConfig(const std::function<void(config::GameConfig&)>& edit) {
    auto game =
        veskel::FromBytes<config::GameConfig>(veskel::ToBytes<config::GameConfig>(service.Data()));
    game.version += "-newer";
    edit(game);
    newer_.reset();
    newerData_.emplace(std::move(game));
    GameServicePorts ports = service.Ports();
    ports.findGameConfig = [this](const std::string& version) {
      return version == service.Data().version ? &service.Data() : nullptr;
    };
    newer_.emplace(*newerData_, service.Own(),
                   veskel::FromBytes<liveconfig::LiveConfig>(Resource("liveconfig")),
                   std::move(ports));
  }

  // Past the client: the requests are written as text, and are made now.
  commands::BatchResp Send(const std::string& requests) { return Send(account, requests); }
  // The same for somebody without a client, such as one of the `others`. `ago`: they are late.
  commands::BatchResp Send(gateway::Account& by, const std::string& requests, TimeSpan ago = {}) {
    auto batch = FromText<commands::BatchReq>(requests);
    for (VornServiceReq& request : batch.requests) {
      request.timestamp = Online().NowMs() - ago.count();
    }
    return Serve(by, batch);
  }
  VornServiceResp Ask(const std::string& request) {
    return Send("requests {" + request + "}").responses.at(0);
  }

  // What the service has logged since this was last asked.
  std::string TakeComplaints() { return std::exchange(complaints_, {}); }

  GameService service;
  gateway::Account account;
  std::vector<gateway::Account> others;  // stored beside him
  gateway::Society society;
  std::set<ReqRepType> served;

 private:
  static TestClientOptions LoggedOut(TestClientOptions options) {
    options.start = Start::LoggedOut;
    return options;
  }
  std::string Resource(const char* name) { return machine.packagedResources.ReadRequired(name); }

  commands::BatchResp Serve(gateway::Account& by, const commands::BatchReq& batch) {
    const CapturedLog serviceLog;
    const commands::BatchResp reply = (newer_ ? *newer_ : service).Apply(by, society, batch);
    by = veskel::FromBytes<gateway::Account>(veskel::ToBytes(by));
    society = veskel::FromBytes<gateway::Society>(veskel::ToBytes(society));
    for (const VornServiceResp& response : reply.responses) served.insert(response.type);
    for (const std::string& line : serviceLog.Lines()) {
      if (line.starts_with("Warn game") || line.starts_with("Error")) complaints_ += line + "\n";
    }
    return reply;
  }

  std::string complaints_;
  std::optional<GameData> newerData_;
  std::optional<GameService> newer_;
};

}  // namespace vorn
