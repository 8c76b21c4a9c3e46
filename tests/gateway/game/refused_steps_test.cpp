// A server may refuse any operation by the status of its response, which has an empty body then, or
// none. What the player holds must be what the server has, or he hears that something doesn't
// count.
#include <gtest/gtest.h>

#include <algorithm>
#include <random>

#include "foundation/codec/proto_input.h"
#include "gateway/game/served_client.h"
#include "gateway/support/random_player.h"
#include "gateway/testing/player_differences.h"
#include "net/client/refusal.h"
#include "sim/world/tile_world.h"

namespace vorn {
namespace {

// The request's own, which the response has under the same number.
uint32_t FindBodyNumber(const VornServiceReq& request) {
  const std::string bytes = veskel::ToBytes(request);
  veskel::ProtoInput input(bytes);
  constexpr uint32_t kFirstBody = 50;
  uint32_t number = input.ReadFieldHeader();
  for (; number != 0 && number < kFirstBody; number = input.ReadFieldHeader()) input.Skip();
  return number;
}

VornServiceResp Refuse(const VornServiceReq& request, bool hasBody) {
  VornServiceResp refusal;
  refusal.type = request.type;
  refusal.status = commands::RespStatus::SERVER_ERROR;
  const uint32_t number = FindBodyNumber(request);
  if (!hasBody || number == 0) return refusal;
  std::string bytes = veskel::ToBytes(refusal);
  const uint32_t tag = number << 3 | static_cast<uint32_t>(veskel::WireType::String);
  bytes += {static_cast<char>((tag & 0x7f) | 0x80), static_cast<char>(tag >> 7), '\0'};
  return veskel::FromBytes<VornServiceResp>(bytes);
}

// The gateway's game hears nothing of what is refused.
struct RefusingServer {
  RefusingServer(ServedClient& client, uint32_t seed) : random(seed) {
    client.server.editResponse = [&, serve = client.server.editResponse](NetworkResponse& reply) {
      std::vector<VornServiceReq>& requests = client.server.batches.back().requests;
      const bool isPlay = client.server.headers.back().service == "gameservice";
      if (!isPlay || !refuses || requests.empty() || random() % 8 > 0) return serve(reply);
      const auto place = static_cast<ptrdiff_t>(random() % requests.size());
      const VornServiceReq request = requests[static_cast<size_t>(place)];
      if (request.type == ReqRepType::Poll) return serve(reply);
      refuses = false;
      refused = request.type;
      requests.erase(requests.begin() + place);
      serve(reply);
      auto batch = veskel::FromBytes<commands::BatchResp>(reply.payload);
      if (batch.status != commands::RespStatus::OK) return;
      batch.responses.insert(batch.responses.begin() + place, Refuse(request, random() % 2 > 0));
      reply.payload = veskel::ToBytes(batch);
    };
  }

  std::mt19937 random;
  bool refuses = false;  // the next that chance picks
  ReqRepType refused{};
};

// Without what others do to him, and in one order.
model::PlayerTO Comparable(model::PlayerTO player) {
  player.alliance = nullptr;
  player.profile->allianceRole.clear();
  std::erase_if(player.profileExtra->claimedItems,
                [](const auto& item) { return item.lastClaimTime == 0; });
  std::ranges::sort(player.inventory.Ensure().items, {}, [](const auto& item) {
    return item.reward ? veskel::ToJson(*item.reward) : "";
  });
  return player;
}

TEST(RefusedSteps, ThePlayerHoldsWhatTheServerHasOrIsTold) {
  for (const uint32_t seed : RandomPlaySeeds(6)) {
    ServedClient client({}, seed);
    RefusingServer server(client, seed);
    for (uint32_t session = 0; session < 40; ++session) {
      bool isTold = false;
      const Subscription onRefusal =
          client.Online().stepRefused.Subscribe([&isTold] { isTold = true; });
      RandomPlayer player(client.Online(), seed * 100 + session);
      server.refuses = true;
      for (int i = 0; i < 200 && (server.refuses || player.IsBusy()) && !client.Incident(); ++i) {
        player.Act();
        client.RunFrames();
        if (player.IsBusy() || i % 3 == 0) client.Flush();
      }
      server.refuses = false;
      while (!client.Queued().empty() && !client.Incident()) client.Flush();
      // What builds on a refused step fails its batch, and the game begins anew.
      isTold |= client.Incident() || !IsRefusalUntold(server.refused);
      const model::PlayerTO before = client.User().PopulateToTO();
      client.LogInAgain();
      const std::string lost =
          PlayerDifferences(Comparable(before), Comparable(client.User().PopulateToTO()));
      EXPECT_TRUE(isTold || lost.empty()) << Name(server.refused) << ":\n" << lost;
    }
  }
}

}  // namespace
}  // namespace vorn
