/*
 * Counts the polls that StartPoll produces over simulated time, first with a server that answers
 * and then with one that keeps batches waiting.
 */
#include "net/poller.h"

#include <gtest/gtest.h>

#include "net/support/test_client.h"

namespace vorn {
namespace {

using namespace std::chrono_literals;

int FramesOf(TimeSpan span) {
  return static_cast<int>(span / TestClient::kFrame);
}

TEST(Poller, AsksAtItsIntervalButNotMoreOftenThanEveryTwoSeconds) {
  // In 20 seconds, 6000 ms gives polls at about 6, 12 and 18 seconds, hence 3. At 500 ms there
  // would be about 40, but the two-second floor leaves room for ten at most, and 9 are expected.
  for (const auto& [intervalMs, polls] : {std::pair{6000, 3u}, {500, 9u}}) {
    TestClient client(
        {.editConfig = [ms = intervalMs](auto& game) { game.globals->networkPollInterval = ms; }});
    client.server.answering = true;
    StartPoll(client.Online());
    client.RunFrames(FramesOf(20s));
    EXPECT_EQ(std::ranges::count(client.server.Received(), ReqRepType::Poll, &VornServiceReq::type),
              polls);
  }
}

TEST(Poller, WaitsForTheEndOfABattleAndOfATravelAndForItsReply) {
  TestClient client;
  bool atBattle = true;
  bool travelling = false;
  client.Online().ports.atBattle = [&] { return atBattle; };
  client.Online().ports.travellingOrTransitioning = [&] { return travelling; };
  StartPoll(client.Online());

  client.RunFrames(FramesOf(10s));
  // Battle turns into travel with no frame between them, so no poll can slip through.
  std::swap(atBattle, travelling);
  client.RunFrames(FramesOf(10s));
  EXPECT_TRUE(client.Queued().empty());

  travelling = false;
  client.RunFrames();
  EXPECT_EQ(client.QueuedTypes(), std::vector{ReqRepType::Poll});
  // The server isn't answering, so the first poll stays queued and must hold back the next.
  client.RunFrames(FramesOf(20s));
  EXPECT_EQ(client.Queued().size(), 1u);
}

}  // namespace
}  // namespace vorn
