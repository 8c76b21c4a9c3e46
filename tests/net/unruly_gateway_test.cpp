// The whole client, from the login on, over real TLS with a gateway that fails by chance.
#include <gtest/gtest.h>

#include <map>
#include <random>

#include "net/client/vorn_network.h"
#include "net/commands/session/settings_commands.h"
#include "net/support/test_client.h"
#include "net/transport/qv_network.h"
#include "net/transport/tls_gateway.h"

namespace vorn {
namespace {

using namespace std::chrono_literals;

// Shares the prefix "secret-" with the receipt, so one search of the log covers both. The number
// of the command is appended to it, which makes order, gaps and repeats visible.
constexpr char kPushToken[] = "secret-push-token";
constexpr int kCommands = 25;

void WithReceipt(VornServiceReq& req) {
  req.consumePurchase.Ensure().receiptJson = "secret-receipt";
}

// Like a real one it applies a call once, and repeats its reply when the same token comes again.
class UnrulyGateway {
 public:
  UnrulyGateway(ScriptedServer& server, uint32_t seed) : server_(server), chance_(seed) {}

  // Set on the gateway's threads and taken back by PlayUntil, which then lets the client's time
  // jump.
  std::atomic<bool> keepsClientWaiting = false;
  std::atomic<int> faults = 0;
  TestCertificate certificate{"localhost"};

 private:
  using Reaction = TlsGateway::Reaction;

  // Two requests in three are answered properly. A fault leaves the request unapplied, except for
  // the reply that is cut short, where the server has already acted and the repeated call must
  // find the stored reply.
  Reaction React(const NetworkRequest& request) {
    if (chance_() % 3 != 0) return {Pieces(Reply(request))};
    ++faults;
    network::ServerClientMessageHeader header;
    const auto fault = chance_() % 7;
    // The first three faults are answers that the client can act on at once. From 3 on it may hear
    // nothing usable, so its clock may have to move.
    keepsClientWaiting = fault >= 3;
    switch (fault) {
      case 0:
        header.status = network::GatewayStatus::GW_WAIT_AND_RETRY;
        return {{ReplyTo(request, "", header)}};
      case 1:
        header.status = network::GatewayStatus::GW_REDIRECT;
        // May lead to the other door or back to the same one. Both share the stored replies, so a
        // token is known whichever door it comes to.
        header.redirectPort = doors[chance_() % 2].Port();
        return {{ReplyTo(request, "", header)}, /*hangUp=*/true};
      case 2:
        // A whole frame of five bytes, whose first four, "nois", are then read as a header length
        // far beyond its end.
        return {{std::string("\0\0\0\5noise", 9)}};
      case 3:
        return {};
      case 4:
        return {.hangUp = true};
      case 5: {
        const std::string reply = Reply(request);  // applied, but the client doesn't hear all of it
        // The remainder is always smaller than the reply's size, so at least the last byte is
        // lost, and at times everything.
        return {Pieces(reply.substr(0, chance_() % reply.size())), /*hangUp=*/true};
      }
      default:
        // Read as a length, "HTTP" is 0x48545450, about 1.2 billion bytes.
        return {{"HTTP/1.1 400 Bad Request\r\n\r\n"}};
    }
  }

  std::string Reply(const NetworkRequest& request) {
    // A known token gets the same bytes again and the server isn't asked, so a repeated call can't
    // be applied twice.
    const auto [known, isNew] = replies_.try_emplace(request.header.tokenid);
    if (isNew) {
      NetworkResponse reply = server_.Answer(request.header, request.payload);
      reply.header.compressed = chance_() % 2 == 0;
      known->second = WriteReplyFrame(reply.header, reply.payload);
    }
    return known->second;
  }

  std::vector<std::string> Pieces(const std::string& bytes) {
    std::vector<std::string> pieces;
    for (size_t at = 0; at < bytes.size(); at += pieces.back().size()) {
      // The pieces have 1 to 4 bytes within the first ten, where the lengths are, and up to 200
      // after that. There is always at least one byte, so the loop advances.
      pieces.push_back(bytes.substr(at, 1 + chance_() % (at < 10 ? 4 : 200)));
    }
    return pieces;
  }

  TlsGateway::Script Script() {
    return [this](const NetworkRequest& request) {
      // Each door locks only its own requests, but the chance, the replies and the server belong
      // to both.
      const std::lock_guard lock(mutex);
      return React(request);
    };
  }

  ScriptedServer& server_;
  std::mt19937 chance_;
  std::map<std::string, std::string> replies_;

 public:
  std::mutex mutex;  // of the scripted server
  // Declared last because their threads use everything above: they start when the rest is ready
  // and are gone before it.
  TlsGateway doors[2] = {{certificate, Script()}, {certificate, Script()}};
};

// Time stands still while the client waits for what is really under way.
bool PlayUntil(TestClient& client, UnrulyGateway& gateway, const std::function<bool()>& holds) {
  // False means only that 60 real seconds went by. An incident ends the wait with true as well, so
  // the callers have to look for one themselves.
  const auto deadline = std::chrono::steady_clock::now() + 60s;
  while (!holds() && !client.Incident()) {
    if (std::chrono::steady_clock::now() > deadline) return false;
    const VornNetwork& network = client.Online().Network();
    const bool underWay = network.Status() != VornNetworkStatus::Queueing &&
                          network.Info().state != NetworkState::NotConnected;
    // 31 s exceed the 25 s of silence that the transport bears. The exchange clears the flag, so
    // one fault moves the clock once.
    if (gateway.keepsClientWaiting.exchange(false)) client.Pass(31s);
    // With nothing under way only time can help, such as the wait before the next attempt, so the
    // frame then takes 100 ms.
    client.RunFrames(1, underWay ? 0ms : 100ms);
    if (underWay) std::this_thread::sleep_for(200us);
  }
  return true;
}

TEST(UnrulyGateway, EveryCommandIsAppliedOnceOrAnIncidentTellsThePlayer) {
  int faults = 0;
  int playedThrough = 0;
  for (uint32_t seed = 1; seed <= 20; ++seed) {
    SCOPED_TRACE(seed);
    TestClient client({.start = Start::LoggedOut});
    UnrulyGateway gateway(client.server, seed);
    client.folder.Write("roots.pem", gateway.certificate.Pem());
    client.app.environments.at(0).port = gateway.doors[0].Port();
    client.app.environments.at(0).trustStore = "roots.pem";
    client.process.errors.reasonsToPreventRestartOnErrors.clear();
    client.process.makeTransport = [&](NetworkConfiguration& configuration) {
      configuration.keepAliveTimer = 0ms;
      return std::make_unique<QVNetwork>(configuration, client.machine.routines);
    };
    OnlineState& online = client.Online();

    online.routines.Start(client.login->Run());
    ASSERT_TRUE(PlayUntil(client, gateway, [&] { return online.OnlineAndReady(); }));
    std::vector<VornServiceResult> results;
    // An incident during the login skips all of this, and the checks below then rest on the
    // incident.
    for (int i = 0; i < kCommands && !client.Incident(); ++i) {
      if (i % 7 == 0) online.Execute(ReqRepType::ConsumePurchase, WithReceipt);
      results.push_back(
          RegisterDeviceCommand::CreateAndEnqueue(online, kPushToken + std::to_string(i)));
    }
    ASSERT_TRUE(PlayUntil(client, gateway, [&] { return client.Queued().empty(); }));

    // A gateway thread may still be handing a request to the server.
    const std::lock_guard lock(gateway.mutex);
    int applied = 0;
    for (const VornServiceReq& request : client.server.Received()) {
      if (!request.registerDevice) continue;
      // The applied commands must be numbered 0, 1, 2 and so on. One applied twice would bring "0"
      // where "1" is due, and a lost one would leave a gap.
      ASSERT_EQ(request.registerDevice->deviceToken, kPushToken + std::to_string(applied++));
    }
    const auto confirmed = std::ranges::count_if(results, &VornServiceResult::Finished);
    // The last command may have been applied without its reply reaching the client, but none may
    // be confirmed that the server never had.
    EXPECT_LE(confirmed, applied);
    EXPECT_TRUE(confirmed == kCommands || client.Incident());
    EXPECT_FALSE(client.Logged("secret-"));
    faults += gateway.faults;
    playedThrough += confirmed == kCommands;
  }
  // Without these two floors the test could pass with hardly a fault, or with an incident ending
  // every run early.
  EXPECT_GT(faults, 40);
  EXPECT_GT(playedThrough, 5);
}

}  // namespace
}  // namespace vorn
