// Arbitrary replies to a client: it logs in and plays on, or ends in an incident. The first byte of
// an input says which reply the rest takes the place of; or the rest is a number, by which the game
// config is spoilt that the sync brings. Run it with -max_len=30000, and with -detect_leaks=0,
// since a config that was replaced is kept on purpose.
#include <cstdint>
#include <cstdlib>
#include <cstring>
#include <string>

#include "net/client/service_call.h"
#include "net/commands/session/sync_commands.h"
#include "net/support/test_client.h"
#include "spoiler.h"

extern "C" size_t LLVMFuzzerMutate(uint8_t* data, size_t size, size_t maxSize);

namespace {

using namespace vorn;
using commands::BatchResp;

// Two are batches: the sync's, and that of a poll.
enum class Target : uint8_t { Login, Sync, Poll, Config };

Target TargetOf(uint8_t byte) {
  return static_cast<Target>(byte % 4);
}

TestClient& Client() {
  static TestClient client({.start = Start::LoggedOut});
  return client;
}

std::string GoodReply(Target target, Spoiler& spoiler) {
  if (target == Target::Login) {
    return TextToBytes(userservice::BaseResp::kType,
                       "status: ReqRepStatus_OK respAllInOneLogin { authenticationTicket: 't' }");
  }
  BatchResp reply;
  reply.status = commands::RespStatus::OK;
  reply.responses.emplace_back();
  if (target == Target::Sync) reply.responses[0].respSync = Client().sync;
  reply.lastNotificationTime = 1;
  for (int i = 0; i < 3; ++i) {
    std::string news;
    for (int fields = 0; fields < 100; ++fields) {
      news = spoiler.Spoil(commands::NotificationTO::kType, news);
    }
    if (auto readable = DecodeReply<commands::NotificationTO>(news)) {
      readable->id = std::to_string(i);
      reply.onlineNotifications.push_back(std::move(*readable));
    }
  }
  return veskel::ToBytes(reply);
}

void Restart(TestClient& client, bool dropsCachedConfig) {
  GameConfigHandle& game = client.config.gameHandle;
  if (dropsCachedConfig) game.DeleteCached();
  if (&game.Data() != &game.BakedConfig()) game.Reset();
  client.Restart();
  client.process.errors.Pop();
  client.server.batches.clear();
  client.server.userRequests.clear();
  client.server.headers.clear();
  client.tracked.clear();
}

// Whatever an operator has published, the next login gets on with it, or without it if it has never
// led home.
void LogInTwiceWithConfig(TestClient& client, const std::string& chance) {
  Spoiler spoiler(client.config.gameHandle.BakedConfig(), chance);
  client.sync.gameConfig = veskel::FromBytes<config::GameConfig>(spoiler.SpoilConfig());
  const bool loaded = client.LogIn() == Login::Outcome::Loaded;
  client.sync.gameConfig = nullptr;
  if (!loaded && !client.Incident()) std::abort();
  Restart(client, /*dropsCachedConfig=*/!loaded);
  if (client.LogIn() != Login::Outcome::Loaded) std::abort();
}

}  // namespace

extern "C" size_t LLVMFuzzerCustomMutator(uint8_t* data, size_t size, size_t maxSize,
                                          unsigned seed) {
  Spoiler spoiler(Client().config.gameHandle.BakedConfig(), seed);
  if (spoiler.OneIn(10)) return LLVMFuzzerMutate(data, size, maxSize);
  const bool fresh = size < 2 || spoiler.OneIn(10);
  const auto first = static_cast<uint8_t>(fresh ? seed : data[0]);
  const Target target = TargetOf(first);
  if (target == Target::Config) {
    const std::string chance = std::to_string(spoiler.Chance());
    if (chance.size() >= maxSize) return size;
    data[0] = first;
    std::memcpy(data + 1, chance.data(), chance.size());
    return chance.size() + 1;
  }
  std::string bytes = fresh ? GoodReply(target, spoiler) : std::string(data + 1, data + size);
  do {
    bytes = spoiler.Spoil(target == Target::Login ? userservice::BaseResp::kType : BatchResp::kType,
                          bytes);
  } while (!spoiler.OneIn(4));
  if (bytes.size() >= maxSize) return size;
  data[0] = first;
  std::memcpy(data + 1, bytes.data(), bytes.size());
  return bytes.size() + 1;
}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  if (size == 0) return 0;
  TestClient& client = Client();
  Restart(client, /*dropsCachedConfig=*/true);
  client.server.editResponse = nullptr;
  if (TargetOf(data[0]) == Target::Config) {
    LogInTwiceWithConfig(client, {data + 1, data + size});
    return 0;
  }
  client.server.editResponse = [&, replaced = false](NetworkResponse& reply) mutable {
    const auto& batches = client.server.batches;
    const Target answered = batches.empty()                           ? Target::Login
                            : batches.back().requests.front().reqSync ? Target::Sync
                                                                      : Target::Poll;
    if (answered != TargetOf(data[0]) || std::exchange(replaced, true)) return;
    reply.payload.assign(data + 1, data + size);
  };

  if (client.LogIn() == Login::Outcome::Loaded) {
    const VornServiceResult poll = PollCommand::Request(client.Online());
    client.Flush();
    if (poll.Finished()) return 0;
  }
  if (!client.Incident()) std::abort();
  return 0;
}
