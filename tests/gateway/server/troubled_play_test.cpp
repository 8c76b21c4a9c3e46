// The client shows what it has been confirmed. A new login must bring just that, whatever has
// happened to the line or the gateway meanwhile: a batch that was lost or applied twice would show.
#include <gtest/gtest.h>
#include <signal.h>

#include <atomic>
#include <cstdio>
#include <cstdlib>
#include <random>
#include <thread>

#include "gateway/support/next_frame_ui.h"
#include "gateway/support/random_player.h"
#include "gateway/support/test_gateway.h"
#include "gateway/testing/player_differences.h"
#include "net/client/vorn_network.h"
#include "net/support/test_client.h"
#include "records/config/entity.h"
#include "records/record.h"
#include "records/support/thinned_database.h"

namespace vorn {
namespace {

using namespace std::chrono_literals;

// Until all is confirmed. `makeTrouble` is called before each frame in which the client waits,
// with the number of those that he has waited.
void PlayThrough(TestClient& client, uint32_t seed, const std::function<void(int)>& makeTrouble) {
  client.process.NetworkConfig().retryCount = 1'000'000;
  const auto confirmAll = [&] {
    for (int frame = 0; !client.Queued().empty() && !client.Incident(); ++frame) {
      ASSERT_LT(frame, 100'000);
      makeTrouble(frame);
      client.Online().FlushASAP();
      client.RunFrames(1, 500ms);
    }
  };
  RandomPlayer player(client.Online(), seed);
  for (int deed = 0; (deed < 100 || player.IsBusy()) && !client.Incident(); ++deed) {
    player.Act();
    client.RunFrames();
    if (player.IsBusy() || deed % 3 == 0) confirmAll();
  }
  confirmAll();
  ASSERT_FALSE(client.Incident()) << client.Incident()->GetLogString();
}

void ExpectTheSamePlayerAtANewLogin(TestClient& client, bool sharesClock = true) {
  model::PlayerTO before = client.User().PopulateToTO();
  ASSERT_EQ(LogInAnew(client), Login::Outcome::Loaded);
  model::PlayerTO after = client.User().PopulateToTO();
  // While he waits, his clock gets further ahead of a real one than the gateway goes along with.
  for (model::PlayerTO* player : {&before, &after}) {
    for (auto& quest : player->completedQuests) quest.completedTime *= sharesClock;
  }
  EXPECT_EQ(PlayerDifferences(before, after), "");
}

TEST(TroubledPlay, ConnectionsAreCutAndRepliesLost) {
  for (const uint32_t seed : RandomPlaySeeds(2)) {
    SCOPED_TRACE(seed);
    TestClient client({.start = Start::LoggedOut});
    TestGateway gateway({.seed = seed});
    ASSERT_EQ(gateway.LogIn(client), Login::Outcome::Loaded);

    std::mt19937 chance(seed);
    PlayThrough(client, seed, [&](int frame) {
      const CallFault faults[] = {LineFault::LoseReply, LineFault::LoseReply, LineFault::Cut,
                                  network::GatewayStatus::GW_WAIT_AND_RETRY};
      if (frame == 0 && chance() % 2 == 0) gateway->faults.Add("", faults[chance() % 4]);
      if (chance() % 200 == 0) gateway->CutConnections();
    });
    gateway->faults.Clear();
    ExpectTheSamePlayerAtANewLogin(client);
  }
}

// What he has done is neither lost nor done twice, whether it was still to be sent, was under way,
// had arrived without a reply or was put off, and whether or not the program ends there, too.
TEST(TroubledPlay, RestartsComeBeforeAllIsSent) {
  for (const uint32_t seed : RandomPlaySeeds(2)) {
    SCOPED_TRACE(seed);
    TestClient client({.start = Start::LoggedOut});
    TestGateway gateway({.seed = seed});
    ASSERT_EQ(gateway.LogIn(client), Login::Outcome::Loaded);

    std::mt19937 chance(seed);
    for (int session = 0; session < 10; ++session) {
      std::optional<RandomPlayer> player(std::in_place, client.Online(), seed * 100 + session);
      for (int deed = 0; deed < 15 || player->IsBusy(); ++deed) {
        player->Act();
        client.RunFrames();
        // A question that hasn't been answered is asked anew.
        if (player->IsBusy() || client.Online().Network().Queue().ContainsRPC()) client.Flush();
      }
      player.reset();
      const CallFault faults[] = {LineFault::LoseReply, LineFault::LoseReply,
                                  network::GatewayStatus::GW_UNDER_MAINTENANCE,
                                  commands::RespStatus::RELOAD};
      if (chance() % 2 == 0) gateway->faults.Add("gameservice", faults[chance() % 4]);
      client.Online().FlushASAP();
      client.RunFrames(static_cast<int>(chance() % 3), 500ms);
      const bool isAsking = client.Online().Network().Queue().ContainsRPC();
      gateway->CutConnections();
      gateway->faults.Clear();
      using Ending = TestClient::Ending;
      constexpr Ending kEndings[] = {Ending::Restarted, Ending::Closed, Ending::Killed};
      const Ending ending = kEndings[chance() % 3];
      if (ending == Ending::Killed) {
        // In a silence, for else a crash takes the last seconds; and so with no step in those.
        gateway->RefuseConnections(true);
        size_t steps;
        do {
          steps = client.Queued().size();
          client.RunFrames(20, 500ms);
        } while (client.Queued().size() != steps);
      }
      client.process.errors.Pop();
      const bool wasInAlliance = client.User().InAlliance();
      const model::PlayerTO before = client.User().PopulateToTO();
      client.Restart(ending);
      gateway->RefuseConnections(false);
      // One failure doesn't put the blame on what was kept.
      if (client.folder.Has("local/UnsentSteps.bytes"))
        gateway->faults.Add("gameservice", network::GatewayStatus::GW_ERROR);
      ASSERT_EQ(LogInAnew(client), Login::Outcome::Loaded);
      // An alliance may have answered him meanwhile, or the server what he didn't hear any more.
      if (isAsking || client.User().InAlliance() != wasInAlliance) continue;
      model::PlayerTO after = client.User().PopulateToTO();
      // What only a reply brings: his name's number, the squads that he has earned, and the offers
      // that the login itself asks for.
      after.profile->nameId = before.profile->nameId;
      after.profileExtra->unlockedSquadSlots = before.profileExtra->unlockedSquadSlots;
      after.profileExtra->recommendedBundleIds = before.profileExtra->recommendedBundleIds;
      after.profileExtra->lastRecommendationStartTime =
          before.profileExtra->lastRecommendationStartTime;
      ASSERT_EQ(PlayerDifferences(before, after), "") << session;
    }
  }
}

// An operator publishes while he plays on: all is dearer, and much is gone.
TEST(TroubledPlay, TheGatewayComesBackWithAnotherConfig) {
  for (const uint32_t seed : RandomPlaySeeds(2)) {
    SCOPED_TRACE(seed);
    TestClient client({.start = Start::LoggedOut});
    const TemporaryFolder data, resources;
    for (const char* name :
         {"gatewaydata", "langconfig", "liveconfig", "NewsConfig", "AssetBundlesConfig"}) {
      Folder(resources).Write(name, PackagedResources().ReadRequired(name));
    }
    auto game = veskel::FromBytes<config::GameConfig>(
        WithHoles(config::GameConfig::kType, PackagedResources().ReadRequired("gameconfig"), seed));
    game.version = "newer";
    for (config::BuildingTemplate& building : game.buildings) {
      for (config::Resource& cost : building.costs) cost.amount *= 3;
    }
    Folder(resources).Write("gameconfig", veskel::ToBytes(game));

    std::optional<TestGateway> gateway(std::in_place,
                                       GatewayOptions{.data = data.PathOf("gateway")});
    ASSERT_EQ(gateway->LogIn(client), Login::Outcome::Loaded);
    const uint16_t port = (*gateway)->Port();
    gateway.reset();
    gateway.emplace(GatewayOptions{
        .data = data.PathOf("gateway"), .resources = resources.PathOf(""), .port = port});
    PlayThrough(client, seed, [](int) {});
    const auto stored = (*gateway)->StoredPlayer(client.User().clide);
    ASSERT_TRUE(stored);
    EXPECT_EQ(PlayerDifferences(client.User().PopulateToTO(), *stored), "");
  }
}

// The real program, on free ports. It is killed when this ends.
class GatewayProgram {
 public:
  explicit GatewayProgram(const Folder& data) {
    const std::filesystem::path program = PackagedResourcesPath().parent_path() / "bin/gateway";
    ::setenv("GATEWAY", program.c_str(), 1);
    ::setenv("GATEWAY_DATA", data.PathOf("").c_str(), 1);
    output_ =
        ::popen(R"(echo $$; exec "$GATEWAY" --port 0 --data "$GATEWAY_DATA" 2>/dev/null)", "r");
    if (std::fscanf(output_, "%d %*[^:]:%hu", &process_, &port_) != 2) {
      ::pclose(output_);
      throw std::runtime_error("The gateway did not start");
    }
  }
  ~GatewayProgram() {
    Kill();
    ::pclose(output_);
  }

  uint16_t Port() const { return port_; }
  void Kill() const { ::kill(process_, SIGKILL); }

 private:
  FILE* output_;
  pid_t process_ = 0;
  uint16_t port_ = 0;
};

TEST(TroubledPlay, TheProgramIsKilled) {
  int kills = 0;
  for (const uint32_t seed : RandomPlaySeeds(2)) {
    SCOPED_TRACE(seed);
    TestClient client({.start = Start::LoggedOut});
    const TemporaryFolder data;
    std::optional<GatewayProgram> program(data);
    PointAtGateway(client.process, program->Port(), "", data.PathOf(Gateway::kCertificateFile));
    ASSERT_EQ(LogInAnew(client), Login::Outcome::Loaded);

    const auto startAgain = [&] {
      program.emplace(data);
      client.process.NetworkConfig().port = program->Port();
    };
    std::mt19937 chance(seed);
    std::atomic<bool> killed = true;
    std::jthread killer;
    PlayThrough(client, seed, [&](int) {
      if (!killed.exchange(false)) return;
      startAgain();
      ++kills;
      // By the real clock, so that it strikes in the middle of anything.
      killer = std::jthread([&, life = chance() % 400'000 * 1us] {
        std::this_thread::sleep_for(life);
        program->Kill();
        killed = true;
      });
    });
    killer = {};
    startAgain();
    ExpectTheSamePlayerAtANewLogin(client, /*sharesClock=*/false);
  }
  if (HasUsualSeeds()) EXPECT_GT(kills, 2);
}

}  // namespace
}  // namespace vorn
